#pragma once

#include "engine/canvas/ImageView.h"
#include "menu/UICurrencyIconConfig.h"
#include "shop/screen/UIShopPurchaseItem.h"

/// A box of the shop. One that the player owns already opens at once.
class UIShopBoxItem final : public UIShopPurchaseItem {
public:
    Ref<SceneObject> QuantityPanel, costContainer, openContainer;
    Ref<Text> tfQuantity, tfProductName, tfOpen;
    Ref<UICurrencyIconConfig> price;
    Ref<ImageView> productIcon, cardBg, back;

    void Setup(const ProductData& purchase) override;
    void Signal_OnBagRelease();

private:
    bool userOwnsThisBag = false;
};
