#pragma once

#include <algorithm>

#include "engine/device/Input.h"
#include "engine/objects/Routine.h"
#include "engine/time/Clocks.h"

/// A pause in which the player looks at something. He goes on by a tap, also by one that comes before there was anything to see:
/// then it waits for a glance. For a routine:
///
///     co_await SecondsOrTap(1.5f);
inline ConditionAwaiter SecondsOrTap(float seconds, float glance = 0.2f) {
    const double begin = FrameTime::Now(), end = begin + seconds, seen = begin + std::min(glance, seconds);
    return Until([=, isTapped = false]() mutable {
        isTapped |= Input::PointerWentDown();
        return FrameTime::Now() >= (isTapped ? seen : end);
    });
}
