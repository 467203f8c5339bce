#include "luckyshot/LuckyShotManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/HoleConfigHandler.h"
#include "config/handlers/LuckyShotConfigHandler.h"
#include "config/player/PlayerData.h"
#include "content/CourseContent.h"
#include "core/gameevents/AchievementEvent.h"
#include "core/gameevents/GameEventsSystem.h"
#include "core/gameevents/GolfGameEvents.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "engine/data/Utf8.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/ball/PlayerHoleMagnet.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/hazards/MovingObject.h"
#include "gameplay/match/Match.h"
#include "luckyshot/LuckyShotTarget.h"
#include "luckyshot/UIBoxPrizePopup.h"
#include "luckyshot/UIFlyerLuckyShot.h"
#include "luckyshot/UILuckyShotAimPage.h"
#include "luckyshot/UILuckyShotInGamePage.h"
#include "matchview/camera/CameraCover.h"
#include "matchview/camera/CameraManager.h"
#include "menu/UIHeader.h"
#include "menu/doors/Notices.h"
#include "menu/doors/PrizePopup.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "presentation/effects/EffectsManager.h"
#include "protocol/Message.h"
#include "rewards/Delivery.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/cards/UIOpenBoxPage.h"
#include "ui/GameSounds.h"
#include "ui/popups/InputBlock.h"
#include "ui/popups/UIFlyersRequestsManager.h"
#include "ui/popups/UILoadingScreen.h"
#include "ui/screens/UIFader.h"
#include "ui/states/AppStateManager.h"

