#pragma once

#include "engine/objects/Component.h"

/// Opens the pages for developers: F1, or three quick taps at the left edge of the screen, halfway up.
class DebugDoor final : public Component {
public:
    /// In the world that is there, for as long as it lasts.
    static void Build();
    /// A cache that was in use when it was to be cleared goes at the next start.
    static constexpr const char* clearsCacheAtStart = "havetocleanbundlecache";

    void OnFrame() override;

private:
    static bool IsTapped();

    float charge = 0;  // of the taps; falls by 1 a second
};
