#include "promotions/displays/UIPromoGfx.h"

#include "core/visual/UIParticlesManager.h"
#include "engine/picture/ParticleSystem.h"
#include "menu/doors/Purchases.h"
#include "promotions/displays/GolfProductInfoDelegate.h"
#include "promotions/displays/LanguageContents.h"
#include "promotions/displays/PromoTexts.h"
#include "ui/widgets/UiElementsDisableCondition.h"

REGISTER(UIPromoGfx) {
    FIELDS(transactionId, languageContents, btPromoArea, btGetNow, noPrice, additionalGfxForPopup, particles, customGfx,
           uiElementsDisableConditions);
}

void UIPromoGfx::RefreshContents() {
    LanguageContents::Show(languageContents);
    if (customGfx) customGfx->SetupCustomGfx();
    SetParticles();
}

void UIPromoGfx::SetParticles() {
    for (const Ref<ParticleSystem>& system : particles)
        if (system) UIParticlesManager::GetOrCreate(true)->SubscribeParticleSystem(*system, ParticleType::Shop);
}

void UIPromoGfx::RefreshPrices() {
    for (Corvalen::PromoSystem::IReloadableComponent* part : Object().GetAllInChildren<Corvalen::PromoSystem::IReloadableComponent>(true))
        part->ReloadComponent();
    hasPrice = transactionId.empty() || !GolfProductInfoDelegate::GetPrice(transactionId).empty();
    if (noPrice) noPrice->SetActive(!hasPrice);
    UnlockBuyButtons();
    if (uiElementsDisableConditions) uiElementsDisableConditions->ReloadComponent();
}

void UIPromoGfx::SetupAdditionalGfx(bool forPopup) {
    for (const Ref<SceneObject>& object : additionalGfxForPopup)
        if (object) object->SetActive(forPopup);
}

void UIPromoGfx::SetBuyButtons(bool on) {
    for (const Ref<Button>& button : {btPromoArea, btGetNow}) {
        if (!button) continue;
        button->greysOut = !hasPrice;  // not while it only moves
        button->SetInteractable(on);
    }
}

void UIPromoGfx::OnEnable() {
    if (IPurchases* store = RoomAbove<IPurchases>()) store->OffersChanged.Once(this, &UIPromoGfx::RefreshPrices);
}

void UIPromoGfx::OnFrame() {
    if (!offer || isExpired || !offer->HasExpired()) return;
    isExpired = true;
    LockBuyButtons();
    onPromoExpired.Raise(*offer);
}
