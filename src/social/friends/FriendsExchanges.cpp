#include "net/link/BaseCallbackHandler.h"
#include "protocol/Friends.h"
#include "protocol/Request.h"
#include "social/friends/FriendsManager.h"

// What the server tells about friends.

namespace {

/// Hands one kind of message to the manager of friends.
template <golf::req::type_enum kind>
class FriendsHandler : public BaseCallbackHandler {
protected:
    FriendsHandler() { RegisterEvent<kind>(&FriendsHandler::Received); }
    virtual void Take(FriendsManager& friends, const golf::req& message) = 0;

private:
    void Received(const golf::req& message) {
        if (FriendsManager* friends = FriendsManager::Instance()) Take(*friends, message);
    }
};

class OnGetFriends final : public FriendsHandler<golf::req::get_friend_response> {
    void Take(FriendsManager& friends, const golf::req& message) override {
        friends.OnFriendsListReceived(message.get_friend_response_data);
    }
};
CALLBACK_HANDLER(OnGetFriends)

class OnFriendOnline final : public FriendsHandler<golf::req::friend_online> {
    void Take(FriendsManager& friends, const golf::req& message) override {
        friends.OnFriendOnlineReceived(message.friend_online_data.OrDefault().user_id);
    }
};
CALLBACK_HANDLER(OnFriendOnline)

class OnFriendOffline final : public FriendsHandler<golf::req::friend_offline> {
    void Take(FriendsManager& friends, const golf::req& message) override {
        friends.OnFriendOfflineReceived(message.friend_offline_data.OrDefault().user_id);
    }
};
CALLBACK_HANDLER(OnFriendOffline)

class OnFriendRoomDetailsUpdate final : public FriendsHandler<golf::req::friend_update_room_details> {
    void Take(FriendsManager& friends, const golf::req& message) override {
        const golf::friend_update_room_details& told = message.friend_update_room_details_data.OrDefault();
        friends.SetRoomOf(told.user_id, told.public_room_details ? &*told.public_room_details : nullptr);
    }
};
CALLBACK_HANDLER(OnFriendRoomDetailsUpdate)

class OnFriendsActivity final : public FriendsHandler<golf::req::friends_activity> {
    void Take(FriendsManager& friends, const golf::req& message) override {
        friends.OnFriendsActivityReceived(message.friends_activity_data.OrDefault());
    }
};
CALLBACK_HANDLER(OnFriendsActivity)

}  // namespace
