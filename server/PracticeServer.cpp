#include "server/PracticeServer.h"

#include <filesystem>
#include <future>

#include "engine/data/Enumeration.h"
#include "engine/data/Log.h"
#include "server/Link.h"

using golf::req;

namespace {
std::map<req::type_enum, void (*)(Client&, const req&)>& Exchanges() {
    static std::map<req::type_enum, void (*)(Client&, const req&)> exchanges;
    return exchanges;
}
}  // namespace

PracticeServer::PracticeServer(const Options& options)
    : players((std::filesystem::create_directories(options.folder), options.folder + "/players.sqlite")),
      sheets(options.configuration.empty() ? CONFIGURATION : options.configuration),
      certificates(Certificates::In(options.folder)),
      network(*this, certificates, options.port) {}

bool PracticeServer::Register(req::type_enum type, void (*answer)(Client&, const req&)) {
    return Exchanges().emplace(type, answer).second;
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

Client* PracticeServer::Find(const std::string& userId) const {
    auto found = clients.find(userId);
    return found == clients.end() ? nullptr : found->second.get();
}

/// A guest without a token is a new player. An unknown token is refused, and the game then starts as a new guest; other identities
/// were checked by their own services, so a new one is a new player, too.
Client* PracticeServer::LogIn(const std::shared_ptr<Link>& link, const golf::create_session& request) {
    bool isGuest = request.realm == golf::create_session::guest;
    golf::create_session accepted = request;
    std::string& token = isGuest || request.alternate_token.empty() ? accepted.authentication_token : accepted.alternate_token;

    std::optional<Player> player = token.empty() ? std::nullopt : players.FindByToken(token);
    if (!player && isGuest && !token.empty()) {
        link->Disconnect(golf::disconnect::incorrect_login);
        return nullptr;
    }
    if (!player) {
        std::string id = PlayerStore::RandomText(8);
        player = Player::Create(id, "Guest_" + id.substr(0, 5), sheets);
        if (token.empty()) token = PlayerStore::RandomText(16);
        players.AddToken(token, id);
    }
    if (!isGuest) accepted.alternate_token = token;

    std::unique_ptr<Client>& client = clients[player->Id()];
    if (!client) client = std::make_unique<Client>(*this, std::move(*player));
    client->OpenSession(link, accepted);
    players.Save(client->player);
    return client.get();
}

void PracticeServer::Answer(Client& client, const req& request) {
    if (request.type == req::create_session) return;  // one for each connection
    client.lastClientMessage = std::max(client.lastClientMessage, request.client_message_number);
    auto script = scripts.find(request.type);
    if (script != scripts.end())
        AnswerFunction(script->second)(client, request);
    else
        AnswerAsUsual(client, request);
    if (request.type != req::ping) players.Save(client.player);
}

void PracticeServer::AnswerAsUsual(Client& client, const req& request) {
    auto exchange = Exchanges().find(request.type);
    if (exchange != Exchanges().end())
        exchange->second(client, request);
    else
        Log::Debug("practice server: nothing to answer to {}", Name(request.type));
}
