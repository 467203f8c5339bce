#include "net/link/MessageNumbering.h"

#include <algorithm>
#include <ranges>

#include "protocol/Match.h"
#include "protocol/MatchResults.h"
#include "protocol/Message.h"

using golf::req;

MessageNumbering::MessageNumbering(NetworkManager& network, MatchForRecovery& match) : network(network), match(match) {
    network.OnServerMessageReceived = [this](const req& message) { OnServerMessageReceived(message); };
}

void MessageNumbering::SendRequest(NetworkManager::ConnectionType kind, req request) {
    bool sendNow = isConnected || request.type == req::create_session || request.type == req::quit_game;
    if (request.type != req::ping) {
        request.client_message_number = static_cast<std::uint32_t>(++clientMsgId);
        AddIntoMsgList(request);
    }
    if (sendNow || !reconnectEnabled) network.SendRequest(kind, request);
}

void MessageNumbering::AddIntoMsgList(const req& request) {
    msgList.push_back(request);
    if (msgList.size() > maxReqPoolSize) msgList.pop_front();
}

void MessageNumbering::OnServerMessageReceived(const req& message) {
    if (message.type == req::pang) return;
    if (message.server_message_number > serverMsgId || message.type == req::game_started) serverMsgId = message.server_message_number;
}

void MessageNumbering::ClearConfirmedClientRequests(std::int32_t lastClientMessage) {
    if (lastClientMessage < 0) return;
    std::erase_if(msgList,
                  [&](const req& request) { return request.client_message_number <= static_cast<std::uint32_t>(lastClientMessage); });
}

void MessageNumbering::OnSilentReconnection(const std::vector<golf::replay_buffer>& missed, std::int32_t lastClientMessage) {
    ClearConfirmedClientRequests(lastClientMessage);
    FilterMissedClientRequests(missed);
    SendMissedClientRequests();
    ListenMissedServerMsgs(missed);
    serverMsgId = 0;
}

/// What a player did on a hole that is over by now, or what a bot did that others play by now, is of no use any more.
void MessageNumbering::FilterMissedClientRequests(const std::vector<golf::replay_buffer>& missed) {
    bool movedOn = HasMatchMovedOn(missed);
    std::erase_if(msgList, [&](const req& request) {
        return IsMatchRequest(request.type) && (movedOn || (!match.IsAgainstBotsOnly() && IsOfOtherPlayer(request)));
    });
}

bool MessageNumbering::HasMatchMovedOn(const std::vector<golf::replay_buffer>& missed) const {
    return std::ranges::any_of(missed, [&](const golf::replay_buffer& entry) {
        const req& message = entry.payload.OrDefault();
        switch (message.type) {
            case req::shootout_starting:
            case req::update_user_stats: return true;
            case req::next_hole: return match.IsStandardGameplay();
            case req::game_ended: {
                auto reason = message.game_ended_data.OrDefault().type;
                return reason == golf::game_ended::timeout || (reason == golf::game_ended::normal && match.IsStandardGameplay());
            }
            default: return false;
        }
    });
}

bool MessageNumbering::IsMatchRequest(req::type_enum type) {
    return type == req::hole_completed || type == req::stop_moving || type == req::shot_taken;
}

bool MessageNumbering::IsOfOtherPlayer(const req& request) const {
    switch (request.type) {
        case req::hole_completed: return match.IsOtherPlayer(request.hole_completed_data.OrDefault().match_id);
        case req::stop_moving: return match.IsOtherPlayer(request.stop_moving_data.OrDefault().match_id);
        case req::shot_taken: return match.IsOtherPlayer(request.shot_taken_data.OrDefault().match_id);
        default: return false;
    }
}

/// A shot at the lucky target is over when the link is: the server gives it back.
static bool EndsWithLink(req::type_enum type) {
    return type == req::create_session || type == req::enter_game_queue_request || type == req::minigame_request ||
           type == req::minigame_result;
}

void MessageNumbering::SendMissedClientRequests() {
    for (req& request : std::exchange(msgList, {})) {
        if (EndsWithLink(request.type)) continue;
        const std::uint32_t number = request.client_message_number;
        SendRequest(NetworkManager::ConnectionType::Tcp, std::move(request));
        if (OnSentAgain) OnSentAgain(number, static_cast<std::uint32_t>(clientMsgId));
    }
}

void MessageNumbering::ListenMissedServerMsgs(const std::vector<golf::replay_buffer>& missed) {
    isRecovering = true;
    for (const golf::replay_buffer& entry : missed) {
        const req& message = entry.payload.OrDefault();
        network.OnServerMessageResponse(message);
        bool startsSuddenDeath = message.type == req::start_sudden_death ||
                                 (message.type == req::hole_completed && message.hole_completed_data.OrDefault().start_sudden_death);
        if (startsSuddenDeath && match.IsPlayingStandard()) match.ReduceSuddenDeath(match.SecondsSinceStart() - entry.timestamp * 0.001);
    }
    isRecovering = false;
}
