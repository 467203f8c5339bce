// Rooms by their protocol: who may come in, who is told what, who plays, and that nothing is left behind.
#include <gmock/gmock.h>

#include "protocol/Message.h"
#include "server/FriendInRoom.h"
#include "server/Profile.h"
#include "server/Tier.h"

using golf::req;
using golf::room_response;
using golf::room_status_changed;
using testing::UnorderedElementsAre;

namespace {

class RoomsTest : public testing::Test {
protected:
    RoomsTest() {
        table.server.Run([&] { table.server.rooms.doesCastInvite = false; });
        for (FriendInRoom* one : {&anna, &ben, &carl})  // whoever plays for the first time would meet only bots
            table.server.Run([&] { Profile::CountMatch(table.server.Find(one->Name())->player, {}); });
    }
    bool Until(const std::function<bool()>& condition, double seconds = 20) {
        return PlayUntil(table, {&anna, &ben, &carl}, condition, seconds);
    }
    void Pass(double seconds) {
        Until([] { return false; }, seconds);
    }
    /// All three in Anna's room.
    void Meet() {
        anna.Open();
        for (FriendInRoom* one : {&ben, &carl}) {
            anna.Invite(one->Name());
            ASSERT_TRUE(Until([&] { return one->Count(req::room_invite_request) == 1; }));
            one->Come();
        }
        ASSERT_TRUE(Until([&] { return carl.Room() && carl.Room()->joined_users.size() == 3; }));
        Pass(1);
    }

    ServerTable table;
    FriendInRoom anna{table.server, "17", "Anna Berg"}, ben{table.server, "18", "Ben Lake"}, carl{table.server, "19", "Carl Moor"};
};

}  // namespace

TEST_F(RoomsTest, EverybodyKnowsTheSame) {
    ASSERT_NO_FATAL_FAILURE(Meet());
    anna.Change([](room_status_changed& wish) { wish.tier_id = 2; });
    ben.Change([](room_status_changed& wish) { wish.tier_id = 3; });  // isn't the host
    Pass(1);
    for (FriendInRoom* one : {&anna, &ben, &carl}) {
        EXPECT_EQ(*one->Room(), *anna.Room());
        EXPECT_EQ(one->Room()->tier_id, 2);
        EXPECT_EQ(one->Room()->host_id, anna.Name());
        EXPECT_THAT(one->Room()->joined_users, UnorderedElementsAre(anna.Name(), ben.Name(), carl.Name()));
    }
    anna.Leave();
    Pass(1);
    EXPECT_EQ(ben.Room()->host_id, ben.Name()) << "who came next";
    EXPECT_EQ(carl.Room()->joined_users.size(), 2u);
}

TEST_F(RoomsTest, EveryLandCanBePlayed) {
    for (const Tier& tier : Tier::All(table.server.sheets)) {
        if (!tier.isForRooms) continue;
        ASSERT_NO_FATAL_FAILURE(Meet());
        anna.Change([&](room_status_changed& wish) { wish.tier_id = tier.id; });
        anna.AskForMatch();
        ASSERT_TRUE(Until([&] { return ben.Is(room_status_changed::waiting_to_start); }));
        for (FriendInRoom* one : {&anna, &ben, &carl}) one->AnswerStart(true);
        ASSERT_TRUE(Until([&] { return ben.isPlaying; })) << tier.id;
        EXPECT_EQ(ben.match.holes_sequence.size(), 3u) << tier.id;
        for (FriendInRoom* one : {&anna, &ben, &carl}) {
            one->Send(PlayedMatch::Message(req::quit_game));
            one->isPlaying = false;
            one->Leave();
            one->heard.clear();
        }
    }
}

TEST_F(RoomsTest, OnlyThoseWhoAcceptedPlay) {
    ASSERT_NO_FATAL_FAILURE(Meet());
    const auto coins = [](const FriendInRoom& one) { return one.Stored().state.user_coins; };
    const auto before = coins(anna);
    ben.AskForMatch();  // isn't the host
    Pass(1);
    EXPECT_TRUE(anna.Is(room_status_changed::init));
    anna.AskForMatch();
    ASSERT_TRUE(Until([&] { return carl.Is(room_status_changed::waiting_to_start); }));
    EXPECT_EQ(
        std::ranges::count_if(
            carl.heard, [](const req& one) { return one.type == req::room_status_changed && one.room_status_changed_data->countdown > 0; }),
        1)
        << "each countdown is told once";
    anna.AnswerStart(true);
    ben.AnswerStart(true);
    carl.AnswerStart(false);
    ASSERT_TRUE(Until([&] { return anna.isPlaying && ben.isPlaying; }));
    EXPECT_FALSE(carl.isPlaying);
    EXPECT_EQ(anna.Count(req::change_ownership), 0) << "nobody fills up the match";
    EXPECT_THAT(carl.Room()->playing_users, UnorderedElementsAre(anna.Name(), ben.Name()));

    ASSERT_TRUE(Until([&] { return carl.Is(room_status_changed::init); }, 300));
    EXPECT_TRUE(carl.Room()->playing_users.empty());
    EXPECT_EQ(coins(anna), before) << "it costs and pays nothing";
    anna.AskForMatch();
    EXPECT_TRUE(Until([&] { return carl.Is(room_status_changed::waiting_to_start); })) << "once more";
}

