#include "gameplay/match/exchanges/OnQuitGame.h"

#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Match.h"
#include "protocol/Message.h"

CALLBACK_HANDLER(OnQuitGame)

OnQuitGame::OnQuitGame() {
    RegisterEvent<golf::req::quit_game>(&OnQuitGame::Receive);
}

void OnQuitGame::Send() {
    GolfNetworkManager::Send(golf::Message(golf::req::quit_game));
}

void OnQuitGame::Receive(const golf::quit_game& left) {
    Match* match = Match::Instance();
    if (!match) return;
    if (match->ThePlayer && match->ThePlayer->ID() == left.match_id) {
        match->WasAwayTooLong = left.reason == golf::quit_game::disconnected || left.reason == golf::quit_game::minimized;
        return;
    }
    if (left.reason == golf::quit_game::rage_quit_shootout)
        match->PlayerQuitShootout(left.match_id);  // its ball stays
    else
        match->DestroyPlayer(left.match_id, true);
}
