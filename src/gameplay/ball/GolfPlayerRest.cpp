// How a ball comes to rest, and how the balls of others replay what their own client tells.

#include "core/scene/MonoEventsEngine.h"
#include "engine/physics/Physics.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/BallMessages.h"
#include "gameplay/ball/BallPhysics.h"
#include "gameplay/ball/BallRespawn.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/CourseLayers.h"
#include "gameplay/state/GameConstants.h"
#include "gameplay/state/RoomsAbove.h"
#include "net/GameStatus.h"
#include "ui/states/AppStateManager.h"

namespace {

constexpr float flat = 0.01f;  // degrees
constexpr float slowestOnFlat = 0.45f, slowestOnSlope = 0.1f;
constexpr float longestCreeping = 1;  // seconds
constexpr float gentleSlope = 3;      // degrees
constexpr float slowOnSlope = 1.3f;   // units a second: slower balls sink into the turf,
constexpr float gripOfTurf = 0.9f;    // ... which slows them by so much a second

}  // namespace

bool GolfPlayer::IsMoving() const {
    if (ballRigidbody->IsKinematic()) return false;
    const bool mayRollOn = Ground().SlopeAngle > flat && !Ground().Kind().IsDeep();  // there it would creep for seconds
    return ballRigidbody->Velocity().Length() >= (mayRollOn ? slowestOnSlope : slowestOnFlat);
}

/// Without it balls would slide down some slopes for ten seconds, neither faster nor slower.
void GolfPlayer::GripSlowBall() {
    const Vector3 velocity = ballRigidbody->Velocity();
    const bool slides = Ground().IsOnGround && Ground().SlopeAngle > gentleSlope && !Ground().Kind().IsSlippery() && !IsHeldByGround();
    if (slides && velocity.Length() < slowOnSlope) ballRigidbody->AddForce(-velocity.Normalized() * gripOfTurf, ForceMode::Acceleration);
}

void GolfPlayer::StopWhenSlow() {
    const float step = FrameTime::FixedStep();
    secondsSinceShot += step;
    GripSlowBall();
    if (!IsPlayerOrBot() || ballRigidbody->IsKinematic() || respawn->IsRespawning()) return;
    if (ballRigidbody->useGravity && Ground().IsOnGround && !IsMoving()) StopMoving(false, true, false);

    // One that creeps down a gentle slope, or hangs on an edge without ground below it, rests as well.
    const bool creeps = ballRigidbody->Velocity().Length() < slowestOnFlat && !IsHeldByGround();
    secondsOfCreeping = creeps ? secondsOfCreeping + step : 0;
    if (secondsOfCreeping < longestCreeping) return;
    secondsOfCreeping = 0;
    StopMoving(true, false, false);
}

void GolfPlayer::StopMoving(bool forceStop, bool forceGround, bool immediately) {
    const bool rollsOn = Ground().SlopeAngle > Constants().MaxSlopeForRolling && !respawn->IsRespawning() && !Ground().Kind().IsDeep();
    if (!forceStop && (rollsOn || IsHeldByGround())) return;

    if (forceGround && IsPlayer()) {
        const RayHit ground = Physics::SphereCast({ballRigidbody->Position(), -Vector3::up}, ballRadius, ballRadius, CourseLayers::Ground(),
                                                  Triggers::Ignore);
        if (ground) ballRigidbody->SetPosition(ground.point + ground.normal * ballRadius);
    }
    const bool wasInPlay = ballRigidbody->useGravity;
    const bool send = IsPlayerOrBot() && wasInPlay && !isMagnetized && !isInForceTrigger && !IsInHole;
    ballRigidbody->SetVelocity({});
    ballRigidbody->useGravity = false;
    ballRigidbody->SetKinematic(true);
    Spin().AngularVelocity = {};
    if (!Object().IsActive()) return;
    if (immediately)
        StopMovingAction(send);
    else
        Start(StopAfterStep(send));
}

/// The server hears where the ball has settled.
Routine GolfPlayer::StopAfterStep(bool send) {
    co_await NextFixedStep();
    StopMovingAction(send);
}

void GolfPlayer::StopMovingAction(bool send) {
    if (send) BallMessages::StopMoving(id, ballRigidbody->Position());
    Stopped.Raise();
    if (IsPlayer() && AppStateManager::HasBeenInitalized()) {
        const AppStateManager& states = *AppStateManager::Instance();
        if (!states.IsInMinorState("Aiming") && !states.IsInMinorState("waitingCountdown")) AppStateManager::ChangeMinor("CanShoot");
    }
    if (shotsCount > 0 && IsInShootoutHole()) OnShootoutCompleted();
}

void GolfPlayer::MoveInstantly(const Vector3& position, bool forceStop, bool stop) {
    Looks().DisableTrail();
    ballRigidbody->SetPosition(position);
    if (stop) StopMoving(forceStop, true, false);
}

void GolfPlayer::OnShootFromNetwork(const Vector3& velocity, const Vector3& position) {
    shotsCount++;
    totalShotsCount++;
    if (!IsPlaying) return;
    Ground().UpdateTriggerDetectionCycle();
    ballRigidbody->SetPosition(position);
    secondsSinceShot = 0;
    Ground().ShowShot(velocity.Length() / PowMultiplier);
    Shot.Raise();
    isMagnetized = isInMovingArea = false;
    WakeBall();
    ballRigidbody->SetVelocity(velocity);
    Looks().ResetTrails();
}

void GolfPlayer::OnShootFromNetworkForBot() {
    // The first may be an echo of our own; from the second on somebody else plays it.
    if (++shootsFromNetworkForBot > 1) DisableBotAI();
}

bool GolfPlayer::RecentlyShot() const {
    constexpr float recently = 0.09f;
    return secondsSinceShot < recently;
}

bool GolfPlayer::SpeedCheckForStopOnTap() const {
    if (!GameStatus::Is(GameStateTypes::PlayingRush) || !Ground().IsOnGround) return false;
    // Ground is never quite level, and on it a ball that rolls rises and sinks a little.
    constexpr float nearlyLevel = 3, rising = 0.05f;  // degrees, units a second
    const Vector3& velocity = ballRigidbody->Velocity();
    return velocity.Length() <= Constants().SpeedThresholdForInputEnableOnTapInRush && velocity.y <= rising &&
           Ground().SlopeAngle <= nearlyLevel;
}

void GolfPlayer::OnPondBounce() {
    constexpr float gripOfWater = 0.075f;
    Spin().ResolveCollision(Ground().LastVelocity, Vector3::up, gripOfWater);
}
