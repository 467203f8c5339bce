#pragma once

#include <vector>

#include "social/friends/UIFriendNotice.h"
#include "social/rooms/ChallengesNotifications.h"

enum class RoomInviteNotificationInteraction { Accepted, Declined, Later, TimedOut };

/// A friend invites the player into a room. In the menus it stays until he answers; during a match it goes by itself, and comes again
/// afterwards.
class UIFriendChallengeNotice final : public UIFriendNotice {
public:
    /// What the player did about an invitation.
    static inline Event<const FriendChallengeNotifData&, RoomInviteNotificationInteraction> Answered;

    Ref<SceneObject> btDecline, btLater;

    void Signal_OnAcceptRelease();
    void OnFrame() override;

protected:
    bool Fill() override;
    bool MustExit() const override;
    void OnMustExit() override;
    void OnTimedOut() override;
    void OnDismissed() override;

private:
    bool IsInviteWhileYouWereAway(const FriendData& sender) const;
    std::string Description(const FriendData& sender) const;
    /// The player is there already, or the friend has gone elsewhere: nobody waits for an answer.
    bool IsInvalid() const;
    void Answer(bool accept);
    void Postpone();
    void ShowNext(bool withNextOfActivity);

    ChallengesNotifications::Invite invite;
};

/// The seconds before the match of the player's room. Who does nothing plays along.
class UIChallengeMatchStartingNotice final : public UIFriendNotice {
public:
    Ref<Text> TfTimer;
    std::vector<Ref<SceneObject>> IsNotHostGo;  // the host has asked for it, and can't go

    void Signal_OnMinimizeRelease() { Resize(true); }
    void Signal_OnMaximizeRelease() { Resize(false); }
    bool TakesBackKey() const override;
    void OnBackButton() override { Signal_OnMinimizeRelease(); }

    void OnHide() override;
    void OnFrame() override;

protected:
    bool Fill() override;
    bool MustExit() const override;
    void OnTimedOut() override;
    void OnDismissed() override;

private:
    void ShowCountdown();
    void Resize(bool makeSmall);
    void OnAborted(bool isHost);

    std::string roomId;
    bool isSmall = false;
};
