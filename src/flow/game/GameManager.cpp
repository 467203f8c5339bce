#include "flow/game/GameManager.h"

#include "config/player/PlayerData.h"
#include "core/gameevents/GolfGameEvents.h"
#include "customization/CustomizationSession.h"
#include "flow/FlowSession.h"
#include "flow/start/Preloader.h"
#include "flow/states/GameState.h"
#include "gameplay/GameplaySession.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "net/screens/UIConnectingPage.h"
#include "net/screens/UIWaitConnectPopup.h"
#include "social/SocialSession.h"
#include "ui/screens/UIManager.h"

REGISTER(GameManager) {}

GameManager* GameManager::Instance() { return static_cast<GameManager*>(GameStatus::Instance()); }

void GameManager::OnWake() {
    GameStatus::OnWake();
    gameState = &Object().Add<GameStateHandler>();
}

void GameManager::OnStart() {
    if (GolfNetworkManager* connection = GolfNetworkManager::Instance())
        connection->OnConnectionEnded.Add(this, &GameManager::OnConnectionEnded);
    ResetAll();
    if (GolfLoginFlow* login = GolfLoginFlow::Instance()) login->InitialLogin();
}

GameStateTypes GameManager::CurrentGameState() const { return gameState->CurrentGameStateType(); }
void GameManager::ChangeState(GameStateTypes next) { gameState->ChangeState(next); }
bool GameManager::IsInTutorial() const { return FlowSession::IsInFirstTutorial(); }
bool GameManager::ShowsLuckyShotAtStartup() const { return Preloader::showLuckyShotAtStartup; }

// The way into the menus

void GameManager::OpenFirstPage() {
    firstPage.Stop();
    firstPage = Start(EnterAndLoadMenu());
}

Routine GameManager::EnterAndLoadMenu() {
    GameplaySession::LeaveCourse();
    co_await EndOfFrame();
    while (!SessionStateArrived || !UserInfoArrived || !Preloader::PreloadEndOperation) co_await NextFrame();
    if (FlowSession::IsInFirstTutorial()) co_return;

    UIManager& screens = *UIManager::Instance;
    screens.Hide<UIWaitConnectPopup>();
    screens.Hide<UIConnectingPage>();
    CustomizationSession::PreparePage();
    if (SocialSession::OpenFirstPage()) co_return;
    if (PlayerData::Instance()->TiersData->IsNewTierUnlocked() && screens.Show("UITiersPage")) co_return;
    if (!screens.FindShown("UIMatchmaking")) screens.Show("UIMain");
}

// The way out of a match

void GameManager::LeaveMatchmaking() {
    ClearPlayersAndEffects();
    IsStartedPlaying = false;
}

void GameManager::QuitGame(bool, bool) { QuitGameInstantly(true); }

void GameManager::QuitGameInstantly(bool gotoOffgame) {
    LeaveMatchmaking();
    if (gotoOffgame) ChangeState(GameStateTypes::Menu);
}

void GameManager::ResetAll() {
    ClearPlayersAndEffects();
    FlowSession::UnloadCourse();
}

void GameManager::OnConnectionEnded() {
    if (IsPlaying() || IsStartedPlaying) {
        QuitGameInstantly(false);
        StopAllRoutines();
        ResetAll();
    }
    if (!IsStartedPlaying && !IsInReward()) UIManager::Instance->Hide("UIMatchmaking");
}

void GameManager::TriggerLoginGameEvent() {
    using golf::create_session;
    const create_session::realm_enum realm = PlayerData::Instance()->LoginData.realm;
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<login_evt>({{"guest", realm == create_session::guest},
                                                                 {"fb", realm == create_session::facebook},
                                                                 {"apple", realm == create_session::apple}});
}
