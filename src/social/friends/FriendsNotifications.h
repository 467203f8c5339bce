#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/objects/Ref.h"

class FriendOnlineNotifData;

/// Friends of whose coming the player hasn't been told yet. They wait for a quiet moment in the menus.
class FriendsNotifications {
public:
    /// Nobody who disturbs: no match, no prizes, no waiting.
    static bool CanShowToast();

    /// Somebody who waits already keeps the place.
    void AddFriendToNotify(const std::string& userId, bool isComingFromRemoteNotification = false, bool isMultipleFriendsEnabled = false);
    /// Hands the first one to the queue of notices, if this is a good moment.
    void ShowFriendOnlineToast();
    /// The player meets this friend anyway.
    void ClearFriendOnlineForFriend(const std::string& userId);
    void Clear() { friendsToNotify.clear(); }

private:
    std::vector<std::shared_ptr<FriendOnlineNotifData>> friendsToNotify;
};
