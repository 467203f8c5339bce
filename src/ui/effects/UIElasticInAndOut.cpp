#include "ui/effects/UIElasticInAndOut.h"

#include "core/time/Easing.h"
#include "engine/time/Clocks.h"

namespace {
constexpr float restOutside = 0.2f;  // seconds
}

REGISTER(UIElasticInAndOut) {
    FIELDS(movementOut, outThenIn, transformToMove, outPosition, startPosition, elasticAnimationTime);
    METHODS(StartAnimation, StopAnimation);
}

void UIElasticInAndOut::StartAnimation() {
    if (!initialized) initialPosition = startPosition;
    initialized = true;
    if (animating || !transformToMove || !Object().IsActive()) return;
    animating = true;
    if (movementOut)
        Start(MoveOut());
    else
        Start(MoveIn());
}

void UIElasticInAndOut::StopAnimation() {
    if (!animating) return;
    StopAllRoutines();
    if (transformToMove) transformToMove->SetAnchoredPosition(initialPosition);
    animating = false;
}

Routine UIElasticInAndOut::MoveOut() {
    co_await Move(initialPosition, outPosition);
    animating = false;
    OnOutAnimationEndListeners.Raise();
    if (!outThenIn) co_return;
    co_await Seconds(restOutside);
    if (animating) co_return;  // somebody started it meanwhile
    animating = true;
    co_await MoveIn();
}

Routine UIElasticInAndOut::MoveIn() {
    co_await Move(outPosition, initialPosition);
    animating = false;
}

Routine UIElasticInAndOut::Move(Vector2 from, Vector2 to) {
    for (float time = 0; time <= elasticAnimationTime && elasticAnimationTime > 0; time += FrameTime::Delta()) {
        float part = Easing::EaseInOutSine(time, 0, 1, elasticAnimationTime);
        transformToMove->SetAnchoredPosition(from + (to - from) * part);
        co_await NextFrame();
    }
    transformToMove->SetAnchoredPosition(to);
}
