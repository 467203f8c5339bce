#pragma once

#include <memory>
#include <string>

#include "config/player/FriendData.h"
#include "core/scene/Manager.h"

/// The player's friends on the social network: who they are, who is here, and in which room. A guest has none.
class FriendsManager final : public Manager<FriendsManager> {
public:
    UserFriends& Friends() const { return *friends; }
    /// Null for somebody else.
    std::shared_ptr<FriendData> GetFriend(const std::string& userId) const { return friends->GetFriendData(userId); }

    /// Name and collections of everybody of whom the game knows more than an id: the player and friends. Null for others.
    static const CoreUserDetails* DetailsOf(const std::string& userId);

    Event<> ListReceived;
    /// Presence, or the room that somebody is in. Open screens show it anew.
    Event<const FriendData&> FriendChanged;

private:
    std::shared_ptr<UserFriends> friends = std::make_shared<UserFriends>();
};
