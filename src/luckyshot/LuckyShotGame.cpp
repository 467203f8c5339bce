#include "luckyshot/LuckyShotGame.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/HoleConfigHandler.h"
#include "config/player/PlayerData.h"
#include "content/CourseContent.h"
#include "core/gameevents/AchievementEvent.h"
#include "core/gameevents/GameEventsSystem.h"
#include "core/gameevents/GolfGameEvents.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/ball/PlayerHoleMagnet.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/hazards/MovingObject.h"
#include "gameplay/match/Match.h"
#include "luckyshot/LuckyShotManager.h"
#include "luckyshot/LuckyShotTarget.h"
#include "luckyshot/UIFlyerLuckyShot.h"
#include "luckyshot/UILuckyShotAimPage.h"
#include "luckyshot/UILuckyShotInGamePage.h"
#include "matchview/camera/CameraCover.h"
#include "matchview/camera/CameraManager.h"
#include "menu/doors/Notices.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "presentation/effects/EffectsManager.h"
#include "protocol/Message.h"
#include "ui/GameSounds.h"
#include "ui/popups/InputBlock.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/popups/UIFlyersRequestsManager.h"
#include "ui/popups/UILoadingScreen.h"
#include "ui/screens/UIFader.h"
#include "ui/states/AppStateManager.h"

namespace {

constexpr float fading = 0.2f, ringsGrow = 1, flightBack = 1.6f, prizeDelay = 2, longestRoll = 40, usualRestart = 0.7f, ballVanishes = 0.3f;
constexpr int mostRetries = 4;

LuckyShotManager& Lucky() {
    return *LuckyShotManager::Instance();
}
GolfPlayer& ThePlayer() {
    return *Match::Instance()->ThePlayer;
}

void ShowFlyer(ShotResultType result) {
    UIFlyersRequestsManager* flyers = UIFlyersRequestsManager::Instance();
    if (!flyers || !UIManager::Instance) return;
    UIManager::Instance->Get<UIFlyerLuckyShot>()->Setup(result);
    flyers->RequestInGameFlyerShow<UIFlyerLuckyShot>();
}

/// A pendulum may stand between the camera and the rings that it shows first.
void ShowRingsThroughPendulum(const Hole& hole) {
    constexpr float untilBallIsSeen = 1.5f;  // seconds
    const PendulumObject* pendulum = hole.Object().GetInChildren<PendulumObject>(true);
    CameraCoverCheck* check = CameraManager::Instance()->MainCamera->Get<CameraCoverCheck>();
    if (!pendulum || !check) return;
    for (CameraCoverObject* cover : hole.Object().GetAllInChildren<CameraCoverObject>()) {
        check->ForceTransparent(*cover, true);
        check->ForceTransparentDelayed(*cover, false, untilBallIsSeen);
    }
}

void ShowEffect(const char* effect, const Vector3& place) {
    if (EffectsManager* effects = EffectsManager::Instance()) effects->AddEffect(effect, place);
}

}  // namespace

REGISTER(LuckyShotGame) {}

void LuckyShotGame::OnWake() {
    SetEnabled(false);
    CustomizationDataHolder::KeptFromLuckyShot.Do(this, [this] { lent.Remember(); });
}

void LuckyShotGame::Begin() {
    if (IsRunning()) return;
    SetEnabled(true);
    GameStatus::Instance()->SelectedGameplayType = GameplayTypes::luckyshot;
    INotices::SetFriendsPaused(true);
    lent.Remember();
    result.reset();
    game = Start(Play());
}

Routine LuckyShotGame::Play() {
    while (LuckyShotManager::IsLocked) co_await NextFrame();
    while (true) {
        Routine opening = OpenHole();
        co_await opening;
        if (!target) {
            Quit();
            UIFeedbackMessage::Say("feedback_error");  // its hole didn't come
            co_return;
        }
        Routine shots = PlayShots();
        co_await shots;
    }
}

Routine LuckyShotGame::OpenHole() {
    const InputBlock untilTheBallIsSeen = InputBlock::Hold();
    Routine loading = Prepare();
    co_await loading;
    if (!isHoleLoaded.value_or(false) || !ThePlayer().CurrentHole()) co_return;
    OnHoleLoaded();

    // The rings first, and then back to the ball
    Routine flight =
        CameraManager::Instance()->ShowAndReturn(ThePlayer().CurrentHole()->GetHoleGfxPosition(), ringsGrow + fading, flightBack);
    UIManager::Instance->Fader->FadeToTransparent(fading);
    target->Animate(ringsGrow, Lucky().IsFreeShotAvailable()
                                   ? std::vector<int>()
                                   : std::vector<int>(Lucky().Status()->already_won.begin(), Lucky().Status()->already_won.end()));
    co_await flight;
}

