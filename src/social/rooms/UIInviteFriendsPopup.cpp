#include "social/rooms/UIInviteFriendsPopup.h"

#include "social/friends/FriendsManager.h"
#include "social/rooms/FriendsChallenges.h"

REGISTER(UIInviteFriendsPopup, UIPopup) {
    FIELDS(friendScroller, loadingIcon);
}

void UIInviteFriendsPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    faces = std::make_shared<MoreFaces>();
    FriendsManager& friends = *FriendsManager::Instance();
    friends.ListReceived.WhileActive(this, &UIInviteFriendsPopup::Fill);
    friends.FriendChanged.WhileActive(this, &UIInviteFriendsPopup::UpdateFriendStatus);
    FriendsChallenges::Instance()->RoomChanged.WhileActive(this, &UIInviteFriendsPopup::ShowAgain);
    Fill();
}

void UIInviteFriendsPopup::InvokeHideEnd() {
    faces.reset();
    UIPopup::InvokeHideEnd();
}

void UIInviteFriendsPopup::Fill() {
    filling.Stop();
    filling = Start(FillWhenListIsThere());
}

Routine UIInviteFriendsPopup::FillWhenListIsThere() {
    const FriendsManager& friends = *FriendsManager::Instance();
    loadingIcon->SetActive(true);
    while (friends.IsWaitingForResponse()) co_await NextFrame();
    std::vector<UIFriendData> entries;
    for (const std::shared_ptr<FriendData>& one : friends.SortFriendsList(FriendsManager::Order::WhoCanCome)) entries.push_back({one});
    friendScroller->Data.ResetItems(std::move(entries));
    loadingIcon->SetActive(false);
}

/// Who sits in the room by now can't be invited any more.
void UIInviteFriendsPopup::ShowAgain() {
    for (const Ref<UIFriendItem>& row : friendScroller->VisibleRows()) row->Setup({row->Friend()});
}
