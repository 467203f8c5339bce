#include "engine/storage/Settings.h"
#include "matchview/matchmaking/UIMatchmaking.h"
#include "social/SocialWorld.h"
#include "social/friends/FriendNotices.h"
#include "social/rooms/FriendsChallenges.h"

namespace {

class FriendsTest : public testing::Test {
protected:
    std::string Order() const {
        std::string order;
        for (const auto& one : world.friends->SortFriendsList()) order += one->CoreDetails.Id;
        return order;
    }

    SocialWorld world;
};

TEST_F(FriendsTest, WhoCanPlayNowComesFirst) {
    using World = SocialWorld;
    golf::friend_info inRoom = World::Friend("r", "Zoe"), rich = World::Friend("w", "Will"), away = World::Friend("x", "Xaver");
    inRoom.public_room_details = golf::friend_public_room_details{.room_pid = "1", .host_id = "r"};
    rich.total_winnings = 5'000'000'000;
    away.challengeable = false;
    world.friends->OnFriendsListReceived({away, World::Friend("b", "Bert"), World::Friend("a", "Anna"), rich,
                                          World::Friend("o", "Otto", true), World::Friend("l", "Lisa", true), inRoom});
    EXPECT_EQ(Order(), "rlowabx");
    world.friends->OnFriendOfflineReceived("l");
    world.clocks.Advance(40);
    world.friends->OnFriendOfflineReceived("o");
    EXPECT_EQ(Order(), "rolwabx") << "who has just left stands before the rest, the last one first";
}

TEST_F(FriendsTest, TellsForAWhileWhoWasHere) {
    const auto text = [&] { return world.friends->OnlineTimeRecords().BuildRecentlyOnlineText("a"); };
    world.friends->OnFriendsListReceived({SocialWorld::Friend("a", "Anna $t <b>", true)});
    EXPECT_EQ(text(), "");
    world.friends->OnFriendOfflineReceived("a");
    EXPECT_EQ(text(), "Just now");
    world.clocks.Advance(40);
    EXPECT_EQ(text(), "40s ago");
    EXPECT_TRUE(FriendsOnlineTimeRecords().WasRecentlyOnline("a")) << "also after a new start";
    world.clocks.Advance(51);
    world.friends->RefreshRecentlyOnlineTimeRecords();
    EXPECT_EQ(text(), "");
    world.friends->OnSessionStateReceived(true);
    EXPECT_FALSE(FriendsOnlineTimeRecords().WasRecentlyOnline("a")) << "another player's friends are nobody's business";
    Settings::Player().SetText("online_time_records",
                               R"({"online_time_records": [7, {"id": 3}, {"id": "z", "name": "Z", "reception_ts": "x"}]})");
    EXPECT_TRUE(FriendsOnlineTimeRecords().WasRecentlyOnline("z"));
}

TEST_F(FriendsTest, AGuestHasNone) {
    world.friends->OnFriendsListReceived({SocialWorld::Friend("a", "Anna", true)});
    world.player->LoginData.realm = golf::create_session::guest;
    world.friends->OnSessionStateReceived(false);
    world.friends->OnFriendsListReceived({SocialWorld::Friend("b", "Bert", true)});
    EXPECT_EQ(Order(), "");
}

TEST_F(FriendsTest, DontCallWhoLooksForOpponents) {
    using namespace GolfNotification;
    world.AddLayout("NotificationsManager",
                    R"(<place type="NotificationsManager"><place><Notification notificationType="FriendOnline"/></place>
                                                      <place><Notification notificationType="FriendChallange"/></place></place>)");
    SceneObject::Create("Rooms").Add<FriendsChallenges>();
    world.RunFrame();
    NotificationsManager& queue = *NotificationsManager::Instance();
    queue.EnqueueNotification(std::make_shared<NotificationData>(NotificationType::FriendOnline, 9));
    queue.EnqueueNotification(std::make_shared<NotificationData>(NotificationType::FriendChallange, 8));
    UIMatchmaking::Opened.Raise();
    queue.RemoveNotification(queue.CurrentNotification());
    EXPECT_FALSE(queue.CurrentNotification()) << "it would be turned down unseen";
}

}  // namespace
