#include "shop/freerewards/UIShopFreeCoins.h"

#include "config/ConfigurationHandlers.h"
#include "config/GeneralValues.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "core/text/UIUtils.h"
#include "engine/data/Numbers.h"
#include "menu/CollectCurrency.h"
#include "menu/UIFooter.h"
#include "shop/freerewards/FreeCoinsDataHandler.h"
#include "shop/freerewards/NotYet.h"
#include "shop/screen/UIShopPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(UIShopFreeCoins) {
    FIELDS(TfPrizeAvailableAmount, TfPrizeNotAvailableAmount, TfTimerCoolDown, readyView, waitingView, SpawnPoint, FxAnimation,
           WobbleAnimation);
    METHODS(Signal_OnClick);
}

void UIShopFreeCoins::OnEnable() {
    const FreeCoinsDataHandler* bonus = FreeCoinsDataHandler::Instance();
    const std::string amount = Numbers::Grouped(bonus->FreeCoinsBonusAmount());
    TfPrizeAvailableAmount->SetText(amount);
    TfPrizeNotAvailableAmount->SetText(amount);
    SetActualState(bonus->IsFreeCoinsBonusReady());
    if (!canShowFeedback) return;
    Start(Repeat(FxAnimation, 0.5f, 2.5f));
    Start(Repeat(WobbleAnimation, 1.5f, 5));
}

void UIShopFreeCoins::OnDisable() {
    canShowFeedback = false;
    UIManager::Instance->Get<UIFooter>()->StopMainButtonWobble();
}

void UIShopFreeCoins::SetActualState(bool available) {
    isFreeCoinsBonusAvailable = available;
    readyView->SetActive(isFreeCoinsBonusAvailable);
    waitingView->SetActive(!isFreeCoinsBonusAvailable);
    canShowFeedback = isFreeCoinsBonusAvailable && CanShowFeedback();
}

bool UIShopFreeCoins::CanShowFeedback() {
    return UIShopPopup::IsFromMainButton &&
           ConfigurationHandlers::Current().GeneralConfigs->GetGroupShopRevampTypes() == GroupShopRevampTypes::Animations &&
           PlayerData::Instance()->ActivityDetails->Level() < GeneralValues::GetMinLevelGroupShopRevampType();
}

Routine UIShopFreeCoins::Repeat(Ref<ClipPlayer> clip, float first, float pause) {
    for (co_await Seconds(first); canShowFeedback; co_await Seconds(pause)) clip->Restart();
    const int wobblesBelow = ConfigurationHandlers::Current().GeneralConfigs->GetIntValue("UserLevelMainButtonBounce", 0);
    const bool isHighlight = clip == FxAnimation;
    if (isHighlight && wobblesBelow >= PlayerData::Instance()->ActivityDetails->Level())
        UIManager::Instance->Get<UIFooter>()->StartMainButtonWobble();
}

void UIShopFreeCoins::OnFrame() {
    const FreeCoinsDataHandler* bonus = FreeCoinsDataHandler::Instance();
    if (const bool isReady = bonus->IsFreeCoinsBonusReady(); isReady != isFreeCoinsBonusAvailable) SetActualState(isReady);
    if (!isFreeCoinsBonusAvailable) TfTimerCoolDown->SetText(UIUtils::SecondsToTimeString(bonus->TimeToNextFreeCoinsBonus(), "0"));
}

void UIShopFreeCoins::Signal_OnClick() {
    FreeCoinsDataHandler& bonus = *FreeCoinsDataHandler::Instance();
    if (!isFreeCoinsBonusAvailable) return SayNotYet(*TfTimerCoolDown);
    if (bonus.AsksToSignInFirst()) return;
    bonus.CollectCoins([self = Ref<UIShopFreeCoins>(this)](Prizes& coins) {
        if (self && self->Object().IsActive()) CollectCurrency(coins.front()->earning, self->SpawnPoint->Position());
    });
}
