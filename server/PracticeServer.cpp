#include "server/PracticeServer.h"

#include <filesystem>
#include <future>

#include "engine/data/Enumeration.h"
#include "engine/data/Log.h"
#include "protocol/Friends.h"
#include "protocol/Leaderboards.h"
#include "protocol/MatchResults.h"
#include "protocol/Message.h"
#include "server/Link.h"
#include "server/people/SignIn.h"
#include "server/rewards/Collections.h"

using golf::req;

namespace {
std::map<req::type_enum, PracticeServer::Exchange>& Exchanges() {
    static std::map<req::type_enum, PracticeServer::Exchange> exchanges;
    return exchanges;
}

constexpr std::int64_t FirstMoment = 1'693'612'800;  // where the clock is moved: two days into a competition of a week

std::string PlayersIn(const std::string& folder) {
    std::filesystem::create_directories(folder);
    return folder + "/players.sqlite";
}
}  // namespace

/// What a session's state tells once. These requests say that the game has taken the state in.
static void ForgetNews(Player& player) {
    player.state.leaderboard_result_data.Clear();
    player.state.facebook_login_bonus.Clear();
    player.state.facebook_referral_rewards.clear();
    player.state.upgrade_bonus.Clear();
    player.state.is_client_update_available = false;
}

PracticeServer::PracticeServer(const Options& options)
    : ServerCore(PlayersIn(options.folder), options.configuration.empty() ? CONFIGURATION : options.configuration, options.times,
                 options.seed ? options.seed : std::random_device()()),
      rounds(*this),
      friends(*this),
      gifts(*this, friends),
      rooms(*this, rounds, friends),
      isClockMoved(options.isClockMoved),
      wallStart(options.isClockMoved ? FirstMoment : ::WallClock::UnixSeconds()),
      certificates(Certificates::In(options.folder)),
      network(*this, certificates, options.port) {
    competitionSeconds = options.competitionSeconds;
}

bool PracticeServer::Register(req::type_enum type, Exchange exchange) {
    return Exchanges().emplace(type, exchange).second;
}

void PracticeServer::Run(const std::function<void()>& action) {
    std::packaged_task<void()> task(action);
    network.Post([&task] { task(); });
    task.get_future().get();
}

void PracticeServer::Script(req::type_enum type, AnswerFunction answer) {
    Run([&] {
        if (answer)
            scripts[type] = std::move(answer);
        else
            scripts.erase(type);
    });
}

double PracticeServer::Now() const {
    return isClockMoved ? moved : NativeTime::Now() - start;
}

std::int64_t PracticeServer::WallClock() const {
    return wallStart + static_cast<std::int64_t>(Now());
}

void PracticeServer::Later(double seconds, std::function<void()> action) {
    if (isClockMoved)
        waiting.emplace(moved + seconds, std::move(action));
    else
        network.Later(seconds, std::move(action));
}

void PracticeServer::Advance(double seconds) {
    Run([&] { PassTime(seconds); });
}

void PracticeServer::PassTime(double seconds) {
    const double end = moved + seconds;
    while (!waiting.empty() && waiting.begin()->first <= end) {
        auto next = waiting.extract(waiting.begin());
        moved = std::max(moved, next.key());
        next.mapped()();
    }
    moved = end;
}

std::vector<Client*> PracticeServer::Clients() const {
    std::vector<Client*> all;
    for (const auto& [id, client] : clients) all.push_back(client.get());
    return all;
}

Client* PracticeServer::Find(const std::string& userId) const {
    auto found = clients.find(userId);
    return found == clients.end() ? nullptr : found->second.get();
}

