#pragma once

#include "engine/canvas/RectPlace.h"

/// Slides something out to another place, and in again.
class UIElasticInAndOut final : public Component {
public:
    bool movementOut = false;  // a start moves out, else in
    bool outThenIn = false;    // comes back by itself
    Ref<RectPlace> transformToMove;
    Vector2 outPosition, startPosition;  // anchored
    float elasticAnimationTime = 0;      // seconds
    Event<> OnOutAnimationEndListeners;

    void StartAnimation();
    void StopAnimation();
    bool IsAnimating() const { return animating; }

    void OnDisable() override { animating = false; }

private:
    Routine MoveOut();
    Routine MoveIn();
    Routine Move(Vector2 from, Vector2 to);

    Vector2 initialPosition;
    bool animating = false, initialized = false;
};
