#pragma once

#include "engine/device/Input.h"
#include "engine/objects/Routine.h"
#include "engine/time/Clocks.h"

/// A pause in which the player looks at something; he has seen it when he taps. For a routine:
///
///     co_await SecondsOrTap(1.5f);
inline ConditionAwaiter SecondsOrTap(float seconds) {
    const double end = FrameTime::Now() + seconds;
    return Until([end] { return FrameTime::Now() >= end || Input::PointerWentDown(); });
}
