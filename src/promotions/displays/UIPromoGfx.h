#pragma once

#include <vector>

#include "engine/canvas/Button.h"
#include "engine/objects/Event.h"
#include "promotions/offers/PromotionComponent.h"

class ParticleSystem;
class UiElementsDisableCondition;

/// Graphics of its own that a layout brings.
class KrPromoCustomGfxAbstractBehaviour : public Component {
public:
    virtual void SetupCustomGfx() = 0;
};

/// The layout of an offer, in the popup or in the shop. Nothing can be bought any more once the offer has ended.
class UIPromoGfx final : public Component, public Corvalen::PromoSystem::IOfferDependent {
public:
    std::string transactionId;                       // what it sells; its texts ask for that unless they say otherwise
    std::vector<Ref<SceneObject>> languageContents;  // each named after a language, such as "en": only that of the player shows
    Ref<Button> btPromoArea, btGetNow;
    Ref<SceneObject> noPrice;                             // shown while the store can't be reached
    std::vector<Ref<SceneObject>> additionalGfxForPopup;  // nowhere else
    std::vector<Ref<ParticleSystem>> particles;           // they rest while something covers the shop
    Ref<KrPromoCustomGfxAbstractBehaviour> customGfx;
    Ref<UiElementsDisableCondition> uiElementsDisableConditions;

    Event<Corvalen::PromoSystem::Offer&> onPromoExpired;

    void SetOffer(Corvalen::PromoSystem::Offer& newOffer) override { offer = &newOffer; }
    const Corvalen::PromoSystem::Offer* GetOffer() const { return offer.Get(); }

    void RefreshContents();
    void RefreshPrices();
    void SetupAdditionalGfx(bool forPopup);
    void LockBuyButtons() { SetBuyButtons(false); }
    void UnlockBuyButtons() { SetBuyButtons(!isExpired && hasPrice); }

    void OnEnable() override;
    void OnFrame() override;

private:
    void SetParticles();
    void SetBuyButtons(bool on);

    Ref<Corvalen::PromoSystem::Offer> offer;
    bool isExpired = false, hasPrice = true;  // the store may not be there
};
