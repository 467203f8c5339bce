#include "server/Client.h"

#include <algorithm>
#include <random>
#include <utility>

#include "protocol/Message.h"
#include "server/Link.h"
#include "server/SessionPart.h"
#include "server/rewards/Moments.h"
#include "server/rewards/Progress.h"
#include "server/rewards/Updates.h"

using golf::req;

/// The highest number of a request that was heard, apart from those for a session. Saved with what the request did: nothing is done twice,
/// even if the server dies before it can answer.
static constexpr const char* LastRequest = "last_request";

Client::Client(ServerCore& server, Player known) : server(server), player(std::move(known)) {
    // A match that the last run of the server led is gone. The game leaves it when the server knows nothing of its requests.
    if (Progress::Leave(player)) Moments::Set(player, LastRequest, 0);
}

void Client::Send(req message) {
    server.Save(*this);
    Pass(outbox.Add(std::move(message), MatchMilliseconds()));
}

void Client::Pass(const req& message) {
    if (auto connected = link.lock()) connected->Send(message);
}

void Client::SendPang(std::int32_t pingId) {
    req message = golf::Message<req::pang>({.id = pingId, .last_client_msg = static_cast<std::int32_t>(Moments::Of(player, LastRequest))});
    Pass(message);
}

void Client::Disconnect(golf::disconnect::reason_enum reason) {
    if (auto connected = link.lock()) connected->Disconnect(reason);
}

// The link and the session

bool Client::Connect(std::shared_ptr<Link> newLink, const golf::create_session& request) {
    const std::string& token = request.realm == golf::create_session::guest ? request.authentication_token : request.alternate_token;
    const std::string last = std::exchange(device, token);
    const bool goesOn = request.is_reconnection && (last.empty() || last == token);
    if (auto old = std::exchange(link, newLink).lock(); old && old != newLink) {
        if (goesOn)
            old->Cut();  // nothing that is still on its way may count any more
        else
            old->Disconnect(golf::disconnect::login_elsewhere);
    }
    lastHeard = server.Now();
    return goesOn;
}

bool Client::Lose(const Link& lost) {
    if (link.lock().get() != &lost) return false;
    link.reset();
    lostAt = server.Now();
    return true;
}

void Client::OnHeard(const req& request) {
    Moments::Set(player, LastRequest, std::max<std::int64_t>(Moments::Of(player, LastRequest), request.client_message_number));
    lastHeard = server.Now();
}

void Client::GoOn(const golf::create_session& request) {
    SendState(request, outbox.Resume(static_cast<std::uint32_t>(request.last_server_msg)));
}

void Client::Begin(const golf::create_session& request) {
    Progress::Leave(player);
    const std::vector<Tier> tiers = Tier::All(server.sheets);
    Progress::OpenTiers(player, tiers);
    Progress::GiveFirstClubs(player, tiers, server.sheets);
    Updates::OnLogin(server, player, request.client_version);
    outbox.Reset();
    matchStart.reset();
    SendState(request, {});
    Moments::Set(player, LastRequest, 0);  // only now: the client must not repeat what was done before
}

void Client::SendState(const golf::create_session& request, Outbox::Missed missed) {
    req answer = golf::Message(req::session_state);
    answer.server_message_number = outbox.NextNumber();
    golf::session_state& state = answer.session_state_data.Make();
    state = SessionPart::Begin(server, player);
    state.session_id = std::random_device()();
    (request.realm == golf::create_session::guest ? state.authentication_token : state.alternate_token) =
        request.realm == golf::create_session::guest ? request.authentication_token : request.alternate_token;
    state.is_reconnection_active = true;
    state.last_client_msg = static_cast<std::int32_t>(Moments::Of(player, LastRequest));
    state.replay_buffer = std::move(missed.replay);
    player.state.is_first_login_ever = false;
    Pass(answer);
    for (const req& message : missed.again) Pass(message);
}

std::uint32_t Client::MatchMilliseconds() const {
    return matchStart ? static_cast<std::uint32_t>((server.Now() - *matchStart) * 1000) : 0;
}

bool Client::IsThere() const {
    return IsConnected() && server.Now() - lastHeard < server.times.silent;
}

bool Client::MayTalk() {
    constexpr double eachLine = 1, atOnce = 5;  // seconds
    const double until = std::max(talksUntil, server.Now()) + eachLine;
    if (until > server.Now() + atOnce) return false;
    talksUntil = until;
    return true;
}

void Client::ForgetMatch() {
    matchStart.reset();
    outbox.Forget([](const req& message) {
        switch (message.type) {
            case req::game_starting:
            case req::game_started:
            case req::game_ended:
            case req::shot_taken:
            case req::stop_moving:
            case req::hole_completed:
            case req::next_hole:
            case req::quit_game:
            case req::change_ownership:
            case req::start_sudden_death:
            case req::chat_message_notification:
            case req::update_user_stats:
            case req::user_match_ended:
            case req::shootout_starting:
            case req::shootout_taken:
            case req::shootout_end:
            case req::shootout_result: return true;
            default: return false;
        }
    });
}
