#include "flow/tutorial/FirstGameplayTutorial.h"

#include "analytics/GolfAnalytics.h"
#include "config/ConfigurationHandlers.h"
#include "config/FeatureSwitches.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/HoleConfigHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "content/CourseContent.h"
#include "core/text/Translation.h"
#include "engine/device/Input.h"
#include "engine/time/Clocks.h"
#include "flow/game/GameManager.h"
#include "flow/match/StageDownloadHelper.h"
#include "flow/start/Preloader.h"
#include "flow/tutorial/TutorialManager.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/match/Match.h"
#include "matchview/camera/CameraManager.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "matchview/matchmaking/UIMatchmaking.h"
#include "net/screens/UIConnectingPage.h"
#include "net/screens/UIWaitConnectPopup.h"
#include "rewards/boxes/BoxesManager.h"
#include "ui/popups/UILoadingScreen.h"
#include "ui/screens/UIFader.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(FirstGameplayTutorial, TutorialState) {
    FIELDS(tutorialHoleID, tutorialTierID, cameraStartPlaceholder, startCameraSpeed, endCameraSpeed);
}

REGISTER(MatchWithBotFirstGameplay, TutorialState) {}

namespace {

constexpr int forest = 1;
constexpr float fading = 0.2f, afterHole = 1.6f, beforeTap = 0.5f;  // seconds

GolfPlayer& ThePlayer() {
    return *Match::Instance()->ThePlayer;
}
void SetInput(bool on) {
    InputsManager::Instance()->SetInputEnabled(on);
}
void LetCameraTurn(bool on) {
    if (CameraManager* camera = CameraManager::Instance()) camera->Rotator->SetRotationOnInputEnabled(on);
}
/// The holes that a first match may be played on.
std::vector<int> EasyHolesOf(int environment) {
    std::vector<int> holes;
    for (const HoleConfig* hole : ConfigurationHandlers::Current().HolesConfigs->GetHoleConfigsByEnvId(environment))
        if (hole->Difficulty == 1) holes.push_back(hole->ID);
    return holes;
}

}  // namespace

void FirstGameplayTutorial::OnEnter() {
    hasShot = hasScored = false;
    waitingForRespawn = true;
    GolfPlayer& player = ThePlayer();
    player.Shot.WhileActive(this, &FirstGameplayTutorial::OnShot);
    player.Stopped.WhileActive(this, &FirstGameplayTutorial::OnStop);
    player.BeginHoleReached.WhileActive(this, &FirstGameplayTutorial::OnHole);
    StageManager::Instance()->AllHolesLoaded.WhileActive(this, &FirstGameplayTutorial::OnAllHolesLoaded);
    AppStateManager::Change(StateManager::State::Tutorial);
}

void FirstGameplayTutorial::OnStep(int step) {
    if (step == 0) Start(PrepareTutorial());
}

Routine FirstGameplayTutorial::PrepareTutorial() {
    while (!Preloader::PreloadEndOperation) co_await NextFrame();
    Match& match = *Match::Instance();
    match.ClearPlayers();
    match.IsToldToServer = false;
    GolfPlayer& player = *match.ThePlayer;
    player.InitializeThePlayer(0, player.PlayerDisplayName());
    player.StartPositionID = 0;
    match.CurrentSelectedTierId = tutorialTierID;
    GameStatus::Instance()->SelectedGameplayType = GameplayTypes::practice;
    StageManager::Instance()->Load(forest, {tutorialHoleID});
}

void FirstGameplayTutorial::OnAllHolesLoaded(bool success) {
    if (!success || !waitingForRespawn) return;
    Start(OnHoleLoaded());
    StageDownloadHelper::PreloadFirstHolesForTutorial();
}

Routine FirstGameplayTutorial::OnHoleLoaded() {
    UIManager& screens = *UIManager::Instance;
    screens.Fader->FadeIn(0);
    co_await Seconds(fading);
    screens.Hide<UIWaitConnectPopup>();
    screens.Hide<UIConnectingPage>();
    screens.Hide<UILoadingScreen>();
    screens.Fader->FadeOut(fading);
    GameStatus::Instance()->ChangeState(GameStateTypes::PlayingTutorial);
    tutorialUI = screens.Show<UITutorialIngamePage>();
    Start(GlideToBall());
}

/// A look at the flag first, and then along the way back to the ball.
Routine FirstGameplayTutorial::GlideToBall() {
    SetInput(false);
    CameraManager& camera = *CameraManager::Instance();
    SceneObject &carrier = camera.Follow->Object(), &rotator = camera.Rotator->Object();
    camera.Follow->CanMove = false;
    const Vector3 from = cameraStartPlaceholder->Position();
    const Quaternion fromRotation = cameraStartPlaceholder->Rotation();
    carrier.SetPosition(from);
    rotator.SetRotation(fromRotation);
    co_await NextFrame();

    const Vector3 to = camera.Follow->TargetPlace();
    Quaternion toRotation = Quaternion::identity;
    if (const Hole* hole = StageManager::Instance()->CurrentHole())
        toRotation = Quaternion::LookRotation((hole->GetHoleGfxPosition() - to).Flat());
    const float whole = Vector3::Distance(carrier.Position(), to);
    for (float left = whole; left > 0;) {
        const float part = left / whole;
        carrier.SetPosition(Vector3::Lerp(to, from, part));
        rotator.SetRotation(Quaternion::Slerp(toRotation, fromRotation, part));
        SetInput(false);
        co_await NextFrame();
        left -= FrameTime::Delta() * (endCameraSpeed + (startCameraSpeed - endCameraSpeed) * part);
    }
    carrier.SetPosition(to);
    rotator.SetRotation(toRotation);
    LetCameraTurn(false);
    SetInput(true);
    camera.Follow->CanMove = true;
    waitingForRespawn = false;
    tutorialUI->DisplayMessage(Translation::Text("tutorial_drag_ball"));
    tutorialUI->DisplayHandAnim();
}

