#include "promotions/offers/SingleDisplayComponent.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"
#include "promotions/offers/PromoManager.h"

using namespace Corvalen::PromoSystem;

REGISTER(SingleDisplayComponent, PromotionComponent) {}

namespace Corvalen::PromoSystem {

bool SingleDisplayComponent::TryToShow() {
    if (IsShowingDisplay()) return true;
    if ((offers.IsEmpty() && !wanted) || !MayShow()) return false;
    Offer* offer = GetNextOffer();
    auto* manager = Get<IPromotionComponentManager>();
    SceneObject* display = offer && manager ? InstantiateTemplate(*offer) : nullptr;
    if (!display) return false;
    if (!manager->ShowDisplay(*display)) {
        display->Destroy();
        return false;
    }
    offers.SetCurrent(offer);
    wanted = nullptr;
    currentDisplayObject = display;
    displayGenerationType = offer->Config->isAuto ? DisplayGenerationType::Auto : DisplayGenerationType::Manual;
    ReportShown(*offer);
    return true;
}

Offer* SingleDisplayComponent::GetNextOffer() const {
    return wanted && wanted->IsOfferActive() && wanted->IsReady() ? wanted.Get() : NextAutoDisplay();
}

bool SingleDisplayComponent::ShowOffer(Offer& offer) {
    wanted = &offer;
    return true;
}

void SingleDisplayComponent::OnOfferDeactivated(Offer& offer) {
    if (CurrentOffer() == &offer) CloseDisplay();
    offers.Remove(offer);
}

void SingleDisplayComponent::CloseDisplay() {
    if (!IsShowingDisplay()) return;
    const Ref<Offer> offer = CurrentOffer();
    Remove();
    SaveCyclingState();
    if (offer) MarkAsShown(*offer);
    if (offer) offer->ActivatePopUpTriggerAndDeactivateDismissTrigger();
    LetGo();
}

/// First of all it is gone for this place: whoever hears of it may call again.
void SingleDisplayComponent::Remove() {
    currentDisplayObject = nullptr;
    offers.SetCurrent(nullptr);
    if (auto* manager = Get<IPromotionComponentManager>()) manager->RemoveDisplay();
}

void SingleDisplayComponent::OnSystemGone() {
    if (IsShowingDisplay()) Remove();
    PromotionComponent::OnSystemGone();
}

void SingleDisplayComponent::OnDisable() {
    PromotionComponent::OnDisable();
    SaveCyclingState();
}

}  // namespace Corvalen::PromoSystem