TEST_F(RoomsTest, WhoComesDuringTheCountdownIsAskedToo) {
    anna.Open();
    anna.Invite(ben.Name());
    ASSERT_TRUE(Until([&] { return ben.Count(req::room_invite_request) == 1; }));
    ben.Come();
    ASSERT_TRUE(Until([&] { return anna.Room() && anna.Room()->joined_users.size() == 2; }));
    anna.AskForMatch();
    ASSERT_TRUE(Until([&] { return ben.Is(room_status_changed::waiting_to_start); }));
    Pass(3);
    carl.Answer(anna.room);
    ASSERT_TRUE(Until([&] { return carl.Is(room_status_changed::waiting_to_start); }));
    EXPECT_GT(carl.Room()->countdown, 3000);
    EXPECT_LT(carl.Room()->countdown, 5500);
    EXPECT_EQ(ben.Room()->countdown, 0) << "ben has heard it";
    for (FriendInRoom* one : {&anna, &ben, &carl}) one->AnswerStart(true);
    EXPECT_TRUE(Until([&] { return carl.isPlaying; }));
}

TEST_F(RoomsTest, AStartWithoutOthersIsAborted) {
    ASSERT_NO_FATAL_FAILURE(Meet());
    anna.AskForMatch();
    ASSERT_TRUE(Until([&] { return carl.Is(room_status_changed::waiting_to_start); }));
    ben.AnswerStart(false);
    carl.AnswerStart(false);  // and Anna says nothing
    ASSERT_TRUE(Until([&] { return anna.LastAnswer() == room_response::match_aborted; }));
    EXPECT_TRUE(Until([&] { return carl.Is(room_status_changed::init); }));
    EXPECT_FALSE(anna.isPlaying);
}

TEST_F(RoomsTest, DoorsAreKept) {
    anna.Open();
    Pass(1);
    anna.Change([](room_status_changed& wish) { wish.accessibility = room_status_changed::private_room; });
    ben.Answer(anna.room);
    Pass(1);
    EXPECT_EQ(ben.LastAnswer(), room_response::not_accessible);
    anna.Change([](room_status_changed& wish) { wish.accessibility = room_status_changed::public_room; });
    ben.Answer(anna.room);
    Pass(1);
    EXPECT_EQ(ben.LastAnswer(), room_response::success) << "friends may enter";
    anna.InviteCast(table.server);
    carl.Answer(anna.room);
    Pass(1);
    EXPECT_EQ(carl.LastAnswer(), room_response::room_full);
    carl.Answer("elsewhere");
    Pass(1);
    EXPECT_EQ(carl.LastAnswer(), room_response::non_existing);
}

TEST_F(RoomsTest, TwoWhoAskEachOtherMeet) {
    anna.Open();
    ben.Open();
    anna.Invite(ben.Name());
    ben.Invite(anna.Name());
    ASSERT_TRUE(Until([&] { return anna.Count(req::room_invite_request) + ben.Count(req::room_invite_request) == 2; }));
    anna.Come();
    ben.Come();
    Pass(1);
    EXPECT_EQ(ben.LastAnswer(), room_response::non_existing) << "Anna is with him";
    EXPECT_THAT(ben.Room()->joined_users, UnorderedElementsAre(anna.Name(), ben.Name()));
    EXPECT_EQ(anna.Room()->host_id, ben.Name());
}

TEST_F(RoomsTest, WhoIsGoneLosesHisSeat) {
    ASSERT_NO_FATAL_FAILURE(Meet());
    carl.Cut();
    Pass(10);
    carl.Reconnect();
    Pass(40);
    EXPECT_EQ(anna.Room()->joined_users.size(), 3u) << "a short way through a tunnel";
    carl.Cut();
    EXPECT_TRUE(Until([&] { return anna.Room()->joined_users.size() == 2; }, 60));
    ben.StartGame();
    EXPECT_TRUE(Until([&] { return anna.Room()->joined_users.size() == 1; })) << "his game knows of no room any more";
    carl.Reconnect();
    EXPECT_TRUE(Until([&] { return anna.Room()->joined_users.size() == 2; })) << "his game still shows the room";

    carl.Cut();
    Pass(40);
    anna.Leave();
    Pass(1);
    carl.Reconnect();
    EXPECT_TRUE(Until([&] { return carl.Room()->host_id == carl.Name(); })) << "he may invite them again";
    EXPECT_EQ(carl.Room()->room_pid, anna.room);
}

