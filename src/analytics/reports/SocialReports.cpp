/*
 * Reports what players do with friends: signing in, inviting, challenging, joining and sending
 * gifts. OnStart ties the handlers to the screens and services, and most events are sent directly
 * from what the signal brings. Gifts need state: entering the social page clears the counts and
 * notes the size of the inbox, each finished gift flow replaces the counts and reports them, and
 * leaving the page sends the action "none" if nothing was done. The tab opened last is remembered
 * as the placement of gift events.
 */
#include "analytics/reports/SocialReports.h"

#include "analytics/GolfHalvern.h"
#include "analytics/UIStateDetector.h"
#include "config/player/PlayerData.h"
#include "menu/Menu.h"
#include "net/GameStatus.h"
#include "net/login/IdSources.h"
#include "services/social/GolfFacebook.h"
#include "social/friends/FriendsManager.h"
#include "social/friends/UIFriendButtons.h"
#include "social/friends/UIFriendsSection.h"
#include "social/incentives/UIFacebookInviteLoginPopup.h"

REGISTER(SocialReports) {}

void SocialReports::OnStart() {
    UIStateDetector::Instance()->Entered.Add(this, &SocialReports::OnScreenEntered);
    UIStateDetector::Instance()->Left.Add(this, &SocialReports::OnScreenLeft);

    FriendsManager::Instance()->FriendsCounted.Do(this, &SocialReports::OnFriendsListReceived);
    GolfZoLoginFlow::IdSources::Facebook::SignedIn.Do(this, &SocialReports::OnFacebookLogin);
    Menu::LoginIncentiveShown.Add(this, &SocialReports::OnLoginIncentivizationShown);
    UIFacebookInviteLoginPopup::Answered.Add(this, &SocialReports::OnLoginIncentivizationAnswered);
    GolfFacebook::GetOrCreate(true)->FriendsInvited.Do(this, [](int count) {
        GolfHalvern::Report("invite_sent",
                            Json::Object({{"type", "facebook"}, {"placement", UIStateDetector::CurrentPage()}, {"friends_count", count}}));
    });
    UIFriendsSection::MessengerOpened.Do(this, [] {
        GolfHalvern::Report("invite_sent", Json::Object({{"type", "whatsapp"}, {"placement", UIStateDetector::CurrentPage()}}));
    });

    UIFriendOnlineNotice::Interacted.Do(this, &SocialReports::OnFriendStatusNotification);
    UIFriendButtons::Challenged.Do(this, &SocialReports::OnInviteSent);
    UIFriendButtons::JoinAttempted.Do(this, &SocialReports::OnJoinAttempt);
    UIFriendChallengeNotice::Answered.Do(this, &SocialReports::OnJoinInvitationRoomReceived);

    GolfGifts::Instance()->OnGiftFlowEnd.Add(this, &SocialReports::OnGiftActionEnd);
    // Gift events carry no tab of their own, so GiftAction reads it from here.
    UISocialPage::TabOpened.Do(this, [this](UISocialPage::SocialTabs tab) { lastSocialPageTab = tab; });
}

void SocialReports::OnScreenEntered(const std::string& name) {
    if (name == "SocialPage") ForgetGifts();
    if (name == "FacebookInviteRewardPopup") OnFacebookRewardPopupShown();
}

void SocialReports::OnScreenLeft(const std::string& name) {
    // The flag holds for one showing of the popup at most; leaving it clears the flag even if no
    // answer came.
    if (name == "FacebookInviteLoginPopup") shouldSkipLoginIncentivizationEvent = false;
    if (name != "SocialPage") return;
    // Must come before ForgetGifts, because both the test and the event read the counts and inbox
    // sizes noted for this visit.
    if (HasNoAction(gifts)) GolfHalvern::Report("gift_action", GiftAction("none"));
    ForgetGifts();
}

// Signing in and inviting

void SocialReports::OnFriendsListReceived(size_t numFriends) {
    GolfHalvern::Report("facebook_details", Json::Object({{"friends_count", numFriends}}));
}

void SocialReports::OnFacebookLogin() {
    GolfHalvern::Report("facebook_login", Json::Object({{"placement", UIStateDetector::PreviousPage()}}));
}

void SocialReports::OnLoginIncentivizationAnswered(bool clicked) {
    // With the flag set, this one answer goes unreported, and the exchange clears the flag so that
    // the next answer counts again.
    if (std::exchange(shouldSkipLoginIncentivizationEvent, false)) return;
    GolfHalvern::Report(
        "incentivization",
        Json::Object({{"placement", UIStateDetector::PreviousPage()}, {"result", clicked ? "clicked" : "dismiss"}, {"type", "login"}}));
}

void SocialReports::OnFacebookRewardPopupShown() {
    const ReferralPrize& prize = PlayerData::Instance()->FacebookReferralPrize;
    // The popup may appear with no friends or no coins to show; then no invitation is reported as
    // accepted.
    if (prize.RewardInfos.empty() || prize.TotalReward <= 0) return;
    GolfHalvern::Report(
        "invite_accepted",
        Json::Object({{"friends_count", prize.RewardInfos.size()}, {"reward_amount", prize.TotalReward}, {"reward_type", "coins"}}));
}

// Playing together

