// The cup, the next hole, the way that is left, and the one shot of a shootout.

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "engine/data/Numbers.h"
#include "engine/physics/Physics.h"
#include "engine/time/Clocks.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/BallMessages.h"
#include "gameplay/ball/BallSounds.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/ball/PlayerHoleMagnet.h"
#include "gameplay/course/CourseLayers.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/state/GameConstants.h"
#include "gameplay/state/MatchState.h"
#include "gameplay/state/RoomsAbove.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "presentation/audio/AudioRequestsManager.h"
#include "presentation/audio/GameAudioManager.h"
#include "protocol/MatchValues.h"
#include "ui/popups/UIFlyersRequestsManager.h"
#include "ui/states/AppStateManager.h"

namespace {

constexpr Vector3 flagAboveCup{0, 0.7f, 0};

void ShowFlyer(std::string_view name) {
    if (UIFlyersRequestsManager* flyers = UIFlyersRequestsManager::Instance()) flyers->RequestInGameFlyerShow(name);
}

void SetCamera(GameplaycameraState state) {
    if (IMatchCamera* camera = RoomAbove<IMatchCamera>()) camera->SetGameCameraState(state);
}

}  // namespace

Hole* GolfPlayer::CurrentHole() const {
    const StageManager* stage = StageManager::Instance();
    return stage ? stage->CurrentHoleById(HoleCounter) : nullptr;
}

Hole* GolfPlayer::PrevHole() const {
    const StageManager* stage = StageManager::Instance();
    return stage && HoleCounter > 0 ? stage->CurrentHoleById(HoleCounter - 1) : nullptr;
}

Hole* GolfPlayer::CupToReach() const {
    Hole* hole = CurrentHole();
    return hole ? hole : World::Current().FindFirst<Hole>();
}

bool GolfPlayer::HasCompletedAllHoles() const {
    const StageManager* stage = StageManager::Instance();
    return stage && HoleCounter >= stage->CurrentHolesCount();
}

// --- In the cup ---

void GolfPlayer::OnReachHole(Hole* given) {
    Hole* hole = given ? given : CurrentHole();
    BeginHoleReached.Raise();
    HoleMagnet().ResetMagnet();
    lastHoleCompleted = true;
    if (!MatchState::Instance()) return;

    // The server has already moved a remote player of a rush on to the next hole.
    const GameStatus* game = GameStatus::Instance();
    const bool hasMovedOn = game && game->SelectedGameplayType == GameplayTypes::rush && !IsPlayerOrBot();
    Hole* celebrated = hasMovedOn ? PrevHole() : hole;
    if (GameStatus::Is(GameStateTypes::PlayingLuckyShot)) celebrated = nullptr;
    const GolfNetworkManager* connection = GolfNetworkManager::Instance();
    SceneObject* flag = celebrated ? celebrated->GetHoleGfxTrans() : nullptr;
    if (flag && !(connection && connection->IsRecoveringMessages())) Looks().PlayHoleEffect(*flag);
    playHoleReachSounds(flag);
    if (IsPlayer()) {
        ShowScore();
        afterHole = Start(RiseAfterHole(Constants().GoToAirAfterHole_WaitTime));
        AppStateManager::ChangeMinor("HoleReached");
    }
    if (IsPlayerOrBot() && hole && lastShootTakenHoleId == hole->Id()) BallMessages::HoleCompleted(id, hole->Id(), hasBeenPositioned);
    IsInHole = true;
    distanceFromGoal = std::numeric_limits<float>::infinity();
    Looks().HideBall();
}

void GolfPlayer::playHoleReachSounds(SceneObject* flag) const {
    const char* sound = shotsCount == 1 ? "hole_in_one" : "hole_in";
    if (IsPlayer()) {
        if (GameAudioManager::Instance) GameAudioManager::Instance->PlaySound(sound, {.volume = shotsCount == 1 ? 1 : 0.9f});
    } else if (flag && AudioRequestsManager::Instance && !Looks().IsGfxFreezedForSilentReconnection()) {
        AudioRequestsManager::Instance->Request3DSound(*flag, sound, 0, 1, 1);
    }
}

void GolfPlayer::ShowScore() const {
    if (GameStatus::Is(GameStateTypes::PlayingTutorial))
        ShowFlyer("UIFlyerScoreRush");
    else if (shotsCount == 1)
        ShowFlyer("UIFlyerHoleInOne");
    else if (GameStatus::Is(GameStateTypes::PlayingRush))
        ShowFlyer("UIFlyerScoreRush");
    if (GameStatus::Is(GameStateTypes::PlayingStandard)) ShowFlyer("UIFlyerScoreClassic");
}

Routine GolfPlayer::RiseAfterHole(float seconds) {
    co_await Seconds(seconds);
    SetCamera(GameplaycameraState::Aereal);
}

