#pragma once

#include "config/player/BoxItem.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/ImageView.h"
#include "menu/UICurrencyIconConfig.h"
#include "shop/screen/UIShopPurchaseItem.h"

/// A pack of gems, coins or golden shots. What it brings flies into the header from here.
class UIShopCurrencyItem final : public UIShopPurchaseItem {
public:
    Ref<SceneObject> OfferGo, PrevPriceGo, particles;  // `particles` has one child for each effect that the sheet names
    Ref<Text> TfOfferPerc, TfTitle, TfPrevPrice, TfTotal;
    Ref<ImageView> PrizeIconGo, cardBg, back;
    Ref<UICurrencyIconConfig> price;
    Ref<Button> button;
    Ref<SceneObject> boughtFx;

    void Setup(const ProductData& purchase) override;
    void Signal_OnClick();
    void OnEnable() override;

private:
    void ShowLook();
    void ShowPrice();
    void OnBought(Prizes& goods);
};
