#include "promotions/offers/CyclicTable.h"

#include <algorithm>

#include "engine/canvas/RectPlace.h"
#include "engine/device/Input.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"

using namespace Corvalen::PromoSystem;

REGISTER(CyclicTable, PromotionComponent) {
    Field("secondsForOfferCycling", &CyclicTable::secondsForOfferCycling);
}
REGISTER(DefaultCyclicTableManager) {
    Field("displayPlaceholderTransform", &DefaultCyclicTableManager::displayPlaceholderTransform);
    Field("previousOfferArrow", &DefaultCyclicTableManager::previousOfferArrow);
    Field("nextOfferArrow", &DefaultCyclicTableManager::nextOfferArrow);
    Field("dotsPanel", &DefaultCyclicTableManager::dotsPanel);
    Field("dotTemplate", &DefaultCyclicTableManager::dotTemplate);
    Field("selectedDotTemplate", &DefaultCyclicTableManager::selectedDotTemplate);
    Method("OnNextOfferButtonClick", &DefaultCyclicTableManager::OnNextOfferButtonClick);
    Method("OnPreviousOfferButtonClick", &DefaultCyclicTableManager::OnPreviousOfferButtonClick);
}

namespace Corvalen::PromoSystem {

// Which offers there are

/// One that isn't triggered is seen here once, and after a rest when this place has one.
bool CyclicTable::OfferMeetsRequirementsToShow(Offer& offer) {
    if (offer.Config->offerType == OfferType::Triggered) return offer.GetDisplay(displayType) != nullptr;
    return offer.IsAutoDisplay(displayType) && (!showsAutoDisplays || IsCooledDown());
}

void CyclicTable::OnRegister(std::vector<Ref<Offer>> next) {
    offers.Replace(std::move(next));
    ChooseFirst();
}

void CyclicTable::ChooseFirst() {
    if (CurrentOffer() || offers.IsEmpty()) return;
    const auto& all = offers.All();
    const auto unseen = std::ranges::find_if(all, [&](const Ref<Offer>& offer) { return !offer->GetDisplay(displayType)->Shown; });
    offers.SetCurrent((unseen == all.end() ? all.front() : *unseen).Get());
}

void CyclicTable::OnOfferIsReady(Offer&, std::vector<Ref<Offer>> next) {
    offers.Replace(std::move(next));
    ChooseFirst();
    if (manager) manager->RefreshNavigationItems();
}

void CyclicTable::OnOfferDeactivated(Offer& offer) {
    if (CurrentOffer() == &offer && IsShowingDisplay()) {
        Offer* next = offers.Count() > 1 ? offers.After(1) : nullptr;
        MarkAsShown(offer);
        Show(next, true);
    }
    offers.Remove(offer);
    if (manager) manager->RefreshNavigationItems();
}

// Pages

void CyclicTable::Open(IPromotionCyclicTableComponentManager& newManager) {
    manager = &newManager;
    currentDisplayObject = nullptr;
    if (Offer* offer = CurrentOffer()) Show(offer, true);
}

void CyclicTable::Show(Offer* offer, bool forward) {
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

void CyclicTable::Turn(int steps, bool isPlayer) {
    Ref<Offer> before = CurrentOffer();
    Offer* next = offers.After(steps);
    if (!manager || !next || next == before.Get()) return;
    displayGenerationType = isPlayer ? DisplayGenerationType::Manual : DisplayGenerationType::Cycle;
    Show(next, steps > 0);
    if (before) MarkAsShown(*before);
    if (isPlayer && CurrentOffer()) ReportClick(*CurrentOffer(), PromoAnalytics::InteractionType::Cycle);
}

bool CyclicTable::ShowOffer(Offer& offer) {
    if (!PromotionComponent::ShowOffer(offer)) return false;
    Show(&offer, true);
    return true;
}

void CyclicTable::OnFrame() {
    if (turnAt == 0) return;
    if (Input::PointerIsDown()) turnAt = RealTime::Now() + secondsForOfferCycling;  // never under a finger
    if (RealTime::Now() > turnAt) Turn(1, false);
}

// The player leaves

void CyclicTable::CloseDisplay() {
    manager = nullptr;  // it goes with its page
    turnAt = 0;
    const Ref<Offer> seen = IsShowingDisplay() ? CurrentOffer() : nullptr;
    currentDisplayObject = nullptr;
    offers.SetCurrent(nullptr);
    if (seen) SaveCyclingState(), MarkAsShown(*seen);
    LetGo();
}

void CyclicTable::OnSystemGone() {
    if (manager && IsShowingDisplay()) manager->RemoveTable();
    currentDisplayObject = nullptr;
    turnAt = 0;
    PromotionComponent::OnSystemGone();
}

// On the screen

void DefaultCyclicTableManager::SwitchDisplay(SceneObject& next, bool forward) {
    if (leaving) leaving->Destroy();
    leaving = std::exchange(display, &next);
    next.SetParent(displayPlaceholderTransform.Get(), Keep::Local);
    next.SetActive(true);
    way = forward ? 1.0f : -1.0f;
    RefreshNavigationItems();
}

void DefaultCyclicTableManager::OnDisable() {
    for (Ref<SceneObject>* one : {&display, &leaving})
        if (*one) std::exchange(*one, nullptr)->Destroy();
}
void DefaultCyclicTableManager::RemoveTable() {
    OnDisable();
    RefreshNavigationItems();
}

void DefaultCyclicTableManager::RefreshNavigationItems() {
    const auto& table = *Get<CyclicTable>();
    for (const Ref<Button>& arrow : {previousOfferArrow, nextOfferArrow})
        if (arrow) arrow->Object().SetActive(table.GetNumOffers() > 1);
    if (!dotsPanel || !dotTemplate || !selectedDotTemplate) return;
    for (SceneObject* dot : std::vector(dotsPanel->Children())) dot->Destroy();
    for (int i = 0; i < table.GetNumOffers(); i++) {
        const bool isSelected = i == table.GetCurrentOfferIndex();
        SceneObject::Clone(isSelected ? *selectedDotTemplate : *dotTemplate, dotsPanel.Get()).SetActive(true);
    }
}

void DefaultCyclicTableManager::OnNextOfferButtonClick() {
    Get<CyclicTable>()->ShowNextOffer();
}
void DefaultCyclicTableManager::OnPreviousOfferButtonClick() {
    Get<CyclicTable>()->ShowPreviousOffer();
}

void DefaultCyclicTableManager::OnFrame() {
    CyclicTable& table = *Get<CyclicTable>();
    if (!display && table.GetNumOffers() > 0) table.Open(*this);
    if (!display) return;
    constexpr float seconds = 0.3f;  // for the whole way
    const float width = RectPlace::Of(*displayPlaceholderTransform).Width(), from = way < 0 ? -1.0f : 1.0f;
    way = from * std::max(0.0f, std::abs(way) - FrameTime::Delta() / seconds);
    const auto move = [](SceneObject& page, float x) {
        RectPlace::Of(page).SetAnchoredPosition({x, RectPlace::Of(page).AnchoredPosition().y});
    };
    move(*display, way * width);
    if (leaving) move(*leaving, (way - from) * width);
    if (leaving && way == 0) std::exchange(leaving, nullptr)->Destroy();
}

}  // namespace Corvalen::PromoSystem
