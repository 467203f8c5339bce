#include "social/friends/FriendsManager.h"

#include <algorithm>
#include <tuple>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "core/time/TimeManager.h"
#include "core/utils/GameUtils.h"
#include "menu/Menu.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "net/login/OnDisconnect.h"
#include "notices/NotificationsManager.h"
#include "protocol/Friends.h"
#include "protocol/Message.h"
#include "protocol/Request.h"
#include "social/friends/FriendsRemoteNotifications.h"
#include "social/profile/StrangerUsersManager.h"
#include "social/rooms/FriendsChallenges.h"

REGISTER(FriendsManager) {}

void FriendsManager::OnWake() {
    Manager::OnWake();
    onlineTimeRecords = std::make_shared<FriendsOnlineTimeRecords>();
    notificationSettings = std::make_shared<FriendsNotificationsSettings>();
    notificationSettings->ReceptionChanged.Do(this, [this] { friendsNotifs.Clear(); });
    ServeRoomsBelow<IPresence>(notificationSettings.get());
    OnDisconnect::SessionEnded.Once(this, &FriendsManager::OnSessionEnded);
    if (GolfLoginFlow* login = GolfLoginFlow::Instance()) login->LoggedOut.Once(this, &FriendsManager::OnSessionEnded);
}

const CoreUserDetails* FriendsManager::DetailsOf(const std::string& userId) {
    const PlayerData* player = PlayerData::Instance();
    if (player && userId == player->Id()) return player->CoreDetails.get();
    const std::shared_ptr<FriendData> one = Instance() ? Instance()->GetFriend(userId) : nullptr;
    if (one) return &one->CoreDetails;
    const StrangerUsersManager* strangers = StrangerUsersManager::Instance();
    const UserData* stranger = strangers ? strangers->GetDataForUser(userId) : nullptr;
    return stranger ? &stranger->CoreDetails : nullptr;
}

UserFriends::Friends FriendsManager::SortFriendsList(Order order) const {
    UserFriends::Friends sorted = friends->AllFriends();
    std::ranges::stable_sort(sorted, {}, [=, this](const std::shared_ptr<FriendData>& one) {
        const FriendStatusDetails& status = one->StatusDetails;
        return std::tuple(order == Order::WhoWaits && !status.roomDetails, !status.IsOnline, !status.IsChallengable,
                          onlineTimeRecords->GetSortingIndex(one->CoreDetails.Id), ~one->TotalWinnings, one->CoreDetails.DisplayName);
    });
    return sorted;
}

// A session

void FriendsManager::OnSessionStateReceived(bool isOtherUser) {
    listAskedFor.reset();
    if (isOtherUser) {
        onlineTimeRecords->Clear();
        friendsNotifs.Clear();
    }
    if (isOtherUser || !Menu::IsSignedInWithFacebook()) OnSessionEnded();
}

void FriendsManager::OnSessionEnded() {
    using enum GolfNotification::NotificationType;
    notices.Stop();
    listAskedFor.reset();
    friends->OnFriendsListReceived({});
    ListReceived.Raise();
    if (auto* queue = GolfNotification::NotificationsManager::Instance())
        for (auto type : {FriendOnline, FriendChallange, ChallengeMatchStart, ChallengeHostChanged}) queue->RemoveNotificationsOfType(type);
}

void FriendsManager::RequestList() {
    listAskedFor = TimeManager::time();
    GolfNetworkManager::Send(golf::Message(golf::req::get_friend_request));
}

bool FriendsManager::IsWaitingForResponse() const {
    constexpr double patience = 10;  // seconds
    const GolfNetworkManager* network = GolfNetworkManager::Instance();
    return listAskedFor && network && network->IsConnected() && TimeManager::time() - *listAskedFor < patience;
}

// What the server tells

void FriendsManager::OnFriendsListReceived(const std::vector<golf::friend_info>& list) {
    listAskedFor.reset();
    if (!Menu::IsSignedInWithFacebook()) return;
    friends->OnFriendsListReceived(list);
    UpdateOnlineTimeRecords(friends->OnlineFriendsCoreDetails());
    if (!notices) notices = Start(OfferNotices());
    ListReceived.Raise();
    FriendsCounted.Raise(list.size());
}

