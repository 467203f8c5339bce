#include "gameplay/ball/GolfPlayer.h"

#include "config/player/PlayerData.h"
#include "core/scene/MonoEventsEngine.h"
#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"
#include "engine/physics/Physics.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/BallMessages.h"
#include "gameplay/ball/BallPhysics.h"
#include "gameplay/ball/BallRespawn.h"
#include "gameplay/ball/ClubStatHandler.h"
#include "gameplay/ball/PlayerHoleMagnet.h"
#include "gameplay/course/CourseLayers.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/state/GameConstants.h"
#include "gameplay/state/MatchState.h"
#include "gameplay/state/RoomsAbove.h"
#include "net/GameStatus.h"

REGISTER(GolfPlayer) {
    FIELDS(PowMultiplier);
}

GolfPlayer* GolfPlayer::Of(const Collider& collider) {
    const SceneObject* parent = collider.Object().Parent();
    return parent ? parent->Get<GolfPlayer>() : nullptr;
}

namespace {

/// Balls don't feel each other, and bounce off a wall that they only just reach.
void PreparePhysics(int ballLayer) {
    constexpr float gentlestBounce = 1;  // units a second
    if (!Physics::DoLayersCollide(ballLayer, ballLayer)) return;
    Physics::SetLayersCollide(ballLayer, ballLayer, false);
    Physics::SetBounceThreshold(gentlestBounce);
}

}  // namespace

void GolfPlayer::OnWake() {
    ballRigidbody = GetInChildren<RigidBody>(true);
    Expect(static_cast<bool>(ballRigidbody), "a participant has no ball");
    const SceneObject& ball = ballRigidbody->Object();
    ballCollision = ball.Get<BallCollision>();
    ballPhysics = ball.Get<BallPhysics>();
    holeMagnet = ball.Get<PlayerHoleMagnet>();
    ballRadius = ball.Get<SphereCollider>()->Radius();
    looks = Get<BallLooks>();
    respawn = Get<BallRespawn>();
    clubStats = GetInChildren<ClubStatHandler>(true);
    botAgent = Get<IBotAgent>();
    PreparePhysics(ball.layer);
}

void GolfPlayer::OnStart() {
    if (StageManager* stage = StageManager::Instance(); stage && IsPlayer())
        stage->CurrentHoleAssigned.Once(this, &GolfPlayer::OnStageManager_CurrentHoleAssigned);
    if (MatchState::Instance()) DisableBotAI();
}

void GolfPlayer::OnFrame() {
    if (GameStatus::Is(GameStateTypes::PlayingRush) && !IsInHole) UpdateRanking();
}

// --- Who ---

IBotAgent* GolfPlayer::Bot() const {
    return botAgent.Get();
}

bool GolfPlayer::IsBot() const {
    return botAgent && botAgent->IsPlaying();
}

const GameConstantsSO& GolfPlayer::Constants() const {
    return IsBot() ? GameConstants::OfMonkeys() : GameConstants::OfPlayers();
}

// --- A match begins and ends ---

void GolfPlayer::ForgetMatch() {
    matchTimeFromStartHole = 0;
    lastHoleCompleted = hasBeenPositioned = false;
    TotalScore = shotsCount = totalShotsCount = 0;
}

void GolfPlayer::InitializeThePlayer(std::uint32_t newId, const std::string& userId) {
    IsPlaying = true;
    id = newId;
    UserId = userId;
    if (const PlayerData* player = PlayerData::Instance()) LongUserId = player->Id();
    playerType = PlayerTypes::Player;
    ForgetMatch();
    HoleCounter = 0;
    HoleInTime = 0;
    distanceFromGoal = std::numeric_limits<float>::infinity();
    Respawn().Cancel();
    InPlay.Raise(true);
    ScoreChanged.Raise(0);
    Looks().InitializePlayerTrail();
    Looks().SetGraphicElementsEnabled(true);
    Looks().SharpenBall();
}

void GolfPlayer::InitializeOpponentData(std::uint32_t newId, const std::string& nickname, const std::string& longUserId,
                                        float collectionsMultiplier) {
    IsPlaying = true;
    id = newId;
    Nickname = nickname;
    LongUserId = longUserId;
    CollectionsMultiplier = collectionsMultiplier;
    playerType = PlayerTypes::Opponent;
    Object().SetActive(true);
    ForgetMatch();
    Looks().InitializePlayerTrail();
}

