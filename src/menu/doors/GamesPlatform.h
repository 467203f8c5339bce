#pragma once

#include <string>

#include "core/services/RoomAbove.h"
#include "engine/objects/Event.h"

/// The platform's own games service. What it is told while the player isn't signed in there is lost; see SignedIn.
class IGamesPlatform {
public:
    virtual ~IGamesPlatform() = default;
    virtual bool IsLoggedIn() const = 0;
    /// Signs in first if need be.
    virtual void ShowAchievementsUI() = 0;
    virtual void UnlockAchievement(const std::string& id) = 0;
    virtual void ProgressAchievement(const std::string& id, float percent) = 0;

    /// The account there knows nothing yet.
    Event<> SignedIn;
};
