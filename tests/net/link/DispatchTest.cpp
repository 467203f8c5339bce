// What happens to tasks, messages and numbers on the main thread; no connection is needed for that.
#include <gmock/gmock.h>

#include "engine/objects/Fault.h"
#include "engine/time/Clocks.h"
#include "net/link/BaseCallbackHandler.h"
#include "net/link/GameClient.h"
#include "net/link/OnMove.h"
#include "protocol/Match.h"
#include "protocol/MatchResults.h"
#include "protocol/Message.h"

using golf::req;
using testing::ElementsAre;

namespace {

req Numbered(req::type_enum type, std::uint32_t number = 0) {
    req message;
    message.type = type;
    message.server_message_number = number;
    return message;
}

TEST(TaskQueue, RunsForLessThanAMillisecondAFrame) {
    ManualClocks clocks;
    TaskQueue tasks;
    std::string done;
    tasks.ScheduleTask([&] {
        done += "a";
        clocks.Advance(0.0005);
    });
    tasks.ScheduleTask([&] {
        done += "b";
        clocks.Advance(0.0006);
    });
    tasks.ScheduleTask([&] {
        done += "c";
        tasks.ResetQueue();
    });
    tasks.ScheduleTask([&] { done += "dropped"; });
    tasks.ServeFrame();
    EXPECT_EQ(done, "ab");
    tasks.ServeFrame();
    tasks.ServeFrame();
    EXPECT_EQ(done, "abc");
}

class OnTestMessages final : public BaseCallbackHandler {
public:
    OnTestMessages() { RegisterEvent<req::shop_cards>(&OnTestMessages::Received); }
    void Received(const req&) { count++; }
    static inline int count = 0;
};
CALLBACK_HANDLER(OnTestMessages)

TEST(Dispatch, OneReceiverForEachType) {
    TaskQueue tasks;
    NetworkManager network(tasks);
    CallbackHandlers handlers;
    handlers.CreateAll(network);
    handlers.CreateAll(network);
    int seen = 0, second = 0;
    network.OnServerMessageReceived = [&](const req&) { seen++; };
    network.OnServerMessageResponse(Numbered(req::shop_cards));
    network.RegisterToEventByType(req::shop_cards, [&](const req&) { second++; });
    network.OnServerMessageResponse(Numbered(req::shop_cards));
    network.OnServerMessageResponse(Numbered(req::add_friend));
    network.OnServerMessageResponse(Numbered(static_cast<req::type_enum>(145)));
    EXPECT_EQ(OnTestMessages::count, 1);
    EXPECT_EQ(second, 1);
    EXPECT_EQ(seen, 4);
}

/// A standard match on this device (player 1) against a human (2).
class SomeMatch final : public NoMatch {
public:
    bool IsStandardGameplay() const override { return standard; }
    bool IsPlayingStandard() const override { return standard; }
    bool IsAgainstBotsOnly() const override { return false; }
    bool IsOtherPlayer(std::uint32_t id) const override { return id == 2; }
    double SecondsSinceStart() const override { return 60; }
    void ReduceSuddenDeath(double seconds) override { reduced += seconds; }
    bool standard = true;
    double reduced = 0;
};

class Numbering : public testing::Test {
protected:
    void Send(req::type_enum type, std::uint32_t player = 0) {
        req request = Numbered(type);
        if (type == req::shot_taken) request.shot_taken_data = golf::shot_taken{.match_id = player};
        numbering.SendRequest(NetworkManager::ConnectionType::Tcp, request);
    }
    std::vector<req::type_enum> Waiting() const {
        std::vector<req::type_enum> types;
        for (const req& request : numbering.Unconfirmed()) types.push_back(request.type);
        return types;
    }

