#include "promotions/offers/PromotionComponent.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"
#include "promotions/offers/PromoManager.h"

using namespace Corvalen::PromoSystem;

REGISTER(PromotionComponent) {
    Field("displayType", &PromotionComponent::displayType);
}

namespace Corvalen::PromoSystem {

int OfferList::CurrentIndex() const {
    const auto found = current ? std::ranges::find(offers, current) : offers.end();
    return found == offers.end() ? -1 : static_cast<int>(found - offers.begin());
}

void OfferList::Replace(std::vector<Ref<Offer>> next) {
    offers = std::move(next);
    if (CurrentIndex() < 0) current = nullptr;
}

void OfferList::Remove(const Offer& offer) {
    std::erase(offers, &offer);
    if (current == &offer) current = nullptr;
}

Offer* OfferList::After(int steps) const {
    if (offers.empty()) return nullptr;
    const int count = Count(), from = CurrentIndex();
    return offers[static_cast<size_t>(from < 0 ? 0 : ((from + steps) % count + count) % count)].Get();
}

void PromotionComponent::OnEnable() {
    PromoManager::RegisterDisplayComponent(*this);
}
void PromotionComponent::OnDisable() {
    PromoManager::UnregisterDisplayComponent(*this);
    CloseDisplay();
    OnSystemGone();
}
void PromotionComponent::OnSystemGone() {
    offers = {};
}

bool PromotionComponent::OfferMeetsRequirementsToShow(Offer& offer) {
    return offer.GetDisplay(displayType) != nullptr;
}

void PromotionComponent::MarkAsShown(Offer& offer) {
    if (PromotionDisplay* display = offer.GetDisplay(displayType)) display->Shown = true;
    offer.SendGotDismissedEvents(displayType);
}

}  // namespace Corvalen::PromoSystem
