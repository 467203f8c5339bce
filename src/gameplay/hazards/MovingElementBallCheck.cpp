#include "gameplay/hazards/MovingElementBallCheck.h"

#include "engine/physics/Collider.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/hazards/MovingObject.h"

namespace {

constexpr float slowest = 0.2f;
constexpr float patience = 1.5f;  // seconds; a turnstile could carry a ball round and round
constexpr float pushOut = 2.5f;   // units per second squared

bool IsArea(const Collider& area) {
    return area.Object().tag == "MovingElementArea";
}
bool IsObstacle(const Collider& thing) {
    return thing.GetInParents<MovingObject>() || thing.GetInChildren<MovingObject>();
}

Vector3 Flat(const Vector3& v) {
    return {v.x, 0, v.z};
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
    const Vector3 out = Flat(playerRigidBody->Position() - area.Object().Position()).Normalized();
    const bool isCaught = secondsInside > patience;
    if (isCaught) playerRigidBody->AddForce(out * pushOut, ForceMode::Acceleration);
    if (Flat(playerRigidBody->Velocity()).Length() >= slowest) return;
    const Vector3 onwards = Flat(lastSpeed).Normalized();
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
    if (lastSpeed.x > 0 || lastSpeed.z > 0) lastSpeed = {back.x, 0, back.z};
}

/// Down the slope of the obstacle that it leans on.
void MovingElementBallCheck::OnContactStay(const Contact& contact) {
    if (!inTrigger || !IsObstacle(contact.other)) return;
    const Vector3 down = -Vector3::Cross(Vector3::Cross(contact.normal, Vector3::up), contact.normal);
    if (down.x != 0 || down.z != 0) lastSpeed = down;
}
