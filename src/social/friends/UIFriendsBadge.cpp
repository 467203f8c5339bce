#include "social/friends/UIFriendsBadge.h"

#include "engine/storage/Settings.h"
#include "menu/Menu.h"
#include "social/friends/FriendsManager.h"
#include "social/rooms/FriendsChallenges.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UIFriendsBadge) {
    FIELDS(badgeGo, tfBadgeCount);
}

static constexpr const char* wasInvited = "Showed";

void UIFriendsBadge::StopTeasing() {
    Settings::Player().SetInt(wasInvited, 1);
}

void UIFriendsBadge::Tease() {
    Settings::Player().SetInt(wasInvited, 0);
}

void UIFriendsBadge::Setup(MenuMoment) {
    if (const FriendsManager* friends = FriendsManager::Instance())
        friends->Friends().OnFriendsOnlineCountChanged.Once(this, &UIFriendsBadge::OnCountChanged);
    if (FriendsChallenges* rooms = FriendsChallenges::Instance()) rooms->RoomChanged.Once(this, &UIFriendsBadge::Show);
    if (ChatManager* chat = ChatManager::Instance()) chat->OnRoomChatMessageReceived.Once(this, &UIFriendsBadge::OnRoomChat);
    if (Menu::IsSignedInWithFacebook()) Tease();  // should he sign out
    Show();
}

void UIFriendsBadge::OnRoomChat(const ChatManager::ChatMessageInfo&) {
    if (IsActiveAndEnabled() && !UIManager::Instance->FindShown("UIRoomPage")) GameSounds::Play("ready");
}

int UIFriendsBadge::Count() {
    const FriendsManager* friends = FriendsManager::Instance();
    const FriendsChallenges* rooms = FriendsChallenges::Instance();
    if (!Menu::IsSignedInWithFacebook()) return Settings::Player().GetInt(wasInvited) == 0 ? 1 : 0;
    if (rooms && rooms->HasRoom()) return rooms->RoomOccupiedSeatsAmount();
    return friends ? friends->Friends().OnlineFriendsCount() : 0;
}

void UIFriendsBadge::Show() {
    const int count = Count();
    badgeGo->SetActive(count > 0);
    tfBadgeCount->SetText(std::to_string(count));
}
