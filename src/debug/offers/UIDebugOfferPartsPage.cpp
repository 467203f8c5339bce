#include "debug/offers/UIDebugOfferPartsPage.h"

#include "engine/objects/Layout.h"
#include "promotions/displays/PurchaseCompleteManager.h"
#include "promotions/displays/UIPromoBadgeShop.h"

REGISTER(UIDebugOfferPartsPage, UIDebugPage) {}

void UIDebugOfferPartsPage::Write() {
    Choice("Product", {"promo_welcome", "promo_weekend", "gems_3", "bag_vip"}, product,
           [this](const std::string& chosen) { product = chosen; });
    Buttons({{"What a purchase brought", [this] { ShowPurchase(); }}, {"A shop", [this] { Layout::Create("sampleShop", &Object()); }}});
    Heading("An offer in the shop");
    UIPromoBadgeShop& badge = *Piece("sampleShopBadge").GetInChildren<UIPromoBadgeShop>();
    badge.SetupLanguageContents();
    badge.SetupPrices(product);
    badge.SetupTimer(90.5);
    badge.SetupButtonAction([this] { ShowPurchase(); });
    Heading("A badge in place of a button");
    Piece("sampleBadge");
    Heading("Bought one after the other");
    Piece("sampleConsecutive");
    Heading("By the player's level, from a pack");
    Piece("samplePlayerValues");
}

void UIDebugOfferPartsPage::ShowPurchase() {
    PurchaseCompleteManager::InstantiatePurchaseComplete(product, "samplePurchaseComplete", &Object());
}
