#include "social/gifts/UIInboxSection.h"

#include "engine/data/Numbers.h"
#include "engine/time/Clocks.h"
#include "menu/CollectCurrency.h"
#include "social/friends/FriendsManager.h"
#include "social/gifts/UIGiftPopup.h"
#include "ui/GameSounds.h"
#include "ui/popups/InputBlock.h"
#include "ui/screens/UIManager.h"

using GiftType = UIGiftData::GiftType;

REGISTER(UIInboxSection) {
    FIELDS(inboxScroller, LoadingFillScroller, inboxNoGiftingRoot, inboxSomeGiftingRoot, acceptAllRoot, tfGiftsCurrencyAmount,
           currencyIcoTransform, someGiftAnimation);
    METHODS(Signal_OnInboxAcceptAllRelease, Signal_OnSendGiftsToFriendsRelease, Signal_OnRequestGiftsToFriendsRelease);
}

void UIInboxSection::OnEnable() {
    GolfGifts& gifts = *GolfGifts::Instance();
    gifts.OnUiRefreshRequested.WhileActive(this, &UIInboxSection::Fill);
    gifts.OnGiftFlowEnd.WhileActive(this, &UIInboxSection::OnGiftFlowEnd);
    UIGiftItem::Accepted.WhileActive(this, &UIInboxSection::OnAcceptGift);
    hasAccepted = false;
    Fill();
}

void UIInboxSection::OnDisable() {
    if (earned) earned->Credit();
    earned.reset();
}

// What it shows

void UIInboxSection::Fill() {
    if (showing) return;  // it fills the inbox when it is through
    filling.Stop();
    filling = Start(FillWhenListIsThere());
}

Routine UIInboxSection::FillWhenListIsThere() {
    LoadingFillScroller->SetActive(true);
    while (FriendsManager::Instance()->IsWaitingForResponse()) co_await NextFrame();

    std::vector<UIGiftData> entries = Inbox();
    total = 0;
    for (const UIGiftData& entry : entries) total += static_cast<int>(entry.giftData.Amount);
    tfGiftsCurrencyAmount->SetText(Numbers::Grouped(total));
    inboxNoGiftingRoot->SetActive(entries.empty());
    inboxSomeGiftingRoot->SetActive(!entries.empty());
    acceptAllRoot->SetActive(entries.size() > 1);
    inboxScroller->Data.ResetItems(std::move(entries));
    someGiftAnimation->Reset();
    LoadingFillScroller->SetActive(false);
    if (std::exchange(hasAccepted, false)) ShowSendCoinsIncentivizer();
}

std::vector<UIGiftData> UIInboxSection::Inbox() {
    const GolfGifts& gifts = *GolfGifts::Instance();
    std::vector<UIGiftData> entries;
    for (const GiftData& gift : gifts.GetAllReceivedGifts()) {
        const bool canReturn = gifts.CanSendGiftToUser(gift.CoreDetails.Id);
        entries.push_back({gift, gift.IsFreeGift ? GiftType::FREE
                                 : canReturn     ? GiftType::GIFT_TO_ACCEPT_AND_RETURN
                                                 : GiftType::GIFT_TO_ACCEPT});
    }
    for (const GiftData& request : gifts.GetAllFullfillableGiftRequests()) entries.push_back({request, GiftType::GIFT_TO_SEND});
    for (const GiftData& idea : gifts.GetAllFullfillableGiftSuggestedRequests()) entries.push_back({idea, GiftType::GIFT_TO_SEND});
    return entries;
}

/// Whoever has just got something likes to give.
void UIInboxSection::ShowSendCoinsIncentivizer() {
    if (inboxScroller->ItemCount() == 0 && UIGiftPopup::AreThereFriendsToSendCoins()) Signal_OnSendGiftsToFriendsRelease();
}

// Accepting

