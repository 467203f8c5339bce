#include "shop/screen/UIShopPurchaseItem.h"

REGISTER(UIShopPurchaseItem) {}
REGISTER(UIShopDefaultItem, UIShopPurchaseItem) {
    Field("tfProductName", &UIShopDefaultItem::tfProductName);
    Field("tfProductPrice", &UIShopDefaultItem::tfProductPrice);
}

void UIShopDefaultItem::Setup(const ProductData& purchase) {
    currentData = purchase;
    tfProductName->SetText(purchase.ID);
    tfProductPrice->SetText(std::to_string(purchase.PurchasePrice));
}
