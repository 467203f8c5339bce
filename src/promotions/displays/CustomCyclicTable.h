#pragma once

#include "promotions/offers/CyclicTable.h"

/// The offers in the shop, which always take turns.
class CustomCyclicTable final : public Corvalen::PromoSystem::CyclicTable {
public:
    CustomCyclicTable() { displayGenerationType = DisplayGenerationType::Cycle; }

    /// Null while no shop is open.
    static CustomCyclicTable* Instance();

    void OnOfferIsReady(Corvalen::PromoSystem::Offer& offer, std::vector<Ref<Corvalen::PromoSystem::Offer>> next) override;

    void OnWake() override;

private:
    static inline Ref<CustomCyclicTable> instance;
};
