/*
 * Feeds made-up friends, gifts and notices to the social managers, then opens social screens over
 * that data. MeetFriends builds the shared cast and passes it in through the managers' own
 * "received" handlers. Entries that need friends run it first, directly or by way of
 * ShowSocialPage, while the profile and invite entries set just the player fields they need. All
 * of this is written to singletons, so the order of data first, screen second matters.
 */
#include "journeys/screens/Friends.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/SocialConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "engine/storage/Settings.h"
#include "journeys/screens/MenuScreens.h"
#include "menu/Menu.h"
#include "protocol/Friends.h"
#include "protocol/Request.h"
#include "social/friends/FriendNotices.h"
#include "social/friends/FriendsManager.h"
#include "social/friends/UISocialPage.h"
#include "social/gifts/GolfGifts.h"
#include "social/gifts/UIGiftPopup.h"
#include "ui/screens/UIManager.h"

void MeetFriends() {
    GolfNotification::NotificationsManager& notices = *GolfNotification::NotificationsManager::Instance();
    // The predicate accepts every waiting notice, so the queue is emptied before the current one
    // goes and no old notice is left to take its place.
    notices.RemoveWaiting([](const GolfNotification::NotificationData&) { return true; });
    notices.RemoveNotification(notices.CurrentNotification());  // of the picture before
    struct Person {
        const char *name, *country;
        int level;
        uint64_t winnings;
        bool isOnline, hasAccount, canPlay;
    };
    // Order matters: a row's position becomes the number in its id, and the first four rows are
    // the ones who send gifts or requests below.
    static const Person people[] = {{"Maximilian-Alexander", "DE", 112, 9'999'998, true, true, true},
                                    {"Анастасия Константинова", "RU", 7, 12'400, true, true, true},
                                    {"عبد الرحمن", "EG", 31, 1'250'000'000, false, true, true},
                                    {"<b>$n & $</b>", "SE", 2, 0, false, true, false},
                                    {"Robin", "", 1, 0, false, false, true},
                                    {"Lisa Berg", "CH", 12, 48'200, false, true, true},
                                    {"Joe Miller", "US", 24, 730'000, false, true, true},
                                    {"Yuki", "JP", 9, 15'300, false, true, true},
                                    {"Chloé", "FR", 5, 2'900, false, true, true}};
    PlayerData::Instance()->LoginData.realm = golf::create_session::facebook;
    std::vector<golf::friend_info> friends;
    golf::session_state state;
    for (const Person& one : people) {
        golf::friend_info info;
        // The size is read before this friend is added, so the first gets "picture0". Robin, the
        // fifth, has no account and gets an empty id but still takes up a place, so Lisa Berg is
        // "picture5".
        info.user_id = one.hasAccount ? "picture" + std::to_string(friends.size()) : "";
        info.display_name = one.name;
        info.country_code = one.country;
        info.level = one.level;
        info.total_winnings = one.winnings;
        info.is_online = one.isOnline;
        info.challengeable = one.canPlay;
        // Dividing by 10.0 keeps the fraction: level 112 gives 11.2.
        info.collections_multiplier = one.level / 10.0;
        friends.push_back(info);
    }
    // Friends 0 and 1 become senders of gifts of 200, friends 2 and 3 senders of requests with
    // amount 0. The list must hold at least four friends here.
    for (size_t i : {0u, 1u, 2u, 3u})
        (i < 2 ? state.last_received_gifts : state.last_received_gift_requests)
            .push_back({.other_party = golf::gifting_exchange_party{.user_id = friends[i].user_id}, .amount = i < 2 ? 200u : 0u});
    // The sender id of this third gift comes from the configuration, not from the list of friends.
    const std::string club = ConfigurationHandlers::Current().SocialConfigHandler->CurrentGiftingConfigData.FreeGiftUserId();
    state.last_received_gifts.push_back({.other_party = golf::gifting_exchange_party{.user_id = club}, .amount = 100});
    GolfGifts::Instance()->OnSessionStateReceived(state, false);
    FriendsManager::Instance()->OnFriendsListReceived(friends);
    // The list has just reported "picture1" as online, so this exercises the change to offline and
    // leaves "picture0" as the only friend last reported online.
    FriendsManager::Instance()->OnFriendOfflineReceived("picture1");
}

namespace {

void ShowSocialPage(UISocialPage::SocialTabs tab) {
    MeetFriends();
    // The tab is a static member, so it is chosen before the page is shown.
    UISocialPage::SocialTab = tab;
    UIManager::Instance->Show<UISocialPage>();
}

// Opens the popup over the inbox tab; Setup picks the send or ask form before Show.
void ShowGiftPopup(bool isSend) {
    ShowSocialPage(UISocialPage::SocialTabs::Inbox);
    UIManager::Instance->Get<UIGiftPopup>()->Setup(isSend);
    UIManager::Instance->Show<UIGiftPopup>();
}

const MenuScreens friends = {
    {"UISocialPage", [] { ShowSocialPage(UISocialPage::SocialTabs::Challenge); }},
    {"UISocialPage_inbox", [] { ShowSocialPage(UISocialPage::SocialTabs::Inbox); }},
    {"UISocialPage_alone",
     [] {
         ShowSocialPage(UISocialPage::SocialTabs::Challenge);
         // Sent after the page is shown, so the list goes from full to empty while the gifts from
         // MeetFriends are left alone.
         FriendsManager::Instance()->OnFriendsListReceived({});
     }},
    {"UISocialPage_empty",
     [] {
         ShowSocialPage(UISocialPage::SocialTabs::Inbox);
         // Replaces the gifts and requests with an empty session state; together with the empty
         // friends list below, both sources are cleared.
         GolfGifts::Instance()->OnSessionStateReceived({}, true);
         FriendsManager::Instance()->OnFriendsListReceived({});
     }},
    {"UIGiftPopup", [] { ShowGiftPopup(true); }},
    {"UIGiftPopup_ask", [] { ShowGiftPopup(false); }},
    {"UIUserProfilePopup",
     [] {
         PlayerData::Instance()->ActivityDetails->Badges = {10001, 10002, 10003, 10004, 10005, 10006};
         Menu::OpenProfile(PlayerData::Instance()->Id());
     }},
    {"UIUserProfilePage",
     [] {
         // The key is the player's id followed by "LatestAchievements", so the setting belongs to
         // this player; it is written before the page opens.
         Settings::Player().SetText(PlayerData::Instance()->Id() + "LatestAchievements", "6,3,7,10");
         Menu::Open("UIUserProfilePage");
     }},
    {"UIFacebookInviteLoginPopup", [] { Menu::Open("UIFacebookInviteLoginPopup"); }},
    {"UIFacebookInviteRewardPopup",
     [] {
         // The 4000 equals the two invited friends' 2000 each; keep them in step when changing
         // either.
         PlayerData::Instance()->FacebookReferralPrize = {
             true, 4000, {{CoreUserDetails("a", "Maximilian-Alexander", 0), 2000}, {CoreUserDetails("b", "Анастасия", 0), 2000}}};
         Menu::Open("UIFacebookInviteRewardPopup");
     }},
    {"friendOnlineNotice",
     [] {
         // Run first because it clears old notices and makes "picture0" a known friend who is
         // online.
         MeetFriends();
         GolfNotification::NotificationsManager::Instance()->EnqueueNotification(
             std::make_shared<FriendOnlineNotifData>("picture0", false, false));
     }},
};

}  // namespace
