#include "gameplay/ball/PlayerHoleMagnet.h"

#include <cmath>

#include "engine/objects/TypeInfo.h"
#include "gameplay/ball/ClubStatHandler.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/Hole.h"
#include "gameplay/state/GameConstants.h"

REGISTER(PlayerHoleMagnet) {}

void PlayerHoleMagnet::OnStart() {
    player = GetInParents<GolfPlayer>();
    body = Get<RigidBody>();
    MonoEventsEngine::Add(*this);
}

void PlayerHoleMagnet::OnDestroy() {
    MonoEventsEngine::Remove(*this);
}

void PlayerHoleMagnet::MonoFixedUpdate() {
    constexpr float squaredReach = 45;
    const Hole* hole = player->IsInHole ? nullptr : player->CupToReach();
    if (!hole) return;
    const Vector3 ball = body->Position(), cup = hole->GetHolePos();
    const GameConstantsSO& constants = player->Constants();
    if ((cup - ball).SquaredLength() > squaredReach || std::fabs(ball.y - cup.y) > constants.DeltaAltitude) return Release();

    const Vector3 way{cup.x - ball.x, 0, cup.z - ball.z};
    const float distance = way.Length();
    if (distance > constants.NoEscapeRadius)
        isAtRim = false;
    else if (!std::exchange(isAtRim, true))
        CrossRim(body->Velocity().Length());
    if (!Catch(distance, way.Normalized()) && !Pull(distance, way.Normalized())) Release();
}

void PlayerHoleMagnet::CrossRim(float speed) {
    const GameConstantsSO& constants = player->Constants();
    if (speed < constants.MaxMagnetAttractBallSpeed)
        body->SetVelocity(body->Velocity() * 0.5f);
    else
        body->AddForce(Vector3::up * constants.RepulsivePower, ForceMode::Impulse);
}

bool PlayerHoleMagnet::Catch(float distance, const Vector3& towardsCup) {
    constexpr float still = 0.1f;
    const GameConstantsSO& constants = player->Constants();
    if (distance > constants.InnerRadiusTiny) {
        isCaught = false;
    } else if (!isCaught && body->Velocity().Length() <= still) {
        body->SetVelocity({});
        isCaught = true;
    }
    if (!isCaught) return false;
    Magnetize();
    body->AddForce(towardsCup * (2 * constants.BaseMagnetInnerForce), ForceMode::Acceleration);
    return true;
}

bool PlayerHoleMagnet::Pull(float distance, const Vector3& towardsCup) {
    constexpr float slowest = 0.05f;
    const GameConstantsSO& constants = player->Constants();
    const float reach =
        constants.InnerRadius + player->PlayerClubStatHandler().AccuracyConfig.Value * constants.MagnetInnerRadiusIncrementPerLevel;
    const float speed = body->Velocity().Length();
    if (distance > reach || speed >= constants.MaxMagnetAttractBallSpeed || speed <= slowest) return false;
    Magnetize();
    if (Vector3::Angle(body->Velocity(), towardsCup) < static_cast<float>(constants.MaximumAllowedAngleInner))
        body->AddForce(towardsCup * constants.BaseMagnetInnerForce, ForceMode::Acceleration);
    return true;
}

void PlayerHoleMagnet::Magnetize() {
    if (!player->IsMagnetized()) player->SetIsMagnetized(true);
}

void PlayerHoleMagnet::Release() {
    if (player->IsMagnetized()) player->SetIsMagnetized(false);
    if (player->IsInForceTrigger()) player->SetIsInForceTrigger(false);
}
