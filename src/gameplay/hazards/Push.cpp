#include "gameplay/hazards/Push.h"

#include <cmath>

#include "engine/objects/SceneObject.h"
#include "gameplay/hazards/ForceZones.h"

Vector3 OrientedForce(const SceneObject& zone, const Vector3& force) {
    return zone.ToWorldDirection(force);
}

void LimitSpeed(RigidBody& ball, const ForcePush& push) {
    const Vector3 velocity = ball.Velocity();
    const float speed = velocity.Length();
    if (speed <= push.MaxVelocity) return;
    ball.AddForce(velocity.Normalized() * (std::pow(speed, push.FrictionExponent) * push.ReductionVelocity), push.ForceMode);
}
