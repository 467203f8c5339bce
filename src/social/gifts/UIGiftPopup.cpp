#include "social/gifts/UIGiftPopup.h"

#include <algorithm>
#include <tuple>

#include "core/text/Translation.h"
#include "menu/UserPicture.h"
#include "menu/doors/Facebook.h"
#include "social/friends/FriendsManager.h"
#include "ui/GameSounds.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(UISendGiftItem) {
    FIELDS(tfUserName, check, friendUnavailableBtn);
    METHODS(Signal_OnSwitch, Signal_OnFriendUnavailableRelease);
}
REGISTER(UISendGiftCoupleItem) {
    FIELDS(FriendInviteItem1, FriendInviteItem2);
}
REGISTER(FriendCouplesAdapter, RecyclingList) {}
REGISTER(UIGiftPopup, UIPopup) {
    FIELDS(tfTitle, btSend, btRequest, btInvite, noResultsGo, selectAllRoot, LoadingFillScroller, tfNoResults, selectAllCheck, search,
           scroller);
    METHODS(Signal_OnSelectAllSwitch, Signal_OnSendRequestRelease, Signal_OnInviteFriendsRelease);
}

// A friend

void UISendGiftItem::Setup(const std::shared_ptr<FriendData>& someone) {
    Object().SetActive(someone != nullptr);
    if (!someone) return;
    const bool isReachable = someone->StatusDetails.IsInSameDataCenter;
    userId = someone->CoreDetails.Id;
    tfUserName->SetText(someone->CoreDetails.DisplayName);
    check->Object().SetActive(isReachable);
    friendUnavailableBtn->SetActive(!isReachable);
    check->ShowOn(Object().GetInParents<UIGiftPopup>(true)->IsSelected(userId));
    ShowFace(Object(), someone->CoreDetails);
}

void UISendGiftItem::Signal_OnSwitch(bool on) {
    GameSounds::Play("click");
    Object().GetInParents<UIGiftPopup>()->OnFriendCheckChanged(userId, on);
}

void UISendGiftItem::Signal_OnFriendUnavailableRelease() {
    GameSounds::Play("click");
    UIFeedbackMessage::Say("gifting_friend_not_giftable_descr");
}

void UISendGiftCoupleItem::Setup(const FriendCouple& friends) {
    FriendInviteItem1->Setup(friends[0]);
    FriendInviteItem2->Setup(friends[1]);
}

// The popup

void UIGiftPopup::Setup(bool sends) {
    isSend = sends;
    selection.clear();
}

bool UIGiftPopup::AreThereFriendsToSendCoins() {
    const GolfGifts& gifts = *GolfGifts::Instance();
    return std::ranges::any_of(FriendsManager::Instance()->Friends().AllFriends(), [&](const std::shared_ptr<FriendData>& one) {
        return one->StatusDetails.IsInSameDataCenter && gifts.CanSendGiftToUser(one->CoreDetails.Id);
    });
}

void UIGiftPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    faces = std::make_shared<MoreFaces>();
    tfTitle->SetKey(isSend ? "gifting_send_gifts_btn_label" : "gifting_request_gifts_btn_title");
    search->Reset();
    search->Changed.Once(this, &UIGiftPopup::Fill);
    GolfGifts::Instance()->OnGiftFlowEnd.WhileActive(this, &UIGiftPopup::OnGiftFlowEnd);
    Fill();
}

void UIGiftPopup::InvokeHideEnd() {
    faces.reset();
    UIPopup::InvokeHideEnd();
}

void UIGiftPopup::OnBackButton() {
    if (!UIManager::Instance->IsActiveInScene<UIInputBlockingPopup>()) UIPopup::OnBackButton();
}

void UIGiftPopup::Fill() {
    filling.Stop();
    filling = Start(FillWhenListIsThere());
}

