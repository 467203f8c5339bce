#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "config/player/FriendData.h"
#include "core/scene/Manager.h"
#include "social/friends/FriendsNotifications.h"
#include "social/friends/FriendsNotificationsSettings.h"
#include "social/friends/FriendsOnlineTimeRecords.h"

namespace golf {
struct friend_challenge;
struct friend_online;
struct friend_public_room_details;
struct friends_activity;
}  // namespace golf

/// The player's friends on the social network: who they are, who is here, and in which room. A guest has none.
class FriendsManager final : public Manager<FriendsManager> {
public:
    UserFriends& Friends() const { return *friends; }
    /// Null for somebody else.
    std::shared_ptr<FriendData> GetFriend(const std::string& userId) const { return friends->GetFriendData(userId); }
    const FriendsOnlineTimeRecords& OnlineTimeRecords() const { return *onlineTimeRecords; }
    FriendsNotificationsSettings& NotificationSettings() const { return *notificationSettings; }
    FriendsNotifications& FriendsNotifs() { return friendsNotifs; }

    /// Name and collections of everybody of whom the game knows more than an id: the player, friends, and strangers whose profile came.
    /// Null for others.
    static const CoreUserDetails* DetailsOf(const std::string& userId);

    /// In the order of all lists: who waits in a room, who is here, who can play, who was here lately, then the richest. Who is to come
    /// into the player's room may as well wait in another one.
    enum class Order { WhoWaits, WhoCanCome };
    UserFriends::Friends SortFriendsList(Order order = Order::WhoWaits) const;
    void RefreshRecentlyOnlineTimeRecords() { onlineTimeRecords->RefreshRecentlyOnline(*friends); }

    /// The list was asked for and may still come.
    bool IsWaitingForResponse() const;
    void RequestList();

    /// Also when it is emptied, because somebody else plays or the player has signed out.
    Event<> ListReceived;
    /// The server has told so many friends.
    Event<size_t> FriendsCounted;
    /// Presence, or the room that somebody is in. Open screens show it anew.
    Event<const FriendData&> FriendChanged;
    /// Invitations that came while the player was away. Empty when a friend's message from outside the game calls him into a room.
    Event<const std::vector<golf::friend_challenge>&> InvitedWhileAway;

    // A session
    void OnSessionStateReceived(bool isOtherUser);
    /// Nobody is friends with anybody until the next list.
    void OnSessionEnded();

    // What the server tells
    void OnFriendsListReceived(const std::vector<golf::friend_info>& list);
    void OnFriendOnlineReceived(const std::string& userId);
    void OnFriendOfflineReceived(const std::string& userId);
    /// Null: in no public room.
    void SetRoomOf(const std::string& userId, const golf::friend_public_room_details* room);
    void OnFriendsActivityReceived(const golf::friends_activity& activity);

    void OnWake() override;

private:
    void UpdateOnlineTimeRecords(const std::vector<CoreUserDetails>& seen) { onlineTimeRecords->UpdateTimeRecords(seen, *friends); }
    bool CanProposeOnlineToast(const std::string& userId) const;
    void GreetWhoeverIsThere();
    void HandleFriendsRemoteNotifications();
    std::string PickFriendToNotify() const;
    Routine OfferNotices();

    std::shared_ptr<UserFriends> friends = std::make_shared<UserFriends>();
    std::shared_ptr<FriendsOnlineTimeRecords> onlineTimeRecords;
    std::shared_ptr<FriendsNotificationsSettings> notificationSettings;
    FriendsNotifications friendsNotifs;
    std::map<std::string, double> lastOnlineNotice;  // by friend, on the game's clock
    RoutineHandle notices;
    std::optional<double> listAskedFor;  // on the game's clock
};
