#pragma once

#include "debug/UIDebugPage.h"
#include "promotions/offers/Carousel.h"
#include "promotions/offers/PromoManager.h"

/// The shop's present offers in places that this game doesn't have.
class UIDebugOfferPlacesPage final : public UIDebugPage {
public:
    void InvokeShowStart() override;
    void OnFrame() override;

private:
    void Write() override;
    void WriteOffers(Corvalen::PromoSystem::PromoManager& engine);
    void WriteChoice(const std::string& place);
    void StartOffer(const std::string& offer);

    NotCloned<Orv_PromotionSystem::Carousel> carousel;
    bool turnsUpwards = false;  // the table's pages
    size_t writtenOffers = 0;
};
