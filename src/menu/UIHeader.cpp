#include "menu/UIHeader.h"

#include <algorithm>
#include <cmath>

#include "config/player/PlayerData.h"
#include "core/text/StringUtils.h"
#include "core/utils/GameUtils.h"
#include "engine/canvas/Canvas.h"
#include "engine/time/Clocks.h"
#include "menu/Menu.h"
#include "menu/MenuElement.h"
#include "menu/UICurrencyFeedback.h"
#include "menu/UIFooter.h"
#include "menu/doors/Shop.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

using KDT::Core::StringUtils::FormatGroupSeparator;

REGISTER(UIHeader, UISharedObject) {
    FIELDS(HardCurrencyIcon, SoftCurrencyIcon, SoftCurrencyText, HardCurrencyText, PageDescriptionText, PageDescriptionIcon, OptionsElement,
           PageDescriptionElement, PageDescriptionIconConainer, NewsCurrencyButton, SoftCurrencyPlusButton, HardCurrencyPlusButton,
           SoftCurrencyAnim, HardCurrencyAnim, SoftCurrencyTextAnim, HardCurrencyTextAnim, rootRectTransform, tfCoinsSlidingAnim,
           tfGemsSlidingAnim, goCoinsSlidingAnim, goGemsSlidingAnim);
    METHODS(Signal_OnBtSoftRelease, Signal_OnBtHardRelease, Signal_OnBtOptionRelease);
}

namespace {

std::string HardText(uint64_t value) {
    return FormatGroupSeparator(value);
}

}  // namespace

// Coming and going

void UIHeader::OnWake() {
    UISharedObject::OnWake();
    EnableCurrencyButtons(true);
    ServeRoomsBelow<IBalanceBar>(this);
}

void UIHeader::Show() {
    skipAnimation = IsShown();  // pages ask for the bar while it is there: it doesn't move again
    UISharedObject::Show();
}

void UIHeader::InvokeShowStart() {
    for (const Counter& counter : {Soft(), Hard()}) {
        counter.bounce.SampleAt({}, 1);
        counter.pop.SampleAt({}, 0);
        counter.bounce.Stop();
        counter.pop.Stop();
    }
    UISharedObject::InvokeShowStart();
    UpdateCurrency();
    ResetHeaderOutOfScreen();
    MyRectTransform().SetAnchoredPosition({0, 0});  // where a hide clip may have moved it from
    hardCurrencyPosForCurrencyFeedback = HardCurrencyIcon->Object().Position();
    softCurrencyPosForCurrencyFeedback = SoftCurrencyIcon->Object().Position();
    Menu::SetupElements(Object(), MenuMoment::Shown);
}

void UIHeader::OnFrame() {
    float y = rootRectTransform->AnchoredPosition().y;
    if (y == anchorY) return;
    y = Scalar::Lerp(y, anchorY, FrameTime::Delta() * 8.5f);
    rootRectTransform->SetAnchoredPosition({0, std::abs(y - anchorY) < 1 ? anchorY : y});
}

void UIHeader::PlaceAt(float y) {
    anchorY = y;
    rootRectTransform->SetAnchoredPosition({0, y});
}
void UIHeader::StandAbovePopups(int offset) {
    const int wanted = offset > 0 ? offset : BaseOffset;
    Get<CanvasGroup>()->blocksTouches = wanted == BaseOffset;
    if (std::exchange(Offset, wanted) != wanted && UIManager::Instance) UIManager::Instance->ForceSortActiveObjects();
}

void UIHeader::SetHeaderOutOfScreen() {
    PlaceAt(OutOfScreenY);
}
void UIHeader::ResetHeaderOutOfScreen() {
    PlaceAt(ShownY);
}

// Looks

void UIHeader::Restore(const Look& look) {
    SetupLayout(look.layout);
    SetPageDescriptionText(look.title);
    if (!look.isShown) UIManager::Instance->Hide(*this);
}

void UIHeader::SetupLayout(Layout next) {
    layout = next;
    bool named = layout == Layout::ShowPageName || layout == Layout::ShowPageNameAndIcon;
    OptionsElement->SetActive(layout == Layout::AllButtons || layout == Layout::HideNewsfeed);
    NewsCurrencyButton->SetActive(layout == Layout::AllButtons || named);
    PageDescriptionElement->SetActive(named);
    PageDescriptionIconConainer->SetActive(layout == Layout::ShowPageNameAndIcon);
}