Routine LuckyShotGame::Prepare() {
    isHoleLoaded.reset();
    target = nullptr;
    holeId = Lucky().Status()->holeId;
    const HoleConfig* hole = ConfigurationHandlers::Current().HolesConfigs->GetHoleConfig(holeId);
    const int land = hole ? hole->EnvironemntId : 1;
    Routine download = Download(land, holeId);
    co_await download;
    if (!CourseContent::AreLoaded(land, {holeId})) co_return;

    UIManager::Instance->Fader->FadeToBlack(fading);
    co_await Seconds(fading);
    Match& match = *Match::Instance();
    match.ClearPlayers();
    match.IsToldToServer = false;
    match.ShootoutHoleId = 0;
    GolfPlayer& player = *match.ThePlayer;
    player.InitializeThePlayer(0, player.PlayerDisplayName());
    player.StartPositionID = std::clamp(Lucky().Status()->spawnPointId, 1, 3) - 1;
    StageManager& stage = *StageManager::Instance();
    stage.AllHolesLoaded.WhileActive(this, &LuckyShotGame::OnAllHolesLoaded);
    stage.Load(land, {holeId});
    stage.SetMirroredList({Lucky().Status()->mirrored_hole});
    while (!isHoleLoaded) co_await NextFrame();
}

/// A hole that isn't on this device yet; gives up after some failures.
Routine LuckyShotGame::Download(int land, int hole) {
    if (CourseContent::AreLoaded(land, {hole})) co_return;
    failedDownloads = 0;
    CourseContent::OnDownloadFailed.WhileActive(this, &LuckyShotGame::OnEnvAndHoleDownloadFailed);
    UILoadingScreen* screen = UIManager::Instance->Show<UILoadingScreen>();
    for (int attempt = 0; attempt <= mostRetries && !CourseContent::AreLoaded(land, {hole}); ++attempt) {
        CourseContent::StartDownload(land, {hole}, true, true);
        CourseContent::PrioritizeLuckyShotHole(land, hole);
        while (failedDownloads <= attempt && !CourseContent::AreLoaded(land, {hole})) {
            screen->LoadingUpdate((CourseContent::DownloadProgress(land, {hole}) + CourseContent::LoadProgress(land, {hole})) / 2);
            co_await NextFrame();
        }
    }
    UIManager::Instance->Hide<UILoadingScreen>();
}

void LuckyShotGame::OnHoleLoaded() {
    UIManager::Instance->Hide<UILoadingScreen>();
    GameStatus::Instance()->ChangeState(GameStateTypes::PlayingLuckyShot);
    if (AppStateManager* state = AppStateManager::Instance())
        state->SetOverridingState(StateManager::State::Lucky_Shot, "WaitingLuckyShotPopup");
    GolfPlayer& player = ThePlayer();
    player.Shot.WhileActive(this, &LuckyShotGame::OnPlayer_Shot);
    player.Stopped.WhileActive(this, &LuckyShotGame::OnPlayer_Stopped);
    player.BeginHoleReached.WhileActive(this, &LuckyShotGame::OnPlayer_InHole);
    SceneObject& rings = SceneObject::Create("LuckyShotTarget", &player.CurrentHole()->Object());
    target = &rings.Add<LuckyShotTarget>();
    target->isGolden = !Lucky().IsFreeShotAvailable();
    target->Init(player.CurrentHole()->GetHoleGfxPosition());
    ShowRingsThroughPendulum(*player.CurrentHole());
    lent.PutOn(Lucky().IsFreeShotAvailable());
    PutOnTee();
}

