// The link breaks in every possible place, and nobody notices.
#include <gmock/gmock.h>

#include <random>
#include <set>

#include "net/link/GameClient.h"
#include "protocol/Message.h"
#include "protocol/Missions.h"

using golf::req;

namespace {

/// Client and server each send a long row of numbers; the other side writes down what it gets.
class Recovery : public testing::Test {
protected:
    Recovery() {
        server.Script(req::new_achievements, [this](Client& client, const req& request) {
            atServer.push_back(request.achievement_id);
            client.Send(golf::Message<req::new_achievement_response>({request.achievement_id, golf::new_achievement_response::success}));
        });
        client.network.RegisterToEventByType(req::new_achievement_response,
                                             [this](const req& message) { atClient.push_back(message.new_achievement_response_data->id); });
    }

    void Play(int length) {
        if (client.sessions == 0) client.Connect();
        ASSERT_TRUE(client.Until([&] { return client.sessions > 0; }));
        for (int i = 1; i <= length; i++) {
            req request = golf::Message(req::new_achievements);
            request.achievement_id = i;
            client.Send(request);
            expected.push_back(i);
            if (i % 7 == 0 && client.numbering.isConnected) client.Ping();
            if (i % 3 == 0) client.tasks.ServeFrame();
        }
        // A heartbeat finds out about links that broke without a word.
        auto lastPing = std::chrono::steady_clock::now();
        EXPECT_TRUE(client.Until(
            [&] {
                if (std::chrono::steady_clock::now() - lastPing > std::chrono::milliseconds(2)) {
                    lastPing = std::chrono::steady_clock::now();
                    if (client.numbering.isConnected) client.Ping();
                }
                return atClient.size() >= expected.size();
            },
            100));  // sixty new connections, perhaps beside many other tests
        server.Run([&] { EXPECT_EQ(atServer, expected); });
        EXPECT_EQ(atClient, expected);
    }

    TemporaryPlayerFolder folder;
    PracticeServer server{{.folder = folder.Path()}};
    GameClient client{server};
    std::vector<int> atServer, atClient, expected;
};

TEST_F(Recovery, CutAfterEverySingleMessage) {
    // Each message of the session, and each of the first session states and requests for one, is the last on its connection once.
    std::set<std::pair<int, int>> cut;
    int sessionMessages = 0;
    server.Run([&] {
        server.CutAfter = [&](Fault::Direction direction, const req& message) {
            if (message.type == req::ping || message.type == req::pang) return false;
            if (message.type == req::create_session || message.type == req::session_state) return sessionMessages++ % 3 == 1;
            int id = direction == Fault::ToServer ? message.achievement_id : message.new_achievement_response_data->id;
            return cut.emplace(direction, id).second;
        };
    });
    Play(60);
    EXPECT_EQ(cut.size(), 120u);
    EXPECT_GT(client.sessions, 60);
}

TEST_F(Recovery, CutAndDelayedAtAnyByte) {
    std::mt19937 random(3);
    int connections = 0;
    auto plan = [&] {
        auto direction = connections++ % 2 == 0 ? Fault::ToClient : Fault::ToServer;
        std::uint64_t at = 100 + random() % 1500;
        server.faults = {{.kind = Fault::Delay, .direction = direction, .at = at / 2, .seconds = 0.002},
                         {.kind = Fault::Cut, .direction = direction, .at = at}};
    };
    server.Run([&] {
        plan();
        server.CutAfter = [&](Fault::Direction, const req& message) {
            if (message.type == req::create_session) plan();  // for the next connection
            return false;
        };
    });
    for (int round = 0; round < 10; round++) Play(100);
    EXPECT_GT(connections, 10);
}

/// Lost or doubled bytes are no fault that the protocol can heal, but the client must neither break nor hang for good.
TEST_F(Recovery, ComesBackAfterBrokenStreams) {
    client.Connect();
    ASSERT_TRUE(client.Until([&] { return client.sessions > 0; }));
    for (int at : {1, 5, 100}) {
        for (auto kind : {Fault::Drop, Fault::Repeat}) {
            SCOPED_TRACE(at);
            server.Run([&] { server.faults = {{.kind = kind, .at = static_cast<std::uint64_t>(at), .count = 3}}; });
            client.network.CloseConnections();
            client.Until([&] { return !client.numbering.isConnected; });
            client.Until([&] { return client.numbering.isConnected; }, 0.2);
            server.Run([&] { server.faults.clear(); });
            client.network.CloseConnections();
            client.Until([&] { return !client.numbering.isConnected; }, 0.2);
            int before = client.sessions;
            EXPECT_TRUE(client.Until([&] { return client.sessions > before; }));
        }
    }
}

}  // namespace
