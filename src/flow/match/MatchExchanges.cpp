#include "flow/match/MatchExchanges.h"

#include "flow/game/GameManager.h"
#include "flow/match/MatchEnd.h"
#include "flow/match/MatchStart.h"
#include "net/GolfNetworkManager.h"
#include "protocol/MatchResults.h"
#include "protocol/Message.h"

CALLBACK_HANDLER(OnFieldReady)
CALLBACK_HANDLER(OnTutorialShown)

void OnFieldReady::Send() {
    GolfNetworkManager::Send(golf::Message(golf::req::field_ready));
}

void OnTutorialShown::Send(int state, const std::vector<int>& completedStates) {
    GolfNetworkManager::Send(golf::Message<golf::req::tutorial_shown>({.index = state, .completed_states = completedStates}));
}

namespace {

template <typename Part>
Part* Of() {
    GameManager* game = GameManager::Instance();
    return game ? game->Get<Part>() : nullptr;
}

class OnGameStarting final : public BaseCallbackHandler {
public:
    OnGameStarting() {
        RegisterEvent<golf::req::game_starting>(&OnGameStarting::Formed);
        RegisterEvent<golf::req::game_started>(&OnGameStarting::Started);
    }

private:
    void Formed(const golf::game_starting& told) {
        if (MatchStart* start = Of<MatchStart>()) start->TakeIn(told);
    }
    void Started(const golf::game_started& told) {
        if (MatchStart* start = Of<MatchStart>()) start->StartGameReceived(told);
    }
};
CALLBACK_HANDLER(OnGameStarting)

class OnGameEnded final : public BaseCallbackHandler {
public:
    OnGameEnded() {
        RegisterEvent<golf::req::game_ended>(&OnGameEnded::Ended);
        RegisterEvent<golf::req::update_user_stats>(&OnGameEnded::Finished);
        RegisterEvent<golf::req::user_match_ended>(&OnGameEnded::OtherFinished);
        RegisterEvent<golf::req::shootout_result>(&OnGameEnded::ShootoutDecided);
    }

private:
    void Ended(const golf::game_ended& told) {
        if (MatchEnd* end = Of<MatchEnd>()) end->OnGameEnded(told);
    }
    void Finished(const golf::update_user_stats& told) {
        if (MatchEnd* end = Of<MatchEnd>()) end->OnUpdateUserStats(told);
    }
    void OtherFinished(const golf::user_match_ended& told) {
        if (MatchEnd* end = Of<MatchEnd>()) end->UpdateRanks(told.rank);
    }
    void ShootoutDecided(const golf::shootout_result& told) {
        if (MatchEnd* end = Of<MatchEnd>()) end->UpdateRanks(told.rank);
    }
};
CALLBACK_HANDLER(OnGameEnded)

}  // namespace
