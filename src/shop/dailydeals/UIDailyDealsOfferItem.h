#pragma once

#include <vector>

#include "menu/UICurrencyIconConfig.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"

/// A daily offer as a card, with what is in it. A tap opens it.
class UIDailyDealsOfferItem final : public Component {
public:
    Ref<Text> tfTitle, tfDescription, tfFormerPrice;
    std::vector<Ref<UIPrizeItem>> items;
    Ref<SceneObject> plus, discount, SoldOutPanel, costContainer, particles;
    Ref<UICurrencyIconConfig> price;

    const std::string& DealId() const { return dealID; }
    void SetupDeal(const DailyOffer& offer);
    /// The deals are over, or about to be.
    void SetNotBuyable(bool animated);
    void Signal_OnBuyRelease();

private:
    void UpdateBuyableGfx(bool buyable);

    std::string dealID;
};
