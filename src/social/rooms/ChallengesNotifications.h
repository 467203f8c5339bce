#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/scene/Manager.h"
#include "notices/NotificationsManager.h"
#include "social/rooms/FriendsChallenges.h"

namespace golf {
struct friend_challenge;
}

/// A friend's invitation, as a notice.
struct FriendChallengeNotifData final : GolfNotification::NotificationData {
    FriendChallengeNotifData(RoomInviteData invite, bool isFromActivity, int priority)
        : NotificationData(GolfNotification::NotificationType::FriendChallange, priority, -1),
          InviteData(std::move(invite)),
          IsFriendActivityChallenge(isFromActivity) {}

    /// The player is in that room, or on the way there.
    bool IsObsolete() const override;

    RoomInviteData InviteData;
    bool IsFriendActivityChallenge;                                               // it came while the player was away
    bool WasPostponed = false;                                                    // until after a match
    bool WasPostponedWheneverIsPossible = false, InviteWhileYouWereAway = false;  // shown before, and what it said then
};

/// The match of the player's room is about to begin.
struct FriendChallengeMatchStartNotifData final : GolfNotification::NotificationData {
    FriendChallengeMatchStartNotifData(std::string room, std::string sender)
        : NotificationData(GolfNotification::NotificationType::ChallengeMatchStart, 10, -1),
          RoomId(std::move(room)),
          SenderId(std::move(sender)) {}

    /// No countdown runs there: the player has answered it already, or nobody plays.
    bool IsObsolete() const override;

    std::string RoomId, SenderId;
};

/// Invitations wait here until the player may be asked: the most important kind first, one at a time.
class ChallengesNotifications final : public Manager<ChallengesNotifications> {
public:
    using Invite = std::shared_ptr<FriendChallengeNotifData>;

    /// From the server, just now.
    void OnRoomInviteReceived(const RoomInviteData& invite);
    /// Those that came while the player was away. They are shown one after the other, as long as he declines.
    void OnFriendsActivityChallengesReceived(const std::vector<golf::friend_challenge>& challenges);
    void AddNextFriendChallengeActivityToNotificationsToShow();
    void ClearFriendChallengesActivity() { activity.clear(); }

    void OnRoomStartMatchReceived(const std::string& roomId, const std::string& hostId);
    /// Not in the middle of something that deserves the player's eyes.
    static bool CanShowToast();

    // What the notice on the screen says of itself
    Invite Shown;
    const RoomInviteData* ShownInvite() const { return Shown ? &Shown->InviteData : nullptr; }
    void OnPostponedAfterMatch(Invite invite) { postponed.push_back(std::move(invite)); }
    void OnMatchFinished();

    void ClearChallengesForFriend(const std::string& friendId);
    void ClearChallengesForRoom(const std::string& roomId);
    void Clear();

    void OnStart() override;
    void OnFrame() override;

private:
    void AddRoomInvite(const RoomInviteData& invite, bool isFromActivity);
    bool AcceptAtOnce(const std::string& callerId);
    void ShowChallengeToast();
    bool CanProposeToast(const RoomInviteData& invite) const;

    std::vector<Invite> waiting;              // oldest first
    std::vector<Invite> postponed;            // until the match is over
    std::vector<RoomInviteData> activity;     // still to be shown
    std::map<std::string, double> lastAsked;  // by sender, on the game's clock
    double nextLook = 0;
};
