#include "social/friends/FriendsNotifications.h"

#include <algorithm>

#include "social/friends/FriendNotices.h"
#include "social/friends/FriendsManager.h"
#include "social/rooms/FriendsChallenges.h"
#include "ui/RoomsAbove.h"
#include "ui/screens/UIManager.h"

using GolfNotification::NotificationsManager;

/// On the page of friends the player sees who is here; behind a popup he would miss it.
static bool IsBusyScreenShown() {
    const UIManager& screens = *UIManager::Instance;
    return screens.FindShown("UIRewardPage") || screens.FindShown("UIRoomPage") || screens.FindShown("UIMatchmaking") ||
           screens.FindShown("UILoginPage") || screens.FindShown("UIOpenBoxPage") || screens.FindShown("UIConnectingPage") ||
           screens.FindShown("UISocialPage") || !UIManager::Instance->Popups().GetAllActiveObjects().empty();
}

bool FriendsNotifications::CanShowToast() {
    const IMatchState* match = RoomAbove<IMatchState>();
    const FriendsChallenges* rooms = FriendsChallenges::Instance();
    const bool isMatchNear = rooms && rooms->GetCurrentMatchStatus() == golf::room_status_changed::waiting_to_start;
    return match && match->IsOffgame() && !match->IsInTutorial() && !match->ShowsLuckyShotAtStartup() && !isMatchNear &&
           UIManager::Instance && !IsBusyScreenShown();
}

void FriendsNotifications::AddFriendToNotify(const std::string& userId, bool isComingFromRemoteNotification,
                                             bool isMultipleFriendsEnabled) {
    const FriendsManager& friends = *FriendsManager::Instance();
    if (!friends.NotificationSettings().ShouldReceiveFriendsStatus() || !friends.GetFriend(userId)) return;
    auto notice = std::make_shared<FriendOnlineNotifData>(userId, isComingFromRemoteNotification, isMultipleFriendsEnabled);
    const auto waiting = std::ranges::find(friendsToNotify, userId, &FriendOnlineNotifData::UserId);
    if (waiting == friendsToNotify.end())
        friendsToNotify.push_back(std::move(notice));
    else
        *waiting = std::move(notice);
}

void FriendsNotifications::ShowFriendOnlineToast() {
    if (friendsToNotify.empty() || !CanShowToast()) return;
    const std::shared_ptr<FriendOnlineNotifData> next = friendsToNotify.front();
    friendsToNotify.erase(friendsToNotify.begin());
    NotificationsManager::Instance()->EnqueueNotification(next);
}

void FriendsNotifications::ClearFriendOnlineForFriend(const std::string& userId) {
    if (!FriendsManager::Instance()->GetFriend(userId)) return;
    std::erase_if(friendsToNotify, [&](const auto& notice) { return notice->UserId == userId; });
    NotificationsManager::Instance()->RemoveWaiting([&](const GolfNotification::NotificationData& notice) {
        const auto* online = dynamic_cast<const FriendOnlineNotifData*>(&notice);
        return online && online->UserId == userId;
    });
}
