#include "social/friends/FriendsManager.h"

#include "config/player/PlayerData.h"

REGISTER(FriendsManager) {}

const CoreUserDetails* FriendsManager::DetailsOf(const std::string& userId) {
    const PlayerData* player = PlayerData::Instance();
    if (player && userId == player->Id()) return player->CoreDetails.get();
    const std::shared_ptr<FriendData> one = Instance() ? Instance()->GetFriend(userId) : nullptr;
    return one ? &one->CoreDetails : nullptr;
}
