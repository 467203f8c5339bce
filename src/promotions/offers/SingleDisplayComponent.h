#pragma once

#include "promotions/offers/PromotionComponent.h"

namespace Corvalen::PromoSystem {

/// Shows one offer at a time, the most important first, as soon as the game lets it. Triggered ones follow at once when another was closed;
/// others wait for the cooldown, which counts from the moment when one was closed or the player left this place.
class SingleDisplayComponent final : public PromotionComponent {
public:
    /// True when something is on the screen afterwards.
    bool TryToShow();

    bool TakesTurns() const override { return true; }
    bool OfferMeetsRequirementsToShow(Offer& offer) override { return offer.IsAutoDisplay(displayType); }
    /// As soon as the game lets it, also when the player has seen it already.
    bool ShowOffer(Offer& offer) override;
    void OnOfferDeactivated(Offer& offer) override;
    void OnSystemGone() override;
    void CloseDisplay() override;

    void OnFrame() override { TryToShow(); }
    void OnDisable() override;

private:
    Offer* GetNextOffer() const;
    void Remove();

    Ref<Offer> wanted;  // by somebody who asked for it
};

}  // namespace Corvalen::PromoSystem
