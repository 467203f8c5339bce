#include "matchview/camera/CameraGround.h"

#include "engine/objects/Layers.h"
#include "engine/physics/Physics.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/Hole.h"
#include "matchview/camera/CameraManager.h"

REGISTER(CameraGround) {
    FIELDS(clearance, highestLift, secondsUp, secondsDown);
}

float CameraGround::NeededLift() const {
    const CameraManager& manager = *CameraManager::Instance();
    const GolfPlayer* player = AimedBall::Player();
    if (!player || !player->CurrentHole()) return 0;
    // What is solid stands higher than its picture.
    const Vector3 level = player->BallRigidbody().Object().Position() - AimedBall::Place(*player);
    const Vector3 camera = manager.MainCamera->Object().Position() - Vector3::up * Object().LocalPosition().y + level;
    const Vector3 ball = manager.Follow->Object().Position() + level + Vector3::up * 0.5f;
    const std::uint32_t solid = Layers::Mask("Ground", "Environment");

    float lift = 0;
    const RayHit below =
        Physics::Raycast({camera + Vector3::up * highestLift, -Vector3::up}, highestLift + clearance, solid, Triggers::Ignore);
    if (below && below.collider->Object().tag != "Wood") lift = highestLift + clearance - below.distance;
    constexpr float step = 0.5f;
    for (; lift < highestLift; lift += step) {
        const Vector3 way = camera + Vector3::up * lift - ball;
        const RayHit between = Physics::Raycast({ball, way.Normalized()}, way.Length(), solid, Triggers::Ignore);
        if (!between || between.collider->Object().tag == "Wood") break;
    }
    return std::min(lift, highestLift);
}

void CameraGround::DoUpdate(float seconds, bool atOnce) {
    const float now = Object().LocalPosition().y, needed = NeededLift();
    constexpr float fastest = 40;
    if (atOnce) speed = 0;
    const float lift = atOnce ? needed : Scalar::SmoothDamp(now, needed, speed, needed > now ? secondsUp : secondsDown, fastest, seconds);
    Object().SetLocalPosition({0, lift, 0});
}
