#include "gameplay/ball/BallPhysics.h"

#include <cmath>

#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/GolfPlayer.h"

REGISTER(BallPhysics) {
    FIELDS(enableBallRotation);
}

void BallPhysics::OnStart() {
    player = GetInParents<GolfPlayer>();
}

void BallPhysics::ResolveCollision(const Vector3& velocity, const Vector3& normal, float dragCoeff) {
    constexpr float keptInASecond = 0.5f, gain = 2.5f;
    AngularVelocity = Vector3::Cross(velocity * std::pow(keptInASecond, FrameTime::Delta()), -normal) * (gain * dragCoeff);
}

void BallPhysics::OnFrame() {
    if (!enableBallRotation || player->BallRigidbody().Velocity() == Vector3::zero) return;
    if (player->Looks().IsGfxFreezedForSilentReconnection()) return;
    SceneObject& picture = *player->Looks().ballContainer;
    const Quaternion now = picture.Rotation();
    const Quaternion change = Quaternion{AngularVelocity.x, AngularVelocity.y, AngularVelocity.z, 0} * now;
    const float step = FrameTime::Delta();
    const Quaternion next{now.x + change.x * step, now.y + change.y * step, now.z + change.z * step, now.w + change.w * step};
    if (Quaternion::Dot(next, next) > 1e-7f) picture.SetRotation(next.Normalized());

    // A wild spin would only flicker.
    const float speed = AngularVelocity.Length();
    if (speed > 20)
        AngularVelocity *= 0.9f;
    else if (speed > 10)
        AngularVelocity *= 0.98f;
}
