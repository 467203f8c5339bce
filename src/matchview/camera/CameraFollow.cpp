#include "engine/physics/RigidBody.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/GolfPlayer.h"
#include "matchview/camera/CameraManager.h"

REGISTER(CameraFollow) {
    Field("speedCoeff", &CameraFollow::speedCoeff);
    Field("speedLerpAcc", &CameraFollow::speedLerpAcc);
    Field("speedLerpDec", &CameraFollow::speedLerpDec);
    Field("Offset", &CameraFollow::Offset);
    Field("UseSpeedOffset", &CameraFollow::UseSpeedOffset);
    Field("CamSpeed", &CameraFollow::CamSpeed);
}

Vector3 CameraFollow::TargetPlace() const {
    // The ball's picture may only move later in this frame.
    const GolfPlayer* player = AimedBall::Player();
    const bool isBall = player && player->Looks().BallGfxTransform == Target;
    return (isBall ? AimedBall::Place(*player) : Target->Position()) + Offset;
}

void CameraFollow::DoUpdate(float seconds) {
    if (!Target || !CanMove) return;
    const Vector3 destination = TargetPlace();
    if (SnapInstantly || camSnapped) {
        Object().SetPosition(destination);
        SnapInstantly = false;
        speedOffset = {};
        return;
    }
    if (!UseSpeedOffset) return Object().SetPosition(Vector3::Lerp(Object().Position(), destination, CamSpeed * seconds));
    const Vector3 velocity = rb ? rb->Velocity() : Vector3{};
    const float speed = velocity.Length();
    speedOffset = Vector3::Lerp(speedOffset, velocity * -speedCoeff, (speed > prevSpeed ? speedLerpAcc : speedLerpDec) * seconds);
    prevSpeed = speed;
    Object().SetPosition(destination + speedOffset);
}
