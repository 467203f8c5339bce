#include "gameplay/aim/CheckBallStuck.h"

#include "config/TerrainType.h"
#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/aim/UIPlayerBallAreaIndicator.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/BallRespawn.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/CourseLayers.h"
#include "gameplay/state/GameConstants.h"
#include "gameplay/state/MatchState.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"

REGISTER(CheckBallStuck) {
    FIELDS(timeToUnlockThePlayer, unlockVelocityThreshold, forceValue, forceMode);
}

void CheckBallStuck::OnStart() {
    ResetTimer();
    MonoEventsEngine::Add(*this);
    if (GolfPlayer* player = AimedBall::Player()) player->InPlay.Once(this, &CheckBallStuck::OnInPlay);
}

void CheckBallStuck::OnDestroy() {
    MonoEventsEngine::Remove(*this);
}

void CheckBallStuck::MonoFixedUpdate() {
    constexpr float fast = 0.5f;
    const GolfPlayer* player = AimedBall::Player();
    if (player && player->BallRigidbody().Velocity().Length() > fast) lastPositiveVelocity = player->BallRigidbody().Velocity();
}

bool CheckBallStuck::IsStuck(const GolfPlayer& player) const {
    const MatchState* match = MatchState::Instance();
    const InputsManager* inputs = InputsManager::Instance();
    const GolfNetworkManager* link = GolfNetworkManager::Instance();
    if (player.BallRigidbody().Velocity().Length() > unlockVelocityThreshold || player.ShotsCount() < 1 || player.IsInHole) return false;
    if (GameStatus::Is(GameStateTypes::PlayingTutorial)) return false;
    if (GameStatus::Is(GameStateTypes::PlayingLuckyShot) && player.BallRigidbody().IsKinematic()) return false;
    if ((match && match->SuddenDeathTimerEnded) || player.Respawn().IsRespawning() || player.IsMagnetized()) return false;
    const bool canShoot =
        inputs && inputs->IsInputEnable() && (UIPlayerBallAreaIndicator::IsCircleEnabled() || inputs->InputBall->IsDragging);
    if (canShoot || (player.IsInForceTrigger() && !player.Ground().IsOn(TerrainType::Water))) return false;
    if (link && link->ConnectionState() != ConnectionEvaluatorState::Connected) return false;
    return !player.IsInShootoutHole() || !player.HasCompletedShootout();  // one that lies across the cup counts from there
}

void CheckBallStuck::OnFrame() {
    GolfPlayer* player = AimedBall::Player();
    if (!player || player->Ground().Kind().IsDeep() || InputsManager::CanNotUseInput(true)) return;
    if (!IsStuck(*player)) return ResetTimer();
    time -= FrameTime::Delta();
    if (time > 0) return;
    Free(*player);
    ResetTimer();
}

void CheckBallStuck::Free(GolfPlayer& player) {
    const BallCollision& ground = player.Ground();
    const GameConstantsSO& values = player.Constants();
    const bool isFlat = ground.SlopeAngle < values.MaxSlopeForRolling || ground.SlopeAngle == 90;
    if (ground.IsOn(TerrainType::Water) || (!isFlat && values.EnableCheckBallStuckOnSlope)) return Push(player);
    if (InputsManager* inputs = InputsManager::Instance()) inputs->SetInputEnabled(true);
    UIPlayerBallAreaIndicator::ResetCircle();
    player.StopMoving(true, true, false);
}

void CheckBallStuck::Push(GolfPlayer& player) const {
    constexpr float nearby = 1;
    const RayHit ground =
        Physics::Raycast({player.BallRigidbody().Object().Position(), -Vector3::up}, nearby, CourseLayers::Ground(), Triggers::Ignore);
    const Vector3 across = Vector3::Cross(ground.normal, Vector3::up).Normalized();
    Vector3 way = Vector3::Cross(ground.normal, across).Normalized();  // downhill
    if (way == Vector3::zero) way = -lastPositiveVelocity.Normalized();
    if (way == Vector3::zero) way = Vector3(Random::Shared().Fraction(-1, 1), 0, Random::Shared().Fraction(-1, 1)).Normalized();
    player.BallRigidbody().AddForce(way * forceValue, forceMode);
}
