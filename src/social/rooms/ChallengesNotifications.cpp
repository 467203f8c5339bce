#include "social/rooms/ChallengesNotifications.h"

#include <algorithm>
#include <tuple>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "core/time/TimeManager.h"
#include "gameplay/match/Match.h"
#include "net/GameStatus.h"
#include "net/link/BaseCallbackHandler.h"
#include "protocol/Friends.h"
#include "protocol/Message.h"
#include "social/friends/FriendsManager.h"
#include "social/friends/FriendsRemoteNotifications.h"
#include "ui/RoomsAbove.h"
#include "ui/screens/UIManager.h"

using GolfNotification::NotificationsManager;
using GolfNotification::NotificationType;

REGISTER(ChallengesNotifications) {}

namespace {

class OnRoomInviteRequest final : public BaseCallbackHandler {
public:
    OnRoomInviteRequest() { RegisterEvent<golf::req::room_invite_request>(&OnRoomInviteRequest::Receive); }

private:
    void Receive(const golf::room_invite_request& invite) {
        if (ChallengesNotifications* notices = ChallengesNotifications::Instance())
            notices->OnRoomInviteReceived({invite.room_pid, invite.host_id, invite.friend_id,
                                           invite.sender_id.empty() ? invite.host_id : invite.sender_id,
                                           static_cast<RoomInviteData::InviteTypes>(invite.type - 1)});
    }
};
CALLBACK_HANDLER(OnRoomInviteRequest)

bool Involves(const RoomInviteData& invite, const std::string& userId) {
    return invite.HostId == userId || invite.SenderId == userId;
}

int PriorityOf(RoomInviteData::InviteTypes type) {
    return type == RoomInviteData::CHALLENGE ? 8 : type == RoomInviteData::INVITE_TO_JOIN ? 7 : 6;
}

std::shared_ptr<FriendData> Friend(const std::string& userId) {
    return FriendsManager::Instance() ? FriendsManager::Instance()->GetFriend(userId) : nullptr;
}

}  // namespace

bool FriendChallengeNotifData::IsObsolete() const {
    const FriendsChallenges* rooms = FriendsChallenges::Instance();
    return rooms && InviteData.RoomId == (rooms->HasRoom() ? rooms->RoomId() : rooms->LastRoomId());
}

bool FriendChallengeMatchStartNotifData::IsObsolete() const {
    const FriendsChallenges* rooms = FriendsChallenges::Instance();
    return !rooms || rooms->RoomId() != RoomId || rooms->GetMatchRequestTimeOut() < 0;
}

void ChallengesNotifications::OnStart() {
    if (FriendsManager* friends = FriendsManager::Instance())
        friends->InvitedWhileAway.Add(this, &ChallengesNotifications::OnFriendsActivityChallengesReceived);
}

// What comes in

void ChallengesNotifications::OnRoomInviteReceived(const RoomInviteData& invite) {
    const std::shared_ptr<FriendData> sender = Friend(invite.SenderId);
    if (!sender) return;
    const FriendsChallenges& rooms = *FriendsChallenges::Instance();
    const bool isNews = rooms.RoomId() != invite.RoomId && rooms.LastRoomId() != invite.RoomId;
    const bool isForPlayer = invite.InviteType != RoomInviteData::FRIEND_JOINED || invite.HostId == invite.SenderId;
    if (isNews && isForPlayer && CanProposeToast(invite)) {
        AddRoomInvite(invite, false);
        lastAsked[invite.SenderId] = TimeManager::time();
    }
    sender->StatusDetails.roomDetails = RoomDetails{invite.RoomId, invite.HostId};
    FriendsManager::Instance()->FriendChanged.Raise(*sender);
}

/// A challenge always counts; who only sits in a room is heard of now and then.
bool ChallengesNotifications::CanProposeToast(const RoomInviteData& invite) const {
    const auto last = lastAsked.find(invite.SenderId);
    if (invite.InviteType == RoomInviteData::CHALLENGE || last == lastAsked.end()) return true;
    const int pause = ConfigurationHandlers::Current().GeneralConfigs->GetIntValue("friendJoinNotifCooldownSecs", 90);
    return TimeManager::time() - last->second > pause;
}

/// Whose message from outside the game the player has tapped comes first; then challenges of those who are here, their invitations to join,
/// and the same of the others.
void ChallengesNotifications::OnFriendsActivityChallengesReceived(const std::vector<golf::friend_challenge>& challenges) {
    using Message = FriendsRemoteNotifications;
    const Message message = Message::Last();
    const bool isCalled = message.HasOpenedAppFor(Message::Type::FriendJoined) || message.HasOpenedAppFor(Message::Type::Challenge);
    activity.clear();
    for (const golf::friend_challenge& one : challenges)
        activity.push_back(
            {one.room_pid, one.host_id, PlayerData::Instance()->Id(), one.user_id,
             one.type == golf::friend_challenge::invite_to_join ? RoomInviteData::INVITE_TO_JOIN : RoomInviteData::CHALLENGE});
    if (message.HasOpenedAppFor(Message::Type::FriendJoined)) {
        std::erase_if(activity, [&](const RoomInviteData& invite) { return invite.SenderId == message.SenderUserId; });
        activity.push_back(
            {message.ReceivedRoomId, message.ReceivedHostId, message.SenderUserId, message.SenderUserId, RoomInviteData::FRIEND_JOINED});
    }
    std::ranges::stable_sort(activity, {}, [&](const RoomInviteData& invite) {
        const std::shared_ptr<FriendData> sender = Friend(invite.SenderId);
        return std::tuple(!(isCalled && invite.SenderId == message.SenderUserId), !(sender && sender->StatusDetails.IsOnline),
                          invite.InviteType);
    });
    if (isCalled && AcceptAtOnce(message.SenderUserId)) return Message::InvalidateData();
    AddNextFriendChallengeActivityToNotificationsToShow();
}