void SocialReports::OnFriendStatusNotification(FriendStatusNotificationInteraction interaction, bool isComingFromRemoteNotification) {
    // Indexed by the value of the interaction, so the order must follow the enumerators.
    constexpr const char* actions[] = {"see_notification", "dismiss_notification", "click_notification"};
    GolfHalvern::Report("friends_status_notifications",
                        Json::Object({{"action_friends_notification", actions[static_cast<size_t>(interaction)]},
                                      {"notification_type", isComingFromRemoteNotification ? "remote_notification" : "inside_game"}}));
    // A click is also an invitation, so it sends two events. The empty room id makes OnInviteSent
    // report it as an invitation into a new room.
    if (interaction == FriendStatusNotificationInteraction::Clicked) OnInviteSent("friend_online_notification", "");
}

/// Into a new room, or into the one that the player is in.
void SocialReports::OnInviteSent(const std::string& placement, const std::string& roomId) {
    Json event = Json::Object({{"action", "none"}});
    // Only an invitation from the social page with a room id counts as one into the player's own
    // room, and its placement is then sent as "room_page". With any other placement the room id is
    // left out.
    if (roomId.empty() || placement != "social_page") {
        event.Set("type", "invite_sender");
        event.Set("placement", placement);
    } else {
        event.Set("type", "join_invitation_sender");
        event.Set("placement", "room_page");
        event.Set("room_id", roomId);
    }
    GolfHalvern::Report("room_invite", event);
}

void SocialReports::OnJoinAttempt(const std::string& placement, const std::string& roomId) {
    GolfHalvern::Report("room_invite",
                        Json::Object({{"action", "none"}, {"type", "join_attempt"}, {"placement", placement}, {"room_id", roomId}}));
}

void SocialReports::OnJoinInvitationRoomReceived(const FriendChallengeNotifData& invitation, RoomInviteNotificationInteraction reply) {
    // Both tables are read without a check: the replies must keep the order of the enumerators,
    // and InviteType must be 0, 1 or 2.
    constexpr const char* actions[] = {"yes", "no", "later", "expired"};
    constexpr const char* types[] = {"invite_received", "join_invitation_receiver", "join_attempt_receiver"};
    GolfHalvern::Report("room_invite",
                        Json::Object({{"action", actions[static_cast<size_t>(reply)]},
                                      {"is_postponed", invitation.WasPostponed},
                                      {"receiver_status", GameStatus::Instance()->IsOffgame() ? "meta_game" : "inside_match"},
                                      {"type", types[invitation.InviteData.InviteType]}}));
}

// Gifts

void SocialReports::ForgetGifts() {
    // The assignment comes first, since it sets every field back and would wipe the inbox sizes if
    // it followed the refresh.
    gifts = {};
    RefreshInboxCounters();
}

void SocialReports::RefreshInboxCounters() {
    const GolfGifts& inbox = *GolfGifts::Instance();
    gifts.StartingInboxSize = inbox.CountWaiting();
    gifts.StartingNumSuggestionsInInbox = static_cast<int>(inbox.GetAllFullfillableGiftSuggestedRequests().size());
}

bool SocialReports::HasNoAction(const GiftActionData& done) {
    // Suggested gifts need no term of their own here; the sum is zero only when the five counts
    // cancel out to nothing, which for counts that are not negative means that each is zero.
    return done.NumAcceptedFreeGifts + done.NumAcceptedGifts + done.NumAcceptedRequests + done.NumRequestedGifts + done.NumSentGifts == 0;
}

Json SocialReports::GiftAction(const char* action) const {
    // Indexed by the value of the tab, so the order must follow UISocialPage::SocialTabs.
    constexpr const char* placements[] = {"ChallengeSection", "GiftsSection", "InboxSection"};
    return Json::Object({{"action", action},
                         {"count_prev_inbox", gifts.StartingInboxSize},
                         {"count_prev_inbox_fake_player", gifts.StartingNumSuggestionsInInbox},
                         {"placement", placements[static_cast<size_t>(lastSocialPageTab)]}});
}

/// One event for each kind of thing that was done.
void SocialReports::OnGiftActionEnd(const GolfGifts::Outcome&) {
    // The counts of the finished flow replace the old ones and stay until the page is left, where
    // OnScreenLeft uses them to decide whether to send "none".
    gifts = GolfGiftActionGameEvent::Current();
    const auto report = [this](const char* action, int friends, std::initializer_list<Json::Member> more = {}) {
        // Kinds with nothing done are dropped here, so the calls below need no tests of their own.
        if (friends <= 0) return;
        Json event = GiftAction(action);
        event.Set("friends_count", friends);
        for (const Json::Member& member : more) event.Set(member.name, member.value);
        GolfHalvern::Report("gift_action", event);
    };
    report("accepted", gifts.NumAcceptedFreeGifts, {{"gift_type", "free"}, {"total_coins", gifts.AmountFreeGifts}});
    report("accepted", gifts.NumAcceptedGifts, {{"gift_type", "from_friend"}, {"total_coins", gifts.AmountFromFriends}});
    report("accepted-request", gifts.NumAcceptedRequests);
    report("request", gifts.NumRequestedGifts);
    // Answering a request also counts as sending, and was reported above as "accepted-request".
    // With 5 sent, 2 of them in answer to requests, 3 are reported here; if all were answers, this
    // event is dropped.
    report("sent", gifts.NumSentGifts - gifts.NumAcceptedRequests, {{"count_fake_player", gifts.NumSentSuggestedGifts}});
    if (HasNoAction(gifts)) GolfHalvern::Report("gift_action", GiftAction("none"));
    // Comes after the reports, so that the next event counts from the inbox as this flow has left
    // it.
    RefreshInboxCounters();
}
