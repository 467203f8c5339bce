#include "promotions/prize/PomDisplayComponent.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"
#include "menu/doors/Shop.h"
#include "promotions/offers/PromoManager.h"

using Corvalen::PromoSystem::PromoManager;
using Corvalen::PromoSystem::PromotionComponent;

REGISTER(PomDisplayComponent, PromotionComponent) {}

PomDisplayComponent* PomDisplayComponent::Instance() {
    return instance && instance->IsActiveAndEnabled() ? instance.Get() : nullptr;
}

PomDisplayComponent::Offer* PomDisplayComponent::GetOffer(const std::string& promoId) const {
    const auto& all = offers.All();
    const auto found = std::ranges::find_if(all, [&](const Ref<Offer>& offer) { return offer && offer->Name() == promoId; });
    return found == all.end() ? nullptr : found->Get();
}

bool PomDisplayComponent::HasBundle(const Orv_Pom::PomPromotion& promo) const {
    const Offer* offer = GetOffer(promo.promoId);
    if (!offer) return false;
    const SceneObject* layout = PromoManager::Instance()->delegates.delivery->LoadLayoutForOffer(offer->GetDisplay(displayType)->Config);
    const auto* bundle = layout ? layout->Get<POMBundleContainer>() : nullptr;
    const bool fits = bundle && bundle->Fits(promo.items.size());
    if (!fits) Log::Warning("the layout of {} doesn't fit its products", promo.promoId);
    return fits;
}

POMBundleContainer& PomDisplayComponent::TakeBundle(const Orv_Pom::PomPromotion& promo) {
    Offer* offer = GetOffer(promo.promoId);
    offers.SetCurrent(offer);
    currentDisplayObject = InstantiateTemplate(*offer);
    ReportShown(*offer);
    return *currentDisplayObject->Get<POMBundleContainer>();
}

/// The shop has been built without it.
void PomDisplayComponent::OnOfferIsReady(Offer&, std::vector<Ref<Offer>> next) {
    offers.Replace(std::move(next));
    if (IShop* shop = RoomAbove<IShop>(); shop && !IsShowingDisplay()) shop->RefreshItems();
}

void PomDisplayComponent::CloseDisplay() {
    const Ref<Offer> seen = IsShowingDisplay() ? CurrentOffer() : nullptr;
    currentDisplayObject = nullptr;
    offers.SetCurrent(nullptr);
    if (seen) MarkAsShown(*seen);
    LetGo();
}