void GolfPlayer::EnableBotAI(const golf::ownership_info& ball) {
    Expect(Bot() != nullptr, "a participant without a bot agent was given to this client");
    shootsFromNetworkForBot = 0;
    Looks().ShowWhereItIs();
    Bot()->OnChangeOwnershipReceived(ball);
}

void GolfPlayer::DisableBotAI() {
    if (Bot()) Bot()->Disable();
}

void GolfPlayer::ResetForMonkeys() {
    if (!MatchState::Instance()) return;
    ballRigidbody->SetVelocity({});
    Spin().AngularVelocity = {};
    isMagnetized = isInMovingArea = false;
}

void GolfPlayer::OnGameEnded() {
    InPlay.Raise(false);
}

void GolfPlayer::OnQuitMatch() {
    InPlay.Raise(false);
    Respawn().Cancel();
}

// --- On the spawn point ---

void GolfPlayer::MoveToSpawnPoint() {
    Hole* hole = CurrentHole();
    const SpawnPoint* spawnPoint = hole ? hole->GetSpawnPoint(StartPositionID) : nullptr;
    if (!spawnPoint) return;

    hasReachHoleDelayed = isMagnetized = isInMovingArea = IsInHole = false;
    Respawn().Cancel();
    PutPlayerOnGroundFromSpawnPointPosition(spawnPoint->Object().Position());
    ballRigidbody->SetVelocity({});
    lastSavedPos = ballRigidbody->Position();  // it may be carried off before its first shot
    lastLookDirection = spawnPoint->Object().Forward();
    Looks().ShowBall();
    Looks().SetupPlayerGfx();
    Looks().EnableDistanceText(false);
    Spawned.Raise(lastLookDirection);
    if (IsPlayer()) {
        if (IMatchCamera* camera = RoomAbove<IMatchCamera>()) {
            camera->SnapInstantly();
            camera->SetGameCameraState(GameplaycameraState::Gameplay);
        }
    } else {
        Looks().InitializePlayerTrail();
    }
    if (!IsBot()) HoleMagnet().SetEnabled(!IsInShootoutHole());
    StopMoving(false, true, false);
    if (IsInShootoutHole() && IsPlayerOrBot()) BallMessages::ShootoutSetup(id, ballRigidbody->Position(), GetFlagDistance());
    Looks().ResetTrailsSoon();
}

void GolfPlayer::PutPlayerOnGroundFromSpawnPointPosition(const Vector3& position) {
    constexpr float fromAbove = 100;
    const RayHit ground =
        Physics::Raycast({position + Vector3::up * fromAbove, -Vector3::up}, Physics::unlimited, CourseLayers::Ground(), Triggers::Ignore);
    if (!ground) Log::Error("God Raycast FAILED! No ground below the spawn point at {} {} {}", position.x, position.y, position.z);
    ballRigidbody->SetPosition((ground ? ground.point : position) + Vector3::up * ballRadius);
}

// --- What it may do ---

bool GolfPlayer::HasShootoutShotLeft() const {
    return shotsCount == 0 || !MatchState::Instance() || !IsInShootoutHole();
}

bool GolfPlayer::CanShoot() const {
    if (respawn->IsRespawning() || IsMoving() || IsInHole || IsHeldByGround()) return false;
    if (const MatchState* match = MatchState::Instance(); match && (match->IsInCountDown || !match->IsInputEnable)) return false;
    return ballRigidbody->IsKinematic() && HasShootoutShotLeft();
}

bool GolfPlayer::BotCanShoot() const {
    if (respawn->IsRespawning() || IsMoving() || IsInHole || IsHeldByGround()) return false;
    if (const MatchState* match = MatchState::Instance(); match && (match->IsInCountDown || match->SuddenDeathTimerEnded)) return false;
    return HasShootoutShotLeft();
}

void GolfPlayer::WakeBall() {
    ballRigidbody->SetKinematic(false);
    ballRigidbody->useGravity = true;
}

void GolfPlayer::SetIsMagnetized(bool on) {
    isMagnetized = on;
    if (on) WakeBall();
}

void GolfPlayer::SetIsInForceTrigger(bool on) {
    isInForceTrigger = on;
    if (on) WakeBall();
}

void GolfPlayer::SetIsInMovingObjArea(bool on) {
    isInMovingArea = on;
    if (on) WakeBall();
}

void GolfPlayer::SetTotalScore(int score) {
    TotalScore = score;
    ScoreChanged.Raise(score);
}

void GolfPlayer::SetRank(int rank) {
    currentRank = rank;
    RankChanged.Raise(rank);
}
