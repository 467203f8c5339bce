#include "shop/deals/UIShopDealItem.h"

#include "customization/clubs/ClubsManager.h"
#include "shop/deals/DealCardMotion.h"

REGISTER(UIShopDealItem) {
    FIELDS(clubItem, price, SoldOutPanel, costContainer, particles);
    METHODS(Signal_OnBuyRelease);
}

void UIShopDealItem::SetupDeal(int clubId, const PriceLadder& ladder) {
    const Club& shown = *ClubsManager::Instance()->GetClub(clubId);
    clubItem->SetupForDeal(shown);
    particles->SetActive(shown.Config->Rarity == CustomizationItemRarity::vip);
    price->SetupAndActivate(ladder.GetPrice(), ladder.GetCurrency());
    UpdateBuyableGfx(ladder.GetCanBeBought() && shown.Level < shown.MaxLevel());
}

void UIShopDealItem::UpdateBuyableGfx(bool buyable) {
    SoldOutPanel->SetActive(!buyable);
    costContainer->SetActive(buyable);
    if (!buyable) particles->SetActive(false);
    Get<CanvasGroup>()->interactable = buyable;
}

void UIShopDealItem::SetNotBuyable(bool animated) {
    if (animated && !SoldOutPanel->IsActiveSelf()) Get<DealCardMotion>()->Expire();
    UpdateBuyableGfx(false);
}
