#include "rewards/boxes/UIUnlockBoxPopup.h"

#include <cmath>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "engine/data/Numbers.h"
#include "engine/data/Utf8.h"
#include "menu/ShiningText.h"
#include "menu/UIHeader.h"
#include "menu/doors/Ads.h"
#include "menu/doors/Season.h"
#include "rewards/RoomsAbove.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIUnlockBoxPopup, UIPopup) {
    FIELDS(tfTitle, tfDescription, tfSoft, tfHard, tfCards, tfTimeCounter, tfPrevTimeCounter, tfCost, tfPrevCost, tfSpeedUpTimer,
           tfSkipHours, tfSpeedUpDescr, icon, softCurrency, hardCurrency, btClose, btUnlock, btOpenNow, btVideoAds, timeRoot,
           tfAnotherUnlockingInProgress, speedUpSeason, speedUpSeasonActiveRoot, pointersGO, FxBack_Common, FxBack_Rare, FxBack_Vip,
           FxFront_Common, FxFront_Rare, FxFront_Vip, premiumCards, vipCards);
    METHODS(OnBtContinueRelease, OnBtBackRelease, Signal_OnVideoAdsButtonPressed, Signal_OnSeasonPassButtonPressed);
}

namespace {

constexpr const char* skipVideo = "timedBagReduceTime";

/// What a time would be without the speed-up. Long ones are shown without their seconds.
double WithoutSpeedUp(float seconds) {
    const int whole = std::max(static_cast<int>(seconds), 0);
    return (whole >= 3600 ? whole / 60 * 60 : whole) / BoxesManager::GetChestSpeedupFactor();
}

}  // namespace

const TimedBox* UIUnlockBoxPopup::Box() const {
    return BoxesManager::Instance()->InSlot(slot);
}

/// The first box must be started before anything else.
bool UIUnlockBoxPopup::MayClose() {
    const IBoxTutorial* tutorial = RoomAbove<IBoxTutorial>();
    return !tutorial || tutorial->CanCloseUnlockBoxPopup();
}

void UIUnlockBoxPopup::Setup(int newSlot) {
    slot = newSlot;
    const TimedBox* box = Box();
    Expect(box != nullptr, "no box in this slot");
    const TimedBoxConfig& config = *box->timedBoxConfig;
    const std::string kind = Utf8::Lower(Name(config.Category));
    tfTitle->SetKey("timed_bag_" + kind);
    tfDescription->SetKey("info_" + kind + "_descr");
    btClose->SetActive(MayClose());
    icon->SetSprite(BoxesManager::Instance()->IconOf(std::string(Name(config.Category))));
    for (size_t i = 0; i < pointersGO.size(); i++) pointersGO[i]->SetActive(static_cast<int>(i) == slot);
    ShowLight(config.Category);
    ShowContents(config);
    RefreshLayout();
}

void UIUnlockBoxPopup::ShowLight(BoxCategory category) {
    const bool isRare = category == BoxCategory::timedPremium, isVip = category == BoxCategory::timedVip, isCommon = !isRare && !isVip;
    FxBack_Common->SetActive(isCommon);
    FxFront_Common->SetActive(isCommon);
    FxBack_Rare->SetActive(isRare);
    FxFront_Rare->SetActive(isRare);
    FxBack_Vip->SetActive(isVip);
    FxFront_Vip->SetActive(isVip);
}

void UIUnlockBoxPopup::ShowContents(const TimedBoxConfig& config) {
    const int coins = Numbers::ParseInt(config.coinsPrizeDesc).value_or(0), gems = Numbers::ParseInt(config.cashPrizeDesc).value_or(0);
    const auto upTo = [](int most) { return Translation::Text("timed_bag_premium_up_to") + " " + Numbers::Grouped(most); };
    softCurrency->SetActive(coins > 0);
    tfSoft->SetText(upTo(coins));
    hardCurrency->SetActive(gems > 0);
    tfHard->SetText(upTo(gems));
    tfCards->SetText(
        "x" + (config.cardsPrizeDesc.empty() ? std::to_string(config.ItemNumber - (coins > 0) - (gems > 0)) : config.cardsPrizeDesc));
    premiumCards->SetActive(config.canGetPremium);
    vipCards->SetActive(config.canGetVip);
}

// What can be done

bool UIUnlockBoxPopup::CanShowVideoAdsButton(const TimedBox& box) const {
    const IRewardedVideos* videos = RoomAbove<IRewardedVideos>();
    return videos && box.state == TimedBox::waiting && box.timedBoxConfig->Category != BoxCategory::tutorial && videos->IsReady(skipVideo);
}

