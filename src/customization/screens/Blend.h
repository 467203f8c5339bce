#pragma once

#include <functional>

#include "engine/objects/Routine.h"
#include "engine/time/Clocks.h"

namespace Blend {

/// Calls the step in each frame with the part that is over, 0 to 1; the last time with exactly 1.
inline Routine Over(float seconds, std::function<void(float part)> step) {
    for (float time = 0; time < seconds; time += FrameTime::Delta()) {
        step(time / seconds);
        co_await NextFrame();
    }
    step(1);
}

}  // namespace Blend
