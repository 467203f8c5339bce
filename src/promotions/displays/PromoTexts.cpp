#include "promotions/displays/PromoTexts.h"

#include "core/text/Translation.h"
#include "core/text/UIUtils.h"
#include "engine/objects/TypeInfo.h"
#include "promotions/displays/UIPromoGfx.h"

REGISTER(ProductTextComponent) {
    Field("productId", &ProductTextComponent::productId);
    Field("transactionId", &ProductTextComponent::transactionId);
    Field("originalString", &ProductTextComponent::originalString);
    Field("localizeString", &ProductTextComponent::localizeString);
    Field("operation", &ProductTextComponent::operation);
    Method("SetProductId", &ProductTextComponent::SetProductId);
    Method("SetTransactionId", &ProductTextComponent::SetTransactionId);
}
REGISTER(LocalizedTextComponent) {
    Field("baseTag", &LocalizedTextComponent::baseTag);
    Method("SetBaseTag", &LocalizedTextComponent::SetBaseTag);
}
REGISTER(PromoTimer) {
    Field("originalString", &PromoTimer::originalString);
    Field("numberOfDateComponents", &PromoTimer::numberOfDateComponents);
    Field("frame", &PromoTimer::frame);
}

/// The pattern with the value in it; the value alone without one, and nothing without a value.
static std::string Fill(const std::string& pattern, const std::string& value) {
    if (pattern.empty() || value.empty()) return value;
    const size_t mark = pattern.find('$');
    return mark == std::string::npos ? pattern : pattern.substr(0, mark) + value + pattern.substr(mark + 1);
}

void ProductTextComponent::ReloadComponent() {
    const UIPromoGfx* offer = transactionId.empty() ? GetInParents<UIPromoGfx>(true) : nullptr;
    const std::string value = GolfProductInfo::Get(operation, offer ? offer->transactionId : transactionId, productId);
    Object().SetActive(!value.empty());
    Get<Text>()->SetText(Fill(localizeString ? Translation::Text(originalString) : originalString, value));
}

void PromoTimer::OnFrame() {
    const bool hasEnd = offer && offer->HasEnd();
    const int64_t left = hasEnd ? offer->GetRemainingActiveTime() : 0;
    if (std::exchange(shown, left) == left) return;
    if (frame) frame->SetActive(hasEnd);
    Get<Text>()->SetText(hasEnd ? Fill(originalString.empty() ? "" : Translation::Text(originalString), UIUtils::SecondsToTimeStringFull(static_cast<double>(left), numberOfDateComponents)) : "");
}