void UIUnlockBoxPopup::RefreshLayout() {
    const BoxesManager& boxes = *BoxesManager::Instance();
    const TimedBox* box = Box();
    if (!box || box->state == TimedBox::ready) return UIManager::Instance->Hide(*this);
    const bool isWaiting = box->state == TimedBox::waiting, isFaster = boxes.ChestSpeedUpActive();
    const bool mayStart = !isWaiting && !boxes.IsThereTimedBoxOpening();
    btUnlock->SetActive(mayStart);
    btOpenNow->SetActive(!mayStart);
    timeRoot->SetActive(isWaiting);
    tfAnotherUnlockingInProgress->SetActive(!isWaiting && !mayStart);
    tfPrevTimeCounter->Object().SetActive(isFaster);
    tfPrevCost->Object().SetActive(isFaster);
    RefreshSeason();
    btVideoAds->SetActive(!mayStart && CanShowVideoAdsButton(*box));
    const int hours = ConfigurationHandlers::Current().GeneralConfigs->GetIntValue("SkipHoursToOpenChestWithVideoAds", 1);
    tfSkipHours->SetText(Translation::Text("video_ads_skip_in", {{"$", std::to_string(hours)}}));
    ShowTimeAndPrice(*box);
}

/// What the pass would bring here, or brings already.
void UIUnlockBoxPopup::RefreshSeason() {
    const bool isFaster = BoxesManager::Instance()->ChestSpeedUpActive();
    const ISeason* season = RoomAbove<ISeason>();
    speedUpSeasonActiveRoot->SetActive(isFaster);
    speedUpSeason->SetActive(season && season->IsActive() && !isFaster && !season->IsPremiumUser());
    tfSpeedUpDescr->SetRichText(ShiningText("chest_speedup_descr_shine"));
}

void UIUnlockBoxPopup::ShowTimeAndPrice(const TimedBox& box) {
    const BoxesManager& boxes = *BoxesManager::Instance();
    const float left = boxes.CurrentOpeningTimedBoxTimer();
    tfTimeCounter->SetText(UIUtils::SecondsToTimeString(left, "0"));
    tfPrevTimeCounter->SetText(UIUtils::SecondsToTimeString(WithoutSpeedUp(left), "0"));
    const int price = box.PriceToOpen();
    tfCost->SetText(std::to_string(price));
    tfPrevCost->SetText(std::to_string(static_cast<int>(std::ceil(static_cast<float>(price) / BoxesManager::GetChestSpeedupFactor()))));
    tfSpeedUpTimer->SetText(UIUtils::SecondsToTimeStringFull(boxes.ChestSpeedUpTimer(), 2));
}

void UIUnlockBoxPopup::OnFrame() {
    if (slot < 0 || IsHiding()) return;
    const TimedBox* box = Box();
    if (!box || box->state == TimedBox::ready) return UIManager::Instance->Hide(*this);
    ShowTimeAndPrice(*box);
}

// Coming and going

void UIUnlockBoxPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    BoxesManager::Instance()->OnTimedBoxStateChanged.WhileActive(this, &UIUnlockBoxPopup::RefreshLayout);
    if (ISeason* season = RoomAbove<ISeason>()) {
        season->OnSeasonStatusChanged.WhileActive(this, &UIUnlockBoxPopup::RefreshSeason);
        season->OnPlayerBecomePremium.WhileActive(this, &UIUnlockBoxPopup::RefreshSeason);
    }
    AppStateManager::ChangeMinor("UnlockBoxPopup");
}

void UIUnlockBoxPopup::InvokeHideEnd() {
    slot = -1;
    UIPopup::InvokeHideEnd();
    AppStateManager::StepBack();
}

// Buttons

void UIUnlockBoxPopup::OnBtContinueRelease() {
    const TimedBox* box = Box();
    if (!box || IsHiding()) return;
    BoxesManager& boxes = *BoxesManager::Instance();
    UIManager& screens = *UIManager::Instance;
    if (btUnlock->IsActiveSelf()) {
        boxes.SendStartTimedBoxRequest(slot);
    } else if (PlayerData::Instance()->CurrenciesData->CanAfford(CostData::HardCurrency, box->PriceToOpen())) {
        boxes.SendOpenWaitingTimedBoxRequest(slot);
    } else {
        screens.Get<UIHeader>()->GoToShopSection("HardCurrency");
    }
    screens.Hide(*this);
}

void UIUnlockBoxPopup::OnBtBackRelease() {
    if (!IsAnimating() && MayClose()) UIManager::Instance->Hide(*this);
}

void UIUnlockBoxPopup::Signal_OnVideoAdsButtonPressed() {
    IRewardedVideos* videos = RoomAbove<IRewardedVideos>();
    if (IsAnimating() || !videos) return;
    BoxesManager::Instance()->currentSelectedSlot = slot;
    videos->RequestVideoAds(skipVideo, {});
}

void UIUnlockBoxPopup::Signal_OnSeasonPassButtonPressed() {
    if (ISeason* season = RoomAbove<ISeason>(); season && !IsAnimating()) season->OfferPass();
}
