#pragma once

#include "promotions/offers/PromotionComponent.h"

class OfferPopup;

/// Shows the offers of the single place beside it in a popup.
class OfferPopupManager : public Component, public Corvalen::PromoSystem::IPromotionComponentManager {
public:
    bool ShowDisplay(SceneObject& display) override;
    void RemoveDisplay() override;

protected:
    virtual OfferPopup& Popup() const = 0;

private:
    Ref<OfferPopup> shown;
};

/// Over the home page. What the player has just got stays on top.
class GolfSingleDisplayManager final : public OfferPopupManager {
public:
    static bool IsOnlyPrizePopUpActive();
    bool ShowDisplay(SceneObject& display) override;

private:
    OfferPopup& Popup() const override;
};

class GolfShopPromoSingleDisplayManager final : public OfferPopupManager {
    OfferPopup& Popup() const override;
};
