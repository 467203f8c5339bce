#include "shop/screen/UIShopCurrencyItem.h"

#include "config/player/ProductIdsMapper.h"
#include "engine/data/Numbers.h"
#include "menu/CollectCurrency.h"
#include "menu/doors/Purchases.h"
#include "ui/GameSounds.h"

REGISTER(UIShopCurrencyItem, UIShopPurchaseItem) {
    FIELDS(OfferGo, PrevPriceGo, particles, TfOfferPerc, TfTitle, TfPrevPrice, TfTotal, PrizeIconGo, back, price, button, cardBg, boughtFx);
    METHODS(Signal_OnClick);
}

void UIShopCurrencyItem::OnEnable() {
    if (IPurchases* purchases = RoomAbove<IPurchases>()) purchases->OffersChanged.WhileActive(this, &UIShopCurrencyItem::ShowPrice);
}
void UIShopCurrencyItem::Setup(const ProductData& purchase) {
    currentData = purchase;
    TfTitle->SetKey(purchase.ID);
    for (SceneObject* effect : particles->Children()) effect->SetActive(effect->name == purchase.PurchaseUIParticles);
    ShowLook();
    PrizeIconGo->SetSpriteNamed(purchase.PurchaseImage);
    TfTotal->SetText(Numbers::Grouped(purchase.Amount));

    const bool hasBonus = purchase.FreePercentage >= 1;
    OfferGo->SetActive(hasBonus);
    PrevPriceGo->SetActive(hasBonus);
    if (hasBonus) {
        TfOfferPerc->SetText("+" + std::to_string(purchase.FreePercentage) + "%");
        TfPrevPrice->SetText(Numbers::Grouped(purchase.PreviousAmount));
    }
    ShowPrice();
}

void UIShopCurrencyItem::ShowLook() {
    struct Look {
        const char* card;
        Color back;
    };
    const bool isGems = ProductIdsMapper::ProductIsHardCurrency(currentData.ProductId);
    const bool isCoins = ProductIdsMapper::ProductIsSoftCurrency(currentData.ProductId);
    const Look look = isGems    ? Look{"card_purple", {0.88f, 0.78f, 1, 1}}
                      : isCoins ? Look{"card_yellow", {1, 0.91f, 0.6f, 1}}
                                : Look{"card_green", {0.78f, 0.93f, 0.67f, 1}};
    cardBg->SetSpriteNamed(look.card);
    back->SetColor(look.back);
}

void UIShopCurrencyItem::ShowPrice() {
    if (currentData.PurchaseType != "inapp_purchase") {
        button->SetInteractable(true);
        return price->SetupAndActivate(currentData.PurchasePrice, currentData.PurchaseCurrency);
    }
    const IPurchases* purchases = RoomAbove<IPurchases>();
    const std::optional<IPurchases::Offer> offer = purchases ? purchases->Find(currentData.ID) : std::nullopt;
    button->SetInteractable(offer.has_value());
    price->SetupAndActivate(offer ? offer->price : "-", false, "");
}

void UIShopCurrencyItem::Signal_OnClick() {
    RoomAbove<IPurchases>()->Checkout(currentData.ID, [self = Ref<UIShopCurrencyItem>(this)](Prizes& goods) {
        if (self) self->OnBought(goods);
    });
}

void UIShopCurrencyItem::OnBought(Prizes& goods) {
    boughtFx->SetActive(false);  // its clip plays when it comes anew
    boughtFx->SetActive(true);
    if (ProductIdsMapper::ProductIsLuckyShot(currentData.ProductId)) GameSounds::Play("reward_coins_increase_single");
    for (const auto& prize : goods) CollectCurrency(prize->earning, PrizeIconGo->Object().Position());
}
