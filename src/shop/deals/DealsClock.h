#pragma once

#include <utility>

#include "engine/time/Clocks.h"

/// When a set of deals ends. It counts on while the phone sleeps.
class DealsClock {
public:
    static constexpr float endingSeconds = 5;  // before the end nothing is sold any more

    void Start(int secondsRemaining) {
        dealsEndsAtGameTime = NativeTime::Now() + secondsRemaining;
        isRunning = true;
        dealIsEndingSignalled = false;
    }
    /// -1 before the first set; below 0 when it is over.
    float Remaining() const { return isRunning ? static_cast<float>(dealsEndsAtGameTime - NativeTime::Now()) : -1; }
    bool IsEnding() const { return isRunning && Remaining() < endingSeconds; }
    /// True once for each set.
    bool BeginsToEnd() { return IsEnding() && !std::exchange(dealIsEndingSignalled, true); }

private:
    double dealsEndsAtGameTime = 0;
    bool isRunning = false, dealIsEndingSignalled = false;
};
