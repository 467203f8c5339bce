#include "shop/dailydeals/UIDailyDealsOfferItem.h"

#include "config/player/ProductIdsMapper.h"
#include "shop/dailydeals/OfferTexts.h"
#include "shop/deals/DealCardMotion.h"
#include "shop/deals/UIShopDealDescriptionPopup.h"
#include "shop/screen/UIShopBoxInfoPopup.h"
#include "ui/screens/UIManager.h"

REGISTER(UIDailyDealsOfferItem) {
    FIELDS(tfTitle, tfDescription, tfFormerPrice, items, plus, discount, SoldOutPanel, costContainer, particles, price);
    METHODS(Signal_OnBuyRelease);
}

void UIDailyDealsOfferItem::SetupDeal(const DailyOffer& offer) {
    dealID = offer.offerID;
    tfTitle->SetText(OfferTexts::Title(offer));
    if (tfDescription) tfDescription->SetText(OfferTexts::Description(offer));
    for (size_t i = 0; i < items.size(); i++) {
        const bool isThere = i < offer.items.size();
        items[i]->Object().SetActive(isThere);
        if (isThere) items[i]->Setup(BoxItem::Announce(offer.items[i].productId, offer.items[i].productQuantity));
    }
    if (plus) plus->SetActive(offer.items.size() > 1);
    price->SetupAndActivate(offer.price.GetPrice(), offer.price.GetCurrency());
    const bool isForBall = ProductIdsMapper::ProductIsForBall(offer.items.front().productId);
    discount->SetActive(!isForBall && offer.price.GetDiscount() > offer.price.GetPrice());
    tfFormerPrice->SetText(Numbers::Grouped(offer.price.GetDiscount()));
    UpdateBuyableGfx(offer.price.GetCanBeBought());
}

void UIDailyDealsOfferItem::UpdateBuyableGfx(bool buyable) {
    SoldOutPanel->SetActive(!buyable);
    costContainer->SetActive(buyable);
    particles->SetActive(buyable);
    if (!buyable) discount->SetActive(false);
    Get<CanvasGroup>()->interactable = buyable;
}

void UIDailyDealsOfferItem::SetNotBuyable(bool animated) {
    if (animated && !SoldOutPanel->IsActiveSelf()) Get<DealCardMotion>()->Expire();
    UpdateBuyableGfx(false);
}

void UIDailyDealsOfferItem::Signal_OnBuyRelease() {
    const DailyOffer* offer = GolfDailyDealsManager::Instance()->GetCurrentOfferById(dealID);
    if (!offer) return;
    const int first = offer->items.front().productId;
    if (offer->items.size() > 1 || !ProductIdsMapper::ProductIsBag(first)) return UIShopDealDescriptionPopup::ShowDailyOffer(dealID);
    ProductData box;
    box.ProductId = first;
    box.PurchasePrice = offer->price.GetPrice();
    box.PurchaseCurrency = offer->price.GetCurrency();
    UIManager::Instance->Get<UIShopBoxInfoPopup>()->Setup(box, dealID);
    UIManager::Instance->Show<UIShopBoxInfoPopup>();
}
