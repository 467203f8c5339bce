#include "server/Client.h"

#include <random>

#include "server/Link.h"

using golf::req;

void Client::Send(req message) {
    Pass(outbox.Add(std::move(message), MatchMilliseconds()));
}

void Client::Pass(const req& message) {
    if (auto connected = link.lock()) connected->Send(message);
}

void Client::SendPang(std::int32_t pingId) {
    req message;
    message.type = req::pang;
    message.pang_data = golf::pang{.id = pingId, .last_client_msg = static_cast<std::int32_t>(lastClientMessage)};
    Pass(message);
}

void Client::Disconnect(golf::disconnect::reason_enum reason) {
    if (auto connected = link.lock()) connected->Disconnect(reason);
}

void Client::OpenSession(std::shared_ptr<Link> newLink, const golf::create_session& request) {
    if (auto old = link.lock(); old && old != newLink) {
        if (request.is_reconnection)
            old->Cut();  // nothing that is still on its way may count any more
        else
            old->Disconnect(golf::disconnect::login_elsewhere);
    }
    link = newLink;
    if (request.is_reconnection) return SendState(request, outbox.Resume(static_cast<std::uint32_t>(request.last_server_msg)));
    outbox.Reset();
    lastClientMessage = 0;
    matchStart.reset();
    SendState(request, {});
}

void Client::SendState(const golf::create_session& request, Outbox::Missed missed) {
    req answer;
    answer.type = req::session_state;
    answer.server_message_number = outbox.NextNumber();
    golf::session_state& state = answer.session_state_data.Make();
    state = player.state;
    state.session_id = std::random_device()();
    (request.realm == golf::create_session::guest ? state.authentication_token : state.alternate_token) =
        request.realm == golf::create_session::guest ? request.authentication_token : request.alternate_token;
    state.is_reconnection_active = true;
    state.last_client_msg = static_cast<std::int32_t>(lastClientMessage);
    state.replay_buffer = std::move(missed.replay);
    player.state.is_first_login_ever = false;
    Pass(answer);
    for (const req& message : missed.again) Pass(message);
}

std::uint32_t Client::MatchMilliseconds() const {
    if (!matchStart) return 0;
    return static_cast<std::uint32_t>(
        std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - *matchStart).count());
}
