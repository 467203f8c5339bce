#pragma once

#include <string>

#include "notices/NotificationsManager.h"

// What the notices about friends tell.

/// Somebody came online, or was here a moment ago.
class FriendOnlineNotifData final : public GolfNotification::NotificationData {
public:
    FriendOnlineNotifData(std::string userId, bool isComingFromRemoteNotification, bool isMultipleFriendsEnabled)
        : NotificationData(GolfNotification::NotificationType::FriendOnline, 0, 2),
          UserId(std::move(userId)),
          IsComingFromRemoteNotification(isComingFromRemoteNotification),
          IsMultipleFriendsEnabled(isMultipleFriendsEnabled) {}

    const std::string UserId;
    const bool IsComingFromRemoteNotification;
    const bool IsMultipleFriendsEnabled;  // names how many others are online, too
};

/// Somebody has gone: from the player's room or match, or he won't come. Another host may lead the room now.
class SomebodyLeftNotifData final : public GolfNotification::NotificationData {
public:
    /// In the text $n1 is who left, $n2 the host.
    SomebodyLeftNotifData(std::string userId, std::string textKey)
        : NotificationData(GolfNotification::NotificationType::ChallengeHostChanged, 5, 2),
          UserId(std::move(userId)),
          TextKey(std::move(textKey)) {}

    const std::string UserId, TextKey;
};

/// The player wanted to join a friend whose room is gone: now that friend is invited into his.
class ChallengeSentNotifData final : public GolfNotification::NotificationData {
public:
    explicit ChallengeSentNotifData(std::string userId)
        : NotificationData(GolfNotification::NotificationType::ChallangeSent, 0, 1), UserId(std::move(userId)) {}

    const std::string UserId;
};
