#include "promotions/displays/UIShopOfferSection.h"

#include "core/time/TimeManager.h"
#include "engine/canvas/Canvas.h"
#include "engine/math/Easing.h"
#include "engine/objects/TypeInfo.h"
#include "promotions/GolfPromoManager.h"
#include "promotions/displays/PromoShopBadgeController.h"

REGISTER(UIShopOfferSection, UIScrollableArea) {
    FIELDS(visual, btLeft, btRight, dots, dot, group, collapseAnimationDuration);
    METHODS(Signal_OnLeftRelease, Signal_OnRightRelease);
}

using Corvalen::PromoSystem::DisplayDirection;

static CustomCyclicTable* Table() {
    return CustomCyclicTable::Instance();
}

// As the shop makes it

/// One that has folded up doesn't open again: the next offer brings a new one.
bool UIShopOfferSection::ShouldExist() {
    return !collapseAnimationData.isCollapsingSection && Table() && Table()->GetNumOffers() > 0;
}

void UIShopOfferSection::OnCreate(const std::any&, UISectionScroller&) {
    dot->SetActive(false);
    collapseAnimationData.originalSizeY = RectPlace::Of(Object()).Height();
}

bool UIShopOfferSection::OnInstantiate(int) {
    if (Table()) Table()->Open(*this);
    return true;
}

bool UIShopOfferSection::OnShow(int phase, bool) {
    if (phase == 0) GolfPromoManager::Instance()->OnShopEnter();
    return true;
}

void UIShopOfferSection::OnRefreshData(const std::any&) {
    if (UIPromoGfx* offer = currentDisplay ? currentDisplay->GetInChildren<UIPromoGfx>() : nullptr) offer->RefreshPrices();
}

// Offers

void UIShopOfferSection::SwitchDisplay(SceneObject& display, DisplayDirection direction) {
    const bool forward = direction == Table()->nextDisplayDirection;
    const Ref<SceneObject> before = std::exchange(currentDisplay, &display);
    SendAway(before, forward);
    SetupVisualComponentObject(display);
    if (auto* coming = display.Get<PromoShopBadgeController>()) {
        coming->idleEnterAction.Once(this, &UIShopOfferSection::RefreshSectionNavigationItems);
        before ? coming->TriggerEnterAnimation(forward) : coming->ForceIdleState();
    }
    RefreshSectionNavigationItems();
}

void UIShopOfferSection::SetupVisualComponentObject(SceneObject& layout) {
    layout.SetParent(visual.Get(), Keep::Local);
    layout.SetActive(true);
    UIPromoGfx* offer = layout.GetInChildren<UIPromoGfx>();
    if (!offer) return;
    offer->RefreshContents();
    offer->SetupAdditionalGfx(false);
    offer->RefreshPrices();
}

void UIShopOfferSection::SendAway(const Ref<SceneObject>& display, bool forward) {
    if (!display) return;
    auto* leaving = display->Get<PromoShopBadgeController>();
    if (leaving) leaving->TriggerExitAnimation(forward);
    display->Destroy(leaving ? leaving->ExitAnimationDuration() : 0);
}

void UIShopOfferSection::RemoveTable() {
    SendAway(std::exchange(currentDisplay, nullptr), true);
    RequestSectionCollapse();
    RefreshSectionNavigationItems();
}

void UIShopOfferSection::Signal_OnLeftRelease() {
    if (Table()) Table()->ShowPreviousOffer();
    GolfPromoManager::Instance()->OnShopEnter();  // one that came meanwhile has been seen, too
}
void UIShopOfferSection::Signal_OnRightRelease() {
    if (Table()) Table()->ShowNextOffer();
    GolfPromoManager::Instance()->OnShopEnter();
}

void UIShopOfferSection::RefreshSectionNavigationItems() {
    const int count = Table() ? Table()->GetNumOffers() : 0, current = Table() ? Table()->GetCurrentOfferIndex() : -1;
    const auto* moves = currentDisplay ? currentDisplay->Get<PromoShopBadgeController>() : nullptr;
    SetLeftRightButtonsInteractable(!moves || moves->IsInIdleState());
    for (const Ref<Button>& arrow : {btLeft, btRight}) arrow->Object().SetActive(count > 1);
    dots->SetActive(count > 1);
    for (; dotCount < count; dotCount++) SceneObject::Clone(*dot, dots.Get()).name = "dot" + std::to_string(dotCount);
    for (int i = 0; i < dotCount; i++) {
        SceneObject& one = *dots->Find("dot" + std::to_string(i));
        one.SetActive(i < count);
        one.Find("filled")->SetActive(i == current);
        one.Find("empty")->SetActive(i != current);
    }
}

void UIShopOfferSection::SetLeftRightButtonsInteractable(bool on) {
    for (const Ref<Button>& arrow : {btLeft, btRight}) arrow->SetInteractable(on);
}

// The last one has gone

void UIShopOfferSection::OnFrame() {
    auto& [isCollapsingSection, time, originalSizeY] = collapseAnimationData;
    if (!isCollapsingSection) return;
    time += TimeManager::deltaTime();
    const float progress = time / collapseAnimationDuration;
    if (progress >= 1) return Object().SetActive(false);
    constexpr float collapseAnimationFadeStart = 0.85f;
    RectPlace::Of(Object()).SetHeight(Easing::EaseOutQuint(time, originalSizeY, -originalSizeY, collapseAnimationDuration));
    const float alpha = Easing::EaseOutQuint(time, 1, -1, collapseAnimationDuration);
    if (progress < collapseAnimationFadeStart) group->SetAlpha(alpha * alpha);
}
