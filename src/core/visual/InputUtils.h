#pragma once

#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/objects/Asset.h"

/// The size of the screen in the hand: what a finger's way on it means.
class InputUtils {
public:
    static float Dpi();
    static float Oodpi();         // inches of one pixel
    static float Ratio();         // height by width
    static float ScreenInches();  // its diagonal

    /// The diagonal that ways on the screen are compared with.
    static float BaseScreenInches();
    static void SetBaseScreenInches(float inches);
    static float ScreenToUnits() { return Oodpi() * BaseScreenInches() / ScreenInches(); }
    static float UnitsToScreen() { return ScreenInches() / BaseScreenInches() * Dpi(); }
};

/// A curve that something moves along at its own speed.
struct AnimationData {
    ::Curve Curve;
    float Speed = 1;
    bool IsInterruptable = false;

    /// Moves the cursor (0..1) on and gives the value there.
    static float Animate(const AnimationData& data, float& cursor, float seconds);
};

/// The colours of the slot of a timed box.
class BoxItemData final : public Asset {
public:
    Color BgColorLock, BgColorOpening, BgColorReady;
    Color tfShadowColorWaitingTimer, tfColorWaitingTimerWithSpeedUp, tfShadowColorWaitingTimerWithSpeedUp;
};