/// The rings of a free shot are there again when the next one is due.
bool LuckyShotGame::IsAnotherDay() const {
    return Lucky().Status()->holeId != holeId || (Lucky().IsFreeShotAvailable() && target && target->isGolden);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// Shots

Routine LuckyShotGame::PlayShots() {
    while (!IsAnotherDay()) {
        Routine asking = AskPlayer();
        co_await asking;
        if (!isShotWanted) continue;
        Routine shot = TakeShot();
        co_await shot;
        if (!result) continue;
        Routine settling = Settle(*result);
        co_await settling;
    }
}

/// Until the player wants to shoot, or a new day has come.
Routine LuckyShotGame::AskPlayer() {
    constexpr float betweenQuestions = 5;  // seconds
    isShotWanted = false;
    UIManager::Instance->Show<UILuckyShotInGamePage>();
    for (float sinceQuestion = betweenQuestions; !isShotWanted && !IsAnotherDay(); sinceQuestion += FrameTime::Delta()) {
        const bool isNextDue = !Lucky().IsFreeShotAvailable() && Lucky().TimeToNextFreeShot() <= 0;
        if (isNextDue && sinceQuestion >= betweenQuestions) {
            Lucky().RequestUpdate();
            sinceQuestion = 0;
        }
        co_await NextFrame();
    }
    UIManager::Instance->Hide<UILuckyShotInGamePage>();
}

/// Until the ball has come to something, or the player goes back before he has struck it.
Routine LuckyShotGame::TakeShot() {
    result.reset();
    prize.Credit();
    wasFree = Lucky().IsFreeShotAvailable();
    canShoot = true;
    UIManager::Instance->Show<UILuckyShotAimPage>();
    for (float rolled = 0; !result && isShotWanted; rolled += isRolling ? FrameTime::Delta() : 0) {
        if (rolled > longestRoll) FinishOnGround(0);
        co_await NextFrame();
    }
    canShoot = isRolling = false;
    LetPlayerAim();
    UIManager::Instance->Hide<UILuckyShotAimPage>();
}

Routine LuckyShotGame::Settle(int ring) {
    const Question asked = Question::Ask<golf::req::minigame_response>(
        golf::Message<golf::req::minigame_result>({.result = ring, .secondary_id = holeId}), this, [this](const auto& answer) {
            prize.Take(answer);
            if (!IsRunning()) prize.Credit();
        });
    while (asked.IsAwaited()) co_await NextFrame();
    if (!prize.IsEmpty()) {
        co_await Seconds(prizeDelay);
        const std::vector<bool>& golden = Lucky().Status()->golden_prizes;
        const auto index = static_cast<size_t>(ring);
        Routine showing = prize.Show(index < golden.size() && golden[index], &lent);
        co_await showing;
    }
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<lucky_shot_evt>(
        {{"isGold", !wasFree}, {"areaIndex", ring}, {"inHole", ThePlayer().IsInHole}});
    Lucky().RequestUpdate();  // what is left to win
    while (Lucky().IsAsking()) co_await NextFrame();
    if (!LuckyShotManager::UpdateArrived) co_return Quit();
    if (IsAnotherDay()) co_return;
    if (!wasFree && ring > 0 && target && Lucky().IsWon(ring)) target->RemoveAreaAnimated(ring);
    if (target && wasFree && !Lucky().IsFreeShotAvailable()) target->PlayPremiumEffects();
    Routine placing = Restart();
    co_await placing;
}

Routine LuckyShotGame::Restart() {
    GolfPlayer& player = ThePlayer();
    co_await Seconds(usualRestart);
    const Vector3 from = AimedBall::Place(player);
    if (!player.IsInHole) {
        GameSounds::Play("lucky_ball_vanishes");
        ShowEffect("Fx_BallAppears", from);
    }
    lent.PutOn(Lucky().IsFreeShotAvailable());
    CameraManager& camera = *CameraManager::Instance();
    camera.OverrideInLuckyShotMode = true;  // it turns on its way back
    PutOnTee();
    camera.OverrideInLuckyShotMode = false;
    Routine flight = camera.ShowAndReturn(from, ballVanishes, 1);
    co_await flight;
    ShowEffect("Fx_BallAppears", AimedBall::Place(player));
}

void LuckyShotGame::PutOnTee() {
    GolfPlayer& player = ThePlayer();
    player.MoveToSpawnPoint();
    player.HoleMagnet().SetEnabled(false);  // the cup must be hit
    player.SetShotsCount(0);
    LetPlayerAim();
}

void LuckyShotGame::OnFrame() {
    if (IsRunning() && GameStatus::Is(GameStateTypes::PlayingLuckyShot)) LetPlayerAim();
}

/// Others switch the input on, too, as they do in a match.
void LuckyShotGame::LetPlayerAim() {
    InputsManager* inputs = InputsManager::Instance();
    if (inputs && inputs->IsInputEnable() != canShoot) inputs->SetInputEnabled(canShoot);
}

bool LuckyShotGame::RestartGoldenShot() {
    if (!Lucky().IsFreeShotAvailable() && (PlayerData::Instance()->UserProducts->GetLuckyShotsOwned() < 1 || Lucky().AvailablePrizes() < 1))
        return false;
    return isShotWanted = true;
}

std::optional<int> LuckyShotGame::PlayedFreeShot() const {
    return wasFree && !Lucky().IsFreeShotAvailable() ? result : std::nullopt;
}

void LuckyShotGame::CancelShot() {
    if (canShoot) isShotWanted = false;
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// What a shot comes to

void LuckyShotGame::OnPlayer_Shot() {
    if (!canShoot) return;
    canShoot = false;
    isRolling = true;
    UIManager::Instance->Hide<UILuckyShotAimPage>();
    GolfNetworkManager::Send(golf::Message(golf::req::minigame_request));
    if (!wasFree) PlayerData::Instance()->UserProducts->UpdateLuckyShotOwned(-1);
    ZOGameEvents::GameEventTriggerData data;
    data.AddData("isGold", !wasFree);
    AchievementEvent.Raise("lucky_shot", data);
}

void LuckyShotGame::Finish(int won) {
    if (!IsRunning() || !isRolling || result) return;
    result = won;
    if (won == noPrize) return;
    if (target) target->Play(won > 0 ? won : target->GetInnermostTargetArea());
    CameraManager::Instance()->SetGameCameraState(GameplaycameraState::Aereal);
}

/// Not in the cup, which has a word of its own.
void LuckyShotGame::FinishOnGround(int ring) {
    if (!IsRunning() || !isRolling || result) return;
    GameSounds::Play(ring > 0 ? "lucky_ball_in_area_ok" : "lucky_ball_out");
    ShowFlyer(ring > 0 ? ShotResultType::Win : ShotResultType::Lose);
    if (ring > 0) ShowEffect("luckyHit", AimedBall::Place(ThePlayer()));
    Finish(ring > 0 ? ring : noPrize);
}

void LuckyShotGame::OnPlayer_Stopped() {
    const GolfPlayer& player = ThePlayer();
    if (player.IsInHole || !target || !player.CurrentHole()) return;
    const Vector3 way = (player.BallRigidbody().Object().Position() - player.CurrentHole()->GetHolePos()).Flat();
    FinishOnGround(target->GetTargetArea(way.Length()));
}

/// A golden shot into the cup, whose prize is gone already, wins the innermost ring.
int LuckyShotGame::PrizeInCup() const {
    return !wasFree && Lucky().IsWon(0) && target ? target->GetInnermostTargetArea() : 0;
}

void LuckyShotGame::OnPlayer_InHole() {
    if (!isRolling || result) return;
    GameSounds::Play("lucky_hole_in_one");
    if (const Hole* hole = ThePlayer().CurrentHole()) ShowEffect("luckyCup", hole->GetHoleGfxPosition());
    Finish(PrizeInCup());
}

void LuckyShotGame::OnBallLost() {
    FinishOnGround(0);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// The end

void LuckyShotGame::Quit() {
    End();
    GameStatus::Instance()->QuitGame(true, false);
}

void LuckyShotGame::End() {
    if (!IsRunning()) return;
    CustomizationDataHolder::EquipFromCardItem = false;
    lent.TakeOff();
    lent.Forget();
    canShoot = isRolling = false;
    prize.Abandon();
    ThePlayer().HoleMagnet().SetEnabled(true);
    Match::Instance()->IsToldToServer = true;
    INotices::SetFriendsPaused(false);
    UIManager& screens = *UIManager::Instance;
    screens.Hide<UILoadingScreen>();
    screens.Hide<UILuckyShotInGamePage>();
    screens.Hide<UILuckyShotAimPage>();
    screens.Fader->FadeToTransparent(fading);
    if (AppStateManager* state = AppStateManager::Instance()) state->RemoveOverridingState();
    SetEnabled(false);  // it hears no more of the ball
    game.Stop();
    if (CameraManager* camera = CameraManager::Instance()) camera->EndFlight();
}
