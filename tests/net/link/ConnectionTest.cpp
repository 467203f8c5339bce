// How a connection comes about, ends, and what the main thread hears of it.
#include <gmock/gmock.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include "net/link/GameClient.h"
#include "net/link/OnMove.h"
#include "net/link/UdpConnection.h"
#include "protocol/Message.h"

using golf::req;
using testing::ElementsAre;

namespace {

using Tcp = std::integral_constant<NetworkManager::ConnectionType, NetworkManager::ConnectionType::Tcp>;

/// A port on loopback that takes connections, or datagrams, and says nothing.
class SilentPort {
public:
    explicit SilentPort(int type = SOCK_STREAM) : socket(::socket(AF_INET, type, 0)) {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        bind(socket, reinterpret_cast<sockaddr*>(&address), size);
        if (type == SOCK_STREAM) listen(socket, 5);
        getsockname(socket, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
    }
    ~SilentPort() { close(socket); }
    int socket, port;
};

/// Writes down what happens, in order.
class Listener {
public:
    explicit Listener(NetworkManager& network) {
        network.RegisterToEvent(NetworkEventType::ConnectionSuccess, this, &Listener::Success);
        network.RegisterToEvent(NetworkEventType::ConnectionSuccess, this, &Listener::Success);  // still told once
        network.RegisterToEvent(NetworkEventType::ConnectionFail, this, &Listener::Fail);
        network.RegisterToEvent(NetworkEventType::ConnectionLost, this, &Listener::Lost);
        network.RegisterToEvent(NetworkEventType::UdpMessage, this, &Listener::Datagram);
    }
    std::vector<std::string> heard;

private:
    void Success(const OnMessageReceivedEventArgs& data) { heard.push_back("success " + data.message); }
    void Fail(const OnMessageReceivedEventArgs& data) { heard.push_back("fail " + data.message); }
    void Lost(const OnMessageReceivedEventArgs&) { heard.push_back("lost"); }
    void Datagram(const OnMessageReceivedEventArgs& data) { heard.push_back(data.byteArray); }
};

class ConnectionTest : public testing::Test {
protected:
    ConnectionTest() { client.comesBack = false; }

    bool Hears(size_t count) {
        return client.Until([&] { return listener.heard.size() >= count; }, 5);
    }

    TemporaryPlayerFolder folder;
    PracticeServer server{{.folder = folder.Path()}};
    GameClient client{server};
    Listener listener{client.network};
};

TEST_F(ConnectionTest, TrustsOnlyTheRightServer) {
    SilentPort closed(SOCK_DGRAM);
    struct Case {
        const char* what;
        const char* host;
        int port;
        bool trusted;
    };
    for (auto [what, host, port, trusted] :
         {Case{"nobody listens", "localhost", closed.port, true}, Case{"unknown host", "no-such-host.invalid", server.Port(), true},
          Case{"another name", "127.1", server.Port(), true}, Case{"unknown root", "localhost", server.Port(), false}}) {
        SCOPED_TRACE(what);
        listener.heard.clear();
        TlsStream::TrustAlso(trusted ? server.RootCertificate() : "");
        client.network.InitializeConnection(Tcp(), port, host, true);
        EXPECT_EQ(client.network.GetConnectionStatus(Tcp()), NetStatus::Connecting);
        EXPECT_TRUE(Hears(2));
        EXPECT_THAT(listener.heard, ElementsAre("fail tcp", "lost"));
        EXPECT_EQ(client.network.GetConnectionStatus(Tcp()), NetStatus::NotConnected);
    }
    TlsStream::TrustAlso(server.RootCertificate());
    listener.heard.clear();
    client.Connect();
    EXPECT_TRUE(client.Until([&] { return client.sessions == 1; }));
    EXPECT_EQ(client.network.GetStats(Tcp()).port, server.Port());
    client.network.CloseConnections();
    EXPECT_FALSE(client.network.IsConnected(Tcp()));
    EXPECT_TRUE(Hears(2));
    EXPECT_THAT(listener.heard, ElementsAre("success tcp", "lost"));
}

TEST_F(ConnectionTest, CanBeClosedWhileConnecting) {
    SilentPort silent;
    for (const char* host : {"localhost", "no-such-host.invalid"}) {
        listener.heard.clear();
        client.network.InitializeConnection(Tcp(), silent.port, host, true);
        client.network.CloseConnections();
        client.network.CloseConnections();
        EXPECT_TRUE(Hears(2));
        EXPECT_THAT(listener.heard, ElementsAre("fail tcp", "lost"));
    }
    client.network.InitializeConnection(Tcp(), silent.port, "localhost", true);  // and left alone at the end
}

TEST_F(ConnectionTest, IsLostWhenTheServerClosesIt) {
    client.Connect();
    ASSERT_TRUE(client.Until([&] { return client.sessions == 1; }));
    server.Run([&] { server.CutAfter = [](Fault::Direction, const req&) { return true; }; });
    client.Ping();  // and nothing else that could fail
    EXPECT_TRUE(Hears(2));
    EXPECT_THAT(listener.heard, ElementsAre("success tcp", "lost"));
}

TEST_F(ConnectionTest, KnowsItsPlayersAgain) {
    client.Connect();
    ASSERT_TRUE(client.Until([&] { return client.sessions == 1; }));
    EXPECT_FALSE(client.userId.empty());
    GameClient sameDevice(server), otherDevice(server), stranger(server);
    sameDevice.token = client.token;
    stranger.token = "made up";
    stranger.comesBack = false;
    int refused = 0;
    stranger.network.RegisterToEventByType(req::disconnect, [&](const req& message) { refused = message.disconnect_data->reason; });
    for (GameClient* next : {&sameDevice, &otherDevice, &stranger}) next->Connect();
    EXPECT_TRUE(sameDevice.Until([&] { return sameDevice.sessions == 1; }));
    EXPECT_TRUE(otherDevice.Until([&] { return otherDevice.sessions == 1; }));
    EXPECT_TRUE(stranger.Until([&] { return refused != 0; }));
    EXPECT_EQ(sameDevice.userId, client.userId);
    EXPECT_NE(otherDevice.userId, client.userId);
    EXPECT_EQ(refused, golf::disconnect::incorrect_login);
}

TEST_F(ConnectionTest, SendsDatagrams) {
    constexpr auto udp = NetworkManager::ConnectionType::Udp;
    SilentPort peer(SOCK_DGRAM);
    client.network.InitializeConnection(udp, peer.port, "127.0.0.1", true);
    client.network.SendRequest(udp, OnMove::PingDatagram(258));
    char received[64];
    sockaddr_in from{};
    socklen_t size = sizeof from;
    ASSERT_EQ(recvfrom(peer.socket, received, sizeof received, 0, reinterpret_cast<sockaddr*>(&from), &size), 5);
    EXPECT_EQ(std::string(received, 5), std::string("\x0b\2\1\0\0", 5));
    SilentPort stranger(SOCK_DGRAM);
    sendto(stranger.socket, "forged", 6, 0, reinterpret_cast<sockaddr*>(&from), size);
    sendto(peer.socket, "answer", 6, 0, reinterpret_cast<sockaddr*>(&from), size);
    EXPECT_TRUE(Hears(2));
    EXPECT_THAT(listener.heard, ElementsAre("success udp", "answer"));
}

}  // namespace