/// The hand shows the way whenever the player does nothing.
void FirstGameplayTutorial::OnFrame() {
    const InputsManager* inputs = InputsManager::Instance();
    if (!inputs || !tutorialUI || hasShot || hasScored || !StageManager::Instance()->CurrentHole()) return;
    const CameraManager* camera = CameraManager::Instance();
    const bool isTurnedByHand =
        inputs->InputCameraCircle && inputs->InputCameraCircle->IsDragging && camera->Rotator->IsRotationOnInputEnabled();
    const bool isTurning = isTurnedByHand || camera->IsTurning();
    if (waitingForRespawn || isTurning || (inputs->InputBall && inputs->InputBall->IsDragging)) {
        tutorialUI->HideHandAnim();
        tutorialUI->HideMessage();
    } else {
        tutorialUI->DisplayHandAnim();
    }
}

void FirstGameplayTutorial::OnShot() {
    tutorialUI->HideMessage();
    tutorialUI->HideHandAnim();
    hasShot = true;
}

void FirstGameplayTutorial::OnStop() {
    if (!hasShot || hasScored) return;
    hasShot = false;  // once more, from where it lies
    GolfAnalytics::OnWrongShot();
    LetCameraTurn(true);
}

void FirstGameplayTutorial::OnHole() {
    if (std::exchange(hasScored, true)) return;
    tutorialUI->HideHandAnim();
    Start(OnScoredSequence());
}

Routine FirstGameplayTutorial::OnScoredSequence() {
    SetInput(false);
    co_await Seconds(afterHole);
    const GeneralConfigHandler& values = *ConfigurationHandlers::Current().GeneralConfigs;
    isRush = values.GetIntAbTestedValue("firstMatchType", 1) == 1 && RushGameplayTypeConfig::IsRushEnabled();
    tutorialUI->DisplayMessage(Translation::Text(isRush ? "tutorial_real_match" : "tutorial_real_match_2"));
    co_await Seconds(beforeTap);
    tutorialUI->DisplayTapToContinue();
    while (!Input::PointerIsDown()) co_await NextFrame();
    Start(GoToFirstMatch());
}

Routine FirstGameplayTutorial::GoToFirstMatch() {
    Match& match = *Match::Instance();
    UIManager& screens = *UIManager::Instance;
    GameManager::Instance()->QuitGameForTutorial();
    match.IsToldToServer = true;
    match.CurrentSelectedTierId = isRush ? 2 : 1;
    GameStatus::Instance()->SelectedGameplayType = isRush ? GameplayTypes::rush : GameplayTypes::standard;

    const TierConfig* tier = ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(match.CurrentSelectedTierId);
    const int land = tier ? tier->Environment : forest;
    const std::vector<int> holes = EasyHolesOf(land);
    if (!CourseContent::AreDownloaded(land, holes)) {
        CourseContent::StartDownload(land, holes, true, false);
        UILoadingScreen& loading = *screens.Show<UILoadingScreen>();
        while (!CourseContent::AreLoaded(land, holes)) {
            loading.LoadingUpdate((CourseContent::DownloadProgress(land, holes) + CourseContent::LoadProgress(land, holes)) / 2);
            co_await NextFrame();
        }
        loading.LoadingEnd();
    }
    OnEnterGameQueue::Send(match.CurrentSelectedTierId);
    screens.Show<UIMatchmaking>();
    TutorialManager::Instance()->Step();
}

void FirstGameplayTutorial::OnExit() {
    QuitTutorial();
    UIManager::Instance->Hide<UILoadingScreen>();
}

void FirstGameplayTutorial::OnInterrupt() {
    StopAllRoutines();
    GameManager::Instance()->QuitGameForTutorial();
    QuitTutorial();
    UIManager::Instance->Fader->ClearFade();
    UIManager::Instance->Hide<UILoadingScreen>();
}

void FirstGameplayTutorial::QuitTutorial() {
    Match::Instance()->IsToldToServer = true;
    if (tutorialUI) UIManager::Instance->Hide(*tutorialUI);
    SetInput(true);
    LetCameraTurn(true);
    if (CameraManager* camera = CameraManager::Instance()) camera->Follow->CanMove = true;
}

void MatchWithBotFirstGameplay::OnMatchFinished() {
    TutorialManager* tutorial = TutorialManager::Instance();
    if (!tutorial || !tutorial->IsInState<MatchWithBotFirstGameplay>()) return;
    const BoxesManager* boxes = BoxesManager::Instance();
    if (boxes && boxes->GetTutorialTimedBox()) tutorial->Step();
    StageDownloadHelper::DownloadBundlesInBackground();
}
