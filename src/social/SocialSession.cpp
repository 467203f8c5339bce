#include "social/SocialSession.h"

#include "notices/NotificationsManager.h"
#include "protocol/Request.h"
#include "social/friends/FriendsManager.h"
#include "social/friends/FriendsRemoteNotifications.h"
#include "social/friends/UISocialPage.h"
#include "social/gifts/GolfGifts.h"
#include "social/rooms/ChallengesNotifications.h"
#include "social/rooms/UIRoomPage.h"
#include "ui/screens/UIManager.h"

using Message = FriendsRemoteNotifications;

void SocialSession::StartFriends(bool isOtherUser) {
    if (FriendsManager* friends = FriendsManager::Instance()) friends->OnSessionStateReceived(isOtherUser);
    if (FriendsChallenges* rooms = FriendsChallenges::Instance()) rooms->Clear();
    if (ChallengesNotifications* challenges = ChallengesNotifications::Instance(); challenges && isOtherUser) challenges->Clear();
}

void SocialSession::OnMatchFinished() {
    if (ChallengesNotifications* challenges = ChallengesNotifications::Instance()) challenges->OnMatchFinished();
}

void SocialSession::TakeGifts(const golf::session_state& state, bool isOtherUser) {
    if (GolfGifts* gifts = GolfGifts::Instance()) gifts->OnSessionStateReceived(state, isOtherUser);
}

void SocialSession::AnalyzeNotification() {
    Message::Analyze();
}

void SocialSession::RequestFriends() {
    if (FriendsManager* friends = FriendsManager::Instance()) friends->RequestList();
}

void SocialSession::TakeNotificationSettings(const golf::session_state& state) {
    if (FriendsManager* friends = FriendsManager::Instance()) friends->NotificationSettings().UpdateSettings(state.settings);
}

void SocialSession::ResumeNotices() {
    if (auto* queue = GolfNotification::NotificationsManager::Instance()) queue->UnpauseAll();
}

bool SocialSession::IsOpenedByGift() {
    return Message::Last().HasOpenedAppFor(Message::Type::FriendsGift);
}

bool SocialSession::OpenFirstPage() {
    if (IsOpenedByGift()) {
        Message::InvalidateData();
        UISocialPage::SocialTab = UISocialPage::SocialTabs::Inbox;
        UIManager::Instance->Show<UISocialPage>()->ToggleBackButton(false);
        return true;
    }
    FriendsChallenges* rooms = FriendsChallenges::Instance();
    if (!rooms) return false;
    if (std::exchange(rooms->HasLeftResults, false)) return UIManager::Instance->Show<UISocialPage>();
    return rooms->HasRoom() && UIManager::Instance->Show<UIRoomPage>();
}
