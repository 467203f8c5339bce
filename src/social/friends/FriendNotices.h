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

/// The room of the player has another host.
class FriendChallengeHostChangedNotifData final : public GolfNotification::NotificationData {
public:
    explicit FriendChallengeHostChangedNotifData(std::string previousHostId)
        : NotificationData(GolfNotification::NotificationType::ChallengeHostChanged, 5, 2), PreviousHostId(std::move(previousHostId)) {}

    const std::string PreviousHostId;
};

/// The player wanted to join a friend whose room is gone: now that friend is invited into his.
class ChallengeSentNotifData final : public GolfNotification::NotificationData {
public:
    explicit ChallengeSentNotifData(std::string userId)
        : NotificationData(GolfNotification::NotificationType::ChallangeSent, 0, 1), UserId(std::move(userId)) {}

    const std::string UserId;
};
