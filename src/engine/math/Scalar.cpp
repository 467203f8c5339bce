#include "engine/math/Scalar.h"

namespace Scalar {

// A critically damped spring, with the exponential decay replaced by a fraction that stays stable at any frame length.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed, float deltaTime) {
    if (deltaTime <= 0) return current;
    smoothTime = std::max(0.0001f, smoothTime);
    float omega = 2 / smoothTime;
    float x = omega * deltaTime;
    float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);

    float furthest = maxSpeed * smoothTime;
    float offset = std::clamp(current - target, -furthest, furthest);
    float heldTarget = current - offset;
    float change = (velocity + omega * offset) * deltaTime;
    velocity = (velocity - omega * change) * decay;
    float next = heldTarget + (offset + change) * decay;

    bool passed = (target > current) == (next > target);
    if (!passed) return next;
    velocity = 0;
    return target;
}

}  // namespace Scalar
