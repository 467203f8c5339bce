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
        RegisterEvent(golf::req::game_starting, &OnGameStarting::Formed);
        RegisterEvent(golf::req::game_started, &OnGameStarting::Started);
    }

private:
    void Formed(const golf::req& message) {
        if (MatchStart* start = Of<MatchStart>()) start->TakeIn(message.game_starting_data.OrDefault());
    }
    void Started(const golf::req& message) {
        if (MatchStart* start = Of<MatchStart>()) start->StartGameReceived(message.game_started_data.OrDefault());
    }
};
CALLBACK_HANDLER(OnGameStarting)

class OnGameEnded final : public BaseCallbackHandler {
public:
    OnGameEnded() {
        RegisterEvent(golf::req::game_ended, &OnGameEnded::Ended);
        RegisterEvent(golf::req::update_user_stats, &OnGameEnded::Finished);
        RegisterEvent(golf::req::user_match_ended, &OnGameEnded::OtherFinished);
        RegisterEvent(golf::req::shootout_result, &OnGameEnded::ShootoutDecided);
    }

private:
    void Ended(const golf::req& message) {
        if (MatchEnd* end = Of<MatchEnd>()) end->OnGameEnded(message.game_ended_data.OrDefault());
    }
    void Finished(const golf::req& message) {
        if (MatchEnd* end = Of<MatchEnd>()) end->OnUpdateUserStats(message.update_user_stats_data.OrDefault());
    }
    void OtherFinished(const golf::req& message) {
        if (MatchEnd* end = Of<MatchEnd>()) end->UpdateRanks(message.user_match_ended_data.OrDefault().rank);
    }
    void ShootoutDecided(const golf::req& message) {
        if (MatchEnd* end = Of<MatchEnd>()) end->UpdateRanks(message.shootout_result_data.OrDefault().rank);
    }
};
CALLBACK_HANDLER(OnGameEnded)

}  // namespace
