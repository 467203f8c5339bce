#pragma once

#include <algorithm>

#include "engine/time/Clocks.h"

/// The part of a movement that is over, 0 in the first frame and 1 in the last:
///
///     for (Progress fade(0.2f); fade.Next(); co_await NextFrame()) group->SetAlpha(1 - fade.part);
class Progress {
public:
    explicit Progress(float seconds) : seconds(seconds) {}

    float part = 0;

    bool Next() {
        if (part >= 1) return false;
        part = hasBegun ? std::min(part + FrameTime::Delta() / seconds, 1.0f) : 0;
        return hasBegun = true;
    }

private:
    float seconds;
    bool hasBegun = false;
};
