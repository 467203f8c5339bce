#include "promotions/offers/PromotionComponent.h"

#include <algorithm>

#include "engine/canvas/Button.h"
#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/objects/TypeInfo.h"
#include "promotions/offers/PromoManager.h"
#include "promotions/offers/PromoSetComponent.h"

using namespace Corvalen::PromoSystem;

namespace {

/// On each copy of an offer's layout.
class LayoutHold final : public Component {
public:
    std::shared_ptr<const void> content;
};

}  // namespace

REGISTER(LayoutHold) {}
REGISTER(PromotionComponent) {
    FIELDS(displayType, promotionComponentName, promotionComponentFamily, numberOfDisplays, autoCooldownSeconds, showsAutoDisplays,
           sendAnalyticsEvents, keepInFocusIfDeactivatedWhileOnFocus, exitButtonTemplate);
}
REGISTER(ActionComponent) {
    FIELDS(actionId, TextLimit, SliderLimit, separator, DisableOnLimit, DestroyOnLimit);
    METHODS(ExecuteAction);
}

namespace Corvalen::PromoSystem {

// The offers of a place

int OfferList::CurrentIndex() const {
    const auto found = current ? std::ranges::find(offers, current) : offers.end();
    return found == offers.end() ? -1 : static_cast<int>(found - offers.begin());
}

void OfferList::Replace(std::vector<Ref<Offer>> next) {
    offers = std::move(next);
    if (CurrentIndex() < 0) current = nullptr;
}

void OfferList::Remove(const Offer& offer) {
    std::erase(offers, &offer);
    if (current == &offer) current = nullptr;
}

Offer* OfferList::After(int steps) const {
    if (offers.empty()) return nullptr;
    const int count = Count(), from = CurrentIndex();
    return offers[static_cast<size_t>(from < 0 ? 0 : ((from + steps) % count + count) % count)].Get();
}

// The engine and the place

void PromotionComponent::OnEnable() {
    PromoManager::RegisterDisplayComponent(*this);
}
void PromotionComponent::OnDisable() {
    PromoManager::UnregisterDisplayComponent(*this);
    CloseDisplay();
    OnSystemGone();
}
void PromotionComponent::OnSystemGone() {
    offers = {};
}

bool PromotionComponent::OfferMeetsRequirementsToShow(Offer& offer) {
    return offer.GetDisplay(displayType) != nullptr;
}

bool PromotionComponent::ShowOffer(Offer& offer) {
    const auto& all = offers.All();
    if (std::ranges::find(all, &offer) == all.end()) return false;
    displayGenerationType = DisplayGenerationType::Manual;
    return true;
}

bool PromotionComponent::IsOfferInFocus(Offer& offer, std::function<void()> left) {
    if (!IsShowingDisplay() || CurrentOffer() != &offer) return false;
    if (!Wants(&PromotionDisplayConfig::KeepInFocusIfDeactivatedWhileOnFocus, offer, keepInFocusIfDeactivatedWhileOnFocus)) return false;
    if (left) whenLeft->push_back(std::move(left));
    return true;
}

void PromotionComponent::LetGo() {
    for (const std::function<void()>& left : std::exchange(*whenLeft, {})) left();
}

bool PromotionComponent::MayShow() const {
    PromoManager* engine = PromoManager::Instance();
    return engine && engine->delegates.layout->CanShowPromotionDisplayForComponent(*this);
}

// The cooldown

bool PromotionComponent::IsCooledDown() const {
    if (!showsAutoDisplays) return false;
    const std::optional<int64_t> last = Numbers::ParseWhole(PromoManager::Instance()->LoadFromPromoSystemDomain(StorageKey()));
    const int64_t now = PromoTime::Now();
    return !last || *last + autoCooldownSeconds <= now || *last > now;  // also when the clock was set back
}

void PromotionComponent::SaveCyclingState() const {
    PromoManager* engine = PromoManager::Instance();
    if (showsAutoDisplays && engine) engine->SaveInPromoSystemDomain(StorageKey(), std::to_string(PromoTime::Now()));
}

Offer* PromotionComponent::NextAutoDisplay() const {
    if (offers.IsEmpty()) return nullptr;
    const LayoutDelegate& game = *PromoManager::Instance()->delegates.layout;
    const auto isDue = [&](const Ref<Offer>& offer) {
        return offer && offer->IsOfferActive() && offer->IsAutoDisplay(displayType) && game.CanBeBought(*offer->Config) &&
               (offer->Config->offerType == OfferType::Triggered || IsCooledDown());
    };
    const auto& all = offers.All();
    const auto next = std::ranges::find_if(all, isDue);
    return next == all.end() ? nullptr : next->Get();
}

// What it shows

SceneObject* PromotionComponent::InstantiateTemplate(Offer& offer) {
    const PromotionDisplay* display = offer.GetDisplay(displayType);
    SceneObject* layout = display ? PromoManager::Instance()->delegates.delivery->LoadLayoutForOffer(display->Config) : nullptr;
    if (!layout) return nullptr;
    layout->SetActive(false);
    SceneObject& copy = SceneObject::Clone(*layout, &Object());
    copy.Add<LayoutHold>().content = PromoManager::Instance()->delegates.delivery->HoldLayout(display->Config);
    Connect(copy, offer, *this);
    if (exitButtonTemplate) AddExitButton(copy);
    return &copy;
}

void PromotionComponent::AddExitButton(SceneObject& display) {
    SceneObject& exit = SceneObject::Clone(*exitButtonTemplate, &display);
    RectPlace::Of(exit).SetAnchor(Anchor::TopRight);
    exit.SetActive(true);
    exit.GetOrAdd<Button>().Clicked.Once(this, &PromotionComponent::OnBackButtonPress);
}

void PromotionComponent::Connect(SceneObject& copy, Offer& offer, PromotionComponent& place) {
    const PromotionDisplay* display = offer.GetDisplay(place.displayType);
    auto* sets = copy.GetInChildren<PromoSetComponent>(true);
    if (sets && display) sets->ProcessPromoSet(display->Config.setsDataJsonString);
    for (ActionComponent* button : copy.GetAllInChildren<ActionComponent>(true)) button->SetPromotionComponent(place);
    for (IOfferDependent* part : copy.GetAllInChildren<IOfferDependent>(true)) part->SetOffer(offer);
}

bool PromotionComponent::Wants(TernaryBoolean PromotionDisplayConfig::*setting, const Offer& offer, bool unlessSaid) const {
    const PromotionDisplay* display = offer.GetDisplay(displayType);
    const TernaryBoolean said = display ? display->Config.*setting : TernaryBoolean::No;
    return said == TernaryBoolean::Default ? unlessSaid : said == TernaryBoolean::Yes;
}

void PromotionComponent::ReportShown(Offer& offer) {
    if (!Wants(&PromotionDisplayConfig::SendAnalyticsEvents, offer, sendAnalyticsEvents)) return;
    offer.EnableDismissTrigger();
    PromoAnalytics::SendImpressionEvent(*PromoManager::Instance()->delegates.analytics,
                                        {*offer.Config, displayType, displayGenerationType});
}

void PromotionComponent::ReportClick(const Offer& offer, PromoAnalytics::InteractionType interaction) const {
    PromoAnalytics::SendClickEvent(*PromoManager::Instance()->delegates.analytics, {*offer.Config, displayType, displayGenerationType},
                                   interaction);
}

void PromotionComponent::ReportAction(const Offer& offer, const ActionConfig& action) const {
    if (Wants(&PromotionDisplayConfig::SendAnalyticsEvents, offer, sendAnalyticsEvents))
        PromoAnalytics::SendActionEvent(*PromoManager::Instance()->delegates.analytics, {*offer.Config, displayType, displayGenerationType},
                                        action);
}

void PromotionComponent::MarkAsShown(Offer& offer) {
    if (PromotionDisplay* display = offer.GetDisplay(displayType)) display->Shown = true;
    for (const Ref<PromotionComponent>& other : PromoManager::DisplayComponents())
        if (other && other.Get() != this && other->displayType == displayType && other->showsAutoDisplays) other->OnOfferDeactivated(offer);
    offer.SendGotDismissedEvents(displayType);
}

void PromotionComponent::OnBackButtonPress() {
    if (const Offer* offer = CurrentOffer()) ReportClick(*offer, PromoAnalytics::InteractionType::Close);
    CloseDisplay();
}

// A button

void ActionComponent::SetOffer(Offer& newOffer) {
    offer = &newOffer;
    UpdateSlider();
}

void ActionComponent::ExecuteAction() {
    if (!offer || !promotionComponent) return;
    PromoManager::Instance()->ExecuteAction(*offer, actionId, promotionComponent.Get());
    UpdateSlider();
}

void ActionComponent::UpdateSlider() {
    const ActionConfig* action = offer ? offer->Config->GetAction(actionId) : nullptr;
    if (!action) {
        if (offer) Log::Error("Did not find an action with actionId: '{}'", actionId);
        return;
    }
    const int count = offer->GetActionCount(actionId), limit = action->ActionLimit;
    if (TextLimit) TextLimit->SetText(std::to_string(count) + separator + std::to_string(limit));
    if (SliderLimit) {
        SliderLimit->SetMost(static_cast<float>(limit));
        SliderLimit->ShowValue(static_cast<float>(count));
    }
    if (limit == 0 || count < limit) return;
    if (Button* button = Get<Button>(); button && DisableOnLimit) button->SetInteractable(false);
    if (DestroyOnLimit) Object().Destroy();
}

}  // namespace Corvalen::PromoSystem
