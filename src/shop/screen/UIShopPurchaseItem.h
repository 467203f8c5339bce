#pragma once

#include "config/handlers/ProductsDataHandler.h"
#include "engine/canvas/Text.h"

/// One thing that the shop sells, as a cell of a section. Its layout is named after it, which the sheet "shopSections" refers to.
class UIShopPurchaseItem : public Component {
public:
    ProductData currentData;

    virtual void Setup(const ProductData& purchase) = 0;
};

/// For products without a look of their own.
class UIShopDefaultItem final : public UIShopPurchaseItem {
public:
    Ref<Text> tfProductName, tfProductPrice;

    void Setup(const ProductData& purchase) override;
};