void UIHeader::SetPageDescriptionText(const std::string& title) {
    PageDescriptionText->SetText(title);
}
void UIHeader::SetPageDescriptionIcon(Sprite* icon) {
    PageDescriptionIcon->SetSprite(icon);
}

/// The balance has the room of a plus that isn't there.
static void ShowPlus(SceneObject& plus, const Text& balance, bool on) {
    constexpr Edges besidePlus{50, 2, 50, 4}, alone{50, 2, 18, 4};
    const bool leadsSomewhere = on && Menu::Has("UIShopPage");
    plus.SetActive(leadsSomewhere);
    RectPlace::Of(balance.Object()).SetMargin(leadsSomewhere ? besidePlus : alone);
}

void UIHeader::EnableSoftCurrencyButton(bool on) {
    ShowPlus(*SoftCurrencyPlusButton, *SoftCurrencyText, on);
}
void UIHeader::EnableHardCurrencyButton(bool on) {
    ShowPlus(*HardCurrencyPlusButton, *HardCurrencyText, on);
}
void UIHeader::EnableCurrencyButtons(bool on) {
    EnableSoftCurrencyButton(on);
    EnableHardCurrencyButton(on);
}

void UIHeader::PlaySlidingTextFeedback(int coinsAmount, int gemsAmount) {
    tfCoinsSlidingAnim->SetText("+" + FormatGroupSeparator(coinsAmount));
    tfGemsSlidingAnim->SetText("+" + FormatGroupSeparator(gemsAmount));
    goCoinsSlidingAnim->SetActive(false);  // their clips play when they come anew
    goGemsSlidingAnim->SetActive(false);
    goCoinsSlidingAnim->SetActive(coinsAmount > 0);
    goGemsSlidingAnim->SetActive(gemsAmount > 0);
}

// Counters

UIHeader::Counter UIHeader::Soft() {
    return {*SoftCurrencyText, *SoftCurrencyAnim, *SoftCurrencyTextAnim, SetSoftText, shown[UICurrencyAnimationData::Soft]};
}
UIHeader::Counter UIHeader::Hard() {
    return {*HardCurrencyText, *HardCurrencyAnim, *HardCurrencyTextAnim, HardText, shown[UICurrencyAnimationData::Hard]};
}

std::string UIHeader::SetSoftText(uint64_t value) {
    return FormatGroupSeparator(GameUtils::CurrencyTrim(value));
}

void UIHeader::UpdateCurrency() {
    goCoinsSlidingAnim->SetActive(false);
    goGemsSlidingAnim->SetActive(false);
    PlayerData* player = PlayerData::Instance();
    if (!player) return;
    for (RoutineHandle& payment : countingDown) payment.Stop();
    Soft().Show(player->CurrenciesData->SoftCurrency);
    Hard().Show(player->CurrenciesData->HardCurrency);
}

void UIHeader::RemoveSoftCurrency(uint64_t initialValue, uint64_t finalValue) {
    Remove(UICurrencyAnimationData::Soft, initialValue, finalValue);
}
void UIHeader::RemoveHardCurrency(uint64_t initialValue, uint64_t finalValue) {
    Remove(UICurrencyAnimationData::Hard, initialValue, finalValue);
}

void UIHeader::Remove(UICurrencyAnimationData::CurrencyTypes currency, uint64_t initialValue, uint64_t finalValue) {
    // What still flies in is part of these balances already.
    for (const auto& [id, data] : activeAnims)
        if (data->AnimCurrencyType == currency) data->closed = true;
    countingDown[currency].Stop();
    if (IsShown()) countingDown[currency] = Start(CountDown(currency, initialValue, finalValue));
}

Routine UIHeader::CountDown(UICurrencyAnimationData::CurrencyTypes currency, uint64_t initialValue, uint64_t finalValue) {
    constexpr uint64_t softFrames = 23, hardFrames = 60, leastSoftStep = 3, leastHardStep = 1;
    bool isSoft = currency == UICurrencyAnimationData::Soft;
    uint64_t way = initialValue > finalValue ? initialValue - finalValue : 0;
    uint64_t step = std::max(way / (isSoft ? softFrames : hardFrames), isSoft ? leastSoftStep : leastHardStep);
    for (uint64_t current = initialValue; current > finalValue + step;) {
        current -= step;
        CounterOf(currency).Show(current);
        co_await NextFrame();
    }
    CounterOf(currency).Show(finalValue);
}

// Coins and gems that fly in

