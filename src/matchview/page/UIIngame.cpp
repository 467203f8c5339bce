#include "matchview/page/UIIngame.h"

#include "config/ConfigurationHandlers.h"
#include "config/FeatureSwitches.h"
#include "config/TerrainType.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/match/Match.h"
#include "matchview/page/MatchPopups.h"
#include "menu/UIHeader.h"
#include "net/GameStatus.h"
#include "net/heartbeat/PingPangHandler.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIIngame, UIPage) {
    FIELDS(ContentGo, countdown, suddenDeath, ScoreGO, ScoreClassicGO, ScoreRushGO, RankGO, TapPromptGO, pauseBtn, playerScoreClassic,
           playerScoreRush, IngameRank, GameModeLabel, HoleGO, HoleLabel, ConnectionObject, ConnectionLabel, ClubInfo, UIClubAnimation,
           UIClub, LevelLabel, FadeOutDelay, IsContenGOVisible);
    METHODS(Signal_OnBtExitRelease);
}

static bool IsStandardMatch() {
    return GameStatus::Is(GameStateTypes::PlayingStandard);
}

// Coming and going

void UIIngame::InvokeShowStart() {
    UIPage::InvokeShowStart();
    Listen();
    UIManager& screens = *UIManager::Instance;
    screens.HideAll<UIHeader>();
    screens.HideAll<UIBackdrop>();
    screens.HideAll<UIPopup>();
    Match::Instance()->SuddenDeath.Reset();
    ConnectionObject->SetActive(false);
    ConnectionLabel->SetKey("waiting_connecting");
    pauseBtn->SetActive(true);
    ShowMode();
    IngameRank->InitializeLeaderboard();
}

void UIIngame::ShowMode() {
    const bool isStandard = IsStandardMatch();
    ScoreGO->SetActive(true);
    ScoreRushGO->SetActive(!isStandard);
    ScoreClassicGO->SetActive(isStandard);
    RankGO->SetActive(isStandard);
    if (!isStandard)
        GameModeLabel->SetKey("menu_rush");
    else if (RushGameplayTypeConfig::IsRushEnabled())
        GameModeLabel->SetKey("menu_classic");
    else
        GameModeLabel->SetText("");
    ShowHole();
    SetupTapPrompt();
    if (isStandard)
        playerScoreClassic->Clear();
    else
        playerScoreRush->Clear();
}

void UIIngame::ShowHole() {
    const Match& match = *Match::Instance();
    const StageManager* stage = StageManager::Instance();
    const int holes = (stage ? stage->CurrentHolesCount() : 0) - (match.IsInMatchWithShootout() ? 1 : 0);
    const int hole = match.ThePlayer->HoleCounter + 1;
    HoleGO->SetActive(hole <= holes);
    HoleLabel->SetText(std::to_string(hole) + "/" + std::to_string(holes));
}

void UIIngame::InvokeHideStart() {
    StopHearing();
    countdown->Stop();
    for (const Ref<SceneObject>& part : {ConnectionObject, RankGO, ScoreGO}) part->SetActive(false);
    IngameRank->Clear();
    pauseBtn->SetActive(true);
    UIPage::InvokeHideStart();
}

void UIIngame::InvokeHideEnd() {
    DisableClubInfo();
    UIPage::InvokeHideEnd();
}

void UIIngame::Listen() {
    Match& match = *Match::Instance();
    match.HoleOpened.WhileActive(this, &UIIngame::OnHoleOpened);
    match.PlayerScored.WhileActive(this, &UIIngame::OnPlayerScored);
    match.ShootoutChanged.WhileActive(this, &UIIngame::OnShootoutChanged);
    match.PlayerLeft.WhileActive(this, &UIIngame::OnPlayerLeft);
    match.ThePlayer->BeginHoleReached.WhileActive(this, &UIIngame::OnBeginHoleReached);
    match.ThePlayer->Shot.WhileActive(this, &UIIngame::OnShot);
    match.ThePlayer->OnShootoutShotEvent.WhileActive(this, &UIIngame::OnShootoutShot);
    match.ThePlayer->OnShootoutCompletedEvent.WhileActive(this, &UIIngame::OnShootoutCompleted);
    countdown->Ended.Once(this, &UIIngame::OnCountdownEnded);
    if (StageManager* stage = StageManager::Instance())
        stage->OnFadeForLoadingNextHole.WhileActive(this, &UIIngame::OnFadeForLoadingNextHole);
    GolfNetworkManager* network = GolfNetworkManager::Instance();
    if (!network) return;
    network->OnConnectionStateChange.WhileActive(this, &UIIngame::OnConnectionStateChange);
    PingPangHandler& heartbeat = *network->GetPingPangHandler();
    heartbeat.OnPingPangWarning.WhileActive(this, &UIIngame::OnPingWarning);
    heartbeat.PingReceived.WhileActive(this, &UIIngame::OnPingReceived);
}

// Countdowns

void UIIngame::HideContentForCountdown() {
    ContentGo->SetActive(false);
    DisableClubInfo();
}

void UIIngame::StartCountdown(float duration) {
    constexpr float beforeGo = 0.3f;  // seconds
    HideContentForCountdown();
    countdown->StartReady(duration * 0.001f + beforeGo);
}

void UIIngame::StartShootoutCountdown() {
    HideContentForCountdown();
    countdown->StartShootout(Match::Instance()->COUNTDOWN_SHOOTOUT_DURATION_MS * 0.001f);
}

