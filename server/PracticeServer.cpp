#include "server/PracticeServer.h"

#include <filesystem>
#include <future>
#include <thread>

#include "engine/data/Enumeration.h"
#include "engine/data/Log.h"
#include "server/Link.h"

using asio::ip::tcp;
using golf::req;

namespace {
std::map<req::type_enum, void (*)(Client&, const req&)>& Exchanges() {
    static std::map<req::type_enum, void (*)(Client&, const req&)> exchanges;
    return exchanges;
}
}  // namespace

class PracticeServer::Network {
public:
    Network(PracticeServer& server, std::uint16_t port)
        : server(server), tls(asio::ssl::context::tls_server), acceptor(io, {asio::ip::address_v4::loopback(), port}) {
        tls.use_certificate_chain_file(server.certificates.certificate);
        tls.use_private_key_file(server.certificates.key, asio::ssl::context::pem);
        Accept();
        thread = std::thread([this] { io.run(); });
    }
    ~Network() {
        io.stop();
        thread.join();
    }

    void Accept() {
        acceptor.async_accept([this](std::error_code error, tcp::socket socket) {
            if (!error) std::make_shared<Link>(std::move(socket), tls, server, server.faults)->Start();
            if (acceptor.is_open()) Accept();
        });
    }

    PracticeServer& server;
    asio::io_context io;
    asio::ssl::context tls;
    tcp::acceptor acceptor;
    std::thread thread;
};

PracticeServer::PracticeServer(const Options& options)
    : players((std::filesystem::create_directories(options.folder), options.folder + "/players.sqlite")),
      sheets(options.configuration.empty() ? CONFIGURATION : options.configuration),
      certificates(Certificates::In(options.folder)),
      network(std::make_unique<Network>(*this, options.port)) {
    port = network->acceptor.local_endpoint().port();
}

PracticeServer::~PracticeServer() {
    network.reset();
}

bool PracticeServer::Register(req::type_enum type, void (*answer)(Client&, const req&)) {
    return Exchanges().emplace(type, answer).second;
}

void PracticeServer::Run(const std::function<void()>& action) {
    std::packaged_task<void()> task(action);
    asio::post(network->io, [&task] { task(); });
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

void PracticeServer::Later(double seconds, std::function<void()> action) {
    auto timer = std::make_shared<asio::steady_timer>(network->io, std::chrono::microseconds(static_cast<std::int64_t>(seconds * 1e6)));
    timer->async_wait([timer, action = std::move(action)](std::error_code) { action(); });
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
