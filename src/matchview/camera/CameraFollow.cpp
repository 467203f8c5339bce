#include "engine/objects/Layers.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/GolfPlayer.h"
#include "matchview/camera/CameraManager.h"

REGISTER(CameraFollow) {
    FIELDS(speedCoeff, speedLerpAcc, speedLerpDec, Offset, UseSpeedOffset, CamSpeed);
}

Vector3 CameraFollow::TargetPlace() const {
    // The ball's picture may only move later in this frame.
    const GolfPlayer* player = AimedBall::Player();
    const bool isBall = player && player->Looks().BallGfxTransform == Target;
    return (isBall ? AimedBall::Place(*player) : Target->Position()) + Offset;
}

/// A ball that falls off the world isn't followed down.
Vector3 CameraFollow::AboveGround(Vector3 place) {
    if (!rb) return place;
    constexpr float deepest = 12, margin = 0.5f;
    const Vector3 body = rb->Object().Position();
    const RayHit ground = Physics::Raycast({body, -Vector3::up}, deepest, Layers::Mask("Ground", "Environment"), Triggers::Ignore);
    if (ground) lowest = place.y - ground.distance - margin;
    place.y = std::max(place.y, lowest);
    return place;
}

void CameraFollow::DoUpdate(float seconds) {
    if (!Target || !CanMove) return;
    const Vector3 destination = AboveGround(TargetPlace());
    // What is seen to move counts: its body may be a step ahead.
    const Vector3 velocity = seconds > 0 ? (destination - std::exchange(lastDestination, destination)) / seconds : Vector3{};
    const float speed = velocity.Length();
    constexpr float fastest = 300;  // it didn't move, it was put somewhere else
    if (SnapInstantly || camSnapped || speed > fastest) {
        Object().SetPosition(destination);
        SnapInstantly = staysBehind = false;
        speedOffset = gliding = {};
        prevSpeed = 0;
        return;
    }
    const Vector3 before = Object().Position();
    if (staysBehind) {
        constexpr float braking = 6;
        gliding = Vector3::Lerp(gliding, {}, braking * seconds);
        return Object().SetPosition(before + gliding * seconds);
    }
    if (UseSpeedOffset) {
        speedOffset = Vector3::Lerp(speedOffset, velocity * -speedCoeff, (speed > prevSpeed ? speedLerpAcc : speedLerpDec) * seconds);
        prevSpeed = speed;
        Object().SetPosition(destination + speedOffset);
    } else {
        Object().SetPosition(Vector3::Lerp(before, destination, CamSpeed * seconds));
    }
    if (seconds > 0) gliding = (Object().Position() - before) / seconds;
}
