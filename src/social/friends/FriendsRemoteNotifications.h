#pragma once

#include <string>

/// The message of a friend that the player tapped outside the game, and that started it or brought it back. Read at each session start;
/// whoever acts on it makes it go.
class FriendsRemoteNotifications {
public:
    enum class Type { FriendOnline, Challenge, FriendsGift, Unknown, FriendJoined };

    Type ReceivedType = Type::Unknown;
    bool HasOpenedApp = false;
    std::string SenderUserId, SenderDisplayName, ReceivedRoomId, ReceivedHostId;

    static const FriendsRemoteNotifications& Last() { return last; }
    bool DidReceiveNotification() const { return ReceivedType != Type::Unknown; }
    /// The player came because of a message of this kind.
    bool HasOpenedAppFor(Type type) const { return HasOpenedApp && ReceivedType == type; }

    /// Asks the device.
    static void Analyze();
    /// Here and on the device.
    static void InvalidateData();

private:
    static FriendsRemoteNotifications last;
};
