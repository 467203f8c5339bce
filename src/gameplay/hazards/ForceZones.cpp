#include "gameplay/hazards/ForceZones.h"

#include <algorithm>
#include <cmath>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "engine/data/Log.h"
#include "engine/physics/Physics.h"
#include "engine/picture/ParticleSystem.h"
#include "gameplay/ball/BallRespawn.h"
#include "gameplay/ball/BallSounds.h"
#include "gameplay/ball/ClubStatHandler.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/hazards/Push.h"

REGISTER(ForceField) {
    FIELDS(forceFieldMode, layerMask, force, radius, disactivationDistance, considerPositionY);
}
REGISTER(ForceTriggerData) {
    FIELDS(ForceMode, Force, MaxVelocity, ReductionVelocity, FrictionExponent, ContinuousForce);
}
REGISTER(ForceTrigger) {
    FIELDS(Data, triggerType);
}
REGISTER(ForceGeyserData) {
    FIELDS(ForceMode, Force, MaxVelocity, ReductionVelocity, FrictionExponent, ContinuousForce, ForceCurve, fxTimeLoop, ApplyForceDelay,
           ApplyForceLevel, EnableEffectLevel1, EnableEffectLevel2, maxTimeForEffect2, EnableMinForce, MinShotForce, MaxShotForceClub1,
           MaxShotForceClub2);
}
REGISTER(ForceGeyser, MovingObject) {
    FIELDS(Data, syncronizedEffectsPre, syncronizedEffects);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// Field

void ForceField::OnStart() {
    constexpr float usualRadius = 0.32f;
    radius = ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue("luckyShotMagnetRadius", usualRadius);
    MonoEventsEngine::Add(*this);
}
void ForceField::OnDestroy() {
    MonoEventsEngine::Remove(*this);
}

void ForceField::MonoFixedUpdate() {
    for (Collider* collider : Physics::OverlapSphere(Object().Position(), radius, layerMask)) {
        RigidBody* body = collider->Body();
        if (!body) continue;
        Vector3 way = Object().Position() - body->Position();
        if (forceFieldMode == ForceFieldMode::Repulsive) way = -way;
        const Vector3 measured = considerPositionY ? way : way.Flat();
        if (measured.Length() < disactivationDistance) return;  // one is there: the others are left alone
        body->AddForce(way.Normalized() * force);
    }
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// Wind and currents

void ForceTrigger::OnTriggerEnter(Collider& ball) {
    GolfPlayer* player = GolfPlayer::Of(ball);
    if (!player || !Data || Data->ContinuousForce) return;
    if (triggerType == ForceTriggerType::water) player->SetIsInForceTrigger(false);
    const Vector3 push = player->BallRigidbody().Velocity() + OrientedForce(Object(), Data->Force);
    player->BallRigidbody().AddForce(push + Data->Force * push.Length(), Data->ForceMode);
    LimitSpeed(player->BallRigidbody(), *Data);
}

void ForceTrigger::OnTriggerStay(Collider& ball) {
    GolfPlayer* player = GolfPlayer::Of(ball);
    if (!player || !Data || !Data->ContinuousForce) return;
    if (triggerType == ForceTriggerType::water) player->SetIsInForceTrigger(true);
    player->BallRigidbody().AddForce(player->BallRigidbody().Velocity() + OrientedForce(Object(), Data->Force), Data->ForceMode);
    LimitSpeed(player->BallRigidbody(), *Data);
}

void ForceTrigger::OnTriggerExit(Collider& ball) {
    GolfPlayer* player = GolfPlayer::Of(ball);
    if (player && triggerType == ForceTriggerType::water) player->SetIsInForceTrigger(false);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// Geyser

void ForceGeyser::Move(float matchSeconds) {
    if (!Data || Data->fxTimeLoop <= 0) return;
    const float cursor = std::fmod(Data->ApplyForceDelay + matchSeconds, Data->fxTimeLoop) / Data->fxTimeLoop;
    MonkeyData.AnimationCursor = cursor;
    MonkeyData.Direction = true;
    curvevalue = Data->ForceCurve.At(cursor);
    ShowStrength(cursor);
}

void ForceGeyser::ShowStrength(float cursor) {
    const auto show = [](const std::vector<Ref<ParticleSystem>>& effects, bool on, bool& isOn) {
        if (on == isOn) return;
        isOn = on;
        for (const Ref<ParticleSystem>& effect : effects)
            if (effect) on ? effect->Play() : effect->Stop();
    };
    const bool isWarning = curvevalue > Data->EnableEffectLevel1 && !IsErupting();
    show(syncronizedEffectsPre, isWarning && (isPlayng1 || cursor < Data->maxTimeForEffect2), isPlayng1);
    show(syncronizedEffects, curvevalue > Data->EnableEffectLevel2, isPlayng2);
}

void ForceGeyser::OnTriggerEnter(Collider& ball) {
    isJustEntered = true;
    GolfPlayer* player = GolfPlayer::Of(ball);
    if (player && Data && IsErupting() && !Data->ContinuousForce) ApplyForce(*player);
}

/// A ball that waits on it goes up with the next eruption.
void ForceGeyser::OnTriggerStay(Collider& ball) {
    GolfPlayer* player = GolfPlayer::Of(ball);
    if (!player || !Data || !IsErupting()) return;
    if (!Data->ContinuousForce) return ApplyForce(*player);
    player->SetIsInForceTrigger(true);
    player->BallRigidbody().AddForce(player->BallRigidbody().Velocity() + OrientedForce(Object(), Data->Force) * curvevalue,
                                     Data->ForceMode);
    LimitSpeed(player->BallRigidbody(), *Data);
}

void ForceGeyser::OnTriggerExit(Collider& ball) {
    GolfPlayer* player = GolfPlayer::Of(ball);
    if (!player) return;
    player->SetIsInForceTrigger(false);
    std::erase_if(thrown, [&](const Ref<GolfPlayer>& each) { return !each || each == player; });
}

void ForceGeyser::ApplyForce(GolfPlayer& ball) {
    const bool hadItsPush = std::ranges::any_of(thrown, [&](const Ref<GolfPlayer>& each) { return each == &ball; });
    if (ball.Respawn().IsRespawning() || ball.IsInForceTrigger() || hadItsPush) return;
    ball.SetIsInForceTrigger(true);
    thrown.emplace_back(&ball);
    const Vector3 forward = Data->EnableMinForce ? ForwardPush(ball) : ball.BallRigidbody().Velocity();
    ball.BallRigidbody().AddForce(Data->Force + forward, Data->ForceMode);
    if (isJustEntered && ball.IsPlayer()) BallSound(ball, "ball_geyser", 0.1f, 0.3f);
    isJustEntered = false;
    LimitSpeed(ball.BallRigidbody(), *Data);
}

Vector3 ForceGeyser::ForwardPush(const GolfPlayer& ball) const {
    constexpr float strongestClub = 4;
    const Vector3 along = ball.BallRigidbody().Velocity().Flat();
    const float part = Scalar::InverseLerp(0, ball.GetInitialVelocity(1, Vector3::forward).Length(), along.Length());
    const float club = static_cast<float>(ball.PlayerClubStatHandler().CurrentClubStatsPower);
    const float most = Scalar::Lerp(Data->MaxShotForceClub1, Data->MaxShotForceClub2, Scalar::InverseLerp(0, strongestClub, club));
    // One that waited is thrown on, or it would come down on the spring again and again.
    constexpr float lyingStill = 0.3f;
    const Vector3 way = along.Length() > lyingStill ? along.Normalized() : Object().Forward();
    return way * Scalar::Lerp(Data->MinShotForce, most, part);
}
