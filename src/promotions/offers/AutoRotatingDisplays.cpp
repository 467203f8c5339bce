#include "promotions/offers/AutoRotatingDisplays.h"

#include <algorithm>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/RectPlace.h"
#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"
#include "promotions/offers/PromoManager.h"

using namespace Corvalen::PromoSystem;

REGISTER(AutoRotatingDisplaysComponent, PromotionComponent) {}
REGISTER(DefaultAutoRotatingDisplaysManager) {
    FIELDS(displayPlaceholderTransform);
}
REGISTER(ExitStateMachine) {
    METHODS(OnStateExit);
}

namespace Corvalen::PromoSystem {

// Turns

void AutoRotatingDisplaysComponent::OnRegister(std::vector<Ref<Offer>> registered) {
    offers.Replace(std::move(registered));
    next = offers.After(0);
    turnAt = RealTime::Now();
    LoadCyclingState();
}

/// The second one begins the turns.
void AutoRotatingDisplaysComponent::OnOfferIsReady(Offer&, std::vector<Ref<Offer>> all) {
    const int before = offers.Count();
    offers.Replace(std::move(all));
    if (before < 2 && offers.Count() > before) Take(offers.After(1));
}

void AutoRotatingDisplaysComponent::OnOfferDeactivated(Offer& offer) {
    if (CurrentOffer() == &offer || next == &offer) Take(offers.Count() > 1 ? offers.After(1) : nullptr);
    if (CurrentOffer() == &offer) CloseDisplay();
    offers.Remove(offer);
}

bool AutoRotatingDisplaysComponent::ShowOffer(Offer& offer) {
    if (!PromotionComponent::ShowOffer(offer)) return false;
    Take(&offer);
    return true;
}

void AutoRotatingDisplaysComponent::Take(Offer* offer) {
    next = offer;
    turnAt = RealTime::Now();
}

void AutoRotatingDisplaysComponent::OnFrame() {
    if (RealTime::Now() < turnAt || offers.IsEmpty()) return;
    if (!next) next = offers.After(1);
    auto* manager = Get<IPromotionComponentManager>();
    if (IsShowingDisplay()) {
        if (next == CurrentOffer()) return;
        const Ref<Offer> following = next;
        CloseDisplay();
        next = following;
    }
    SceneObject* display = manager && MayShow() ? InstantiateTemplate(*next) : nullptr;
    if (!display) return;
    if (!manager->ShowDisplay(*display)) return display->Destroy();  // the one before it is on its way out
    currentDisplayObject = display;
    offers.SetCurrent(std::exchange(next, nullptr).Get());
    turnAt = autoCooldownSeconds > 0 ? RealTime::Now() + autoCooldownSeconds : never;
    ReportShown(*CurrentOffer());
}

void AutoRotatingDisplaysComponent::CloseDisplay() {
    if (!IsShowingDisplay()) return;
    currentDisplayObject = nullptr;
    if (Offer* offer = CurrentOffer()) {
        offer->GetDisplay(displayType)->Shown = true;
        SaveCyclingState(*offer);
    }
    if (auto* manager = Get<IPromotionComponentManager>()) manager->RemoveDisplay();
    LetGo();
}

void AutoRotatingDisplaysComponent::OnSystemGone() {
    CloseDisplay();
    next = nullptr;
    turnAt = never;
    PromotionComponent::OnSystemGone();
}

// Over restarts: "offer@time"

void AutoRotatingDisplaysComponent::SaveCyclingState(const Offer& last) const {
    PromoManager* engine = PromoManager::Instance();
    if (engine && autoCooldownSeconds > 0)
        engine->SaveInPromoSystemDomain(StorageKey(), last.Config->offerId + "@" + std::to_string(PromoTime::Now()));
}

void AutoRotatingDisplaysComponent::LoadCyclingState() {
    const std::string stored = autoCooldownSeconds > 0 ? PromoManager::Instance()->LoadFromPromoSystemDomain(StorageKey()) : "";
    const size_t at = stored.find('@');
    if (at == std::string::npos) return;
    const auto& all = offers.All();
    const auto last = std::ranges::find(all, stored.substr(0, at), [](const Ref<Offer>& offer) { return offer->Config->offerId; });
    if (last != all.end()) next = *last;
    const int64_t left = Numbers::ParseWhole(stored.substr(at + 1)).value_or(0) + autoCooldownSeconds - PromoTime::Now();
    turnAt += static_cast<double>(left > 0 && left <= autoCooldownSeconds ? left : autoCooldownSeconds);
}

// On the screen

bool DefaultAutoRotatingDisplaysManager::ShowDisplay(SceneObject& next) {
    if (!HasExitAnimationEnded()) return false;
    display = &next;
    next.SetParent(displayPlaceholderTransform.Get(), Keep::Local);
    RectPlace::Of(next).FillParent();
    next.SetActive(true);
    if (Animator* moves = next.Get<Animator>())
        moves->SetTrigger("EntranceTrigger");
    else if (!std::exchange(isAnimatorMissed, true))
        Log::Error("Instantiate object animator is null: {}", next.name);
    return true;
}

void DefaultAutoRotatingDisplaysManager::RemoveDisplay() {
    const Ref<SceneObject> old = std::exchange(display, nullptr);
    if (!old) return;
    Animator* moves = IsActiveAndEnabled() ? old->Get<Animator>() : nullptr;
    if (!moves) return old->Destroy();
    if (CanvasGroup* touches = old->Get<CanvasGroup>()) touches->blocksTouches = false;
    moves->SetTrigger("ExitTrigger");
    leaving = old;
}

void DefaultAutoRotatingDisplaysManager::OnFrame() {
    if (leaving && leaving->Get<Animator>()->GetBool("ExitEnded")) std::exchange(leaving, nullptr)->Destroy();
}

void DefaultAutoRotatingDisplaysManager::OnDisable() {
    for (Ref<SceneObject>* one : {&display, &leaving})
        if (*one) std::exchange(*one, nullptr)->Destroy();
}

}  // namespace Corvalen::PromoSystem
