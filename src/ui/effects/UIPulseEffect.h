#pragma once

#include "engine/canvas/RectPlace.h"
#include "engine/math/Curve.h"

enum class PulseEffectEasingTypes { Custom, Linear, Quad, Cubic, Quartic, Quintic };
VALUE_NAMES(PulseEffectEasingTypes, Custom, Linear, Quad, Cubic, Quartic, Quintic)

/// Lets something beat like a heart: a series of beats, a rest, and again.
class UIPulseEffect final : public Component {
public:
    Vector3 scaleOffset;  // added at the peak of a beat
    int beatCount = 0;    // in a series
    bool autoStart = false;
    PulseEffectEasingTypes easingType = PulseEffectEasingTypes::Custom;
    Curve customAnimationCurve;
    float timeToMaxSize = 0, timeToReturnToInitialSize = 0;  // seconds, like the next ones
    float timeToWaitBetweenBeats = 0, timeToWait = 0;        // after a beat, and after a series
    Ref<RectPlace> thisRectTransform;                        // what beats
    Vector3 initialScale{1, 1, 1};
    bool useRectTransform = true;  // false: this object itself beats

    void SetValues(const Vector3& scaleOffset, int beatCount, float timeToMaxSize, float timeToReturnToInitialSize, float timeToWait,
                   PulseEffectEasingTypes easingType);
    void StartAnimation();
    void StopAnimation();

    /// Where the scale is after t of d seconds on its way from `start` to `start + offset`.
    Vector3 EvaluateNewScale(float t, const Vector3& start, const Vector3& offset, float d) const;

    void OnStart() override;
    void OnDisable() override;

private:
    Routine Beat();
    void Begin();
    SceneObject* Target() const;
    void SetScale(const Vector3& scale);

    bool animating = false;
    RoutineHandle beating;
};
