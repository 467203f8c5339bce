#include "promotions/prize/UIShopPOMSection.h"

#include "promotions/GolfPromoManager.h"
#include "rewards/boxes/BoxesManager.h"
#include "ui/GameSounds.h"
#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(UIShopPOMSection, UIScrollableArea) {
    Field("headerTransform", &UIShopPOMSection::headerTransform);
    Field("prizeContainerTransform", &UIShopPOMSection::prizeContainerTransform);
    Field("childContainerTransform", &UIShopPOMSection::childContainerTransform);
    Field("pomItemTemplate", &UIShopPOMSection::pomItemTemplate);
    Field("redeemButton", &UIShopPOMSection::redeemButton);
    Field("congratsText", &UIShopPOMSection::congratsText);
    Field("ownedFlagObj", &UIShopPOMSection::ownedFlagObj);
    Field("prizeRoot", &UIShopPOMSection::prizeRoot);
    Field("boughtAllParticles", &UIShopPOMSection::boughtAllParticles);
    Field("SectionAnimator", &UIShopPOMSection::SectionAnimator);
    Field("collapsedHeight", &UIShopPOMSection::collapsedHeight);
    Method("Signal_OnRedeemButtonClick", &UIShopPOMSection::Signal_OnRedeemButtonClick);
}

static GolfPom& Pom() {
    return GolfPromoManager::Instance()->Pom();
}

// As the shop makes it

bool UIShopPOMSection::ShouldExist() {
    const PomDisplayComponent* place = PomDisplayComponent::Instance();
    return place && Pom().ExistsActivePromo() && !Pom().activePromo->items.empty() && place->HasBundle(*Pom().activePromo);
}

void UIShopPOMSection::OnCreate(const std::any&, UISectionScroller&) {
    pomItemTemplate->SetActive(false);
    bundle = &PomDisplayComponent::Instance()->TakeBundle(*Pom().activePromo);
    if (Pom().HasBeenUnlocked()) RectPlace::Of(Object()).SetHeight(collapsedHeight);
    Pom().OnPomPurchaseCollcted.Once(this, &UIShopPOMSection::OnAcquisitionShown);
    Pom().OnPomDeactivated.Once(this, &UIShopPOMSection::OnPromoDeactivated);
}

bool UIShopPOMSection::OnInstantiate(int phase) {
    const auto index = static_cast<size_t>(phase);
    if (!Pom().ExistsActivePromo() || !bundle) return true;
    if (index < Pom().activePromo->items.size()) return AddItem(index), false;
    bundle->header->SetParent(headerTransform.Get(), Keep::Local);
    bundle->prize->SetParent(prizeContainerTransform.Get(), Keep::Local);
    ShowState();
    return true;
}

void UIShopPOMSection::AddItem(size_t index) {
    SceneObject& card = SceneObject::Clone(*pomItemTemplate, childContainerTransform.Get());
    auto* item = card.Get<UIPOMItem>();
    const Orv_Pom::PomPromoItem& data = Pom().activePromo->items[index];
    item->Setup(data, bundle->itemsUIData[index]);
    if (auto* action = item->bt->Get<Corvalen::PromoSystem::ActionComponent>()) {
        action->actionId = data.actionId;
        action->SetPromotionComponent(*PomDisplayComponent::Instance());
        action->SetOffer(*PomDisplayComponent::Instance()->CurrentOffer());
    }
    item->OnAnimationEnded.Once(this, &UIShopPOMSection::OnItemAnimationEnded);
    card.SetActive(true);
    allPOMItems.emplace_back(item);
}

bool UIShopPOMSection::OnShow(int phase, bool) {
    if (phase == 0) GolfPromoManager::Instance()->OnShopOffersSeen();
    if (std::exchange(hasToSeeAnim, false) && Pom().IsElegibleForFinalPrize()) Start(UnlockPrize());
    return true;
}

void UIShopPOMSection::OnRefreshData(const std::any&) {
    for (const Ref<UIPOMItem>& item : allPOMItems) item->RefreshPrice();
}

void UIShopPOMSection::OnDestroying() {
    Pom().OnPomPurchaseCollcted.RemoveAll(this);
    Pom().OnPomDeactivated.RemoveAll(this);
}

// Products, then the prize

void UIShopPOMSection::ShowState() {
    const bool isUnlocked = Pom().HasBeenUnlocked(), isEligible = Pom().IsElegibleForFinalPrize();
    childContainerTransform->SetActive(!isUnlocked && !isEligible);
    prizeRoot->SetActive(!isUnlocked);
    redeemButton->SetActive(isEligible);
    congratsText->SetActive(isEligible);
    ownedFlagObj->SetActive(isUnlocked);
}

void UIShopPOMSection::OnAcquisitionShown() {
    UIManager::Instance->Show<UIInputBlockingPopup>();
    itemsToWaitFor = static_cast<int>(allPOMItems.size());
    for (const Ref<UIPOMItem>& item : std::vector(allPOMItems)) item->RefreshData();
}

void UIShopPOMSection::OnItemAnimationEnded() {
    if (--itemsToWaitFor > 0) return;
    UIManager::Instance->Hide<UIInputBlockingPopup>();
    if (BoxesManager::Instance()->GetAllBoxesAmount() > 0) {  // the prize waits until they are open
        hasToSeeAnim = true;
        return BoxesManager::Instance()->OpenMultipleBox(true);
    }
    if (Pom().IsElegibleForFinalPrize()) Start(UnlockPrize());
}

Routine UIShopPOMSection::UnlockPrize() {
    childContainerTransform->SetActive(true);
    for (const Ref<UIPOMItem>& item : std::vector(allPOMItems)) {
        if (!item) continue;
        item->PlayDisappearAnimation();
        GameSounds::Play("sent_gift");
        co_await Seconds(0.3f);
    }
    ShowState();
    SectionAnimator->Restart("ShopPOMSection@UnlockPrize");
    GameSounds::Play("level_up");
    boughtAllParticles->SetActive(true);
}

void UIShopPOMSection::OnPromoDeactivated() {
    for (const Ref<UIPOMItem>& item : allPOMItems) item->OnDeactivate();
}

void UIShopPOMSection::Signal_OnRedeemButtonClick() {
    if (!Pom().ExistsActivePromo()) return;
    const std::optional<BoxCategory> category = Parse<BoxCategory>(Pom().activePromo->bagCategory);
    if (category) BoxesManager::Instance()->OpenBox(*category, BoxOpening::Pom, false, true);
}