void GolfPlayer::UpdateHoleCounter() {
    HoleCounter++;
    shotsCount = 0;
    const MatchState* match = MatchState::Instance();
    matchTimeFromStartHole = match ? match->Clock.MatchTimeMS() : 0;
    EndHoleReached.Raise();
}

void GolfPlayer::OnReachEndingHole() {
    if (StageManager* stage = StageManager::Instance(); stage && !IsPlayer())
        stage->CurrentHoleAssigned.Once(this, &GolfPlayer::OnStageManager_CurrentHoleAssigned);
    if (!IsPlayerOrBot()) return;
    StopMoving(false, true, false);
    if (IsPlayer()) afterHole.Stop();
}

void GolfPlayer::OnStageManager_CurrentHoleAssigned(bool success) {
    afterHole.Stop();
    const Hole* hole = CurrentHole();
    if (!success || !hole) return;
    if (const SpawnPoint* spawnPoint = hole->GetSpawnPoint(StartPositionID)) lastLookDirection = spawnPoint->Object().Forward();
    if (hole->IsShootout()) hasCompletedShootout = false;
}

// --- How far it is ---

bool GolfPlayer::IsInHoleTrigger() const {
    const RayHit below =
        Physics::Raycast({ballRigidbody->Position() + Vector3::up, -Vector3::up}, 5, CourseLayers::GodRayMask(), Triggers::Include);
    return below && below.collider->ObjectName() == "HoleTrigger";
}

float GolfPlayer::GetDistanceFromCurrentHole() const {
    const Hole* hole = CurrentHole();
    return hole ? Vector3::Distance(ballRigidbody->Position(), hole->GetHolePos()) : 0;
}

/// Of a rush: the way that is left decides who is ahead. Match sorts them.
void GolfPlayer::UpdateRanking() {
    constexpr float pause = 0.1f;  // seconds
    updateRankTimer -= FrameTime::Delta();
    if (updateRankTimer > 0) return;
    updateRankTimer = pause;
    ComputeDistanceOnCurrentGraph();
}

void GolfPlayer::ComputeDistanceOnCurrentGraph() {
    const Ref<Hole> hole = CurrentHole();
    const Vector3 ball = ballRigidbody->Position();
    const POI* start = hole && hole->graph && hole->graph->IsInitialized() ? hole->graph->StartOf(ball) : nullptr;
    if (!start) return;
    hole->graph->Dijkstra(*start, *hole->graph->Goal(), [self = Ref<GolfPlayer>(this), hole, ball](const AIGraph::Way& way) {
        const bool isStillThere = self && hole && self->CurrentHole() == hole.Get() && !self->IsInHole;
        if (isStillThere && !way.empty()) self->distanceFromGoal = AIGraph::DistanceAlong(way, ball);
    });
}

double GolfPlayer::GetFlagDistance() const {
    const Hole* hole = CupToReach();
    return hole ? golf::FlagDistance(Looks().BallGfxTransform->Position(), hole->GetHoleGfxPosition() + flagAboveCup) : 0;
}

std::string GolfPlayer::GetFlagDistanceYardStr(double flagDistance, int decimals) {
    const float yards = ConfigurationHandlers::Current().GeneralConfigs->GetFloatValue("shootoutToYardsCoeff", 0.5f);
    return Numbers::Fixed(static_cast<float>(flagDistance) * yards, decimals);
}

// --- Shootout ---

bool GolfPlayer::IsInShootoutHole() const {
    const Hole* hole = CupToReach();
    return hole && hole->IsShootout();
}

void GolfPlayer::OnShootoutCompleted() {
    if (hasCompletedShootout) return;
    const MatchState* match = MatchState::Instance();
    if (match && !(match->ShootoutData && match->ShootoutData->IsPlayerInShootout(id))) return;
    CompleteShootout(false);
    if (IsPlayerOrBot()) BallMessages::ShootoutEnd(id, ballRigidbody->Position(), GetFlagDistance());
}

void GolfPlayer::CompleteShootout(bool forTimeOut) {
    hasCompletedShootout = true;
    MatchState* match = MatchState::Instance();
    if (match && IsPlayer()) {
        if (forTimeOut) {
            shotsCount = 1;
            match->IsInputEnable = false;
            SetCamera(GameplaycameraState::Aereal);
        } else if (IMatchCamera* camera = RoomAbove<IMatchCamera>()) {
            camera->SetGameCameraStateWithDelay(Constants().GoToAirAfterHole_ShootoutWaitTime, GameplaycameraState::Aereal);
        }
    }
    if (match) {
        Looks().EnableDistanceText(true);
        if (IsPlayer()) BallSound(*this, "popup_in");
    }
    OnShootoutCompletedEvent.Raise(id);
}

void GolfPlayer::SyncPlayerShootoutEnd(const Vector3& position, double flagDistance) {
    hasCompletedShootout = true;
    if (!IsPlayer()) MoveInstantly(position, true, true);
    Looks().EnableDistanceText(true, flagDistance);
}
