// What the link to the game server promises, measured with the state of a player who owns a lot.

#include <filesystem>
#include <thread>

#include "Ratio.h"
#include "engine/web/TlsStream.h"
#include "net/link/NetworkManager.h"
#include "protocol/Envelope.h"
#include "protocol/Message.h"
#include "protocol/Player.h"
#include "protocol/Request.pb.h"
#include "server/PracticeServer.h"

namespace {

void OwnALot(Player& player) {
    for (int i = 0; i < 300; i++) player.Give(20'000 + i, i);
    for (int i = 0; i < 100; i++) player.state.achievements.push_back(i);
}

/// Seconds that the main thread spends on each of many messages that wait for it.
double DispatchTime(PracticeServer& server, const std::function<void(Client&)>& send) {
    constexpr size_t Messages = 300;
    TaskQueue tasks;
    NetworkManager network(tasks);
    size_t received = 0;
    network.RegisterToEventByType(golf::req::session_state, [&](const golf::req&) { received++; });
    TlsStream::TrustAlso(server.RootCertificate());
    network.InitializeConnection(NetworkManager::ConnectionType::Tcp, server.Port(), "localhost", true);
    while (!network.IsConnected(NetworkManager::ConnectionType::Tcp)) tasks.ServeFrame();
    tasks.ServeFrame();
    server.Script(golf::req::get_missions_request, [&](Client& client, const golf::req&) {
        for (size_t i = 0; i < Messages; i++) send(client);
    });
    golf::req request = golf::Message(golf::req::create_session);
    network.SendRequest(NetworkManager::ConnectionType::Tcp, request);
    request.type = golf::req::get_missions_request;
    network.SendRequest(NetworkManager::ConnectionType::Tcp, request);
    while (tasks.QueueCount() < Messages + 1) std::this_thread::sleep_for(std::chrono::milliseconds(1));

    auto start = std::chrono::steady_clock::now();
    while (tasks.QueueCount() > 0) tasks.ServeFrame();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count() / Messages;
}

}  // namespace

int main() {
    std::string folder = std::filesystem::temp_directory_path() / "golf-bench-link";
    Ratios ratios;
    {
        PracticeServer server({.folder = folder});
        Player player = Player::Create("0123456789abcdef", "Guest_01234", server.sheets);
        OwnALot(player);
        golf::req message = golf::Message<golf::req::session_state>(player.state);

        std::string bytes = golf::Encode(message);
        stock::req stockMessage;
        stockMessage.ParseFromString(bytes);
        volatile size_t sink = 0;
        double encode = ratios.Time([&] { sink = sink + golf::Encode(message).size(); });
        double stockEncode = ratios.Time([&] { sink = sink + stockMessage.SerializeAsString().size(); });
        double decode = ratios.Time([&] { sink = sink + static_cast<size_t>(golf::Decode<golf::req>(bytes)->type); });
        double stockDecode = ratios.Time([&] {
            stock::req fresh;
            fresh.ParseFromString(bytes);
            sink = sink + fresh.type();
        });
        std::printf("session state of %zu bytes: encode %.1f us, decode %.1f us\n", bytes.size(), encode * 1e6, decode * 1e6);
        ratios.AtMost("encoding a session state, against the bare library", encode / stockEncode, 1.5);
        ratios.AtMost("decoding a session state, against the bare library", decode / stockDecode, 1.5);

        std::string frame = Envelope::Frame(message).substr(4);
        double open = ratios.Time([&] { sink = sink + static_cast<size_t>(Envelope::Open(frame)->type); });
        double dispatch = DispatchTime(server, [&](Client& client) { client.Send(message); });
        std::printf("its frame of %zu bytes: open %.1f us, dispatch %.2f us\n", frame.size(), open * 1e6, dispatch * 1e6);
        ratios.AtMost("dispatching a session state, against what its decoding costs the other thread", dispatch / open, 0.1);
    }
    std::filesystem::remove_all(folder);
    return ratios.Result();
}
