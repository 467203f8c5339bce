#pragma once

#include "engine/math/Vector.h"
#include "engine/objects/Event.h"

/// The surface that the game draws on, in pixels. Also there without a window, so that layout works in tests.
class Screen {
public:
    static int Width();
    static int Height();
    static Vector2 Size() { return {static_cast<float>(Width()), static_cast<float>(Height())}; }
    static float Dpi();

    /// Told by the window; a headless run or a test chooses its own.
    static void SetSize(int width, int height);
    static void SetDpi(float dotsPerInch);

    /// After the size has changed.
    static Event<>& Resized();
};
