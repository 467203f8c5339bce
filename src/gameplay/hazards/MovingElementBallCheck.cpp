#include "gameplay/hazards/MovingElementBallCheck.h"

#include <cmath>

#include "engine/math/Quaternion.h"
#include "engine/physics/Collider.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/BallRespawn.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/hazards/MovingObject.h"

namespace {

constexpr float slowest = 0.2f;
constexpr float patience = 1.5f;   // seconds; a turnstile could carry a ball round and round
constexpr float pushOut = 2.5f;    // units per second squared
constexpr float sideTime = 0.85f;  // seconds; then there may be a wall on that side, and the next one is tried
constexpr float lostAfter = 5;     // seconds; it is wedged in, and comes back to where it was hit

bool IsArea(const Collider& area) {
    return area.Object().tag == "MovingElementArea";
}
bool IsObstacle(const Collider& thing) {
    return thing.GetInParents<MovingObject>() || thing.GetInChildren<MovingObject>();
}

/// Out of an obstacle's way. What goes to and fro leaves a ball no room at its ends, where the kerb is: it gets out across the way.
Vector3 WayOut(const Collider& area, const Vector3& ball) {
    constexpr float longWay = 1.5f;  // times as long as wide
    const Vector3 off = (ball - area.Object().Position()).Flat();
    const auto* box = dynamic_cast<const BoxCollider*>(&area);
    if (!box || box->Size().x < longWay * box->Size().z) return off.Normalized();
    const Vector3 across = area.Object().Forward().Flat().Normalized();
    return Vector3::Dot(off, across) < 0 ? -across : across;
}

}  // namespace

REGISTER(MovingElementBallCheck) {}

void MovingElementBallCheck::OnStart() {
    playerRigidBody = Get<RigidBody>();
    player = GetInParents<GolfPlayer>(true);
}

void MovingElementBallCheck::OnTriggerEnter(Collider& area) {
    if (!IsArea(area) || !player) return;
    inTrigger = true;
    secondsInside = 0;
    lastSpeed = playerRigidBody->Velocity();
    player->SetIsInMovingObjArea(true);
}

void MovingElementBallCheck::OnTriggerStay(Collider& area) {
    if (!IsArea(area) || !player) return;
    inTrigger = true;
    player->SetIsInMovingObjArea(true);
    secondsInside += FrameTime::FixedStep();
    if (std::exchange(shot, player->ShotsCount()) != player->ShotsCount()) secondsInAll = 0;
    secondsInAll += FrameTime::FixedStep();
    if (secondsInAll > lostAfter) return player->Respawn().RespawnToLastShootPointDelayed(0);
    const bool isCaught = secondsInside > patience;
    const float sidesTried = isCaught ? std::floor((secondsInside - patience) / sideTime) : 0;
    const Vector3 out = Quaternion::AngleAxis(90 * sidesTried, Vector3::up) * WayOut(area, playerRigidBody->Position());
    if (isCaught) playerRigidBody->AddForce(out * pushOut, ForceMode::Acceleration);
    if (playerRigidBody->Velocity().Flat().Length() >= slowest) return;
    const Vector3 onwards = lastSpeed.Flat().Normalized();
    const Vector3 way = isCaught || onwards == Vector3::zero ? out : onwards;
    playerRigidBody->SetVelocity(way * slowest + Vector3::up * playerRigidBody->Velocity().y);
}

void MovingElementBallCheck::OnTriggerExit(Collider& area) {
    if (!IsArea(area) || !player) return;
    inTrigger = false;
    lastSpeed = playerRigidBody->Velocity();
    player->SetIsInMovingObjArea(false);
}

void MovingElementBallCheck::OnContactBegin(const Contact& contact) {
    if (!inTrigger || !IsObstacle(contact.other)) return;
    const Vector3 back = Vector3::Reflect(lastSpeed, contact.normal);
    if (lastSpeed.x > 0 || lastSpeed.z > 0) lastSpeed = back.Flat();
}

/// Down the slope of the obstacle that it leans on.
void MovingElementBallCheck::OnContactStay(const Contact& contact) {
    if (!inTrigger || !IsObstacle(contact.other)) return;
    const Vector3 down = -Vector3::Cross(Vector3::Cross(contact.normal, Vector3::up), contact.normal);
    if (down.x != 0 || down.z != 0) lastSpeed = down;
}
