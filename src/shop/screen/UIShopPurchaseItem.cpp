#include "shop/screen/UIShopPurchaseItem.h"

REGISTER(UIShopPurchaseItem) {}
REGISTER(UIShopDefaultItem, UIShopPurchaseItem) {
    FIELDS(tfProductName, tfProductPrice);
}

void UIShopDefaultItem::Setup(const ProductData& purchase) {
    currentData = purchase;
    tfProductName->SetText(purchase.ID);
    tfProductPrice->SetText(std::to_string(purchase.PurchasePrice));
}
