#include "social/friends/FriendsRemoteNotifications.h"

#include <map>

#include "core/platform/PluginsUtils.h"

FriendsRemoteNotifications FriendsRemoteNotifications::last;

void FriendsRemoteNotifications::Analyze() {
    static const std::map<std::string, Type, std::less<>> types = {{"friend_online", Type::FriendOnline},
                                                                   {"challenge", Type::Challenge},
                                                                   {"friends_gift", Type::FriendsGift},
                                                                   {"friend_joined", Type::FriendJoined}};
    last = {};
    if (!PluginsUtils::GetRemoteNotificationDataIsAvailable()) return;
    const auto type = types.find(PluginsUtils::GetRemoteNotificationType());
    if (type == types.end()) return;
    last = {.ReceivedType = type->second,
            .HasOpenedApp = PluginsUtils::GetRemoteNotificationHasOpenedApp(),
            .SenderUserId = PluginsUtils::GetRemoteNotificationRecipientId(),
            .SenderDisplayName = PluginsUtils::GetRemoteNotificationRecipientName(),
            .ReceivedRoomId = PluginsUtils::GetRemoteNotificationRoomId(),
            .ReceivedHostId = PluginsUtils::GetRemoteNotificationHostId()};
}

void FriendsRemoteNotifications::InvalidateData() {
    last = {};
    PluginsUtils::InvalidateRemoteNotificationData();
}
