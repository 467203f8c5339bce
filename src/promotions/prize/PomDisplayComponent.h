#pragma once

#include "config/handlers/PromotionsConfigurationHandlers.h"
#include "promotions/offers/PromotionComponent.h"
#include "promotions/prize/PomBundle.h"

/// The place of the prize promotion in the shop. Its section takes the layout from here.
class PomDisplayComponent final : public Corvalen::PromoSystem::PromotionComponent {
public:
    using Offer = Corvalen::PromoSystem::Offer;

    /// Null while no shop is open.
    static PomDisplayComponent* Instance();
    /// Whether the layout of this promotion is there, and fits its products.
    bool HasBundle(const Orv_Pom::PomPromotion& promo) const;
    /// A copy of it, still switched off, for whoever shows it.
    POMBundleContainer& TakeBundle(const Orv_Pom::PomPromotion& promo);

    void OnOfferIsReady(Offer& offer, std::vector<Ref<Offer>> next) override;
    void OnOfferDeactivated(Offer& offer) override { offers.Remove(offer); }
    void CloseDisplay() override;

    void OnWake() override { instance = this; }

private:
    Offer* GetOffer(const std::string& promoId) const;

    static inline Ref<PomDisplayComponent> instance;
};