    TaskQueue tasks;
    NetworkManager network{tasks};
    SomeMatch match;
    MessageNumbering numbering{network, match};
};

TEST_F(Numbering, KeepsRequestsUntilTheyAreConfirmed) {
    Send(req::ping);
    EXPECT_EQ(numbering.ClientMsgId(), 0u);
    for (int i = 0; i < 251; i++) Send(req::get_missions_request);
    EXPECT_EQ(numbering.Unconfirmed().size(), 250u);
    EXPECT_EQ(numbering.Unconfirmed().front().client_message_number, 2u);
    numbering.ClearConfirmedClientRequests(-1);
    EXPECT_EQ(numbering.Unconfirmed().size(), 250u);
    numbering.ClearConfirmedClientRequests(7);
    EXPECT_EQ(numbering.Unconfirmed().front().client_message_number, 8u);
}

TEST_F(Numbering, RemembersTheHighestServerNumber) {
    struct Case {
        req::type_enum type;
        std::uint32_t number, expected;
    };
    for (auto [type, number, expected] : {Case{req::shop_cards, 9, 9}, Case{req::shop_cards, 5, 9}, Case{req::pang, 20, 9},
                                          Case{req::game_started, 1, 1}, Case{req::shop_cards, 2, 2}}) {
        network.OnServerMessageResponse(Numbered(type, number));
        EXPECT_EQ(numbering.ServerMsgId(), expected);
    }
}

TEST_F(Numbering, SendsAgainWhatStillMatters) {
    golf::game_ended normal{.type = golf::game_ended::normal}, timeout{.type = golf::game_ended::timeout};
    struct Case {
        const char* what;
        req::type_enum missed;
        golf::Optional<golf::game_ended> end;
        bool standard;
        bool keepsShots;
    };
    for (const auto& [what, missed, end, standard, keepsShots] :
         {Case{"nothing relevant", req::shop_cards, {}, true, true}, Case{"results", req::update_user_stats, {}, true, false},
          Case{"next hole", req::next_hole, {}, true, false}, Case{"next hole in rush", req::next_hole, {}, false, true},
          Case{"end", req::game_ended, normal, true, false}, Case{"end in rush", req::game_ended, normal, false, true},
          Case{"time over in rush", req::game_ended, timeout, false, false}}) {
        SCOPED_TRACE(what);
        match.standard = standard;
        numbering.ForgetRequests();
        Send(req::create_session);
        Send(req::enter_game_queue_request);
        Send(req::get_missions_request);
        Send(req::shot_taken, 1);
        Send(req::shot_taken, 2);  // a bot that we played until the link broke: others play it now
        std::vector<golf::replay_buffer> replay(1);
        replay[0].payload = Numbered(missed, 77);
        replay[0].payload->game_ended_data = end;
        bool recovering = false;
        network.RegisterToEventByType(missed, [&](const req&) { recovering = numbering.IsRecoveringMessages(); });
        auto lastNumber = numbering.ClientMsgId();
        numbering.OnSilentReconnection(replay, 0);
        if (keepsShots)
            EXPECT_THAT(Waiting(), ElementsAre(req::get_missions_request, req::shot_taken));
        else
            EXPECT_THAT(Waiting(), ElementsAre(req::get_missions_request));
        EXPECT_EQ(numbering.Unconfirmed().front().client_message_number, lastNumber + 1);
        EXPECT_TRUE(recovering);
        EXPECT_FALSE(numbering.IsRecoveringMessages());
        EXPECT_EQ(numbering.ServerMsgId(), 0u);
    }
}

TEST_F(Numbering, GoesOnAfterAReceiverThatFails) {
    std::vector<std::string> faults;
    Faults::Handle([&](const std::string& fault) { faults.push_back(fault); });
    bool received = false;
    network.RegisterToEventByType(req::shop_cards, [](const req&) { throw std::runtime_error("broken"); });
    network.RegisterToEventByType(req::add_friend, [&](const req&) { received = true; });
    std::vector<golf::replay_buffer> replay(2);
    replay[0].payload = Numbered(req::shop_cards);
    replay[1].payload = Numbered(req::add_friend);
    numbering.OnSilentReconnection(replay, 0);
    EXPECT_THAT(faults, ElementsAre(testing::HasSubstr("broken")));
    EXPECT_TRUE(received);
    EXPECT_FALSE(numbering.IsRecoveringMessages());
    Faults::Handle({});
}

TEST_F(Numbering, ShortensASuddenDeathThatBeganMeanwhile) {
    std::vector<golf::replay_buffer> replay(2);
    replay[0].timestamp = 50'000;
    replay[0].payload = Numbered(req::start_sudden_death);
    replay[1].timestamp = 55'000;
    replay[1].payload = Numbered(req::hole_completed);
    numbering.OnSilentReconnection(replay, 0);
    EXPECT_DOUBLE_EQ(match.reduced, 10);
}

TEST(OnMove, KeepsTheNewestMovement) {
    OnMove moves;
    for (std::uint32_t packet : {0, 7, 5}) moves.AddPacket({.packetId = packet, .matchId = 3, .rtt = static_cast<float>(packet)});
    EXPECT_EQ(moves.Latest(3)->packetId, 7u);
    moves.ReceiveUdp(std::string("\x49\x08\0\0\0\3\0\0\0", 9) + std::string(24, '\0'));
    moves.ReceiveUdp("short");
    EXPECT_EQ(moves.Latest(3)->packetId, 8u);
    EXPECT_EQ(moves.Latest(4), nullptr);
}

}  // namespace
