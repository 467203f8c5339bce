#pragma once

#include "promotions/offers/PromotionComponent.h"

/// Shows the offers of the single place beside it in UIPromoPopup.
class GolfSingleDisplayManager final : public Component, public Corvalen::PromoSystem::IPromotionComponentManager {
public:
    bool ShowDisplay(SceneObject& display) override;
    void RemoveDisplay() override;
};
