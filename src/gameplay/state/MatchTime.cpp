#include "gameplay/state/MatchTime.h"

#include <cmath>
#include <utility>

#include "engine/time/Clocks.h"

void MatchTime::StartTime() {
    kept = 0;
    startedAt = NativeTime::Now();
    running = true;
}

void MatchTime::Pause() {
    if (!std::exchange(running, false)) return;
    kept += NativeTime::Now() - startedAt;
}

void MatchTime::UnPause() {
    if (std::exchange(running, true)) return;
    startedAt = NativeTime::Now();
}

float MatchTime::MatchTimeMS() const {
    const double seconds = kept + (running ? NativeTime::Now() - startedAt : 0);
    return static_cast<float>(std::floor(seconds * 1000 + 1e-6));
}
