#include "promotions/offers/CyclicTable.h"

#include <algorithm>

#include "engine/canvas/LayoutGroup.h"
#include "engine/canvas/RectPlace.h"
#include "engine/device/Input.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"

using namespace Corvalen::PromoSystem;

REGISTER(CyclicTable, PromotionComponent) {
    FIELDS(secondsForOfferCycling, previousDisplayDirection, nextDisplayDirection);
}
REGISTER(DefaultCyclicTableManager) {
    FIELDS(displayPlaceholderTransform, previousOfferArrow, nextOfferArrow, dotsParentTransform, dotMargin, dotTemplate,
           selectedDotTemplate);
    METHODS(OnNextOfferButtonClick, OnPreviousOfferButtonClick);
}

namespace Corvalen::PromoSystem {

// Which offers there are

/// One that isn't triggered is seen here once.
bool CyclicTable::OfferMeetsRequirementsToShow(Offer& offer) {
    return offer.Config->offerType == OfferType::Triggered ? offer.GetDisplay(displayType) != nullptr : offer.IsAutoDisplay(displayType);
}

void CyclicTable::OnRegister(std::vector<Ref<Offer>> next) {
    offers.Replace(std::move(next));
    ChooseFirst();
}

void CyclicTable::ChooseFirst() {
    if (CurrentOffer() || offers.IsEmpty()) return;
    const bool rests = showsAutoDisplays && !IsCooledDown();  // triggered ones come all the same
    Offer* first = nullptr;
    for (const Ref<Offer>& offer : offers.All()) {
        if (rests && offer->Config->offerType != OfferType::Triggered) continue;
        const bool isNew = !offer->GetDisplay(displayType)->Shown;
        if (isNew || !first) first = offer.Get();
        if (isNew) break;
    }
    offers.SetCurrent(first);
}

void CyclicTable::OnOfferIsReady(Offer&, std::vector<Ref<Offer>> next) {
    offers.Replace(std::move(next));
    if (!showsAutoDisplays) ChooseFirst();
    if (manager) manager->RefreshNavigationItems();
}

void CyclicTable::OnOfferDeactivated(Offer& offer) {
    if (CurrentOffer() == &offer && IsShowingDisplay()) {
        Offer* next = offers.Count() > 1 ? offers.After(1) : nullptr;
        MarkAsShown(offer);
        Show(next, nextDisplayDirection);
    }
    offers.Remove(offer);
    if (manager) manager->RefreshNavigationItems();
}

// Pages

void CyclicTable::Open(IPromotionCyclicTableComponentManager& newManager) {
    manager = &newManager;
    currentDisplayObject = nullptr;
    if (Offer* offer = CurrentOffer()) Show(offer, nextDisplayDirection);
}

void CyclicTable::Show(Offer* offer, DisplayDirection direction) {
    offers.SetCurrent(offer);
    SceneObject* display = offer ? InstantiateTemplate(*offer) : nullptr;
    currentDisplayObject = display;
    turnAt = display && secondsForOfferCycling > 0 ? RealTime::Now() + secondsForOfferCycling : 0;
    if (display) {
        if (manager) manager->SwitchDisplay(*display, direction);
        ReportShown(*offer);
    } else if (const auto old = std::exchange(manager, nullptr)) {
        old->RemoveTable();
    }
}

void CyclicTable::Turn(int steps, bool isPlayer) {
    Ref<Offer> before = CurrentOffer();
    Offer* next = offers.After(steps);
    if (!manager || !next || next == before.Get()) return;
    displayGenerationType = DisplayGenerationType::Cycle;
    Show(next, steps > 0 ? nextDisplayDirection : previousDisplayDirection);
    if (before) MarkAsShown(*before);
    if (isPlayer && CurrentOffer()) ReportClick(*CurrentOffer(), PromoAnalytics::InteractionType::Cycle);
}

bool CyclicTable::ShowOffer(Offer& offer) {
    if (!PromotionComponent::ShowOffer(offer)) return false;
    manager ? Show(&offer, nextDisplayDirection) : offers.SetCurrent(&offer);
    return true;
}

void CyclicTable::OnFrame() {
    if (showsAutoDisplays && !CurrentOffer()) offers.SetCurrent(NextAutoDisplay());
    if (turnAt == 0) return;
    if (Input::PointerIsDown()) turnAt = RealTime::Now() + secondsForOfferCycling;  // never under a finger
    if (RealTime::Now() > turnAt) Turn(1, false);
}

// The player leaves

void CyclicTable::OnDisable() {
    manager = nullptr;  // it goes with its page
    PromotionComponent::OnDisable();
}

void CyclicTable::CloseDisplay() {
    turnAt = 0;
    const Ref<Offer> seen = IsShowingDisplay() ? CurrentOffer() : nullptr;
    currentDisplayObject = nullptr;
    offers.SetCurrent(nullptr);
    if (const auto old = std::exchange(manager, nullptr)) old->RemoveTable();
    if (seen) {
        SaveCyclingState();
        MarkAsShown(*seen);
    }
    LetGo();
}

void CyclicTable::OnSystemGone() {
    if (manager && IsShowingDisplay()) manager->RemoveTable();
    currentDisplayObject = nullptr;
    turnAt = 0;
    PromotionComponent::OnSystemGone();
}

// On the screen

void DefaultCyclicTableManager::SwitchDisplay(SceneObject& next, DisplayDirection direction) {
    if (leaving) leaving->Destroy();
    leaving = std::exchange(display, &next);
    next.SetParent(displayPlaceholderTransform.Get(), Keep::Local);
    next.SetActive(true);
    from = direction;
    way = 1;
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
    const int count = display ? table.GetNumOffers() : 0;
    for (const Ref<Button>& arrow : {previousOfferArrow, nextOfferArrow})
        if (arrow) arrow->Object().SetActive(count > 1);
    if (dotsPanel) dotsPanel->Destroy();
    if (!dotsParentTransform || !dotTemplate || !selectedDotTemplate) return;
    dotsPanel = &SceneObject::Create("Dots Panel", dotsParentTransform.Get());
    dotsPanel->Add<RowGroup>().SetSpacing(dotMargin);
    for (int i = 0; i < count; i++) {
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

static Vector2 SideOf(DisplayDirection direction) {
    switch (direction) {
        case DisplayDirection::FromTop: return {0, 1};
        case DisplayDirection::FromBottom: return {0, -1};
        case DisplayDirection::FromLeft: return {-1, 0};
        default: return {1, 0};
    }
}

void DefaultCyclicTableManager::OnFrame() {
    CyclicTable& table = *Get<CyclicTable>();
    if (!display && table.CurrentOffer()) table.Open(*this);
    if (!display) return;
    constexpr float seconds = 0.3f;  // for the whole way
    way = std::max(0.0f, way - FrameTime::Delta() / seconds);
    const Vector2 start = SideOf(from) * RectPlace::Of(*displayPlaceholderTransform).Size();
    RectPlace::Of(*display).SetAnchoredPosition(start * way);
    if (leaving) RectPlace::Of(*leaving).SetAnchoredPosition(start * (way - 1));
    if (leaving && way == 0) std::exchange(leaving, nullptr)->Destroy();
}

}  // namespace Corvalen::PromoSystem
