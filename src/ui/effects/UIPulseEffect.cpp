#include "ui/effects/UIPulseEffect.h"

#include "core/time/Easing.h"
#include "engine/time/Clocks.h"

using KDT::Math::KDTEasing::EaseFunction;

REGISTER(UIPulseEffect) {
    FIELDS(scaleOffset, beatCount, autoStart, easingType, customAnimationCurve, timeToMaxSize, timeToReturnToInitialSize,
           timeToWaitBetweenBeats, timeToWait, thisRectTransform, initialScale, useRectTransform);
    METHODS(StartAnimation, StopAnimation);
}

void UIPulseEffect::SetValues(const Vector3& newScaleOffset, int newBeatCount, float newTimeToMaxSize, float newTimeToReturn,
                              float newTimeToWait, PulseEffectEasingTypes newEasingType) {
    scaleOffset = newScaleOffset;
    beatCount = newBeatCount;
    timeToMaxSize = newTimeToMaxSize;
    timeToReturnToInitialSize = newTimeToReturn;
    timeToWait = newTimeToWait;
    easingType = newEasingType;
}

void UIPulseEffect::OnStart() {
    if (autoStart) Begin();
}

void UIPulseEffect::StartAnimation() {
    if (thisRectTransform && thisRectTransform->Object().IsActive()) Begin();
}

void UIPulseEffect::Begin() {
    if (animating || scaleOffset == Vector3()) return;
    animating = true;
    beating = Start(Beat());
    if (!beating) animating = false;
}

void UIPulseEffect::StopAnimation() {
    SetScale(initialScale);
    beating.Stop();
    animating = false;
}

void UIPulseEffect::OnDisable() {
    if (animating) StopAnimation();
}

Routine UIPulseEffect::Beat() {
    for (;;) {
        for (int beat = 0; beat < beatCount; beat++) {
            const Vector3 finalScale = initialScale + scaleOffset;
            for (float time = 0; time <= timeToMaxSize; time += FrameTime::Delta()) {
                SetScale(EvaluateNewScale(time, initialScale, scaleOffset, timeToMaxSize));
                co_await NextFrame();
            }
            SetScale(finalScale);
            for (float time = 0; time <= timeToReturnToInitialSize; time += FrameTime::Delta()) {
                SetScale(EvaluateNewScale(time, finalScale, scaleOffset * -1.0f, timeToReturnToInitialSize));
                co_await NextFrame();
            }
            SetScale(initialScale);
            co_await Seconds(timeToWaitBetweenBeats);
        }
        co_await Seconds(timeToWait);
    }
}

Vector3 UIPulseEffect::EvaluateNewScale(float t, const Vector3& start, const Vector3& offset, float d) const {
    if (d <= 0) return start + offset;
    EaseFunction ease = Easing::EaseNone;
    switch (easingType) {
        case PulseEffectEasingTypes::Custom: return start + offset * std::clamp(customAnimationCurve.At(t / d), -1.0f, 2.0f);
        case PulseEffectEasingTypes::Quad: ease = Easing::EaseInQuad; break;
        case PulseEffectEasingTypes::Cubic: ease = Easing::EaseInCubic; break;
        case PulseEffectEasingTypes::Quartic: ease = Easing::EaseInQuart; break;
        case PulseEffectEasingTypes::Quintic: ease = Easing::EaseInQuint; break;
        default: break;
    }
    return start + offset * ease(t, 0, 1, d);
}

SceneObject* UIPulseEffect::Target() const {
    if (!useRectTransform) return &Object();
    return thisRectTransform ? &thisRectTransform->Object() : nullptr;
}

void UIPulseEffect::SetScale(const Vector3& scale) {
    if (SceneObject* target = Target()) target->SetLocalScale(scale);
}