void UIHeader::SetupCurrencyAnim(const CurrencyAnimation& data) {
    activeAnims[data->AnimationID] = data;
    RoutineHandle& payment = countingDown[data->AnimCurrencyType];
    if (data->closed || !payment) return;
    payment.Stop();
    CounterOf(data->AnimCurrencyType).Show(data->TotalBeforeAdding);
}

void UIHeader::AddSoftCurrencyOnArrive(const CurrencyAnimation& data, bool ignoreTextupdate) {
    if (data->AnimCurrencyType != UICurrencyAnimationData::Soft) return;
    if (std::exchange(shouldPlayCoinsSound, false)) GameSounds::Play("reward_coins_increase_long");
    GameSounds::Play("reward_coins_increase_single", 0.8f);
    Arrive(Soft(), *data, ignoreTextupdate);
    if (data->CurrencyObjectsNumber < 1) shouldPlayCoinsSound = true;
}

void UIHeader::AddHardCurrencyOnArrive(const CurrencyAnimation& data, bool ignoreTextupdate) {
    if (data->AnimCurrencyType != UICurrencyAnimationData::Hard) return;
    GameSounds::Play("reward_gems_increase");
    Arrive(Hard(), *data, ignoreTextupdate);
}

void UIHeader::Arrive(const Counter& counter, UICurrencyAnimationData& data, bool jumps) {
    data.CurrencyObjectsNumber--;
    data.TotalAdded += static_cast<uint64_t>(data.PartialToAdd);
    const bool isLast = data.CurrencyObjectsNumber < 1;
    CountUpTo(counter, data, jumps || isLast ? data.Final() : data.Running());
    if (isLast) activeAnims.erase(data.AnimationID);
    for (ClipPlayer* anim : {&counter.bounce, &counter.pop}) {
        anim->Reset();
        anim->Play();
    }
    ResetAnims();
}

/// Somebody may have written the new balance already: a flight never lets the counter run backwards.
void UIHeader::CountUpTo(const Counter& counter, const UICurrencyAnimationData& data, uint64_t value) {
    if (!data.closed && value > counter.shown) counter.Show(value);
}

void UIHeader::ResetAnims() {
    if (activeAnims.empty()) UIManager::Instance->Hide<UICurrencyFeedback>();
}

void UIHeader::FinishCurrencyAnim(const CurrencyAnimation& data) {
    CountUpTo(CounterOf(data->AnimCurrencyType), *data, data->Final());
    data->closed = true;
    activeAnims.erase(data->AnimationID);
    shouldPlayCoinsSound = true;
}

void UIHeader::FinishCurrencyAnims() {
    for (const auto& [id, data] : std::map(activeAnims)) FinishCurrencyAnim(data);
}

// Buttons

void UIHeader::GoToShopSection(const std::string& sectionName) {
    UIManager& screens = *UIManager::Instance;
    IShop* shop = RoomAbove<IShop>();
    if (shop && screens.FindShown("UIShopPopup")) {
        for (const char* detail : {"UIShopBoxInfoPopup", "UIShopDealDescriptionPopup"}) screens.Hide(detail);
        return shop->AnimateToSection(sectionName);
    }
    bool hasFooter = screens.Get<UIFooter>()->IsShown();
    if (hasFooter)
        screens.HideAll<UIPopup>();
    else if (shop)
        shop->ToggleAddedFooter(true);
    if (shop) shop->SetStart(sectionName, false);
    Menu::Open(hasFooter ? "UIShopPage" : "UIShopPopup");
}

void UIHeader::GoToShopFor(CostData::CurrencyTypes currency) {
    GoToShopSection(currency == CostData::HardCurrency ? "HardCurrency" : "SoftCurrency");
}

void UIHeader::OpenShopFromBar(const std::string& section) {
    if (Menu::IsHeldInRoom()) return;
    Menu::ShopVisited.Raise(Menu::ShopDoor::CurrencyBar);
    GoToShopSection(section);
}

void UIHeader::Signal_OnBtHardRelease() {
    OpenShopFromBar("HardCurrency");
}

void UIHeader::Signal_OnBtSoftRelease() {
    IShop* shop = RoomAbove<IShop>();
    if (!shop || !shop->HasTimedCallPending()) OpenShopFromBar("SoftCurrency");
}

void UIHeader::Signal_OnBtOptionRelease() {
    if (!Menu::IsHeldInRoom()) Menu::Open("UIOptionsPage");
}