void UIIngame::OnCountdownEnded() {
    ContentGo->SetActive(IsContenGOVisible);
    if (ShouldShowClub) {
        ClubInfo->SetActive(true);
        UIClubAnimation->Play("UIIngame@ClubInfoShow");
    }
    AppStateManager::ChangeMinor("CanShoot");
}

void UIIngame::OnFrame() {
    if (!IsShown() || !Match::Instance()) return;
    if (countdown->Step(FrameTime::Delta())) return;
    if (ContentGo->IsActiveSelf() != IsContenGOVisible) ContentGo->SetActive(IsContenGOVisible);
    suddenDeath->Step();
}

/// A match's last seconds go on while the game is away.
void UIIngame::OnPause(bool paused) {
    if (paused) {
        lastApplicationPauseTime = NativeTime::Now();
        return;
    }
    Match* match = Match::Instance();
    if (lastApplicationPauseTime >= 0 && match && match->SuddenDeath.IsActiveForMonkeys())
        match->SuddenDeath.AdjustWithDelay(static_cast<float>(NativeTime::Now() - lastApplicationPauseTime));
    lastApplicationPauseTime = -1;
}

// What happens in the match

void UIIngame::OnHoleOpened() {
    ShowHole();
    const Match& match = *Match::Instance();
    if (!IsStandardMatch() || match.ThePlayer->HoleCounter == 0) return;
    if (match.IsInShootoutHole())
        StartShootoutCountdown();
    else
        StartCountdown(match.COUNTDOWN_DURATION_MS);
}

void UIIngame::OnFadeForLoadingNextHole() {
    UIManager::Instance->Hide("UIFlyerMissionFeedback");
    if (!IsStandardMatch()) return;
    IngameRank->Open(false);
    if (Match::Instance()->IsInShootoutHole())
        IngameRank->InitializeLeaderboardShootout();
    else
        IngameRank->UpdateLeaderboard();
}

void UIIngame::OnPlayerScored() {
    if (IsStandardMatch() && !Match::Instance()->IsInShootoutHole()) IngameRank->UpdateLeaderboard();
}

void UIIngame::OnShootoutChanged() {
    IngameRank->UpdateLeaderboardShootout();
}

/// Once: whoever closes the ranking after that has seen it.
void UIIngame::OnShootoutCompleted(std::uint32_t) {
    pauseBtn->SetActive(false);
    if (IsStandardMatch()) IngameRank->Open(true);
}

void UIIngame::OnPlayerLeft(const PlayerLeftInfo& player) {
    IngameRank->OnPlayerQuit(player.ID);
}

void UIIngame::OnBeginHoleReached() {
    if (IsStandardMatch()) IngameRank->Open(true);
}

// The club

void UIIngame::SetupClubInfo(TerrainType terrain) {
    ClubsManager* clubs = ClubsManager::Instance();
    const Club* club = clubs ? clubs->GetEquippedClubForTerrainType(terrain) : nullptr;
    if (!club) return;
    UIClub->Setup(*club);
    LevelLabel->SetText(Translation::Text("level_label") + " " + std::to_string(club->Level));
}

void UIIngame::DisableClubInfo() {
    if (ClubInfo->IsActiveSelf()) ClubInfo->SetActive(false);
}

void UIIngame::OnShot() {
    Match::Instance()->ThePlayer->Shot.RemoveAll(this);
    if (ShouldShowClub) Start(HideClub());
}

Routine UIIngame::HideClub() {
    ShouldShowClub = false;
    co_await Seconds(FadeOutDelay);
    UIClubAnimation->Play("UIIngame@ClubInfoHide");
    while (UIClubAnimation->IsPlaying()) co_await NextFrame();
    DisableClubInfo();
}

// The tap prompt

void UIIngame::SetupTapPrompt() {
    constexpr int levelThatKnows = 2;
    const PlayerData* player = PlayerData::Instance();
    const std::string key = (player ? player->Id() : "") + TAP_PROMPT_PP;
    const bool isNew = player && player->ActivityDetails->Level() < levelThatKnows;
    if (IsStandardMatch() && !isNew) Settings::Player().SetInt(key, 1);
    TapPromptGO->SetActive(IsStandardMatch() && isNew && Settings::Player().GetInt(key) == 0);
}

void UIIngame::DisableTapPrompt() {
    if (!TapPromptGO->IsActiveSelf()) return;
    TapPromptGO->SetActive(false);
    Settings::Player().SetInt(PlayerData::Instance()->Id() + TAP_PROMPT_PP, 1);
}

// Pause and connection

void UIIngame::Signal_OnBtExitRelease() {
    IngameRank->Open(false);
    UIManager::Instance->Show<UIPausePopup>();
}

void UIIngame::OnConnectionStateChange(GolfNetworkManager::ConnectionEvaluatorState state) {
    ConnectionObject->SetActive(state != GolfNetworkManager::ConnectionEvaluatorState::Connected);
}

void UIIngame::OnPingWarning(int unanswered) {
    const int most = ConfigurationHandlers::Current().GeneralConfigs->GetIntValue("maxPingInactivitySilentReconnectionFeedback", 3);
    if (GolfNetworkManager::Instance()->IsReconnectEnabled() && unanswered > most) ConnectionObject->SetActive(true);
}
