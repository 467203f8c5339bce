#include "social/friends/UISocialPage.h"

#include "menu/Menu.h"
#include "menu/UIFooter.h"
#include "menu/doors/FriendRooms.h"
#include "social/gifts/GolfGifts.h"
#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UISocialPage, UIPage) {
    FIELDS(friendsTab, inboxTab, friendsSection, inboxSection, btBack, GiftCounterGo, TfGiftCounter);
    METHODS(ToggleBackButton, SetSocialTab, Signal_OnChallengeTabRelease, Signal_OnInboxTabRelease, Signal_OnBackRelease);
}

void UISocialPage::InvokeShowStart() {
    UIPage::InvokeShowStart();
    UIFooter::FramePage(UIFooter::FooterButtonIds::Friends, "menu_friends");
    if (GolfGifts* gifts = GolfGifts::Instance()) gifts->OnUiRefreshRequested.WhileActive(this, &UISocialPage::CountGifts);
    CountGifts();
    OnTabRelease(std::exchange(SocialTab, SocialTabs::Challenge));
}

void UISocialPage::InvokeHideEnd() {
    UIPage::InvokeHideEnd();
    UIManager::Instance->Hide<UISharedBackground>();
}

void UISocialPage::SetSocialTab(const std::string& tab) {
    const SocialTabs wanted = Parse<SocialTabs>(tab).value_or(SocialTabs::Challenge);
    IsShown() ? OnTabRelease(wanted) : void(SocialTab = wanted);
}

void UISocialPage::OnTabRelease(SocialTabs tab) {
    const bool isInbox = tab != SocialTabs::Challenge;
    friendsTab->SetSelected(!isInbox);
    inboxTab->SetSelected(isInbox);
    friendsSection->SetActive(!isInbox);
    inboxSection->SetActive(isInbox);
    TabOpened.Raise(tab);
    AppStateManager::Change(isInbox ? StateManager::State::Social_Inbox : StateManager::State::Social_Challenge);
}

void UISocialPage::CountGifts() {
    const GolfGifts* gifts = GolfGifts::Instance();
    const int waiting = gifts && Menu::IsSignedInWithFacebook() ? gifts->CountWaiting() : 0;
    GiftCounterGo->SetActive(waiting > 0);
    TfGiftCounter->SetText(std::to_string(waiting));
}

void UISocialPage::Signal_OnBackRelease() {
    const IFriendRooms* rooms = RoomAbove<IFriendRooms>();
    UIManager::Instance->Show(rooms && rooms->HasRoom() ? "UIRoomPage" : "UIMain");
}

void UISocialPage::OnBackButton() {
    if (!UIManager::Instance->IsActiveInScene<UIInputBlockingPopup>()) Signal_OnBackRelease();
}
