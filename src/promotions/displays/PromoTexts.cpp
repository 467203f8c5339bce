#include "promotions/displays/PromoTexts.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "core/text/Translation.h"
#include "engine/canvas/ImageView.h"
#include "engine/objects/TypeInfo.h"
#include "promotions/displays/UIPromoGfx.h"
#include "promotions/offers/Beside.h"
#include "promotions/offers/PromoManager.h"

using Corvalen::PromoSystem::Beside;
using Corvalen::PromoSystem::PromoManager;

REGISTER(ProductTextComponent) {
    FIELDS(productId, transactionId, originalString, localizeString, frame, operation);
    METHODS(SetProductId, SetTransactionId);
}
REGISTER(SoftPurchasePriceComponent) {
    FIELDS(productId);
    METHODS(SetProductId);
}
REGISTER(LocalizedTextComponent) {
    FIELDS(baseTag);
    METHODS(SetBaseTag);
}
REGISTER(PromoTimer) {
    FIELDS(originalString, numberOfDateComponents, frame);
}

/// The pattern with the value in it; the value alone without one, and nothing without a value.
static std::string Fill(const std::string& pattern, const std::string& value) {
    if (pattern.empty() || value.empty()) return value;
    const size_t mark = pattern.find('$');
    return mark == std::string::npos ? pattern : pattern.substr(0, mark) + value + pattern.substr(mark + 1);
}

std::string TransactionOf(const std::string& named, const Component& part) {
    const UIPromoGfx* offer = named.empty() ? part.GetInParents<UIPromoGfx>(true) : nullptr;
    return offer ? offer->transactionId : named;
}

void ProductTextComponent::ReloadComponent() {
    const std::string value = GolfProductInfoDelegate::Get(operation, TransactionOf(transactionId, *this), productId);
    (frame ? *frame : Object()).SetActive(!value.empty());
    Beside<Text>(*this).SetText(Fill(localizeString ? Translation::Text(originalString) : originalString, value));
}

void SoftPurchasePriceComponent::ReloadComponent() {
    const ProductData* product = ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(TransactionOf(productId, *this));
    const bool isSoft = product && product->PurchaseType != "inapp_purchase";
    Object().SetActive(isSoft);
    if (isSoft) Beside<ImageView>(*this).SetSpriteNamed(product->CurrencyType() == CostData::HardCurrency ? "icon_gem" : "icon_coin");
}

void LocalizedTextComponent::ReloadComponent() {
    Beside<Text>(*this).SetKey(baseTag);
}

void PromoTimer::OnFrame() {
    const bool hasEnd = offer && offer->HasEnd();
    const int64_t left = hasEnd ? offer->GetRemainingActiveTime() : 0;
    if (std::exchange(shown, left) == left) return;
    if (frame) frame->SetActive(hasEnd);
    Beside<Text>(*this).SetText(hasEnd ? Fill(originalString.empty() ? "" : Translation::Text(originalString),
                                              PromoManager::Instance()->delegates.timer->GetTimeLeftString(left, numberOfDateComponents))
                                       : "");
}
