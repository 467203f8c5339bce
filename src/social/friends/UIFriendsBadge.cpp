#include "social/friends/UIFriendsBadge.h"

#include "engine/storage/Settings.h"
#include "menu/Menu.h"
#include "social/friends/FriendsManager.h"

REGISTER(UIFriendsBadge) {
    Field("badgeGo", &UIFriendsBadge::badgeGo);
    Field("tfBadgeCount", &UIFriendsBadge::tfBadgeCount);
}

static constexpr const char* wasInvited = "Showed";

void UIFriendsBadge::StopTeasing() {
    Settings::Player().SetInt(wasInvited, 1);
}

void UIFriendsBadge::Setup(MenuMoment) {
    if (const FriendsManager* friends = FriendsManager::Instance())
        friends->Friends().OnFriendsOnlineCountChanged.Once(this, &UIFriendsBadge::OnCountChanged);
    Show();
}

void UIFriendsBadge::Show() {
    const bool isTeasing = !Menu::IsSignedInWithFacebook() && Settings::Player().GetInt(wasInvited) == 0;
    const FriendsManager* friends = FriendsManager::Instance();
    const int count = isTeasing ? 1 : friends ? friends->Friends().OnlineFriendsCount() : 0;
    badgeGo->SetActive(count > 0);
    tfBadgeCount->SetText(std::to_string(count));
}
