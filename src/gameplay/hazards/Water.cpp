#include "gameplay/hazards/Water.h"

#include <cmath>

#include "engine/objects/Layers.h"
#include "engine/physics/Collider.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/BallRespawn.h"
#include "gameplay/ball/BallSounds.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/hazards/Push.h"

namespace {

constexpr float nearFlag = 1;           // there a pond leaves balls alone
constexpr float steepestSkip = 0.471f;  // sine of the angle to the water
constexpr float slowestFall = 0.1f;     // that still skips
constexpr float slowWave = 10, fastWave = 17;
constexpr float trailSeconds = 1.34f;
constexpr float othersVolume = 0.5f;
constexpr Vector3 waterBelowBall{0, -0.3f, 0};
constexpr float loudestKick = 7;

/// Null for all that isn't a ball.
GolfPlayer* PlayerOf(const Collider& ball) {
    const auto balls = Layers::Find("Balls");
    return balls && ball.Object().layer == *balls ? GolfPlayer::Of(ball) : nullptr;
}

bool IsMoving(const GolfPlayer& player) {
    return player.BallRigidbody().Velocity() != Vector3::zero;
}

}  // namespace

REGISTER(PondWaterBounce) {}
REGISTER(PondGroundEffect) {
    FIELDS(Data, triggerType);
}
REGISTER(RespawnTrigger) {}
REGISTER(AddImpulseOnCollision) {
    FIELDS(forceValue, soundName);
}

void PondWaterBounce::OnTriggerEnter(Collider& ball) {
    GolfPlayer* player = PlayerOf(ball);
    if (!player || player->GetFlagDistance() < nearFlag) return;
    player->Ground().IsOnPond = true;
    const Vector3 velocity = player->BallRigidbody().Velocity();
    if (std::fabs(velocity.Normalized().y) < steepestSkip && std::fabs(velocity.y) > slowestFall)
        Skip(*player);
    else if (!player->Ground().IsOnGround)
        Sink(*player);
    player->OnPondBounce();
}

void PondWaterBounce::OnTriggerStay(Collider& ball) {
    GolfPlayer* player = PlayerOf(ball);
    if (player && !player->Ground().IsOnPond) OnTriggerEnter(ball);
}

void PondWaterBounce::OnTriggerExit(Collider& ball) {
    GolfPlayer* player = PlayerOf(ball);
    if (!player) return;
    player->Looks().HideWaterTrail();
    player->Ground().IsOnPond = false;
}

/// Some speed goes into the water, and the ball is lifted off it.
void PondWaterBounce::Skip(GolfPlayer& player) const {
    RigidBody& body = player.BallRigidbody();
    const Vector3 velocity = body.Velocity();
    const float speed = velocity.Length();
    BallEffect(player, speed < slowWave ? "Fx_PondWave_low" : speed < fastWave ? "Fx_PondWave_mid" : "Fx_PondWave_high", waterBelowBall);
    const Vector3 off{velocity.x, -0.5f * velocity.y, velocity.z};
    body.SetVelocity(off);
    body.AddForce({-0.27f * off.x, 0.1f * off.Length() + 2.14f * std::fabs(off.y), -0.27f * off.z}, ForceMode::Impulse);
    BallSound(player, "bounce_water", 0, 1, othersVolume);
    player.Ground().recentlyWaterBounced = true;
}

void PondWaterBounce::Sink(GolfPlayer& player) const {
    if (IsMoving(player)) {
        BallEffect(player, "Fx_PondWave_high", waterBelowBall);
        player.Looks().ShowWaterTrail(trailSeconds);
        BallSound(player, "ball_water", 0, 1, othersVolume);
    }
    player.Ground().SetPondWaterDrag();
}

void PondGroundEffect::Push(Collider& ball) const {
    GolfPlayer* player = GolfPlayer::Of(ball);
    if (!player || !player->Ground().recentlyWaterBounced || !Data || !Data->ContinuousForce) return;
    RigidBody& body = player->BallRigidbody();
    const Vector3 velocity = body.Velocity();
    constexpr float lyingStill = 0.01f;
    if (std::fabs(velocity.y) < lyingStill) return player->SetIsInForceTrigger(false);
    if (triggerType == ForceTriggerType::wind) player->SetIsInForceTrigger(true);
    body.AddForce(velocity + Vector3::up * Data->Force.y + velocity.Normalized() * Data->Force.z, Data->ForceMode);
    LimitSpeed(body, *Data);
}

void PondGroundEffect::OnTriggerExit(Collider& ball) {
    GolfPlayer* player = GolfPlayer::Of(ball);
    if (player && triggerType == ForceTriggerType::wind) player->SetIsInForceTrigger(false);
}

void RespawnTrigger::OnTriggerEnter(Collider& ball) {
    if (GolfPlayer* player = GolfPlayer::Of(ball)) player->Respawn().RespawnToLastShootPointDelayed(0);
}

void AddImpulseOnCollision::OnContactBegin(const Contact& contact) {
    const GolfPlayer* player = GolfPlayer::Of(contact.other);
    if (!player) return;
    const float volume = Scalar::Clamp01(player->BallRigidbody().Velocity().Length() / loudestKick);
    player->BallRigidbody().AddForce(-contact.normal * forceValue, ForceMode::Impulse);
    if (Object().tag != "Ice") BallSound(*player, soundName, 0, volume, volume);
}