void UIInboxSection::OnAcceptGift(UIGiftItem& item) {
    GolfGifts& gifts = *GolfGifts::Instance();
    const UIGiftData& gift = item.Shown();
    const std::string sender = gift.giftData.CoreDetails.Id;
    accepted = &item;
    switch (gift.giftType) {
        case GiftType::GIFT_TO_ACCEPT_AND_RETURN: return gifts.AcceptGiftAndReturn(sender);
        case GiftType::GIFT_TO_SEND:
            return gift.giftData.IsSuggestedGift ? gifts.AcceptGiftRequestSuggestion(sender) : gifts.AcceptGiftRequest(sender);
        default: return gifts.AcceptGift(sender);
    }
}

void UIInboxSection::Signal_OnInboxAcceptAllRelease() {
    for (const Ref<UIGiftItem>& row : inboxScroller->VisibleRows()) row->SetInteractable(false);
    GolfGifts::Instance()->AcceptAll();
}

void UIInboxSection::OnGiftFlowEnd(const GolfGifts::Outcome& outcome) {
    const bool isAll = outcome.flow == GolfGifts::Flow::AcceptAll;
    const Ref<UIGiftItem> item = std::exchange(accepted, {});
    if (!outcome.success || (!isAll && !item)) return;
    earned = outcome.earned;
    showing = Start(isAll ? ShowAllAccepted() : ShowAccepted(item));
}

Routine UIInboxSection::ShowAccepted(Ref<UIGiftItem> item) {
    constexpr float toRead = 0.75f, toLeave = 1;
    const InputBlock untilItIsThrough = InputBlock::Hold();
    const UIGiftData gift = item->Shown();
    item->OnRequestSuccess();
    co_await Seconds(toRead);
    if (gift.giftType == GiftType::GIFT_TO_ACCEPT_AND_RETURN) {
        item->OnRequestSuccess();
        co_await Seconds(toRead);
    }
    if (gift.HasCoins()) {
        CollectCurrency(*earned, item->CoinsPlace());
        Start(SubtractCoinsAnimation(total, total - static_cast<int>(gift.giftData.Amount)));
    }
    item->StartExitAnim();
    co_await Seconds(toLeave);
    hasAccepted = true;
    showing = {};
    Fill();
}

Routine UIInboxSection::ShowAllAccepted() {
    constexpr float betweenRows = 0.25f, afterThem = 0.5f;
    const InputBlock untilItIsThrough = InputBlock::Hold();
    CollectCurrency(*earned, currencyIcoTransform->Position());
    Start(SubtractCoinsAnimation(total, 0));
    someGiftAnimation->Restart();
    const std::vector<Ref<UIGiftItem>> rows = inboxScroller->VisibleRows();
    for (const Ref<UIGiftItem>& row : rows) {
        row->OnRequestSuccess();
        row->StartExitAnim();
        co_await Seconds(betweenRows);
    }
    co_await Seconds(afterThem);
    hasAccepted = true;
    showing = {};
    Fill();
}

Routine UIInboxSection::SubtractCoinsAnimation(int from, int to) {
    constexpr double length = 1;
    const double start = FrameTime::Now();
    for (double part = 0; part < 1;) {
        co_await NextFrame();
        part = std::min((FrameTime::Now() - start) / length, 1.0);
        tfGiftsCurrencyAmount->SetText(Numbers::Grouped(from + static_cast<int>((to - from) * part)));
    }
}

// Giving and asking

void UIInboxSection::Signal_OnSendGiftsToFriendsRelease() {
    GameSounds::Play("click");
    UIManager::Instance->Get<UIGiftPopup>()->Setup(true);
    UIManager::Instance->Show<UIGiftPopup>();
}

void UIInboxSection::Signal_OnRequestGiftsToFriendsRelease() {
    GameSounds::Play("click");
    UIManager::Instance->Get<UIGiftPopup>()->Setup(false);
    UIManager::Instance->Show<UIGiftPopup>();
}