void FriendsManager::OnFriendOnlineReceived(const std::string& userId) {
    const std::shared_ptr<FriendData> one = GetFriend(userId);
    if (!one || !Menu::IsSignedInWithFacebook()) return;
    const bool isNews = !one->StatusDetails.IsOnline;
    friends->OnFriendOnlineReceived(userId);
    UpdateOnlineTimeRecords({one->CoreDetails});
    if (isNews && CanProposeOnlineToast(userId)) {
        lastOnlineNotice[userId] = TimeManager::time();
        friendsNotifs.AddFriendToNotify(userId);
        friendsNotifs.ShowFriendOnlineToast();
    }
    FriendChanged.Raise(*one);
}

void FriendsManager::OnFriendOfflineReceived(const std::string& userId) {
    const std::shared_ptr<FriendData> one = GetFriend(userId);
    if (!one || !Menu::IsSignedInWithFacebook()) return;
    friends->OnFriendOfflineReceived(userId);
    UpdateOnlineTimeRecords({one->CoreDetails});
    FriendChanged.Raise(*one);
}

void FriendsManager::SetRoomOf(const std::string& userId, const golf::friend_public_room_details* room) {
    const std::shared_ptr<FriendData> one = GetFriend(userId);
    if (!one) return;
    one->StatusDetails.roomDetails = room ? std::optional(RoomDetails{room->room_pid, room->host_id}) : std::nullopt;
    FriendChanged.Raise(*one);
}

void FriendsManager::OnFriendsActivityReceived(const golf::friends_activity& activity) {
    std::vector<CoreUserDetails> seen;
    for (const golf::friend_online& one : activity.friend_online_activity_data) seen.emplace_back(one.user_id, one.display_name, 0);
    friends->OnRecentlyOnlineFriendsReceived(seen);
    UpdateOnlineTimeRecords(seen);
    const bool isCalledIntoRoom = FriendsRemoteNotifications::Last().HasOpenedAppFor(FriendsRemoteNotifications::Type::FriendJoined);
    if (activity.friend_challenge_activity_data.empty() && !isCalledIntoRoom)
        GreetWhoeverIsThere();
    else
        InvitedWhileAway.Raise(activity.friend_challenge_activity_data);
}

// Telling the player

bool FriendsManager::CanProposeOnlineToast(const std::string& userId) const {
    const int pause = ConfigurationHandlers::Current().GeneralConfigs->GetIntValue("friendOnlineNotifCooldownSecs", 90);
    const auto last = lastOnlineNotice.find(userId);
    return last == lastOnlineNotice.end() || TimeManager::time() - last->second > pause;
}

/// Anybody who is here, or was a moment ago, gets a notice; unless the player came because of a friend's message.
void FriendsManager::GreetWhoeverIsThere() {
    if (FriendsRemoteNotifications::Last().DidReceiveNotification())
        HandleFriendsRemoteNotifications();
    else
        friendsNotifs.AddFriendToNotify(PickFriendToNotify(), false, true);
}

/// Who has come because a friend is online plays with him at once.
void FriendsManager::HandleFriendsRemoteNotifications() {
    const FriendsRemoteNotifications& message = FriendsRemoteNotifications::Last();
    if (message.ReceivedType != FriendsRemoteNotifications::Type::FriendOnline) return;
    const std::shared_ptr<FriendData> caller = GetFriend(message.SenderUserId);
    if (message.HasOpenedApp && caller && caller->StatusDetails.IsChallengable)
        FriendsChallenges::Instance()->ChallengeFriendsOnline({message.SenderUserId});
    else
        friendsNotifs.AddFriendToNotify(message.SenderUserId, true, true);
}

std::string FriendsManager::PickFriendToNotify() const {
    if (friends->IsAnyOnline()) return GameUtils::Random(friends->OnlineFriends())->CoreDetails.Id;
    const std::vector<std::string> recent = onlineTimeRecords->GetRecentlyOnlineFriends();
    return recent.empty() ? std::string() : recent.front();
}

Routine FriendsManager::OfferNotices() {
    constexpr float pause = 1;
    while (true) {
        co_await Seconds(pause);
        friendsNotifs.ShowFriendOnlineToast();
    }
}
