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
    BoxesManager::Instance()->PaidToOpen.Add(this, &TutorialReports::OnPaidToOpen);
}

/// The first match is being played, and hasn't brought the player any further yet.
bool TutorialReports::IsInterruptingGameplayTutorial() const {
    const GameStatus* game = GameStatus::Instance();
    return chapter == firstMatch && game && (game->IsPlayingMatches() || game->CurrentGameState() == GameStateTypes::PlayingTutorial);
}

void TutorialReports::OnGameAborted() {
    result = "quit";
    if (IsInterruptingGameplayTutorial()) Report();
}

void TutorialReports::OnConnectionEnded() {
    if (!IsInterruptingGameplayTutorial()) return;
    result = "connection_lost";
    Report();
}

void TutorialReports::Report() {
    Json event = Json::Object({{"result", result}, {"tutorial_step", chapter == firstMatch ? "MatchFirstGameplay" : chapter}});
    if (chapter == practiceHole) event.Set("extra_data", std::to_string(wrongShots));
    if (chapter == firstBox) event.Set("extra_data", userPaid ? "user_paid" : "waited");
    GolfHalvern::Report("tutorial", event);
    result = "none";
    wrongShots = 0;
    userPaid = false;
}
