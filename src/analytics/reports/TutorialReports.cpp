#include "analytics/reports/TutorialReports.h"

#include "analytics/GolfHalvern.h"
#include "matchview/page/MatchPopups.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "rewards/boxes/BoxesManager.h"

REGISTER(TutorialReports) {}

namespace {

constexpr const char *practiceHole = "FirstGameplayTutorial", *firstMatch = "MatchWithBotFirstGameplay", *firstBox = "TimedBoxTutorial";

}  // namespace

void TutorialReports::OnStart() {
    UIQuitPopupInGame::GameAborted.Add(this, &TutorialReports::OnGameAborted);
    GolfNetworkManager* connection = GolfNetworkManager::Instance();  // none for who plays a hole alone
    if (connection) connection->OnConnectionEnded.Add(this, &TutorialReports::OnConnectionEnded);
    BoxesManager::Instance()->PaidToOpen.Add(this, &TutorialReports::OnTutorialTimedBagPayToOpen);
}

void TutorialReports::OnTutorialStateDone() {
    Report();
    StateType.clear();
}

void TutorialReports::OnTutorialTimedBagPayToOpen() {
    if (StateType == firstBox) tutorialData.UserPaid = true;
}

bool TutorialReports::IsInterruptingGameplayTutorial() const {
    const GameStatus* game = GameStatus::Instance();
    return StateType == firstMatch && game && (game->IsPlayingMatches() || game->CurrentGameState() == GameStateTypes::PlayingTutorial);
}

void TutorialReports::OnGameAborted() {
    tutorialData.CurrentResult = "quit";
    if (IsInterruptingGameplayTutorial()) Report();
}

void TutorialReports::OnConnectionEnded() {
    if (!IsInterruptingGameplayTutorial()) return;
    tutorialData.CurrentResult = "connection_lost";
    Report();
}

void TutorialReports::Report() {
    Json event = Json::Object(
        {{"result", tutorialData.CurrentResult}, {"tutorial_step", StateType == firstMatch ? "MatchFirstGameplay" : StateType}});
    if (StateType == practiceHole) event.Set("extra_data", std::to_string(tutorialData.WrongShots));
    if (StateType == firstBox) event.Set("extra_data", tutorialData.UserPaid ? "user_paid" : "waited");
    GolfHalvern::Report("tutorial", event);
    tutorialData = {};
}
