#include "promotions/displays/CustomCyclicTable.h"

#include <algorithm>

#include "engine/device/Input.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"
#include "menu/doors/Shop.h"

using namespace Corvalen::PromoSystem;

REGISTER(CustomCyclicTable, PromotionComponent) {
    Field("secondsForOfferCycling", &CustomCyclicTable::secondsForOfferCycling);
}

CustomCyclicTable* CustomCyclicTable::Instance() {
    return instance && instance->IsActiveAndEnabled() ? instance.Get() : nullptr;
}

void CustomCyclicTable::OnWake() {
    instance = this;
}

// Which offers there are

/// One that isn't triggered is seen here once, and after a rest when this place has one.
bool CustomCyclicTable::OfferMeetsRequirementsToShow(Offer& offer) {
    if (offer.Config->offerType == OfferType::Triggered) return offer.GetDisplay(displayType) != nullptr;
    return offer.IsAutoDisplay(displayType) && (!showsAutoDisplays || IsCooledDown());
}

void CustomCyclicTable::OnRegister(std::vector<Ref<Offer>> next) {
    offers.Replace(std::move(next));
    ChooseFirst();
}

void CustomCyclicTable::ChooseFirst() {
    if (CurrentOffer() || offers.IsEmpty()) return;
    const auto& all = offers.All();
    const auto unseen = std::ranges::find_if(all, [&](const Ref<Offer>& offer) { return !offer->GetDisplay(displayType)->Shown; });
    offers.SetCurrent((unseen == all.end() ? all.front() : *unseen).Get());
}

void CustomCyclicTable::OnOfferIsReady(Offer&, std::vector<Ref<Offer>> next) {
    const bool isFirst = offers.IsEmpty();
    offers.Replace(std::move(next));
    ChooseFirst();
    if (manager) manager->RefreshNavigationItems();
    IShop* shop = RoomAbove<IShop>();
    if (isFirst && shop && !manager) shop->RefreshItems();  // there was no place for offers
}

void CustomCyclicTable::OnOfferDeactivated(Offer& offer) {
    if (CurrentOffer() == &offer && IsShowingDisplay()) {
        Offer* next = offers.Count() > 1 ? offers.After(1) : nullptr;
        MarkAsShown(offer);
        Show(next, true);
    }
    offers.Remove(offer);
    if (manager) manager->RefreshNavigationItems();
}

// Pages

void CustomCyclicTable::Open(IPromotionCyclicTableComponentManager& newManager) {
    manager = &newManager;
    currentDisplayObject = nullptr;
    if (Offer* offer = CurrentOffer()) Show(offer, true);
}

void CustomCyclicTable::Show(Offer* offer, bool forward) {
    offers.SetCurrent(offer);
    SceneObject* display = offer ? InstantiateTemplate(*offer) : nullptr;
    currentDisplayObject = display;
    turnAt = display && secondsForOfferCycling > 0 ? RealTime::Now() + secondsForOfferCycling : 0;
    if (display) {
        if (manager) manager->SwitchDisplay(*display, forward);
        ReportShown(*offer);
    } else if (const auto old = std::exchange(manager, nullptr)) {
        old->RemoveTable();
    }
}

void CustomCyclicTable::Turn(int steps, bool isPlayer) {
    Ref<Offer> before = CurrentOffer();
    Offer* next = offers.After(steps);
    if (!manager || !next || next == before.Get()) return;
    displayGenerationType = isPlayer ? DisplayGenerationType::Manual : DisplayGenerationType::Cycle;
    Show(next, steps > 0);
    if (before) MarkAsShown(*before);
    if (isPlayer && CurrentOffer()) ReportClick(*CurrentOffer(), PromoAnalytics::InteractionType::Cycle);
}

bool CustomCyclicTable::ShowOffer(Offer& offer) {
    if (!PromotionComponent::ShowOffer(offer)) return false;
    Show(&offer, true);
    return true;
}

void CustomCyclicTable::OnFrame() {
    if (turnAt == 0) return;
    if (Input::PointerIsDown()) turnAt = RealTime::Now() + secondsForOfferCycling;  // never under a finger
    if (RealTime::Now() > turnAt) Turn(1, false);
}

// The player leaves

void CustomCyclicTable::CloseDisplay() {
    manager = nullptr;  // it goes with its page
    turnAt = 0;
    const Ref<Offer> seen = IsShowingDisplay() ? CurrentOffer() : nullptr;
    currentDisplayObject = nullptr;
    offers.SetCurrent(nullptr);
    if (seen) SaveCyclingState(), MarkAsShown(*seen);
    LetGo();
}

void CustomCyclicTable::OnSystemGone() {
    if (manager && IsShowingDisplay()) manager->RemoveTable();
    currentDisplayObject = nullptr;
    turnAt = 0;
    PromotionComponent::OnSystemGone();
}
