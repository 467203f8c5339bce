#include "ui/effects/UIAnimateFloating.h"

#include "engine/time/Clocks.h"

REGISTER(UIAnimateFloating) {
    FIELDS(curve, target, upperPosition, lowerPosition, loop, autoStart, timeFromUpperToLower);
}

void UIAnimateFloating::SetPositions(Vector2 upper, Vector2 lower) {
    upperPosition = upper;
    lowerPosition = lower;
}

void UIAnimateFloating::StartAnimation() {
    if (animating || !target || !target->Object().IsActive()) return;
    animating = true;
    floating = Start(Float());
    if (!floating) animating = false;  // this object itself is switched off
}

void UIAnimateFloating::StopAnimation() {
    if (animating) floating.Stop();
    animating = false;
}

Routine UIAnimateFloating::Float() {
    const float way = timeFromUpperToLower;
    do {
        for (float time = 0; time <= way && target; time += FrameTime::Delta()) {
            float part = Scalar::Clamp01(way > 0 ? curve.At(time / way) : 1);
            target->SetAnchoredPosition(upperPosition + (lowerPosition - upperPosition) * part);
            co_await NextFrame();
        }
        for (float time = 0; time <= way && target; time += FrameTime::Delta()) {
            float part = way > 0 ? curve.At(time / way) : 1;
            target->SetAnchoredPosition(lowerPosition + (upperPosition - lowerPosition) * part);
            co_await NextFrame();
        }
        if (target) target->SetAnchoredPosition(upperPosition);
    } while (loop && target);
    animating = false;
}

void UIAnimateFloating::OnStart() {
    if (autoStart) StartAnimation();
}
void UIAnimateFloating::OnEnable() {
    if (std::exchange(wasAnimating, false)) StartAnimation();
}
void UIAnimateFloating::OnDisable() {
    wasAnimating = animating;
    StopAnimation();
}
