#pragma once

#include "engine/canvas/RectPlace.h"
#include "engine/math/Curve.h"

/// Moves its target from an upper to a lower place and back.
class UIAnimateFloating final : public Component {
public:
    Curve curve = Curve::EaseInOut(0, 0, 1, 1);  // of one way, 0..1
    Ref<RectPlace> target;
    Vector2 upperPosition, lowerPosition;  // anchored
    bool loop = true, autoStart = true;
    float timeFromUpperToLower = 0.3f;

    void SetPositions(Vector2 upper, Vector2 lower);
    void StartAnimation();
    /// The target stays where it is.
    void StopAnimation();

    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Routine Float();
    bool animating = false, wasAnimating = false;
    RoutineHandle floating;
};
