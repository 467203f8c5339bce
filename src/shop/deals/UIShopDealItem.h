#pragma once

#include "customization/screens/UIClubItem.h"
#include "menu/UICurrencyIconConfig.h"
#include "shop/deals/PriceLadder.h"

/// The cards of a club that are for sale, as a tile: one of the club deals, or the main deal of the day.
class UIShopDealItem final : public Component {
public:
    Ref<UIClubItem> clubItem;
    Ref<UICurrencyIconConfig> price;
    Ref<SceneObject> SoldOutPanel, costContainer, particles;

    /// A tap on it, unless nothing is left.
    Event<> Tapped;

    void SetupDeal(int clubId, const PriceLadder& ladder);
    /// The deals are over, or about to be.
    void SetNotBuyable(bool animated);
    void Signal_OnBuyRelease() { Tapped.Raise(); }

private:
    void UpdateBuyableGfx(bool buyable);
};
