#include "shop/screen/UIShopBoxInfoPopup.h"

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "core/scene/DatabaseHandler.h"
#include "rewards/BoxData.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"
#include "shop/screen/UIShopPopup.h"
#include "ui/popups/ShopParticles.h"
#include "ui/screens/UIManager.h"
#include "ui/states/AppStateManager.h"

REGISTER(UIShopBoxInfoPopup, UIPopup) {
    FIELDS(premiumCards, vipCards, tfTitle, tfDescr, tfCards, price, imgProductIcon, commonEffects, rareEffects, vipEffects);
    METHODS(Signal_OnBuyRelease, Signal_OnCloseRelease);
}

void UIShopBoxInfoPopup::Setup(const ProductData& data, const std::string& dailyOffer) {
    currentProduct = data;
    DailyDealOffer = dailyOffer;
}

void UIShopBoxInfoPopup::InvokeShowStart() {
    UIPopup::InvokeShowStart();
    AppStateManager::ChangeMinor("ShopBoxInfoPopup");
    sendOpenRequest = false;
    ShopParticles::Stop();
    const BoxConfig* box = ConfigurationHandlers::Current().BoxesConfigs->GetBoxConfig(currentProduct.ProductId);
    if (!box) return Close();
    if (GolfDailyDealsManager* deals = GolfDailyDealsManager::Instance(); deals && !DailyDealOffer.empty()) {
        deals->OnDealsChanged.WhileActive(this, &UIShopBoxInfoPopup::HideIfDealsChanged);
        deals->OnDealsAreEnding.WhileActive(this, &UIShopBoxInfoPopup::Close);
    }
    if (ConfigurationManager* configuration = ConfigurationManager::Instance())
        configuration->ConfigurationFileProcessed.WhileActive(this, &UIShopBoxInfoPopup::TakeConfiguration);

    const std::string category(Name(box->Category));
    tfTitle->SetKey("shop_" + category + "_box");
    tfDescr->SetKey("bag_shop_desc_" + category);
    tfCards->SetText("x" + std::to_string(box->ItemsNumber));
    if (const BoxData* look = DatabaseHandler::GetDatabaseOfType<BoxDatabase>().Get(category)) imgProductIcon->SetSprite(look->icon.Get());
    premiumCards->Object().SetActive(box->PremiumCards > 0);
    vipCards->Object().SetActive(box->VipCards > 0);
    if (box->PremiumCards > 0) premiumCards->Setup(*box, false);
    if (box->VipCards > 0) vipCards->Setup(*box, true);
    price->SetupAndActivate(currentProduct.PurchasePrice, currentProduct.PurchaseCurrency);

    using enum BoxCategory;
    commonEffects->SetActive(box->Category == common || box->Category == timedCommon);
    rareEffects->SetActive(box->Category == premium || box->Category == timedPremium);
    vipEffects->SetActive(box->Category == vip || box->Category == timedVip);
}

void UIShopBoxInfoPopup::InvokeHideEnd() {
    ShopParticles::Play();
    AppStateManager::StepBack();
    UIPopup::InvokeHideEnd();
}

void UIShopBoxInfoPopup::Signal_OnBuyRelease() {
    if (IsAnimating() || std::exchange(sendOpenRequest, true)) return;
    Close();
    auto* shop = UIManager::Instance->Get<UIShopPopup>();
    DailyDealOffer.empty() ? shop->OnBoxBought(currentProduct) : shop->OnOfferBoxBought(currentProduct, DailyDealOffer);
}

void UIShopBoxInfoPopup::Signal_OnCloseRelease() {
    if (!IsAnimating()) Close();
}

void UIShopBoxInfoPopup::HideIfDealsChanged() {
    const DailyOffer* offer = GolfDailyDealsManager::Instance()->GetCurrentOfferById(DailyDealOffer);
    const bool isSame =
        offer && offer->items.front().productId == currentProduct.ProductId && offer->price.GetPrice() == currentProduct.PurchasePrice;
    if (!isSame) Close();
}

/// The shop takes the price that it has now. Offers of the day have prices of their own.
void UIShopBoxInfoPopup::TakeConfiguration() {
    if (!DailyDealOffer.empty()) return;
    const ProductData* product = ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(currentProduct.ID);
    if (!product) return Close();
    currentProduct = *product;
    price->SetupAndActivate(currentProduct.PurchasePrice, currentProduct.PurchaseCurrency);
}

void UIShopBoxInfoPopup::Close() {
    UIManager::Instance->Hide(*this);
}
