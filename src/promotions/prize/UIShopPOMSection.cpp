#include "promotions/prize/UIShopPOMSection.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/math/Easing.h"
#include "engine/time/Clocks.h"
#include "menu/doors/Shop.h"
#include "promotions/GolfPromoManager.h"
#include "promotions/prize/PomDisplayComponent.h"
#include "rewards/boxes/BoxesManager.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

REGISTER(UIShopPOMSection, UIScrollableArea) {
    FIELDS(headerTransform, prizeContainerTransform, childContainerTransform, treasureTransform, pomItemTemplate, redeemButton,
           congratsText, ownedFlagObj, boughtAllParticles, HeaderSeparator, FooterSeparator, MiddleGlowUp, MiddleGlowDown, SectionAnimator,
           collapsedHeight);
    METHODS(Signal_OnRedeemButtonClick);
}

static GolfPom& Pom() {
    return GolfPromoManager::Instance()->Pom();
}

// As the shop makes it

bool UIShopPOMSection::ShouldExist() {
    const PomDisplayComponent* place = PomDisplayComponent::Instance();
    return place && Pom().GetNumAvailablePromoItems() > 0 && place->HasBundle(*Pom().activePromo);
}

void UIShopPOMSection::OnCreate(const std::any&, UISectionScroller&) {
    pomItemTemplate->SetActive(false);
    pomBundleContainer = &PomDisplayComponent::Instance()->TakeBundle(*Pom().activePromo);
    if (Pom().HasBeenUnlocked() && !hasToSeeAnim) RectPlace::Of(Object()).SetHeight(collapsedHeight);
    for (const Ref<POMSeparator>& bar : {HeaderSeparator, FooterSeparator}) bar->SetupColor(*pomBundleContainer);
    for (const Ref<ImageView>& glow : {MiddleGlowUp, MiddleGlowDown}) glow->SetColor(pomBundleContainer->MiddleGlowShadow);
    Pom().OnPomPurchaseCollcted.Once(this, &UIShopPOMSection::OnAcquisitionShown);
    Pom().OnPomDeactivated.Once(this, &UIShopPOMSection::OnPromoDeactivated);
}

bool UIShopPOMSection::OnInstantiate(int phase) {
    const auto index = static_cast<size_t>(phase);
    if (!Pom().ExistsActivePromo() || !pomBundleContainer) return true;
    if (index < Pom().activePromo->items.size()) return AddItem(index), false;
    const POMBundleContainer& bundle = *pomBundleContainer;
    bundle.header->SetParent(headerTransform.Get(), Keep::Local);
    bundle.prize->SetParent(prizeContainerTransform.Get(), Keep::Local);
    bundle.treasure->SetParent(treasureTransform.Get(), Keep::Local);
    SetupRedeemButton();
    return true;
}

void UIShopPOMSection::AddItem(size_t index) {
    constexpr size_t usual = 3;
    constexpr float stretch = 1.5f;  // when there are fewer
    const std::vector<Orv_Pom::PomPromoItem>& items = Pom().activePromo->items;
    SceneObject& card = SceneObject::Clone(*pomItemTemplate, childContainerTransform.Get());
    if (items.size() < usual) RectPlace::Of(card).SetWidth(RectPlace::Of(card).Width() * stretch);
    auto* item = card.Get<UIPOMItem>();
    item->Setup(items[index], pomBundleContainer->itemsUIData[index], *pomBundleContainer->itemsContent[index]);
    if (auto* action = item->bt->Get<Corvalen::PromoSystem::ActionComponent>()) {
        action->actionId = items[index].actionId;
        action->SetPromotionComponent(*PomDisplayComponent::Instance());
        action->SetOffer(*PomDisplayComponent::Instance()->CurrentOffer());
    }
    item->OnAnimationEnded.Once(this, &UIShopPOMSection::OnItemAnimationEnded);
    card.SetActive(true);
    allPOMItems.emplace_back(item);
}

bool UIShopPOMSection::OnShow(int phase, bool) {
    if (phase == 0) {
        GolfPromoManager::Instance()->OnShopEnter();
        Start(CatchUp());
    }
    const bool isEligible = Pom().IsElegibleForFinalPrize(), isUnlocked = Pom().HasBeenUnlocked();
    if ((!isEligible && !isUnlocked) || !std::exchange(hasToSeeAnim, false)) return true;
    Start(isEligible ? UnlockPrize() : Collapse());
    return true;
}

void UIShopPOMSection::OnRefreshData(const std::any&) {
    for (const Ref<UIPOMItem>& item : allPOMItems) item->RefreshPrice();
    if (Object().IsActive()) Start(CatchUp());
}

