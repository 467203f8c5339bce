#pragma once

#include "promotions/offers/PromoDelegates.h"

/// "1w 2d 5h ", "2h 0m 40s", in the player's language. Minutes never stand beside weeks, seconds never beside days.
class GolfTimerDelegate final : public Corvalen::PromoSystem::TimerDelegate {
public:
    std::string GetTimeLeftString(int64_t seconds, int numberOfDateComponents) const override;
};
