#include "promotions/displays/CustomCyclicTable.h"

#include "engine/objects/TypeInfo.h"
#include "menu/doors/Shop.h"

using namespace Corvalen::PromoSystem;

REGISTER(CustomCyclicTable, CyclicTable) {}

CustomCyclicTable* CustomCyclicTable::Instance() {
    return instance && instance->IsActiveAndEnabled() ? instance.Get() : nullptr;
}

void CustomCyclicTable::OnWake() {
    instance = this;
}

void CustomCyclicTable::OnOfferIsReady(Offer& offer, std::vector<Ref<Offer>> next) {
    const bool isFirst = GetNumOffers() == 0;
    CyclicTable::OnOfferIsReady(offer, std::move(next));
    IShop* shop = RoomAbove<IShop>();
    if (isFirst && shop && !IsOpen()) shop->RefreshItems();  // there was no place for offers
}
