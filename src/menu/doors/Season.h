#pragma once

#include "core/services/RoomAbove.h"
#include "engine/math/Vector.h"
#include "engine/objects/Event.h"

/// The season and its pass.
class ISeason {
public:
    virtual ~ISeason() = default;
    virtual bool IsActive() const = 0;
    virtual bool IsPremiumUser() const = 0;
    virtual int Rank() const = 0;
    /// Of a match. False when they don't count any more; nobody shows them then.
    virtual bool TakePoints(int points) = 0;
    /// They fly in from this place. Seconds that it takes.
    virtual float ShowPoints(const Vector3& from, int points) = 0;
    /// The offer of the pass, dressed for how far the player is.
    virtual void OfferPass() = 0;

    /// The server has told of it; and: the player has the pass from now on.
    Event<> OnSeasonStatusChanged, OnPlayerBecomePremium;
};
