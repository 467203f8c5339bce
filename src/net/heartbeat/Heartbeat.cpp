#include "net/heartbeat/Heartbeat.h"

#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/link/MessageNumbering.h"
#include "net/link/OnMove.h"
#include "protocol/Message.h"
#include "protocol/Session.h"

using golf::game_timeout_state;
using golf::req;

CALLBACK_HANDLER(OnPing)
CALLBACK_HANDLER(OnPang)
CALLBACK_HANDLER(OnTimeOutState)
CALLBACK_HANDLER(OnMinimizeGame)

void OnPing::Send(NetworkManager::ConnectionType kind, int id, float roundTrip) {
    GolfNetworkManager* manager = GolfNetworkManager::Instance();
    if (!manager) return;
    if (kind == NetworkManager::ConnectionType::Udp) return manager->SendRequest(kind, OnMove::PingDatagram(id));
    req message = golf::Message(req::ping);
    message.rtt_data = roundTrip;
    message.ping_data =
        golf::ping{.id = id, .player_rtt = roundTrip, .last_server_msg = static_cast<std::int32_t>(manager->Numbering().ServerMsgId())};
    manager->SendRequest(kind, std::move(message));
}

OnPang::OnPang() {
    RegisterEvent<req::pang>(&OnPang::Received);
}

void OnPang::Received(const golf::pang& pang) {
    if (GolfNetworkManager* manager = GolfNetworkManager::Instance()) manager->PangReceived(pang);
}

namespace {

void SendTimeoutState(game_timeout_state::time_enum timer, game_timeout_state::game_state_enum game) {
    GolfNetworkManager* manager = GolfNetworkManager::Instance();
    if (!manager || !manager->IsConnected()) return;
    req message = golf::Message(req::game_timeout_event);
    message.game_timeout_data = game_timeout_state{.timer_state = timer, .game_state = game};
    GolfNetworkManager::Send(std::move(message));
}

}  // namespace

void OnTimeOutState::DisableConnectionTimeout() {
    connectionTimeoutIsEnabled = false;
    SendTimeoutState(game_timeout_state::off, game_timeout_state::interstitial);
}

void OnTimeOutState::EnableConnectionTimeout() {
    connectionTimeoutIsEnabled = true;
    SendTimeoutState(game_timeout_state::on, game_timeout_state::offgame);
}

OnMinimizeGame::OnMinimizeGame() {
    RegisterEvent<req::minimize_game>(&OnMinimizeGame::Received);
}

void OnMinimizeGame::Send(bool pause) {
    req message = golf::Message(req::minimize_game);
    const GameStatus* game = GameStatus::Instance();
    const std::uint32_t participant = game && game->IsPlayingMatches() ? GolfNetworkManager::Instance()->ClientID : 0;
    message.minimize_game_data = golf::minimize_game{.pause = pause, .match_id = participant};
    GolfNetworkManager::Send(std::move(message));
}
