// The connection manager against a real server; the test says what the game is doing.
#include <gmock/gmock.h>

#include "GameOfTest.h"
#include "TestWorld.h"
#include "config/player/PlayerData.h"
#include "engine/storage/Settings.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "engine/web/TlsStream.h"
#include "net/GolfNetworkManager.h"
#include "net/Question.h"
#include "net/TaskExecutorScript.h"
#include "net/session/OnSessionState.h"
#include "protocol/Message.h"
#include "protocol/Player.h"
#include "server/PracticeServer.h"

using testing::ElementsAre;

namespace {

class ConnectionManager : public testing::Test, public ISessionStart, public Tracked {
protected:
    ConnectionManager() {
        TlsStream::TrustAlso(server->RootCertificate());
        Settings::Player().SetInt("bcd_server_data_use_custom", 1);
        Settings::Player().SetText("bcd_server_data_custom_data", "localhost:" + std::to_string(server->Port()));
        SceneObject& object = SceneObject::Create("Connection");
        object.Add<TaskExecutorScript>();
        player = &object.Add<PlayerData>();
        game = &object.Add<GameOfTest>();
        connection = &object.Add<GolfNetworkManager>();
        Corvalen::Core::ServiceImplementationHolder<ISessionStart>::SetImplementation(this);
    }
    ~ConnectionManager() override { TlsStream::TrustAlso(""); }

    void Start(const golf::session_state& state) override {
        sessions++;
        worn = state.equipped_items.OrDefault();
        OnSessionState::UpdateTokens(state);
        connection->IsReconnection = game->SessionStateArrived = true;
    }

    static void AskForBonus() { GolfNetworkManager::Send(golf::Message(golf::req::collect_free_bonus_request)); }

    /// Frames as long as they really take.
    bool Until(const std::function<bool()>& condition) {
        for (double waited = 0; !condition(); waited += 0.002) {
            if (waited > 20) return false;
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            world.RunFrame(0.02);
        }
        return true;
    }
    bool LogsIn() {
        const int before = sessions;
        connection->TryToLoginToServer(true);
        return Until([&] { return sessions > before; });
    }

    TemporaryPlayerFolder folder;
    std::unique_ptr<PracticeServer> server = std::make_unique<PracticeServer>(PracticeServer::Options{.folder = folder.Path() + "/server"});
    TestWorld world;
    PlayerData* player;
    GameOfTest* game;
    GolfNetworkManager* connection;
    int sessions = 0;
    golf::customization_info worn;
};

}  // namespace

TEST_F(ConnectionManager, AttemptsBecomeRarerAndEnd) {
    server.reset();
    game->state = GameStateTypes::PlayingStandard;
    connection->SetReconnectEnabled(true);
    connection->TryToLoginToServer(true);
    std::vector<float> waits;
    const auto isConnecting = [&] {
        return connection->GetNetworkManager().GetConnectionStatus(NetworkManager::ConnectionType::Tcp) != NetStatus::NotConnected;
    };
    for (float wait = 0; waits.size() < 30 && (connection->IsTryToLoginWaiting() || isConnecting());) {
        const bool isWaiting = connection->IsTryToLoginWaiting();
        world.RunFrame(isWaiting ? 0.01 : 0);  // no time limit runs out while this machine is busy refusing
        if (!isWaiting) std::this_thread::sleep_for(std::chrono::milliseconds(2));
        if (isWaiting) wait += 0.01f;
        if (isWaiting && !connection->IsTryToLoginWaiting()) waits.push_back(std::exchange(wait, 0.0f));
    }
    ASSERT_EQ(waits.size(), 21u);
    const float expected[] = {0.5f, 0.75f, 1, 1.25f, 1.5f, 1.5f};
    for (size_t i = 0; i < std::size(expected); i++) EXPECT_NEAR(waits[i], expected[i], 0.05f) << "attempt " << i;
}

