#include "shop/freerewards/UIShopFreeReward.h"

#include "core/text/UIUtils.h"
#include "engine/data/Log.h"
#include "shop/freerewards/LadderPrizes.h"
#include "shop/freerewards/NotYet.h"
#include "ui/screens/UIManager.h"

REGISTER(UIShopFreeReward) {
    FIELDS(TfPrizeAmountActive, TfCoolDown, TfVideoNotAvailable, PrizeIcon, activeView, waitingView);
    METHODS(Signal_OnClick);
}

void UIShopFreeReward::OnEnable() {
    if (IVideoLadder* videos = RoomAbove<IVideoLadder>()) {
        videos->Renewed.WhileActive(this, &UIShopFreeReward::UpdateItem);
        videos->Won.WhileActive(this, &UIShopFreeReward::OnWon);
    }
    UpdateItem();
}

void UIShopFreeReward::UpdateItem() {
    const IVideoLadder* videos = RoomAbove<IVideoLadder>();
    const golf::video_progressive* ladder = videos ? videos->Ladder() : nullptr;
    const golf::item_won* next = LadderPrizes::Next(ladder);
    isPrizeAvailable = next != nullptr;
    const bool isListEmpty = ladder && ladder->prize_list.empty();
    if (!ladder || isListEmpty)
        Log::Warning("Video Ads Disabled - videoProgressiveData IS null: {}; prizeList IS empty: {}", !ladder, isListEmpty);
    activeView->SetActive(isPrizeAvailable);
    waitingView->SetActive(!isPrizeAvailable);
    TfVideoNotAvailable->Object().SetActive(!ladder);
    TfCoolDown->Object().SetActive(ladder != nullptr);
    if (!next) return;
    PrizeIcon->SetSprite(LadderPrizes::Picture(*next, 1));
    TfPrizeAmountActive->SetText(LadderPrizes::Amount(*next));
}

void UIShopFreeReward::OnFrame() {
    const IVideoLadder* videos = RoomAbove<IVideoLadder>();
    if (videos && !isPrizeAvailable) TfCoolDown->SetText(UIUtils::SecondsToTimeString(videos->GetResetTime(), "0"));
}

void UIShopFreeReward::Signal_OnClick() {
    if (!isPrizeAvailable) return SayNotYet(*TfCoolDown);
    RoomAbove<IVideoLadder>()->Watch();
}

/// The popup with the whole ladder has the first word while it's open.
void UIShopFreeReward::OnWon(IVideoLadder::Prize& prize) {
    if (!UIManager::Instance->FindShown("UIFreeCoinsPopup")) LadderPrizes::Collect(prize, PrizeIcon->Object().Position(), true);
    UpdateItem();
}
