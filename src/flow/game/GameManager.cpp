#include "flow/game/GameManager.h"

#include "ads/GolfVideoAds.h"
#include "config/player/PlayerData.h"
#include "content/CourseContent.h"
#include "core/gameevents/GolfGameEvents.h"
#include "customization/CustomizationSession.h"
#include "flow/FlowSession.h"
#include "flow/match/MatchEnd.h"
#include "flow/match/MatchStart.h"
#include "flow/match/StageDownloadHelper.h"
#include "flow/start/Preloader.h"
#include "flow/states/GameState.h"
#include "gameplay/GameplaySession.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/match/Match.h"
#include "gameplay/match/exchanges/OnQuitGame.h"
#include "luckyshot/LuckyShotSession.h"
#include "matchview/camera/CameraManager.h"
#include "matchview/matchmaking/Matchmaking.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "net/login/OnGetUserInfo.h"
#include "net/screens/UIConnectingPage.h"
#include "net/screens/UIWaitConnectPopup.h"
#include "presentation/PresentationSession.h"
#include "social/SocialSession.h"
#include "ui/screens/UIFader.h"
#include "ui/screens/UIManager.h"

REGISTER(GameManager) {}

GameManager* GameManager::Instance() {
    return static_cast<GameManager*>(GameStatus::Instance());
}

void GameManager::OnWake() {
    GameStatus::OnWake();
    gameState = &Object().Add<GameStateHandler>();
    Object().Add<MatchStart>();
    Object().Add<MatchEnd>();
    TierChoice::ForceToTierId = 0;
    TierChoice::isRematch = false;
}

void GameManager::OnStart() {
    if (GolfNetworkManager* connection = GolfNetworkManager::Instance()) {
        connection->OnConnectionEnded.Add(this, &GameManager::OnConnectionEnded);
        connection->OnConnectionStateChange.Add(this, &GameManager::OnConnectionStateChange);
    }
    OnGetUserInfo::OwnProfileReceived.Do(this, [](const golf::user_data&) { StageDownloadHelper::DownloadBundlesInBackground(); });
    ResetAll();
    if (GolfLoginFlow* login = GolfLoginFlow::Instance()) login->InitialLogin();
}

GameStateTypes GameManager::CurrentGameState() const {
    return gameState->CurrentGameStateType();
}
void GameManager::ChangeState(GameStateTypes next) {
    gameState->ChangeState(next);
}
bool GameManager::IsInTutorial() const {
    return FlowSession::IsInTutorial();
}
bool GameManager::IsInFirstTutorial() const {
    return FlowSession::IsInFirstTutorial();
}
bool GameManager::ShowsLuckyShotAtStartup() const {
    return Preloader::showLuckyShotAtStartup && LuckyShotSession::IsPlaying();
}

// The way into the menus

void GameManager::OpenFirstPage() {
    firstPage.Stop();
    firstPage = Start(EnterAndLoadMenu(UIManager::Instance->Pages().CurrentPage));
}

Routine GameManager::EnterAndLoadMenu(Ref<UIObject> oldPage) {
    GameplaySession::LeaveCourse();
    if (CameraManager* camera = CameraManager::Instance()) camera->SetGameplayCameraEnabled(false);
    co_await EndOfFrame();
    // A link that breaks meanwhile leaves its popup alone: the next session begins here again.
    const auto isOffline = [] {
        const GolfNetworkManager* connection = GolfNetworkManager::Instance();
        return connection && !connection->IsConnected();
    };
    while (!SessionStateArrived || !UserInfoArrived || !Preloader::PreloadEndOperation || isOffline()) co_await NextFrame();
    if (FlowSession::IsInFirstTutorial() || CurrentGameState() != GameStateTypes::Menu) co_return;

    UIManager& screens = *UIManager::Instance;
    screens.Hide<UIWaitConnectPopup>();
    screens.Hide<UIConnectingPage>();
    CustomizationSession::PreparePage();
    const Ref<UIObject> page = screens.Pages().CurrentPage;
    if (page && page != oldPage) co_return;  // the player has chosen one already
    if (SocialSession::OpenFirstPage()) co_return;
    if (PlayerData::Instance()->TiersData->IsNewTierUnlocked() && screens.Show("UITiersPage")) co_return;
    if (!screens.FindShown("UIMatchmaking")) screens.Show("UIMain");
}

// The match

bool GameManager::IsOtherPlayer(std::uint32_t matchId) const {
    const Match* match = Match::Instance();
    const GolfPlayer* player = match ? match->GetPlayerById(matchId) : nullptr;
    return player && player != match->ThePlayer.Get();
}

void GameManager::DisableAllBotAi() {
    if (Match* match = Match::Instance()) match->DisableAllBotAi();
}

void GameManager::AdjustSuddenDeathWithDelay(float seconds) {
    if (Match* match = Match::Instance()) match->SuddenDeath.AdjustWithDelay(seconds);
}