/// The caller is still in the room that he called the player into.
bool ChallengesNotifications::AcceptAtOnce(const std::string& callerId) {
    constexpr int anyTier = 1;
    const std::shared_ptr<FriendData> caller = Friend(callerId);
    if (activity.empty() || activity.front().SenderId != callerId || !caller) return false;
    const std::optional<RoomDetails>& room = caller->StatusDetails.roomDetails;
    if (!room || room->RoomId != activity.front().RoomId) return false;
    FriendsChallenges::Instance()->RespondToRoomInvite(activity.front(), true, anyTier);
    activity.clear();
    return true;
}

void ChallengesNotifications::AddNextFriendChallengeActivityToNotificationsToShow() {
    if (activity.empty()) return;
    const RoomInviteData next = activity.front();
    activity.erase(activity.begin());
    AddRoomInvite(next, true);
}

void ChallengesNotifications::AddRoomInvite(const RoomInviteData& invite, bool isFromActivity) {
    ClearChallengesForFriend(invite.HostId);
    ClearChallengesForFriend(invite.SenderId);
    const bool isMoreThanShown = Shown && Shown->InviteData.SenderId == invite.SenderId &&
                                 Shown->InviteData.InviteType != RoomInviteData::CHALLENGE &&
                                 invite.InviteType == RoomInviteData::CHALLENGE;
    if (isMoreThanShown) NotificationsManager::Instance()->RemoveNotification(NotificationsManager::Instance()->CurrentNotification());
    waiting.push_back(std::make_shared<FriendChallengeNotifData>(invite, isFromActivity, PriorityOf(invite.InviteType)));
}

// To the queue of notices

void ChallengesNotifications::OnFrame() {
    constexpr double interval = 1;  // second
    if (TimeManager::time() < nextLook) return;
    nextLook = TimeManager::time() + interval;
    ShowChallengeToast();
}

void ChallengesNotifications::ShowChallengeToast() {
    if (waiting.empty() || !CanShowToast()) return;
    const auto next = std::ranges::max_element(waiting, {}, [](const Invite& invite) { return invite->Priority; });
    const Invite invite = *next;
    waiting.erase(next);
    NotificationsManager::Instance()->EnqueueNotification(invite);
}

bool ChallengesNotifications::CanShowToast() {
    const GameStatus& game = *GameStatus::Instance();
    const GameStateTypes state = game.CurrentGameState();
    if (state == GameStateTypes::Reward || state == GameStateTypes::Login || state == GameStateTypes::PlayingLuckyShot) return false;
    const IMatchState* start = RoomAbove<IMatchState>();
    if (start && (start->IsInTutorial() || start->ShowsLuckyShotAtStartup())) return false;
    for (const char* screen : {"UIMatchmaking", "UIConnectingPage", "UILoginPage", "UIOpenBoxPage"})
        if (UIManager::Instance->FindShown(screen)) return false;
    const Match* match = Match::Instance();
    const bool isWatching =
        UIManager::Instance->FindShown("UIIngame") && match && match->ThePlayer && match->ThePlayer->HasCompletedAllHoles();
    const FriendsChallenges* rooms = FriendsChallenges::Instance();
    return !isWatching && !(rooms && rooms->GetCurrentMatchStatus() == golf::room_status_changed::waiting_to_start);
}

void ChallengesNotifications::OnRoomStartMatchReceived(const std::string& roomId, const std::string& hostId) {
    NotificationsManager& notices = *NotificationsManager::Instance();
    for (NotificationType type :
         {NotificationType::FriendOnline, NotificationType::FriendChallange, NotificationType::ChallengeHostChanged})
        notices.RemoveNotificationsOfType(type);
    notices.EnqueueNotification(std::make_shared<FriendChallengeMatchStartNotifData>(roomId, hostId));
}

// What means nothing any more, or comes later

void ChallengesNotifications::OnMatchFinished() {
    for (Invite& invite : std::exchange(postponed, {})) {
        invite->WasPostponed = true;
        waiting.push_back(std::move(invite));
    }
}

void ChallengesNotifications::ClearChallengesForFriend(const std::string& friendId) {
    if (friendId.empty()) return;
    std::erase_if(waiting, [&](const Invite& invite) { return Involves(invite->InviteData, friendId); });
    NotificationsManager::Instance()->RemoveWaiting([&](const GolfNotification::NotificationData& notice) {
        const auto* invite = dynamic_cast<const FriendChallengeNotifData*>(&notice);
        return invite && Involves(invite->InviteData, friendId);
    });
}

void ChallengesNotifications::ClearChallengesForRoom(const std::string& roomId) {
    std::erase_if(waiting, [&](const Invite& invite) { return invite->InviteData.RoomId == roomId; });
}

void ChallengesNotifications::Clear() {
    waiting.clear();
    postponed.clear();
    activity.clear();
}
