#pragma once

#include "debug/UIDebugPage.h"
#include "promotions/offers/Carousel.h"

/// The shop's present offers in places that this game doesn't have.
class UIDebugOfferPlacesPage final : public UIDebugPage {
public:
    void InvokeShowStart() override;
    void OnFrame() override;

private:
    void Write() override;
    void StartOffer(const std::string& offer);

    NotCloned<Orv_PromotionSystem::Carousel> carousel;
};
