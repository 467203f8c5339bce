#pragma once

#include "engine/picture/FlatRenderer.h"
#include "gameplay/aim/ColorBands.h"

class FlatPen;

/// What the finger draws: a circle under it, and an arrow that leads from there into the ball. Lies right before the camera, over
/// everything on the course, and is put together when the camera has its final place: it never lags behind the finger.
class ShotCursor final : public FlatRenderer {
public:
    ColorBands bands;                            // over the shot's power
    Color outline{0, 0, 0, 0.4f};                // what makes it readable on snow
    float MinRandomSize = 1, MaxRandomSize = 1;  // pixels that it shakes by at the end of the way
    float ShowCursorAnimationTreshold = 0.05f;   // after a longer delay than that the circle flies into the ball

    /// One frame of a drag. `drag` is the finger's part of the way to full power.
    void UpdateSling(Vector2 touch, float drag, float power);
    /// Let go: no input until the shot is made.
    void OnShoot(float animationDelay);
    void EndShotAnimation();

    void OnFrame() override;
    void OnDisable() override;

protected:
    void Build(const Camera& eye) override;
    const char* UsualMaterial() const override { return "picture"; }

private:
    /// Looks the way that is aimed.
    void TurnCamera(Vector2 touch, Vector2 ball, float power);
    Routine ShotAnimation(float duration);
    void DrawArrow(FlatPen& pen, Vector2 from, Vector2 to, float unit) const;

    bool isShown = false, isReleasing = false;
    Vector2 finger;     // pixels
    float stretch = 0;  // 0..1: the finger's way
    float gone = 0;     // 0..1: how far the circle has flown into the ball
    float flow = 0;     // of the arrow's pattern
    RoutineHandle animation;
};