TEST_F(ConnectionManager, ANewAttemptTakesThePlaceOfOneThatAPauseGaveUp) {
    ASSERT_TRUE(LogsIn());
    connection->TryToLoginToServer(false);  // waits for the end of the open connection
    world.world.SetPaused(true);
    world.world.SetPaused(false);
    EXPECT_FALSE(connection->IsTryToLoginWaiting());
    connection->TryToLoginToServer(false);
    connection->DisconnectFromServer(false);
    ASSERT_TRUE(Until([&] { return sessions == 2; }));
    world.RunFor(5);
    EXPECT_FALSE(connection->IsTryToLoginWaiting());
    EXPECT_EQ(connection->ConnectionState(), ConnectionEvaluatorState::Connected);
}

TEST_F(ConnectionManager, AnAnswerThatComesAfterTheLinkWasGivenUpOpensNoSession) {
    ASSERT_TRUE(LogsIn());
    connection->DisconnectFromServer(false);
    golf::req late = golf::Message(golf::req::session_state);
    connection->GetNetworkManager().OnServerMessageResponse(late);
    EXPECT_EQ(sessions, 1);
    EXPECT_EQ(connection->ConnectionState(), ConnectionEvaluatorState::Disconnected);
}

TEST_F(ConnectionManager, WhatOneAccountAskedForNeverGoesOutForAnother) {
    std::vector<std::string> askedBy;
    server->Script(golf::req::collect_free_bonus_request, [&](Client& client, const golf::req&) { askedBy.push_back(client.player.Id()); });
    const auto asksWhileAway = [&] {
        connection->DisconnectFromServer(false);
        AskForBonus();
    };
    const auto served = [&] {
        std::vector<std::string> all;
        server->Run([&] { all = askedBy; });
        return all;
    };
    ASSERT_TRUE(LogsIn());
    asksWhileAway();
    ASSERT_TRUE(LogsIn());
    ASSERT_TRUE(Until([&] { return served().size() == 1; })) << "the same player still wants it";

    asksWhileAway();
    player->LoginData = {};
    ASSERT_TRUE(LogsIn());
    AskForBonus();
    ASSERT_TRUE(Until([&] { return served().size() > 1; }));
    EXPECT_EQ(served().size(), 2u) << "only what the new player asked for";
}

TEST_F(ConnectionManager, WhoAsksHearsOnce) {
    std::string heard;
    const auto ask = [&] {
        golf::req request = golf::Message(golf::req::collect_free_bonus_request);
        return Question::Ask<golf::req::collect_free_bonus_response>(std::move(request), player, [&](const auto& answer) {
            heard += !answer ? "session, " : answer.wasInterrupted ? "later answer, " : "answer, ";
        });
    };
    ASSERT_TRUE(LogsIn());
    const Question answered = ask();
    EXPECT_TRUE(answered.IsAwaited());
    ASSERT_TRUE(Until([&] { return heard == "answer, "; }));
    EXPECT_FALSE(answered.IsAwaited());

    std::atomic<int> served = 0;
    server->Script(golf::req::collect_free_bonus_request, [&](Client&, const golf::req&) { served++; });
    const Question unanswered = ask();
    ASSERT_TRUE(Until([&] { return served == 1; }));
    connection->DisconnectFromServer(false);
    EXPECT_FALSE(unanswered.IsAwaited());
    server->Script(golf::req::collect_free_bonus_request, {});
    ask();  // which the server doesn't get
    ASSERT_TRUE(LogsIn());
    ASSERT_TRUE(Until([&] { return heard == "answer, session, later answer, "; })) << heard;
}

TEST_F(ConnectionManager, WhatWasToldLastHoldsInTheNextSession) {
    ASSERT_TRUE(LogsIn());
    connection->DisconnectFromServer(false);
    golf::req change = golf::Message<golf::req::update_equipped_items>(worn);
    change.update_equipped_items_data->ball_items = {7};
    GolfNetworkManager::Send(change);
    ASSERT_TRUE(LogsIn());
    EXPECT_EQ(worn.ball_items, std::vector{7}) << "the server hears of it only now";
}
