#include "config/player/PlayerData.h"
#include "engine/device/Services.h"
#include "gameplay/match/Match.h"
#include "journeys/screens/Friends.h"
#include "journeys/screens/MenuScreens.h"
#include "social/rooms/ChallengesNotifications.h"
#include "social/rooms/FriendsChallenges.h"
#include "social/rooms/UIInviteFriendsPopup.h"
#include "social/rooms/UIRoomPage.h"
#include "ui/screens/UIManager.h"

using golf::room_status_changed;

namespace {

constexpr int chatOfMembers = 44;

/// A room with three friends, of whom one hasn't answered yet.
room_status_changed Room(const std::string& host) {
    const std::string& player = PlayerData::Instance()->Id();
    room_status_changed room{.room_pid = "room", .room_status = room_status_changed::init, .host_id = host, .tier_id = 3};
    room.joined_users = {player, "picture0", "picture1"};
    room.invited_users = {"picture5"};
    return room;
}

/// The player's own one, or that of a friend.
void Enter(bool isHost, room_status_changed::status_enum status = room_status_changed::init) {
    MeetFriends();
    FriendsChallenges& rooms = *FriendsChallenges::Instance();
    rooms.Clear();
    if (isHost)
        rooms.Challenge({});
    else
        rooms.RespondToRoomInvite({"room", "picture0", PlayerData::Instance()->Id(), "picture0"}, true, 1);
    rooms.OnResponse({.type = isHost ? golf::room_response::room_create : golf::room_response::room_invite_response,
                      .result = golf::room_response::success,
                      .room_pid = "room"});
    room_status_changed room = Room(isHost ? PlayerData::Instance()->Id() : "picture0");
    room.room_status = status;
    if (status == room_status_changed::playing) room.playing_users = {"picture0", "picture1"};
    rooms.OnStatus(room);
    ChatManager::Instance()->HearInRoom("picture1", static_cast<int>(ChatIDs::chat_room_2), chatOfMembers);
    UIManager::Instance->Show<UIRoomPage>();
}

void TalkInRoom() {
    constexpr float whenPageIsThere = 0.5f;  // seconds
    Enter(true);
    Services::Answer([] { UIManager::Instance->Get<UIRoomPage>()->chatMenu->OnChatShowClick(); }, whenPageIsThere);
}

void GetInvited() {
    MeetFriends();
    FriendsChallenges::Instance()->Clear();
    GolfNotification::NotificationsManager::Instance()->EnqueueNotification(std::make_shared<FriendChallengeNotifData>(
        RoomInviteData{"other", "picture0", PlayerData::Instance()->Id(), "picture0"}, false, 8));
}

void WaitForMatch(bool isHost) {
    Enter(isHost);
    room_status_changed room = Room(FriendsChallenges::Instance()->RoomHostId());
    room.room_status = room_status_changed::waiting_to_start;
    room.countdown = 8000;
    FriendsChallenges::Instance()->OnStatus(room);
}

const MenuScreens rooms = {
    {"UIRoomPage", [] { Enter(true); }},
    {"UIRoomPage_guest", [] { Enter(false, room_status_changed::playing); }},
    {"UIRoomPage_chat", TalkInRoom},
    {"UIRoomPage_starting", [] { WaitForMatch(true); }},
    {"UIRoomPage_startingGuest", [] { WaitForMatch(false); }},
    {"UIInviteFriendsPopup",
     [] {
         Enter(true);
         UIManager::Instance->Show<UIInviteFriendsPopup>();
     }},
    {"challengeNotice", GetInvited},
};

}  // namespace
