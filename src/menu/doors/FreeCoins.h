#pragma once

#include "core/services/RoomAbove.h"
#include "engine/objects/Event.h"

/// Rewards for coming back.
class IFreeCoins {
public:
    virtual ~IFreeCoins() = default;
    virtual bool IsFreeChestBonusReady() const = 0;
    virtual bool IsFreeCoinsBonusReady() const = 0;
    /// Seconds; -1 when it isn't known.
    virtual float TimeToNextFreeCoinsBonus() const = 0;

    Event<> OnRewardReadyListeners;
};
