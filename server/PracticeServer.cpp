#include "server/PracticeServer.h"

#include <filesystem>
#include <future>

#include "engine/data/Enumeration.h"
#include "engine/data/Log.h"
#include "server/Link.h"

using golf::req;

namespace {
std::map<req::type_enum, PracticeServer::Exchange>& Exchanges() {
    static std::map<req::type_enum, PracticeServer::Exchange> exchanges;
    return exchanges;
}

std::string PlayersIn(const std::string& folder) {
    std::filesystem::create_directories(folder);
    return folder + "/players.sqlite";
}
}  // namespace

PracticeServer::PracticeServer(const Options& options)
    : ServerCore(PlayersIn(options.folder), options.configuration.empty() ? CONFIGURATION : options.configuration, options.times,
                 options.seed ? options.seed : std::random_device()()),
      rounds(*this),
      isClockMoved(options.isClockMoved),
      wallStart(std::chrono::duration_cast<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()).count()),
      certificates(Certificates::In(options.folder)),
      network(*this, certificates, options.port) {}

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
    return isClockMoved ? moved : std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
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
    bool isGuest = request.realm == golf::create_session::guest;
    golf::create_session accepted = request;
    std::string& token = isGuest || request.alternate_token.empty() ? accepted.authentication_token : accepted.alternate_token;

    std::optional<Player> player = token.empty() ? std::nullopt : players.FindByToken(token);
    if (!player && isGuest && !token.empty()) {
        link->Disconnect(golf::disconnect::incorrect_login);
        return nullptr;
    }
    if (!player) {
        const std::string text = PlayerStore::RandomText(8), id = "Guest_" + text;  // the game asks nobody for pictures of guests
        player = Player::Create(id, "Guest_" + text.substr(0, 5), sheets);
        if (token.empty()) token = PlayerStore::RandomText(16);
        players.AddToken(token, id);
    }
    if (!isGuest) accepted.alternate_token = token;

    std::unique_ptr<Client>& client = clients[player->Id()];
    if (!client) client = std::make_unique<Client>(*this, std::move(*player));
    OpenSession(*client, link, accepted);
    Save(*client);
    return client.get();
}

void PracticeServer::OpenSession(Client& client, const std::shared_ptr<Link>& link, const golf::create_session& request) {
    client.Connect(link, request.is_reconnection);
    if (request.is_reconnection) {
        if (client.MayHaveMissed(req::game_started, static_cast<std::uint32_t>(request.last_server_msg))) rounds.OnStartMissed(client);
        client.GoOn(request);
        rounds.OnReturn(client);
    } else {
        rounds.OnFreshLogin(client);
        client.Begin(request);
    }
}

void PracticeServer::Answer(Client& client, const req& request) {
    if (request.type == req::create_session) return;  // one for each connection
    client.OnHeard(request);
    auto script = scripts.find(request.type);
    if (script != scripts.end())
        AnswerFunction(script->second)(client, request);
    else
        AnswerAsUsual(client, request);
    if (request.type != req::ping) Save(client);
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

void PracticeServer::AnswerAsUsual(Client& client, const req& request) {
    auto exchange = Exchanges().find(request.type);
    if (exchange != Exchanges().end())
        exchange->second(*this, client, request);
    else
        Log::Error("practice server: nobody answers {}; it needs an EXCHANGE", Name(request.type));
}
