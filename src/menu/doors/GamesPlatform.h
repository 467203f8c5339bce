#pragma once

#include <functional>
#include <string>

#include "core/services/RoomAbove.h"
#include "engine/objects/Event.h"

/// The platform's own games service. What it is told while the player isn't signed in there is lost; see SignedIn.
class IGamesPlatform {
public:
    using Confirmed = std::function<void()>;  // it has taken that in; never called when it hasn't

    virtual ~IGamesPlatform() = default;
    /// Not every device has one.
    virtual bool IsThere() const = 0;
    virtual bool IsLoggedIn() const = 0;
    /// Signs in first if need be.
    virtual void ShowAchievementsUI() = 0;
    virtual void UnlockAchievement(const std::string& id, Confirmed confirmed) = 0;
    virtual void ProgressAchievement(const std::string& id, float percent, Confirmed confirmed) = 0;

    /// The account there knows nothing yet.
    Event<> SignedIn;
};
