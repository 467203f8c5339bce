#include "promotions/displays/UIPromoBadgeShop.h"

#include <cmath>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"
#include "promotions/displays/GolfProductInfoDelegate.h"
#include "promotions/displays/LanguageContents.h"

REGISTER(PriceStruct) {
    FIELDS(tfPrice, tfPrevPrice, tfDiscount);
}
REGISTER(UIPromoBadgeShop, PromoShopBadgeController) {
    FIELDS(Prices, languageContents, btBadge, btGetNow, tfTimerLabel, tfTimer);
    METHODS(Signal_OnButtonClick);
}

void UIPromoBadgeShop::SetupLanguageContents() {
    LanguageContents::Show(languageContents);
}

void UIPromoBadgeShop::SetupPrices(const std::string& productId) {
    const ProductData* product = ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(productId);
    const int discount = product ? product->FreePercentage : 0;
    for (const PriceStruct& price : Prices) {
        if (price.tfPrice) price.tfPrice->SetText(GolfProductInfoDelegate::GetPrice(productId));
        if (price.tfPrevPrice) {
            price.tfPrevPrice->Object().SetActive(discount >= 1);
            price.tfPrevPrice->SetText(GolfProductInfoDelegate::GetUndiscountedPrice(productId));
        }
        if (price.tfDiscount) price.tfDiscount->SetText(Translation::Text("percentage_off", {{"$", std::to_string(discount)}}));
    }
}

// Time

void UIPromoBadgeShop::SetupTimer(double remainingTime) {
    timerIsVisible = remainingTime > 0 && remainingTime < INT32_MAX;
    endsAt = NativeTime::Now() + remainingTime;
    shownTime = -1;
    for (const Ref<Text>& text : {tfTimerLabel, tfTimer})
        if (text) text->Object().SetActive(timerIsVisible);
    if (tfTimerLabel) tfTimerLabel->SetText(Translation::Text("promo_timeleft"));
    if (tfTimer) tfTimer->SetText("");
}

void UIPromoBadgeShop::OnFrame() {
    if (!timerIsVisible || !tfTimer) return;
    const double left = std::floor(endsAt - NativeTime::Now());
    if (std::exchange(shownTime, left) == left) return;
    timerIsVisible = left >= 0;
    tfTimer->SetText(timerIsVisible ? UIUtils::GetTimeString(left) : "");
    if (tfTimerLabel && !timerIsVisible) tfTimerLabel->SetText("");
}

// Buttons

void UIPromoBadgeShop::SetButtonUnlockedState(bool on) {
    for (const Ref<Button>& button : {btBadge, btGetNow})
        if (button) button->SetInteractable(on);
    PromoShopBadgeController::SetButtonUnlockedState(on);
}

void UIPromoBadgeShop::Signal_OnButtonClick() {
    if (buttonAction) buttonAction();
}