TEST_F(RoomsTest, TheCastComesAndTalksButIsNeverLoud) {
    anna.Open();
    anna.InviteCast(table.server);
    ASSERT_TRUE(Until([&] { return anna.Room() && anna.Room()->joined_users.size() > 2; }));
    EXPECT_TRUE(Until([&] { return anna.Room()->invited_users.empty(); }, 30)) << "nobody is waited for longer";
    req line = PlayedMatch::Message(req::room_chat_message);
    line.room_chat_message_data = golf::room_chat_message{.user_id = anna.Name(), .message_type = 151, .message_category = 44};
    for (int i = 0; i < 20; i++) {
        anna.Send(line);
        Pass(0.5);
    }
    Pass(5);
    EXPECT_GE(anna.Count(req::room_chat_message), 1);
    EXPECT_LE(anna.Count(req::room_chat_message), 4) << "in 15 seconds";
}

TEST_F(RoomsTest, NobodyIsFlooded) {
    ASSERT_NO_FATAL_FAILURE(Meet());
    req line = PlayedMatch::Message(req::room_chat_message);
    line.room_chat_message_data = golf::room_chat_message{.message_type = 151, .message_category = 44};
    for (int i = 0; i < 1000; i++) anna.Send(line);
    Pass(1);
    EXPECT_EQ(ben.Count(req::room_chat_message), 5);
    EXPECT_EQ(anna.Count(req::room_chat_message), 0) << "who says it has seen it";
    Pass(5);
    anna.Send(line);
    Pass(1);
    EXPECT_EQ(ben.Count(req::room_chat_message), 6);
}

TEST_F(RoomsTest, TheCastInvitesPlayers) {
    table.server.Run([&] { table.server.rooms.doesCastInvite = true; });
    anna.StartGame();
    ASSERT_TRUE(Until([&] { return anna.Count(req::room_invite_request) > 0; }, 15 * 60));
    anna.Come();
    ASSERT_TRUE(Until([&] { return anna.Is(room_status_changed::waiting_to_start); }, 30));
    anna.AnswerStart(true);
    ASSERT_TRUE(Until([&] { return anna.isPlaying; }, 30));
    ASSERT_TRUE(Until([&] { return anna.Is(room_status_changed::init); }, 300));
    EXPECT_TRUE(Until([&] { return anna.Room()->host_id == anna.Name() && anna.Room()->joined_users.size() == 1; }, 60))
        << "who invited leaves the room to the player";
}

TEST_F(RoomsTest, TheCastTakesNoForAnAnswer) {
    table.server.Run([&] { table.server.rooms.doesCastInvite = true; });
    anna.StartGame();
    ASSERT_TRUE(Until([&] { return anna.Count(req::room_invite_request) > 0; }, 15 * 60));
    anna.Come();
    ASSERT_TRUE(Until([&] { return anna.Is(room_status_changed::waiting_to_start); }, 30));
    anna.AnswerStart(false);
    ASSERT_TRUE(Until([&] { return anna.Is(room_status_changed::init); }, 15));
    EXPECT_FALSE(Until([&] { return anna.Is(room_status_changed::waiting_to_start); }, 60)) << "nobody insists";
    EXPECT_EQ(anna.Room()->host_id, anna.Name());
}

TEST_F(RoomsTest, WhoGetsNoAnswerPlaysElsewhere) {
    table.server.Run([&] { table.server.rooms.doesCastInvite = true; });
    anna.StartGame();
    ASSERT_TRUE(Until([&] { return anna.Count(req::room_invite_request) > 0; }, 15 * 60));
    const golf::room_invite_request invitation = *anna.Last(req::room_invite_request)->room_invite_request_data;
    EXPECT_TRUE(Until(
        [&] {
            const auto& news = anna.Last(req::friend_update_room_details)->friend_update_room_details_data;
            return news->public_room_details && news->public_room_details->room_pid != invitation.room_pid;
        },
        40))
        << "the invitation stands on the screen until then";
}

TEST_F(RoomsTest, ARoomOfTheCastStaysOpenForAWhile) {
    Pass(300);  // longer than such a room waits for somebody
    table.server.Run([&] { table.server.rooms.doesCastInvite = true; });
    anna.StartGame();
    ASSERT_TRUE(Until([&] { return anna.Count(req::friend_update_room_details) >= 2; }, 15 * 60)) << "two meet, and anna sees them";
    Pass(60);
    EXPECT_TRUE(anna.Last(req::friend_update_room_details)->friend_update_room_details_data->public_room_details) << "they have left";
}