void UIShopPOMSection::OnDestroying() {
    Pom().OnPomPurchaseCollcted.RemoveAll(this);
    Pom().OnPomDeactivated.RemoveAll(this);
    untilItemsStandStill.Release();
}

// Products, then the prize

void UIShopPOMSection::SetupRedeemButton() {
    const bool isUnlocked = Pom().HasBeenUnlocked(), isEligible = Pom().IsElegibleForFinalPrize(), isOpen = !isUnlocked && !isEligible;
    for (const Ref<SceneObject>& part : {childContainerTransform, prizeContainerTransform}) part->SetActive(isOpen);
    FooterSeparator->Object().SetActive(isOpen);
    for (const Ref<ImageView>& glow : {MiddleGlowUp, MiddleGlowDown}) glow->Object().SetActive(!isUnlocked);
    for (const Ref<SceneObject>& part : {redeemButton, congratsText, treasureTransform}) part->SetActive(isEligible);
    ownedFlagObj->SetActive(isUnlocked);
}

void UIShopPOMSection::OnAcquisitionShown() {
    untilItemsStandStill = InputBlock::Hold();
    itemsToWaitFor = static_cast<int>(allPOMItems.size());
    for (const Ref<UIPOMItem>& item : std::vector(allPOMItems)) item->RefreshData();
}

/// Nobody tells of a product that was paid late. Boxes in it open by themselves, and the shop is built anew after them.
Routine UIShopPOMSection::CatchUp() {
    co_await NextFrame();
    const bool isBehind = std::ranges::any_of(allPOMItems, [](const Ref<UIPOMItem>& item) { return item->IsBehind(); });
    if (isBehind && BoxesManager::Instance()->GetAllBoxesAmount() == 0) OnAcquisitionShown();
}

void UIShopPOMSection::OnItemAnimationEnded() {
    if (--itemsToWaitFor > 0) return;
    if (BoxesManager::Instance()->GetAllBoxesAmount() > 0) {
        hasToSeeAnim = true;  // the prize waits until they are open
        Start(OpenWaitingBoxes());
        return;
    }
    untilItemsStandStill.Release();
    if (Pom().IsElegibleForFinalPrize()) Start(UnlockPrize());
}

Routine UIShopPOMSection::OpenWaitingBoxes() {
    co_await Seconds(0.5f);
    untilItemsStandStill.Release();
    BoxesManager::Instance()->OpenMultipleBox(true);
}

Routine UIShopPOMSection::UnlockPrize() {
    childContainerTransform->SetActive(true);
    for (const Ref<SceneObject>& part : {redeemButton, congratsText, treasureTransform}) part->SetActive(false);
    for (const Ref<UIPOMItem>& item : std::vector(allPOMItems)) {
        if (!item) continue;
        item->PlayDisappearAnimation();
        co_await Seconds(0.1f);
        GameSounds::Play("sent_gift");
        co_await Seconds(0.2f);
    }
    SetupRedeemButton();
    SectionAnimator->Restart("ShopPOMSection@UnlockPrize");
    boughtAllParticles->SetActive(true);
    co_await Seconds(0.1f);
    GameSounds::Play("level_up");
}

/// The player comes back with the prize: only its picture and a flag stay.
Routine UIShopPOMSection::Collapse() {
    constexpr float arrival = 0.3f, duration = 0.45f;  // seconds; the page is still on its way
    RectPlace& place = RectPlace::Of(Object());
    const float height = place.Height();
    ownedFlagObj->SetActive(false);
    treasureTransform->SetActive(true);
    co_await Seconds(arrival);
    ownedFlagObj->SetActive(true);
    SectionAnimator->Restart("ShopPOMSection@Collapse");
    for (float time = 0; time < duration; time += FrameTime::Delta()) {
        place.SetHeight(Easing::EaseInQuad(time, height, collapsedHeight - height, duration));
        co_await NextFrame();
    }
    place.SetHeight(collapsedHeight);
    treasureTransform->SetActive(false);
    GameSounds::Play("menu_card_vip");
}

void UIShopPOMSection::OnPromoDeactivated() {
    for (const Ref<UIPOMItem>& item : allPOMItems) item->OnDeactivate();
}

void UIShopPOMSection::Signal_OnRedeemButtonClick() {
    const std::optional<BoxCategory> category = Parse<BoxCategory>(Pom().GetPrizeBagCategory());
    if (!category) return Log::Error("the prize promotion has no box \"{}\"", Pom().GetPrizeBagCategory());
    hasToSeeAnim = true;
    RoomAbove<IShop>()->SetStart("Pom", false);  // the player comes back to this
    BoxesManager::Instance()->OpenBox(*category, BoxOpening::Pom, false, true);
}
