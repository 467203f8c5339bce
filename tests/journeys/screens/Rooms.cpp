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

/// After a match of three, of whom two needed as many shots.
void ComeBackFromMatch() {
    Enter(true);
    Match& match = *Match::Instance();
    MatchResultsData results{.GamePlayType = GameplayTypes::standard};
    for (const std::string& userId : {std::string("picture1"), PlayerData::Instance()->Id(), std::string("picture0")}) {
        const int rank = static_cast<int>(results.Ranks.size()) + 1;
        results.Ranks.push_back({.Player = match.ThePlayer,
                                 .PlayerLongUserId = userId,
                                 .rank = rank,
                                 .score = rank == 1 ? 9 : 12,
                                 .time = 140'000 + 3'000 * rank});
    }
    match.LastMatchResults = results;
    match.LastMatchRoomId = "room";
    FriendsChallenges::Instance()->ShowResults();
}

const MenuScreens rooms = {
    {"UIRoomPage_results", ComeBackFromMatch},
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
