#include "promotions/offers/DefaultDisplays.h"

#include "engine/objects/TypeInfo.h"

using namespace Corvalen::PromoSystem;

REGISTER(DefaultSingleDisplayManager) {
    FIELDS(displayPlaceholderTransform);
}
REGISTER(MultipleDisplayComponent, PromotionComponent) {}

namespace Corvalen::PromoSystem {

bool DefaultSingleDisplayManager::ShowDisplay(SceneObject& display) {
    displayHolder = &display;
    display.SetParent(displayPlaceholderTransform.Get(), Keep::Local);
    display.SetActive(true);
    return true;
}

void DefaultSingleDisplayManager::RemoveDisplay() {
    if (const Ref<SceneObject> old = std::exchange(displayHolder, nullptr)) old->Destroy();
}

// All at once

void MultipleDisplayComponent::OnFrame() {
    auto* manager = Get<IPromotionComponentManager>();
    if (!manager || displays.size() == offers.All().size() || !MayShow()) return;
    for (const Ref<Offer>& offer : std::vector(offers.All())) {
        SceneObject* display = displays.contains(offer->Name()) ? nullptr : InstantiateTemplate(*offer);
        if (!display) continue;
        if (!manager->ShowDisplay(*display)) return display->Destroy();
        displays[offer->Name()] = display;
        ReportShown(*offer);
    }
}

void MultipleDisplayComponent::OnOfferDeactivated(Offer& offer) {
    const auto display = displays.find(offer.Name());
    if (display != displays.end()) {
        if (display->second) display->second->Destroy();
        displays.erase(display);
    }
    offers.Remove(offer);
}

void MultipleDisplayComponent::CloseDisplay() {
    for (const auto& [offer, display] : std::exchange(displays, {}))
        if (display) display->Destroy();
}

void MultipleDisplayComponent::OnSystemGone() {
    CloseDisplay();
    PromotionComponent::OnSystemGone();
}

}  // namespace Corvalen::PromoSystem
