#pragma once

#include "config/handlers/ProductsDataHandler.h"
#include "engine/canvas/ImageView.h"
#include "menu/UICurrencyIconConfig.h"
#include "rewards/boxes/BoxInfo.h"
#include "ui/screens/UIObject.h"

/// What is in a box, before it's bought.
class UIShopBoxInfoPopup final : public UIPopup {
public:
    Ref<UIBoxCardsInfoItem> premiumCards, vipCards;
    Ref<Text> tfTitle, tfDescr, tfCards;
    Ref<UICurrencyIconConfig> price;
    Ref<ImageView> imgProductIcon;
    Ref<SceneObject> commonEffects, rareEffects, vipEffects;

    /// Before it's shown: a row of the shop, or a box of the day's offers with its price now.
    void Setup(const ProductData& data, const std::string& dailyOffer = {});

    void Signal_OnBuyRelease();
    void Signal_OnCloseRelease();

    void InvokeShowStart() override;
    void InvokeHideEnd() override;

private:
    void HideIfDealsChanged();
    void TakeConfiguration();
    void Close();

    ProductData currentProduct;
    std::string DailyDealOffer;  // empty for a plain box
    bool sendOpenRequest = false;
};
