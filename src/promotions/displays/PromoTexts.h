#pragma once

#include <string>

#include "engine/canvas/Text.h"
#include "engine/objects/Component.h"
#include "promotions/displays/GolfProductInfoDelegate.h"
#include "promotions/offers/PromoSetComponent.h"
#include "promotions/offers/PromotionComponent.h"

// Texts in the layouts of offers, which fill themselves. Each stands beside a text:
//
//     <text name="price"><ProductTextComponent operation="GetPrice" transactionId="promo_welcome"/></text>

/// What a part of a layout speaks of: the row that it names, or what the offer around it sells.
std::string TransactionOf(const std::string& named, const Component& part);

/// Of a product: its price, how many there are of it. A pattern may stand around it: "Only $!"
class ProductTextComponent final : public Component, public Corvalen::PromoSystem::IReloadableComponent {
public:
    std::string productId, transactionId;
    std::string originalString;
    bool localizeString = false;  // the pattern is a key
    Ref<SceneObject> frame;       // goes with it; the text itself when there is none
    GolfProductInfoDelegate::ProductInfoOperation operation = GolfProductInfoDelegate::ProductInfoOperation::None;

    void SetProductId(const std::string& value) { productId = value; }
    void SetTransactionId(const std::string& value) { transactionId = value; }
    void ReloadComponent() override;
    void OnEnable() override { ReloadComponent(); }
};

/// The picture beside a price: a coin or a gem; none for money.
class SoftPurchasePriceComponent final : public Component, public Corvalen::PromoSystem::IReloadableComponent {
public:
    std::string productId;  // a row of the sheet "purchasesList"; empty for what the offer sells

    void SetProductId(const std::string& value) { productId = value; }
    void ReloadComponent() override;
    void OnEnable() override { ReloadComponent(); }
};

/// A translated text that sets may change.
class LocalizedTextComponent final : public Component, public Corvalen::PromoSystem::IReloadableComponent {
public:
    std::string baseTag;

    void SetBaseTag(const std::string& tag) { baseTag = tag; }
    void ReloadComponent() override;
    void OnEnable() override { ReloadComponent(); }
};

/// Time until the offer ends. Without an end there is nothing to see.
class PromoTimer final : public Component, public Corvalen::PromoSystem::IOfferDependent {
public:
    std::string originalString;  // a key with "$" where the time goes; empty for the time alone
    int numberOfDateComponents = 3;
    Ref<SceneObject> frame;  // goes with it

    void SetOffer(Corvalen::PromoSystem::Offer& newOffer) override { offer = &newOffer; }
    void OnEnable() override { shown = -1, OnFrame(); }
    void OnFrame() override;

private:
    Ref<Corvalen::PromoSystem::Offer> offer;
    int64_t shown = -1;  // seconds
};
