#include "promotions/displays/CustomCyclicTable.h"

#include <algorithm>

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

/// One that isn't triggered is seen here once.
bool CustomCyclicTable::OfferMeetsRequirementsToShow(Offer& offer) {
    return offer.GetDisplay(displayType) && (offer.Config->offerType == OfferType::Triggered || offer.IsAutoDisplay(displayType));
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
    if (view) view->RefreshSectionNavigationItems();
    IShop* shop = RoomAbove<IShop>();
    if (isFirst && shop && !view) shop->RefreshItems();  // there was no place for offers
}

void CustomCyclicTable::OnOfferDeactivated(Offer& offer) {
    if (CurrentOffer() == &offer && IsShowingDisplay()) {
        Offer* next = offers.Count() > 1 ? offers.After(1) : nullptr;
        MarkAsShown(offer);
        Show(next, true);
    }
    offers.Remove(offer);
    if (view) view->RefreshSectionNavigationItems();
}

// Pages

void CustomCyclicTable::Open(ICyclicTableView& newView) {
    view = &newView;
    currentDisplayObject = nullptr;
    if (Offer* offer = CurrentOffer()) Show(offer, true);
}

void CustomCyclicTable::Show(Offer* offer, bool forward) {
    offers.SetCurrent(offer);
    SceneObject* display = offer ? MakeDisplay(*offer) : nullptr;
    currentDisplayObject = display;
    if (view) view->SwitchDisplay(display, forward);
    turnAt = display && secondsForOfferCycling > 0 ? RealTime::Now() + secondsForOfferCycling : 0;
    if (display)
        ReportShown(*offer);
    else
        view = nullptr;  // it folds up
}

void CustomCyclicTable::Turn(int steps, bool isPlayer) {
    Ref<Offer> before = CurrentOffer();
    Offer* next = offers.After(steps);
    if (!view || !next || next == before.Get()) return;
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
    if (turnAt > 0 && RealTime::Now() > turnAt) Turn(1, false);
}

// The player leaves

void CustomCyclicTable::CloseDisplay() {
    view = nullptr;  // it goes with its page
    turnAt = 0;
    const Ref<Offer> seen = IsShowingDisplay() ? CurrentOffer() : nullptr;
    currentDisplayObject = nullptr;
    offers.SetCurrent(nullptr);
    if (seen) MarkAsShown(*seen);
    LetGo();
}

void CustomCyclicTable::OnSystemGone() {
    if (view && IsShowingDisplay()) view->SwitchDisplay(nullptr, true);
    currentDisplayObject = nullptr;
    turnAt = 0;
    PromotionComponent::OnSystemGone();
}