namespace {

constexpr const char* sessionsKey = "_ppk_lssc";
constexpr float fading = 0.2f, ringsGrow = 1, flightBack = 1.6f, prizeDelay = 2, longestRoll = 40, usualRestart = 0.7f, ballVanishes = 0.3f;
constexpr int mostRetries = 4;

const GeneralConfigHandler& Values() {
    return *ConfigurationHandlers::Current().GeneralConfigs;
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

REGISTER(LuckyShotManager) {}

void LuckyShotManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<ILuckyShot>(this);
    ServeRoomsBelow<ILuckyShotButton>(this);
}

void LuckyShotManager::OnStart() {
    if (GolfNetworkManager* link = GolfNetworkManager::Instance()) link->OnConnectionEnded.Once(this, &LuckyShotManager::OnConnectionEnded);
    CustomizationDataHolder::KeptFromLuckyShot.Once(this, &LuckyShotManager::SaveEquipment);
}

bool LuckyShotManager::LuckyShotButtonHasBadge() const {
    return Values().GetBoolAbTestedValue("luckyShotButtonHasBadge", false);
}
bool LuckyShotManager::LuckyShotIsTriggeredAtStartup() const {
    return Values().GetBoolAbTestedValue("luckyShotIsTriggeredAtStartup", false);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// What may be played

void LuckyShotManager::OnSessionStateReceived() {
    Settings::Player().SetInt(sessionsKey, SessionCounter() + 1);
}

int LuckyShotManager::SessionCounter() const {
    return Settings::Player().GetInt(sessionsKey);
}

void LuckyShotManager::OnDataReceived(const golf::lucky_shot& next) {
    status = next;
    nextFreeShotAt = NativeTime::Now() + static_cast<double>(next.secs_until_next_free_lucky_shot);
    const auto* prizes = ConfigurationHandlers::Current().LuckyShotConfigs->GetGoldenShotPrizesConfig(next.prizeId);
    isFreeShotAvailable = prizes && Utf8::Lower(prizes->PrizeTag) == "daily_free";
}

float LuckyShotManager::TimeToNextFreeShot() const {
    return static_cast<float>(std::max(0.0, nextFreeShotAt - NativeTime::Now()));
}

bool LuckyShotManager::IsWon(int prize) const {
    const auto index = static_cast<size_t>(prize);
    return !isFreeShotAvailable && status && index < status->already_won.size() && status->already_won[index] == 1;
}

std::optional<int> LuckyShotManager::PlayedFreeShot() const {
    return wasFree && !isFreeShotAvailable ? result : std::nullopt;
}

int LuckyShotManager::AvailablePrizes() const {
    constexpr int prizes = 4;  // in the cup, and on three rings
    int left = 0;
    for (int prize = 0; prize < prizes; ++prize) left += !IsWon(prize);
    return left;
}

void LuckyShotManager::RequestUpdate() {
    UpdateArrived = false;
    using req = golf::req;
    update =
        Question::Ask<req::lucky_shot_update_response>(golf::Message(req::lucky_shot_update_request), this, [this](const auto& answer) {
            const golf::lucky_shot* next = answer.Success();
            if (!next) return;
            UpdateArrived = true;
            OnDataReceived(*next);
            OnUpdateResponse.Raise();
        });
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// A game

void LuckyShotManager::StartGameLuckyShot() {
    if (IsRunning() || !status) return;
    GameStatus::Instance()->SelectedGameplayType = GameplayTypes::luckyshot;
    INotices::SetFriendsPaused(true);
    SaveEquipment();
    result.reset();
    game = Start(Play());
}

Routine LuckyShotManager::Play() {
    while (IsLocked) co_await NextFrame();
    while (true) {
        Routine opening = OpenHole();
        co_await opening;
        if (!target) {
            Quit();
            co_return;
        }
        Routine shots = PlayShots();
        co_await shots;
    }
}

Routine LuckyShotManager::OpenHole() {
    const InputBlock untilTheBallIsSeen = InputBlock::Hold();
    Routine loading = Prepare();
    co_await loading;
    if (!isHoleLoaded.value_or(false) || !ThePlayer().CurrentHole()) co_return;
    OnHoleLoaded();

    // The rings first, and then back to the ball
    Routine flight =
        CameraManager::Instance()->ShowAndReturn(ThePlayer().CurrentHole()->GetHoleGfxPosition(), ringsGrow + fading, flightBack);
    UIManager::Instance->Fader->FadeToTransparent(fading);
    target->Animate(ringsGrow,
                    isFreeShotAvailable ? std::vector<int>() : std::vector<int>(status->already_won.begin(), status->already_won.end()));
    co_await flight;
}

Routine LuckyShotManager::Prepare() {
    isHoleLoaded.reset();
    target = nullptr;
    holeId = status->holeId;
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
    player.StartPositionID = std::clamp(status->spawnPointId, 1, 3) - 1;
    StageManager& stage = *StageManager::Instance();
    stage.AllHolesLoaded.Once(this, &LuckyShotManager::OnAllHolesLoaded);
    stage.Load(land, {holeId});
    stage.SetMirroredList({status->mirrored_hole});
    while (!isHoleLoaded) co_await NextFrame();
}

/// A hole that isn't on this device yet; gives up after some failures.
Routine LuckyShotManager::Download(int land, int hole) {
    if (CourseContent::AreLoaded(land, {hole})) co_return;
    failedDownloads = 0;
    CourseContent::OnDownloadFailed.Once(this, &LuckyShotManager::OnEnvAndHoleDownloadFailed);
    UILoadingScreen* screen = UIManager::Instance->Show<UILoadingScreen>();
    for (int attempt = 0; attempt <= mostRetries && !CourseContent::AreLoaded(land, {hole}); ++attempt) {
        CourseContent::StartDownload(land, {hole}, true, true);
        CourseContent::PrioritizeLuckyShotHole(land, hole);
        while (failedDownloads <= attempt && !CourseContent::AreLoaded(land, {hole})) {
            screen->LoadingUpdate((CourseContent::DownloadProgress(land, {hole}) + CourseContent::LoadProgress(land, {hole})) / 2);
            co_await NextFrame();
        }
    }
    CourseContent::OnDownloadFailed.RemoveAll(this);
    UIManager::Instance->Hide<UILoadingScreen>();
}

void LuckyShotManager::OnHoleLoaded() {
    UIManager::Instance->Hide<UILoadingScreen>();
    GameStatus::Instance()->ChangeState(GameStateTypes::PlayingLuckyShot);
    if (AppStateManager* state = AppStateManager::Instance())
        state->SetOverridingState(StateManager::State::Lucky_Shot, "WaitingLuckyShotPopup");
    GolfPlayer& player = ThePlayer();
    player.Shot.Once(this, &LuckyShotManager::OnPlayer_Shot);
    player.Stopped.Once(this, &LuckyShotManager::OnPlayer_Stopped);
    player.BeginHoleReached.Once(this, &LuckyShotManager::OnPlayer_InHole);
    SceneObject& rings = SceneObject::Create("LuckyShotTarget", &player.CurrentHole()->Object());
    target = &rings.Add<LuckyShotTarget>();
    target->isGolden = !isFreeShotAvailable;
    target->Init(player.CurrentHole()->GetHoleGfxPosition());
    ShowRingsThroughPendulum(*player.CurrentHole());
    EquipItems();
    PutOnTee();
}

/// The rings of a free shot are there again when the next one is due.
bool LuckyShotManager::IsAnotherDay() const {
    return status->holeId != holeId || (isFreeShotAvailable && target && target->isGolden);
}

Routine LuckyShotManager::PlayShots() {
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
Routine LuckyShotManager::AskPlayer() {
    constexpr float betweenQuestions = 5;  // seconds
    isShotWanted = false;
    UIManager::Instance->Show<UILuckyShotInGamePage>();
    for (float sinceQuestion = betweenQuestions; !isShotWanted && !IsAnotherDay(); sinceQuestion += FrameTime::Delta()) {
        const bool isNextDue = !isFreeShotAvailable && TimeToNextFreeShot() <= 0;
        if (isNextDue && sinceQuestion >= betweenQuestions) {
            RequestUpdate();
            sinceQuestion = 0;
        }
        co_await NextFrame();
    }
    UIManager::Instance->Hide<UILuckyShotInGamePage>();
}

/// Until the ball has come to something, or the player goes back before he has struck it.
Routine LuckyShotManager::TakeShot() {
    result.reset();
    CreditPrize();
    wasFree = isFreeShotAvailable;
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

Routine LuckyShotManager::Settle(int ring) {
    const Question asked = Question::Ask<golf::req::minigame_response>(
        golf::Message<golf::req::minigame_result>({.result = ring, .secondary_id = holeId}), this, &LuckyShotManager::OnReceivePrize);
    while (asked.IsAwaited()) co_await NextFrame();
    if (!won.contents.empty()) {
        Routine giving = GetPrizeDelayed(ring);
        co_await giving;
    }
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<lucky_shot_evt>(
        {{"isGold", !wasFree}, {"areaIndex", ring}, {"inHole", ThePlayer().IsInHole}});
    RequestUpdate();  // what is left to win
    while (update.IsAwaited()) co_await NextFrame();
    if (!UpdateArrived) co_return Quit();
    if (IsAnotherDay()) co_return;
    if (!wasFree && ring > 0 && target && IsWon(ring)) target->RemoveAreaAnimated(ring);
    if (target && wasFree && !isFreeShotAvailable) target->PlayPremiumEffects();
    Routine placing = Restart();
    co_await placing;
}

Routine LuckyShotManager::Restart() {
    GolfPlayer& player = ThePlayer();
    co_await Seconds(usualRestart);
    const Vector3 from = AimedBall::Place(player);
    if (!player.IsInHole) {
        GameSounds::Play("lucky_ball_vanishes");
        ShowEffect("Fx_BallAppears", from);
    }
    EquipItems();
    CameraManager& camera = *CameraManager::Instance();
    camera.OverrideInLuckyShotMode = true;  // it turns on its way back
    PutOnTee();
    camera.OverrideInLuckyShotMode = false;
    Routine flight = camera.ShowAndReturn(from, ballVanishes, 1);
    co_await flight;
    ShowEffect("Fx_BallAppears", AimedBall::Place(player));
}

void LuckyShotManager::PutOnTee() {
    GolfPlayer& player = ThePlayer();
    player.MoveToSpawnPoint();
    player.HoleMagnet().SetEnabled(false);  // the cup must be hit
    player.SetShotsCount(0);
    LetPlayerAim();
}

void LuckyShotManager::OnFrame() {
    const GameStatus* game = GameStatus::Instance();
    if (IsRunning() && game && game->CurrentGameState() == GameStateTypes::PlayingLuckyShot) LetPlayerAim();
}

/// Others switch the input on, too, as they do in a match.
void LuckyShotManager::LetPlayerAim() {
    InputsManager* inputs = InputsManager::Instance();
    if (inputs && inputs->IsInputEnable() != canShoot) inputs->SetInputEnabled(canShoot);
}

bool LuckyShotManager::RestartGoldenShot() {
    if (!isFreeShotAvailable && (PlayerData::Instance()->UserProducts->GetLuckyShotsOwned() < 1 || AvailablePrizes() < 1)) return false;
    return isShotWanted = true;
}

void LuckyShotManager::CancelShot() {
    if (canShoot) isShotWanted = false;
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// What a shot comes to

void LuckyShotManager::OnPlayer_Shot() {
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

void LuckyShotManager::Finish(int prize) {
    if (!IsRunning() || !isRolling || result) return;
    result = prize;
    if (prize == noPrize) return;
    if (target) target->Play(prize > 0 ? prize : target->GetInnermostTargetArea());
    CameraManager::Instance()->SetGameCameraState(GameplaycameraState::Aereal);
}

/// Not in the cup, which has a word of its own.
void LuckyShotManager::FinishOnGround(int ring) {
    if (!IsRunning() || !isRolling || result) return;
    GameSounds::Play(ring > 0 ? "lucky_ball_in_area_ok" : "lucky_ball_out");
    ShowFlyer(ring > 0 ? ShotResultType::Win : ShotResultType::Lose);
    if (ring > 0) ShowEffect("luckyHit", AimedBall::Place(ThePlayer()));
    Finish(ring > 0 ? ring : noPrize);
}

void LuckyShotManager::OnPlayer_Stopped() {
    const GolfPlayer& player = ThePlayer();
    if (player.IsInHole || !target || !player.CurrentHole()) return;
    Vector3 way = player.BallRigidbody().Object().Position() - player.CurrentHole()->GetHolePos();
    way.y = 0;
    FinishOnGround(target->GetTargetArea(way.Length()));
}

/// A golden shot into the cup, whose prize is gone already, wins the innermost ring.
int LuckyShotManager::PrizeInCup() const {
    return !wasFree && IsWon(0) && target ? target->GetInnermostTargetArea() : 0;
}

void LuckyShotManager::OnPlayer_InHole() {
    if (!isRolling || result) return;
    GameSounds::Play("lucky_hole_in_one");
    if (const Hole* hole = ThePlayer().CurrentHole()) ShowEffect("luckyCup", hole->GetHoleGfxPosition());
    Finish(PrizeInCup());
}

void LuckyShotManager::OnRespawnTriggerDetected() {
    FinishOnGround(0);
}

void LuckyShotManager::OnReceivePrize(const Question::Answer<golf::req::minigame_response>& answer) {
    const auto* prize = answer.Success();
    if (!prize) return;
    const Delivery delivery(*answer);
    const int box = static_cast<int>(prize->timed_bag_id);
    if (BoxesManager::IsBox(box))
        won = {delivery.Take(prize->items_won), box, prize->video_card_available};
    else
        won = {delivery.Take(std::vector{prize->prize.OrDefault()})};
    if (!IsRunning()) CreditPrize();
}

void LuckyShotManager::CreditPrize() {
    Delivery::CreditAll(std::exchange(won, {}).contents);
}

/// Where the coins fly to. Nothing leads away from there.
void LuckyShotManager::ShowBalance(bool on) {
    UIHeader& header = *UIManager::Instance->Get<UIHeader>();
    header.EnableCurrencyButtons(!on);
    if (!on) return UIManager::Instance->Hide(header);
    header.SetupLayout(UIHeader::Layout::HideAll);
    UIManager::Instance->Show<UIHeader>();
}

Routine LuckyShotManager::GetPrizeDelayed(int ring) {
    co_await Seconds(prizeDelay);
    IPrizePopup* popup = RoomAbove<IPrizePopup>();
    if (won.boxId) {
        const auto index = static_cast<size_t>(ring);
        Routine opening = OpenBox(index < status->golden_prizes.size() && status->golden_prizes[index]);
        co_await opening;
    } else if (popup) {
        ShowBalance(true);
        popup->Show({.titleKey = "prize_acquired_panel_title", .item = won.contents.front()});
        do co_await NextFrame();
        while (UIManager::Instance->FindShown("UIGenericPrizePopup"));
        ShowBalance(false);
    }
    CreditPrize();
}

Routine LuckyShotManager::OpenBox(bool isGolden) {
    UIManager& screens = *UIManager::Instance;
    screens.Get<UIBoxPrizePopup>()->SetupPopup(won.boxId, isGolden);
    screens.Show<UIBoxPrizePopup>();
    do co_await NextFrame();
    while (screens.FindShown("UIBoxPrizePopup"));

    UnEquipItems();  // its cards are put on for good
    CameraManager::Instance()->SetGameplayCameraEnabled(false);
    BoxesManager::Instance()->OpenBox(BoxesManager::GetCategoryFromInt(won.boxId), BoxOpening::GoldenShot, isGolden);
    BoxesManager::Instance()->OnProgressiveChestResponse(std::exchange(won.contents, {}), won.isVideoCardAvailable);
    do co_await NextFrame();
    while (screens.FindShown("UIOpenBoxPage"));
    CustomizationDataHolder::EquipFromCardItem = false;
    CameraManager::Instance()->SetGameplayCameraEnabled(true);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// The end

void LuckyShotManager::Quit() {
    EndGameLuckyShot();
    GameStatus::Instance()->QuitGame(true, false);
}

void LuckyShotManager::EndGameLuckyShot() {
    if (!IsRunning()) return;
    CustomizationDataHolder::EquipFromCardItem = false;
    UnEquipItems();
    previousEquipments.clear();
    canShoot = isRolling = false;
    if (UIManager::Instance->FindShown("UIGenericPrizePopup")) ShowBalance(false);
    CreditPrize();
    GolfPlayer& player = ThePlayer();
    player.Shot.Remove(this, &LuckyShotManager::OnPlayer_Shot);
    player.Stopped.Remove(this, &LuckyShotManager::OnPlayer_Stopped);
    player.BeginHoleReached.Remove(this, &LuckyShotManager::OnPlayer_InHole);
    player.HoleMagnet().SetEnabled(true);
    StageManager::Instance()->AllHolesLoaded.Remove(this, &LuckyShotManager::OnAllHolesLoaded);
    CourseContent::OnDownloadFailed.RemoveAll(this);
    Match::Instance()->IsToldToServer = true;
    INotices::SetFriendsPaused(false);
    UIManager& screens = *UIManager::Instance;
    screens.Hide<UILoadingScreen>();
    screens.Hide<UILuckyShotInGamePage>();
    screens.Hide<UILuckyShotAimPage>();
    screens.Fader->FadeToTransparent(fading);
    if (AppStateManager* state = AppStateManager::Instance()) state->RemoveOverridingState();
    game.Stop();
}

/// Also while the hole is still being prepared: nothing may stay dark or deaf.
void LuckyShotManager::OnConnectionEnded() {
    isFreeShotAvailable = false;
    EndGameLuckyShot();
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// Lent equipment

void LuckyShotManager::SaveEquipment() {
    previousEquipments.clear();
    for (CustomizationSlotId slot : {CustomizationSlotId::BallItems, CustomizationSlotId::Clubs})
        if (const std::vector<int>* worn = CustomizationDataHolder::GetDataList(slot)) previousEquipments[slot] = *worn;
}

void LuckyShotManager::EquipItems() {
    const std::string set = isFreeShotAvailable ? "luckyShotFree" : "luckyShotPremium";
    if (PlayerCustomizationDataManager* items = PlayerCustomizationDataManager::Instance())
        for (const char* kind : {"Trail", "Skin"}) items->Equip(CustomizationSlotId::BallItems, Values().GetIntValue(set + kind, 0));
    if (ClubsManager* clubs = ClubsManager::Instance()) {
        clubs->EquipClub(Values().GetIntValue(set + "Club", 0));
        clubs->UtilizeClub(TerrainType::Grass);
        clubs->SetStatsForGoldenShot(Values().GetIntArray(set + "CubStats", ','));
    }
}

void LuckyShotManager::UnEquipItems() {
    if (previousEquipments.empty()) return;
    for (const auto& [slot, worn] : previousEquipments) CustomizationDataHolder::SetDataList(slot, worn);
    if (PlayerCustomizationDataManager* items = PlayerCustomizationDataManager::Instance()) items->ApplyData();
}