/// A guest without a token is a new player. An unknown token is refused, and the game then starts as a new guest; other identities
/// were checked by their own services, so a new one is a new player, too.
Client* PracticeServer::LogIn(const std::shared_ptr<Link>& link, const golf::create_session& request) {
    if (refusal) {
        link->Disconnect(*refusal);
        return nullptr;
    }
    const bool isGuest = request.realm == golf::create_session::guest;
    golf::create_session accepted = request;
    std::string& token = isGuest ? accepted.authentication_token : accepted.alternate_token;

    std::optional<Player> player = token.empty() ? std::nullopt : players.FindByToken(token);
    if (!player && isGuest && !token.empty()) {
        link->Disconnect(golf::disconnect::incorrect_login);
        return nullptr;
    }
    const std::string identity = isGuest ? "" : request.authentication_token;
    if (!player && !isGuest) {
        // From now on this device has a token of its own, which tells it from others with the same identity.
        if (!identity.empty()) player = players.FindByToken(identity);
        token.clear();
    }
    if (!player) {
        player = Player::Create(PlayerStore::RandomText(8), "Guest_" + PlayerStore::RandomText(3), sheets);
        if (!identity.empty()) players.AddToken(identity, player->Id());
    }
    if (token.empty()) players.AddToken(token = PlayerStore::RandomText(16), player->Id());

    std::unique_ptr<Client>& client = clients[player->Id()];
    if (!client) client = std::make_unique<Client>(*this, std::move(*player));
    client->isSignedIn = request.realm == golf::create_session::facebook;
    if (client->isSignedIn) SignIn::Introduce(*this, client->player, identity);
    OpenSession(*client, link, accepted);
    Save(*client);
    if (client->isSignedIn) friends.OnSignedIn(*client);
    return client.get();
}

void PracticeServer::OpenSession(Client& client, const std::shared_ptr<Link>& link, const golf::create_session& request) {
    const bool goesOn = client.Connect(link, request);
    if (goesOn) {
        const bool hasMissedStart = client.MayHaveMissed(req::game_started, static_cast<std::uint32_t>(request.last_server_msg));
        const bool isMatchClosed = hasMissedStart && rounds.OnStartMissed(client);
        client.GoOn(request);
        // Had the game heard of the start all the same, it would play on alone.
        if (isMatchClosed) client.Send(golf::Message<req::game_ended>({.type = golf::game_ended::timeout}));
        rounds.OnReturn(client);
        rooms.OnReturn(client);
    } else {
        rounds.OnFreshLogin(client);
        if (client.isSignedIn) SignIn::PayPrize(*this, client.player);  // the session's state tells of it
        client.Begin(request);
    }
}

void PracticeServer::Answer(Client& client, const req& request) {
    if (request.type == req::create_session) return;  // one for each connection
    client.OnHeard(request);
    if (request.type == req::get_friend_request || request.type == req::get_season_pass_request) ForgetNews(client.player);
    const std::vector<golf::product_info> owned = client.player.state.products;
    auto script = scripts.find(request.type);
    if (script != scripts.end())
        AnswerFunction(script->second)(client, request);
    else
        AnswerAsUsual(client, request);
    if (request.type == req::ping) return;
    if (client.player.state.products != owned) Collections::TellChanges(client);
    Save(client);
}

void PracticeServer::LinkLost(Client& client, const Link& link) {
    if (client.Lose(link)) rounds.OnLinkLost(client);
}

void PracticeServer::Save(Client& client) {
    try {
        if (players.Save(client.player)) return;
    } catch (const std::exception& fault) {
        return Log::Error("{}: {} is kept in memory until it can be written", fault.what(), client.player.Id());  // a full disk, perhaps
    }
    std::optional<Player> kept = players.FindById(client.player.Id());
    Log::Warning("practice server: a request of {} was undone: its player could not have been read again", client.player.Id());
    if (kept) client.player = std::move(*kept);
}

void PracticeServer::Change(const std::string& userId, const std::function<void(Player&)>& change) {
    if (Client* here = Find(userId)) {
        change(here->player);
        return Save(*here);
    }
    std::optional<Player> away = players.FindById(userId);
    if (!away) return;
    change(*away);
    players.Save(*away);
}

void PracticeServer::AnswerAsUsual(Client& client, const req& request) {
    auto exchange = Exchanges().find(request.type);
    if (exchange != Exchanges().end())
        exchange->second(*this, client, request);
    else
        Log::Error("practice server: nobody answers {}; it needs an EXCHANGE", Name(request.type));
}
