#include "debug/offers/SamplePlaces.h"

#include <algorithm>

#include "engine/canvas/RectPlace.h"
#include "engine/data/Numbers.h"
#include "engine/objects/Layout.h"
#include "engine/time/Clocks.h"
#include "promotions/displays/PromoShopBadgeController.h"
#include "promotions/displays/UIPromoGfx.h"
#include "promotions/offers/PromoManager.h"

using namespace Corvalen::PromoSystem;

REGISTER(MultipleDisplayComponent, PromotionComponent) {}
REGISTER(AutoRotatingDisplaysComponent, PromotionComponent) {}
REGISTER(MultipleDisplayComponentManager) {}
REGISTER(DefaultAutoRotatingDisplaysManager) {}

static void SwitchOn(SceneObject& display) {
    if (auto* contents = display.GetInChildren<UIPromoGfx>(true)) contents->RefreshContents();
    display.SetActive(true);
}

namespace Corvalen::PromoSystem {

// All at once

void MultipleDisplayComponent::Take(std::vector<Ref<Offer>> next) {
    offers.Replace(std::move(next));
    auto* manager = Get<IPromotionComponentManager>();
    for (const Ref<Offer>& offer : offers.All()) {
        Ref<SceneObject>& display = displays[offer->Name()];
        if (display || !manager) continue;
        display = MakeDisplay(*offer);
        if (display && manager->ShowDisplay(*display)) ReportShown(*offer);
    }
}

void MultipleDisplayComponent::OnOfferDeactivated(Offer& offer) {
    const auto display = displays.extract(offer.Name());
    if (display && display.mapped()) display.mapped()->Parent()->Destroy();
    offers.Remove(offer);
}

void MultipleDisplayComponent::CloseDisplay() {
    for (const auto& [offer, display] : std::exchange(displays, {}))
        if (display) display->Parent()->Destroy();
    LetGo();
}

bool MultipleDisplayComponentManager::ShowDisplay(SceneObject& display) {
    SceneObject& cell = *Layout::Create("sampleCell", &Object());
    display.SetParent(cell.Find("scaled"), Keep::Local);
    SwitchOn(display);
    return true;
}

// In turn

void AutoRotatingDisplaysComponent::OnRegister(std::vector<Ref<Offer>> next) {
    offers.Replace(std::move(next));
    LoadCyclingState();
}

void AutoRotatingDisplaysComponent::OnOfferIsReady(Offer&, std::vector<Ref<Offer>> next) {
    offers.Replace(std::move(next));
    if (offers.Count() == 2) turnAt = 0;  // now there is something to turn to
}

void AutoRotatingDisplaysComponent::OnOfferDeactivated(Offer& offer) {
    if (CurrentOffer() == &offer) {
        CloseDisplay();
        offers.SetCurrent(offers.Count() > 1 ? offers.After(-1) : nullptr);
        turnAt = 0;
    }
    offers.Remove(offer);
}

void AutoRotatingDisplaysComponent::OnFrame() {
    if (offers.IsEmpty() || RealTime::Now() < turnAt || (IsShowingDisplay() && offers.Count() == 1)) return;
    CloseDisplay();
    turnAt = RealTime::Now() + std::max(autoCooldownSeconds, 1);
    offers.SetCurrent(offers.After(1));
    SceneObject* display = MakeDisplay(*CurrentOffer());
    auto* manager = Get<IPromotionComponentManager>();
    if (!display || !manager || !manager->ShowDisplay(*display)) return;
    currentDisplayObject = display;
    ReportShown(*CurrentOffer());
}

void AutoRotatingDisplaysComponent::CloseDisplay() {
    if (!IsShowingDisplay()) return;
    currentDisplayObject = nullptr;
    if (auto* manager = Get<IPromotionComponentManager>()) manager->RemoveDisplay();
    SaveCyclingState();
    LetGo();
}

/// "offer@moment"
void AutoRotatingDisplaysComponent::SaveCyclingState() const {
    PromoManager* engine = PromoManager::Instance();
    if (autoCooldownSeconds > 0 && engine && CurrentOffer())
        engine->SaveInPromoSystemDomain(StorageKey(), CurrentOffer()->Name() + "@" + std::to_string(PromoTime::Now()));
}

void AutoRotatingDisplaysComponent::LoadCyclingState() {
    const std::string stored = PromoManager::Instance()->LoadFromPromoSystemDomain(StorageKey());
    const size_t mark = stored.find('@');
    if (autoCooldownSeconds == 0 || mark == std::string::npos) return;
    const auto& all = offers.All();
    const auto last = std::ranges::find_if(all, [&](const Ref<Offer>& offer) { return offer->Name() == stored.substr(0, mark); });
    if (last == all.end()) return;
    offers.SetCurrent(last->Get());
    offers.SetCurrent(offers.After(-1));  // it is shown again
    const int64_t left = Numbers::ParseWhole(stored.substr(mark + 1)).value_or(0) + autoCooldownSeconds - PromoTime::Now();
    turnAt = RealTime::Now() + static_cast<double>(std::clamp<int64_t>(left, 0, autoCooldownSeconds));
}

bool DefaultAutoRotatingDisplaysManager::ShowDisplay(SceneObject& display) {
    displayHolder = &display;
    SwitchOn(display);
    if (auto* motion = display.Get<PromoShopBadgeController>()) motion->TriggerEnterAnimation(true);
    return true;
}

void DefaultAutoRotatingDisplaysManager::RemoveDisplay() {
    const Ref<SceneObject> leaving = std::exchange(displayHolder, nullptr);
    if (!leaving) return;
    auto* motion = leaving->IsActive() ? leaving->Get<PromoShopBadgeController>() : nullptr;
    if (motion) motion->TriggerExitAnimation(true);
    leaving->Destroy(motion ? motion->ExitAnimationDuration() : 0);
}

}  // namespace Corvalen::PromoSystem
