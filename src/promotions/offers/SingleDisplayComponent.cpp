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
    Offer* offer = Next();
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
    ReportShown(*offer);
    return true;
}

Offer* SingleDisplayComponent::Next() const {
    const LayoutDelegate& game = *PromoManager::Instance()->delegates.layout;
    const auto isDue = [&](Offer* offer) {
        return offer && offer->IsOfferActive() && offer->IsAutoDisplay(displayType) && game.CanBeBought(*offer->Config) &&
               (offer->Config->offerType == OfferType::Triggered || IsCooledDown());
    };
    if (wanted && wanted->IsOfferActive() && wanted->IsReady()) return wanted.Get();
    const auto& all = offers.All();
    const auto next = std::ranges::find_if(all, [&](const Ref<Offer>& offer) { return isDue(offer.Get()); });
    return next == all.end() ? nullptr : next->Get();
}

bool SingleDisplayComponent::ShowOffer(Offer& offer) {
    wanted = &offer;
    displayGenerationType = DisplayGenerationType::Manual;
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
    displayGenerationType = DisplayGenerationType::Auto;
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
