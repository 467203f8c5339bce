#include "engine/physics/Physics.h"
#include "flow/FlowSession.h"
#include "flow/states/GameState.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/hazards/MovingObject.h"
#include "gameplay/match/Match.h"
#include "matchview/camera/CameraManager.h"
#include "menu/doors/Notices.h"
#include "presentation/effects/EffectsManager.h"
#include "presentation/stage/Elements3D.h"
#include "social/SocialSession.h"
#include "ui/screens/UIManager.h"

namespace {

void SetCameraOn(bool on) {
    CameraManager* camera = CameraManager::Instance();
    if (!camera) return;
    if (on) camera->SetGameplayCameraEnabled(true);
    camera->Follow->CanMove = on;
}

void ShowNewHole() {
    if (CameraManager* camera = CameraManager::Instance()) camera->Initialize();
    Match::Instance()->SetPlayerEnabled(true);
}

void LeaveBalls() {
    if (EffectsManager* effects = EffectsManager::Instance()) effects->ClearEffects();
    Match::Instance()->SetPlayerEnabled(false);
}

}  // namespace

void GameStatePlaying::OnEnter() {
    INotices::Pause(INotices::Kind::MissionProgress, true);
    if (Elements3D* stage = Elements3D::Instance()) stage->OnPlayingEnter();
    StageManager::Instance()->CurrentHoleAssigned.Once(this, &GameStatePlaying::OnStageManagerCurrentHoleAssigned);
    OnStageManagerCurrentHoleAssigned(true);
    if (InputsManager* inputs = InputsManager::Instance()) inputs->SetInputEnabled(true);
    Match::Instance()->SetPlayerEnabled(true);
    Physics::SetSimulating(true);
    SetCameraOn(true);
}

void GameStatePlaying::OnStageManagerCurrentHoleAssigned(bool success) {
    if (!success) return;
    ShowNewHole();
    Match::Instance()->MovePlayersToStartPositionInCurrentHole();
    Match::Instance()->SuddenDeathTimerEnded = false;
}

void GameStatePlaying::OnExit() {
    LeaveBalls();
    StageManager::Instance()->CurrentHoleAssigned.Remove(this, &GameStatePlaying::OnStageManagerCurrentHoleAssigned);
    UIManager::Instance->Hide("UIIngame");
    FlowSession::OnMatchFinished();
    SocialSession::OnMatchFinished();
    SetCameraOn(false);
}

void GameStatePlayingLuckyShot::OnEnter() {
    Physics::SetSimulating(true);
    Match& match = *Match::Instance();
    match.Clock.StartTime();
    match.IsInPauseMenu = false;
    if (MovingOBJManager* obstacles = MovingOBJManager::Instance()) obstacles->OnMatchStart(match.Clock);
    if (Elements3D* stage = Elements3D::Instance()) stage->OnPlayingEnter();
    StageManager::Instance()->CurrentHoleAssigned.Once(this, &GameStatePlayingLuckyShot::OnStageManagerCurrentHoleAssigned);
    OnStageManagerCurrentHoleAssigned(true);
    SetCameraOn(true);
}

void GameStatePlayingLuckyShot::OnStageManagerCurrentHoleAssigned(bool success) {
    if (!success) return;
    ShowNewHole();
    Match::Instance()->SuddenDeathTimerEnded = false;
}

void GameStatePlayingLuckyShot::OnExit() {
    if (MovingOBJManager* obstacles = MovingOBJManager::Instance()) obstacles->OnMatchEnded();
    StageManager::Instance()->CurrentHoleAssigned.Remove(this, &GameStatePlayingLuckyShot::OnStageManagerCurrentHoleAssigned);
    LeaveBalls();
    UIManager::Instance->Hide("UILuckyShotInGamePage");
    SetCameraOn(false);
    SocialSession::OnMatchFinished();
}
