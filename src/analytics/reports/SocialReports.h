#pragma once

#include <string>

#include "core/gameevents/GolfGameEvents.h"
#include "engine/data/Json.h"
#include "engine/objects/Component.h"
#include "social/friends/UIFriendNotices.h"
#include "social/friends/UISocialPage.h"
#include "social/gifts/GolfGifts.h"
#include "social/rooms/ChallengeNotices.h"

/// Friends: signing in for them, inviting them, playing with them, and their gifts.
class SocialReports final : public Component {
public:
    void OnStart() override;

private:
    void OnScreenEntered(const std::string& name);
    void OnScreenLeft(const std::string& name);

    // Signing in and inviting
    static void OnFriendsListReceived(size_t numFriends);
    static void OnFacebookLogin();
    void OnLoginIncentivizationShown() { shouldSkipLoginIncentivizationEvent = true; }
    void OnLoginIncentivizationAnswered(bool clicked);
    static void OnFacebookRewardPopupShown();

    // Playing together
    static void OnFriendStatusNotification(FriendStatusNotificationInteraction interaction, bool isComingFromRemoteNotification);
    static void OnInviteSent(const std::string& placement, const std::string& roomId);
    static void OnJoinAttempt(const std::string& placement, const std::string& roomId);
    static void OnJoinInvitationRoomReceived(const FriendChallengeNotifData& invitation, RoomInviteNotificationInteraction reply);

    // Gifts
    using GiftActionData = GolfGiftActionGameEvent::Counters;
    void ForgetGifts();
    void RefreshInboxCounters();
    void OnGiftActionEnd(const GolfGifts::Outcome& outcome);
    static bool HasNoAction(const GiftActionData& gifts);
    Json GiftAction(const char* action) const;

    bool shouldSkipLoginIncentivizationEvent = false;  // nobody asked for the popup that shows: what becomes of it says little
    GiftActionData gifts;                              // since the player came to his friends, or began to give
    UISocialPage::SocialTabs lastSocialPageTab = UISocialPage::SocialTabs::Challenge;
};