void GameManager::OnFrame() {
    const GolfNetworkManager* connection = GolfNetworkManager::Instance();
    if (CurrentGameState() != GameStateTypes::Menu || (connection && connection->IsInMatchmakingAndNotStartedPlaying())) return;
    if (CourseContent::AreBundlesChanged()) CourseContent::OnBundlesChanged();
}

void GameManager::OnConnectionStateChange(ConnectionEvaluatorState state) {
    InputsManager* inputs = InputsManager::Instance();
    if (!inputs || !inputs->InputBall) return;
    // A match that the server can resume goes on without it.
    if (state == ConnectionEvaluatorState::Connected)
        inputs->InputBall->SetInputEnabled(true);
    else if (!GolfNetworkManager::Instance()->IsReconnectEnabled())
        inputs->InputBall->SetInputEnabled(false);
}

// The way out of it

void GameManager::EndMatch() {
    IsStartedPlaying = false;
    Get<MatchEnd>()->Forget();
    if (Match* match = Match::Instance()) {
        match->Clock.Pause();
        match->ClearPlayersAndEffects();
        match->ThePlayer->OnQuitMatch();
    }
    FlowSession::UnloadCourse();
}

void GameManager::LeaveMatchmaking() {
    if (Match* match = Match::Instance()) match->ClearPlayersAndEffects();
    IsStartedPlaying = false;
    FlowSession::UnloadCourse();  // of a match that came too late
    PresentationSession::FadeInMenuMusic(1);
}

void GameManager::QuitGame(bool withFade, bool evaluateInterstitial) {
    IsStartedPlaying = false;
    TierChoice::isRematch = false;
    Get<MatchEnd>()->Forget();
    OnQuitGame::Send();
    if (!quitting) quitting = Start(Quit(withFade, evaluateInterstitial));
}

namespace {

/// Nobody touches a match that is being left, however the leaving ends.
struct TouchesOff {
    TouchesOff() { Set(false); }
    ~TouchesOff() { Set(true); }
    static void Set(bool on) {
        if (!World::Exists()) return;
        UIManager::SetInputsEnabled(on);
        if (InputProvider* inputs = InputProvider::Instance()) inputs->SetEnabled(on);
    }
};

}  // namespace

Routine GameManager::Quit(bool withFade, bool mayShowAd) {
    Routine covering = CoverMatch(withFade);
    co_await covering;
    if (GolfVideoAds* ads = mayShowAd ? GolfVideoAds::Instance() : nullptr) {
        Routine adBreak = ads->ShowInterstitialVideo();  // the player can close it
        co_await adBreak;
    }
    Routine leaving = LeaveForMenus(withFade);
    co_await leaving;
}

Routine GameManager::CoverMatch(bool withFade) {
    constexpr float darkening = 0.3f;
    const TouchesOff touchesOff;
    const Ref<UIFader> fader = UIManager::Instance->Fader;
    if (withFade && fader) {
        fader->FadeIn(darkening);
        co_await Seconds(darkening);
        co_await EndOfFrame();
    } else if (auto* background = UIManager::Instance->Get<UISharedBackground>()) {  // until the next page stands
        background->SetSkipAnimation(true);
        UIManager::Instance->Show<UISharedBackground>();
    }
}

Routine GameManager::LeaveForMenus(bool withFade) {
    constexpr float revealing = 0.35f;
    const TouchesOff touchesOff;
    const Ref<UIFader> fader = UIManager::Instance->Fader;
    EndMatch();
    co_await EndOfFrame();
    ChangeState(GameStateTypes::Menu);
    PresentationSession::FadeInMenuMusic(1);  // a match that never began has silenced the menus without leaving them
    if (CameraManager* camera = CameraManager::Instance()) camera->SetGameplayCameraEnabled(false);
    if (withFade && fader) fader->FadeOut(revealing);
}

void GameManager::QuitGameInstantly(bool gotoOffgame) {
    OnQuitGame::Send();
    EndMatch();
    if (gotoOffgame) ChangeState(GameStateTypes::Menu);
}

void GameManager::QuitGameForTutorial() {
    EndMatch();
    ChangeState(GameStateTypes::Menu);
}

void GameManager::ResetAll() {
    if (Match* match = Match::Instance()) {
        match->IsInCountDown = false;
        match->ClearPlayersAndEffects();
    }
    FlowSession::UnloadCourse();
}

void GameManager::OnConnectionEnded() {
    if (IsPlaying() || IsStartedPlaying) {
        QuitGameInstantly(false);
        for (Component* part : Object().Components()) part->StopAllRoutines();
        UIManager::Instance->Fader->ClearFade();  // one of them may have darkened the screen
        ResetAll();
    }
    if (!IsStartedPlaying && !IsInReward()) UIManager::Instance->Hide("UIMatchmaking");
}

void GameManager::TriggerLoginGameEvent() {
    using golf::create_session;
    const create_session::realm_enum realm = PlayerData::Instance()->LoginData.realm;
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<login_evt>(
        {{"guest", realm == create_session::guest}, {"fb", realm == create_session::facebook}, {"apple", realm == create_session::apple}});
}
