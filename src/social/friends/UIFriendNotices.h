#pragma once

#include "engine/canvas/Button.h"
#include "social/friends/UIFriendNotice.h"

class FriendOnlineNotifData;
struct FriendData;

enum class FriendStatusNotificationInteraction { Seen, Dismissed, Clicked };

/// "Anna is online", with a way to play together.
class UIFriendOnlineNotice final : public UIFriendNotice {
public:
    /// What became of one, and whether it began outside the game.
    static inline Event<FriendStatusNotificationInteraction, bool> Interacted;

    Ref<Button> btChallenge;
    Vector2 atHome, elsewhere;  // where it covers nothing that the player is looking at

    void Signal_OnChallengeRelease();
    void OnFrame() override { TakePlace(); }

protected:
    bool Fill() override;
    bool MustExit() const override;
    void OnTimedOut() override { Report(FriendStatusNotificationInteraction::Seen); }
    void OnDismissed() override { Report(FriendStatusNotificationInteraction::Dismissed); }

private:
    const FriendOnlineNotifData& Data() const;
    void TakePlace();
    std::string Sentence(const FriendData& someone) const;
    static bool MayChallenge(const FriendData& someone);
    void Report(FriendStatusNotificationInteraction interaction) const;
};

/// Somebody has left the player's room, or isn't coming.
class UIFriendChallengeHostChangedNotice final : public UIFriendNotice {
public:
    void OnFrame() override;

protected:
    bool Fill() override;
    bool MustExit() const override;
};

/// An invitation is on its way.
class UIChallengeSentNotice final : public UIFriendNotice {
protected:
    bool Fill() override;
};
