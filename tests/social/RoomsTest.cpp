#include "net/GolfNetworkManager.h"
#include "social/SocialWorld.h"
#include "social/rooms/ChallengesNotifications.h"

using golf::room_response;

/// A server may tell twice that a match begins: who asked for it, and the countdown.
TEST(Rooms, ACountdownIsAnsweredOnce) {
    SocialWorld world;
    SceneObject::Create("Network").Add<GolfNetworkManager>();
    SceneObject& social = SceneObject::Create("Rooms");
    FriendsChallenges& rooms = social.Add<FriendsChallenges>();
    social.Add<ChallengesNotifications>();
    world.RunFrame();
    rooms.Challenge({"a"});
    rooms.OnResponse({.type = room_response::room_create, .result = room_response::success, .room_pid = "7"});
    ASSERT_TRUE(rooms.HasRoom());

    const auto& notices = *GolfNotification::NotificationsManager::Instance();
    rooms.OnStatus({.room_pid = "7", .room_status = golf::room_status_changed::waiting_to_start, .tier_id = 1, .countdown = 2000});
    rooms.OnStartRequested("me");
    world.RunFor(1);
    EXPECT_TRUE(notices.CurrentNotification());
    world.RunFor(10);
    EXPECT_FALSE(notices.CurrentNotification());
}