Routine UIGiftPopup::FillWhenListIsThere() {
    LoadingFillScroller->SetActive(true);
    while (FriendsManager::Instance()->IsWaitingForResponse()) co_await NextFrame();

    listed.clear();
    std::vector<FriendCouple> couples;
    size_t place = 0;
    for (const std::shared_ptr<FriendData>& one : Eligible()) {
        const std::string& id = one->CoreDetails.Id;
        if (one->StatusDetails.IsInSameDataCenter) selection.try_emplace(id, true);
        if (!one->CoreDetails.DisplayNameContains(search->Wanted())) continue;
        if (one->StatusDetails.IsInSameDataCenter) listed.push_back(id);
        if (place % 2 == 0) couples.emplace_back();
        couples.back()[place++ % 2] = one;
    }
    const bool isAnybodyLookedFor = !search->Wanted().empty() && !FriendsManager::Instance()->Friends().AllFriends().empty();
    tfNoResults->SetKey(isAnybodyLookedFor ? "gifting_no_friends_found" : isSend ? "gifting_send_empty" : "gifting_request_empty");
    noResultsGo->SetActive(couples.empty());
    scroller->Data.ResetItems(std::move(couples));
    LoadingFillScroller->SetActive(false);
    ShowButtons();
}

UserFriends::Friends UIGiftPopup::Eligible() const {
    const GolfGifts& gifts = *GolfGifts::Instance();
    UserFriends::Friends friends = FriendsManager::Instance()->Friends().AllFriends();
    std::erase_if(friends, [&](const std::shared_ptr<FriendData>& one) {
        const std::string& id = one->CoreDetails.Id;
        return !(isSend ? gifts.CanSendGiftToUser(id) : gifts.CanSendGiftRequestToUser(id));
    });
    std::ranges::stable_sort(friends, {}, [](const std::shared_ptr<FriendData>& one) {
        return std::tuple(!one->StatusDetails.IsInSameDataCenter, one->CoreDetails.DisplayName);
    });
    return friends;
}

bool UIGiftPopup::IsSelected(const std::string& userId) const {
    const auto found = selection.find(userId);
    return found != selection.end() && found->second;
}

void UIGiftPopup::ShowButtons() {
    const auto isOn = [this](const std::string& id) { return IsSelected(id); };
    const bool hasRows = !listed.empty(), isAnyOn = std::ranges::any_of(listed, isOn);
    btSend->Object().SetActive(hasRows && isSend);
    btRequest->Object().SetActive(hasRows && !isSend);
    btInvite->SetActive(!hasRows);
    selectAllRoot->SetActive(hasRows);
    btSend->SetInteractable(isAnyOn);
    btRequest->SetInteractable(isAnyOn);
    selectAllCheck->ShowOn(hasRows && std::ranges::all_of(listed, isOn));
}

void UIGiftPopup::OnFriendCheckChanged(const std::string& userId, bool on) {
    selection[userId] = on;
    ShowButtons();
}

void UIGiftPopup::Signal_OnSelectAllSwitch(bool on) {
    GameSounds::Play("click");
    for (auto& [id, isSelected] : selection) isSelected = on;
    scroller->Refresh();
    ShowButtons();
}

void UIGiftPopup::Signal_OnSendRequestRelease() {
    std::vector<std::string> chosen = listed;
    std::erase_if(chosen, [this](const std::string& id) { return !IsSelected(id); });
    if (chosen.empty()) return;
    GolfGifts& gifts = *GolfGifts::Instance();
    isSend ? gifts.SendGifts(chosen) : gifts.RequestGifts(chosen);
}

void UIGiftPopup::OnGiftFlowEnd(const GolfGifts::Outcome& outcome) {
    if (outcome.success) search->Reset();
    Fill();
}

void UIGiftPopup::Signal_OnInviteFriendsRelease() {
    GameSounds::Play("click");
    if (IFacebook* network = RoomAbove<IFacebook>()) network->InviteFriends();
}
