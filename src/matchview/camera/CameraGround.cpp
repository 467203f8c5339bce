#include "matchview/camera/CameraGround.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Layers.h"
#include "engine/physics/Physics.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/Hole.h"
#include "matchview/camera/CameraManager.h"

REGISTER(CameraGround) {
    FIELDS(clearance, highestLift, lowestBall, secondsUp, secondsDown);
}

float CameraGround::NeededLift() const {
    const CameraManager& manager = *CameraManager::Instance();
    const GolfPlayer* player = AimedBall::Player();
    if (!player || !player->CurrentHole()) return 0;
    // What is solid stands higher than its picture.
    const Vector3 level = player->BallRigidbody().Object().Position() - AimedBall::Place(*player);
    const Vector3 camera = manager.MainCamera->Object().Position() - Vector3::up * lift + level;
    const Vector3 ball = manager.Follow->Object().Position() + level + Vector3::up * 0.5f;
    const std::uint32_t solid = Layers::Mask("Ground", "Environment");

    float needed = 0;
    const RayHit below =
        Physics::Raycast({camera + Vector3::up * highestLift, -Vector3::up}, highestLift + clearance, solid, Triggers::Ignore);
    if (below && below.collider->Object().tag != "Wood") needed = highestLift + clearance - below.distance;
    constexpr float step = 0.5f;
    for (; needed < highestLift; needed += step) {
        const Vector3 way = camera + Vector3::up * needed - ball;
        const RayHit between = Physics::Raycast({ball, way.Normalized()}, way.Length(), solid, Triggers::Ignore);
        if (!between || between.collider->Object().tag == "Wood") break;
    }
    return std::min(needed, highestLift);
}

/// From above the ball would sink out of the picture: then the camera looks down after it, and the finger has room below it.
float CameraGround::Tilt() const {
    const SceneObject& camera = CameraManager::Instance()->MainCamera->Object();
    const Vector3 eye = camera.LocalPosition();
    const auto belowMiddle = [&](float height) {
        return std::atan2(height, -eye.z) / Scalar::degreesToRadians - camera.LocalEulerAngles().x;
    };
    return std::max(0.0f, belowMiddle(eye.y + lift) - std::max(lowestBall, belowMiddle(eye.y)));
}

void CameraGround::DoUpdate(float seconds, bool atOnce) {
    const float needed = NeededLift();
    constexpr float fastest = 40;
    if (atOnce) speed = 0;
    lift = atOnce ? needed : Scalar::SmoothDamp(lift, needed, speed, needed > lift ? secondsUp : secondsDown, fastest, seconds);
    const Vector3 eye = CameraManager::Instance()->MainCamera->Object().LocalPosition();
    const Quaternion tilt = Quaternion::Euler(Tilt(), 0, 0);
    Object().SetLocalRotation(tilt);
    Object().SetLocalPosition(eye + Vector3::up * lift - tilt * eye);  // turns the camera where it is
}
