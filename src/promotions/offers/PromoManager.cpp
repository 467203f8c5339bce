#include "promotions/offers/PromoManager.h"

#include <algorithm>
#include <climits>

#include "core/persistence/PersistenceService.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/objects/Fault.h"
#include "engine/time/Clocks.h"
#include "promotions/offers/PromotionComponent.h"

namespace Corvalen::PromoSystem {

using Persistence::PersistenceScope;
using Persistence::PersistenceService;

static constexpr const char *PromoSystemDomain = "PromoSystem", *waitingKey = "Corvalen.Promosystem.WaitingAction",
                            *DataAccessPersistenceKey = "PersistenceInfo";

int64_t PromoTime::Now() {
    return (WallClock::LocalTicks() - WallClock::unixEpochTicks) / WallClock::ticksPerSecond;
}

namespace {

Ref<PromoManager>& Present() {
    static Ref<PromoManager> present;
    return present;
}
/// All that are switched on, whichever engine there is.
std::vector<Ref<PromotionComponent>>& Places() {
    static std::vector<Ref<PromotionComponent>> places;
    std::erase_if(places, [](const Ref<PromotionComponent>& place) { return !place; });
    return places;
}

/// Whether a comes before b.
bool OfferPriorityComparer(const Ref<Offer>& a, const Ref<Offer>& b) {
    const auto urgency = [](const Offer& offer) { return offer.HasEnd() ? -offer.GetRemainingActiveTime() : INT64_MIN; };
    const auto rank = [&](const Offer& offer) {
        return std::tuple(offer.Config->offerType, offer.Config->badgePriority, urgency(offer), offer.LastActivation());
    };
    return rank(*a) != rank(*b) ? rank(*a) > rank(*b) : a->Name() < b->Name();
}

}  // namespace

PromoManager* PromoManager::Instance() {
    return Present().Get();
}

PromoManager::PromoManager(Delegates given) : delegates(std::move(given)), playerValues(events, *delegates.dataAccess) {
    Present() = this;
    events.BeforeFirst = [this] { SetCurrentTimestamp(delegates.clock()); };
    playerValues.LoadPersistenceKeys(Json::Parse(LoadFromPromoSystemDomain(DataAccessPersistenceKey)).value_or(Json()));
    LoadWaitingActions();
    for (const Ref<PromotionComponent>& place : std::vector(Places()))
        if (place) place->OnRegister({});
}

PromoManager::~PromoManager() {
    SaveAllData();
    for (const Ref<PromotionComponent>& place : std::vector(Places()))
        if (place) Guard("OnSystemGone", *place, [&] { place->OnSystemGone(); });
    delegates.delivery->UnloadAll();
}

// Campaigns

bool PromoManager::IsPlayable(OfferConfig& config) const {
    if (GetOffer(config.name)) config.TellMistake("another offer has this name");
    for (const DataAccess& access : config.DataAccessDictionary)
        for (int methodId : access.MethodIds())
            if (!delegates.dataAccess->Knows(methodId)) config.TellMistake(Format("nobody knows the player's property {}", methodId));
    if (!config.IsWhole()) Log::Error("The offer {} is left out: it can't be played as it is written", config.name);
    return config.IsWhole();
}

void PromoManager::LoadCampaign(const std::vector<OfferConfig*>& campaign) {
    for (OfferConfig* config : campaign) {
        if (!IsPlayable(*config)) continue;
        config->ProcessDataAccess("ShouldInstanceOffer", playerValues);
        if (!config->shouldInstanceOffer) continue;
        for (const char* property : {"StoreChanges", "NotificationConfigs", "DisplayConfigs"})
            config->ProcessDataAccess(property, playerValues);
        Offer& offer = *offers.emplace_back(std::make_unique<Offer>(*config, *this));
        const std::string stored = Recall(config->campaignId, config->name);
        if (stored.empty() || !offer.Load(stored)) continue;
        if (offer.IsOfferActive()) OfferActivated(offer);
        if (offer.State() == OfferState::Active) delegates.delivery->RequestVisualAssets(*config);
        ProcessDelayedActionInfo(offer);
    }
}

void PromoManager::DeleteOldData(const std::vector<std::string>& campaignIds) {
    if (campaignIds.empty()) return;
    for (const std::string& domain : PersistenceService::GetDomains(PersistenceScope::User, delegates.userId))
        if (domain != PromoSystemDomain && std::ranges::find(campaignIds, domain) == campaignIds.end())
            DeletePackFromDisk(domain, delegates.userId);
}

void PromoManager::DeletePackFromDisk(const std::string& campaignId, const std::string& userId) {
    PersistenceService::DeleteDomain(campaignId, PersistenceScope::User, userId);
}

std::vector<std::string> PromoManager::TakeCampaignList(PackageFile& list) {
    list.ProcessDataAccesses(playerValues);
    const int64_t now = delegates.clock();
    std::vector<std::string> all, due;
    for (const PromoPackageInfo& campaign : list.Packages) {
        all.push_back(campaign.CampaignId);
        const bool isNow = campaign.DownloadDate <= now && now < campaign.ExpireDate;
        if (isNow && std::ranges::find(list.DownloadList, campaign.CampaignId) != list.DownloadList.end())
            due.push_back(campaign.CampaignId);
    }
    if (list.IsWhole()) DeleteOldData(all);  // else a campaign may be missing by mistake
    return due;
}

void PromoManager::SetIsReady(const std::string& offerName, bool isReady) {
    Offer* offer = GetOffer(offerName);
    if (!offer) return;
    offer->isReady = isReady;
    if (!isReady || !offer->IsOfferActive()) return;
    OfferIsReady.Raise(*offer->Config);
    AddOfferToComponents(*offer);
}

/// What offers remember. A damaged file is given up, and its offers begin anew; one that can't be read at the moment is left alone.
template <typename Use>
void PromoManager::UseMemory(const std::string& domain, Use use) const {
    try {
        use();
    } catch (const Persistence::DamagedDomain&) {
        PersistenceService::DeleteDomain(domain, PersistenceScope::User, delegates.userId);
        use();
    } catch (const std::exception& fault) {
        Log::Error("The offers of {} can't use their memory: {}", domain, fault.what());
    }
}
std::string PromoManager::Recall(const std::string& domain, const std::string& key) const {
    std::string value;
    UseMemory(domain, [&] { value = PersistenceService::Get<std::string>(key, domain, PersistenceScope::User, delegates.userId, {}); });
    return value;
}
void PromoManager::Remember(const std::string& domain, const std::string& key, const std::string& value) const {
    UseMemory(domain, [&] { PersistenceService::Set(key, value, domain, PersistenceScope::User, delegates.userId); });
}

void PromoManager::SaveOfferData(const Offer& offer) {
    Remember(offer.Config->campaignId, offer.Name(), offer.Save());
}

void PromoManager::SaveAllData() {
    std::set<std::string> used;
    for (const auto& offer : offers) {
        SaveOfferData(*offer);
        if (offer->State() != OfferState::Killed)
            used.insert(offer->Config->persistenceKeyIds.begin(), offer->Config->persistenceKeyIds.end());
    }
    SaveInPromoSystemDomain(DataAccessPersistenceKey, playerValues.SavePersistenceKeys(used).Write());
}

void PromoManager::SaveInPromoSystemDomain(const std::string& key, const std::string& value) {
    Remember(PromoSystemDomain, key, value);
}
std::string PromoManager::LoadFromPromoSystemDomain(const std::string& key) const {
    return Recall(PromoSystemDomain, key);
}

// Time and events

void PromoManager::SetCurrentTimestamp(int64_t now) {
    if (steps > 0) return;  // an event of its own offers
    const Within step(steps);
    for (const auto& offer : offers) offer->SetCurrentTimestamp(now);
}

void PromoManager::Publish(const std::string& eventName) {
    addEventsToQueue ? eventQueue.push_back(eventName) : events.PublishPromoEvent(eventName);
}

void PromoManager::TellEventsThatNeverCome() const {
    std::set<std::string> known;
    for (const auto& offer : offers) known.merge(offer->Config->Events().published);
    for (const auto& offer : offers)
        for (const std::string& event : offer->Config->Events().awaited)
            if (!known.contains(event) && !delegates.mayHappen(event))
                offer->Config->Warn("it waits for " + event + ", which nobody publishes");
}

void PromoManager::PublishQueuedEvents() {
    TellEventsThatNeverCome();
    for (size_t i = 0; i < eventQueue.size(); i++) events.PublishPromoEvent(std::string(eventQueue[i]));  // more may come meanwhile
    eventQueue.clear();
    addEventsToQueue = false;
}

// Offers

Offer* PromoManager::GetOffer(std::string_view name) const {
    const auto found = std::ranges::find_if(offers, [&](const auto& offer) { return offer->Name() == name; });
    return found == offers.end() ? nullptr : found->get();
}

void PromoManager::OfferActivated(Offer& offer) {
    if (!offer.IsOfferActive() || std::ranges::find(activeOffers, &offer) != activeOffers.end()) return;
    activeOffers.emplace_back(&offer);
    std::ranges::stable_sort(activeOffers, OfferPriorityComparer);
    OnOfferActivated.Raise(*offer.Config);
}

void PromoManager::OfferDeactivated(Offer& offer) {
    if (std::erase(activeOffers, &offer) == 0) return;
    RemoveOfferFromComponents(offer);
    OnOfferDeactivated.Raise(*offer.Config);
}

bool PromoManager::HasActiveOffersForDisplay(DisplayType place) const {
    return std::ranges::any_of(activeOffers, [&](const Ref<Offer>& offer) { return offer->GetDisplay(place) != nullptr; });
}

bool PromoManager::IsOfferHidden(Offer& offer) {
    return !offer.IsVisible() || !offer.IsReady() || !offer.IsOfferActive();
}

template <typename Condition>
static int CountVisible(const std::vector<Ref<Offer>>& active, const Condition& counts) {
    const std::vector<Ref<Offer>> all = active;  // asking an offer may change the list
    return static_cast<int>(
        std::ranges::count_if(all, [&](const Ref<Offer>& offer) { return offer->IsVisible() && offer->IsReady() && counts(*offer); }));
}
int PromoManager::TotalActiveReadyAndVisibleOffers() const {
    return CountVisible(activeOffers, [](const Offer&) { return true; });
}
int PromoManager::TotalActiveReadyAndVisibleAndNotShownOffersForDisplay(DisplayType place) const {
    return CountVisible(activeOffers, [&](const Offer& offer) { return offer.GetDisplay(place) && !offer.GetDisplay(place)->Shown; });
}

int64_t PromoManager::GetTimeUntilNextOfferActivation(DisplayType place) const {
    int64_t next = -1;
    for (const auto& offer : offers)
        if (const int64_t begin = offer->GetDisplay(place) ? offer->NextBegin() : -1; begin > 0 && (next < 0 || begin < next)) next = begin;
    return next;
}

std::optional<std::string> PromoManager::TryGetReplacementProduct(const std::string& product) const {
    for (const Ref<Offer>& offer : activeOffers)
        for (const StoreChanges& change : offer->Config->storeChanges)
            if (change.ProductToDeactivate == product) return change.ProductToActivate;
    return {};
}

std::vector<PromoManager::Notification> PromoManager::GetAllNotifications() {
    const int64_t now = delegates.clock();
    std::vector<Notification> all;
    for (const auto& offer : offers)
        for (const NotificationConfig& notice : offer->Config->notificationConfigs)
            if (const auto time = offer->TimeOf(notice); time && time->from - now < INT_MAX)
                all.push_back({offer->Name(), notice.Message,
                               static_cast<int>(time->from - now) + Random::Shared().Whole(0, static_cast<int>(time->until - time->from))});
    return all;
}

// Places

std::vector<Ref<PromotionComponent>> PromoManager::DisplayComponents() {
    return Places();
}

bool PromoManager::ShowOfferForDisplayType(DisplayType type, Offer& offer) {
    for (const Ref<PromotionComponent>& place : std::vector(Places()))
        if (place && place->displayType == type && offer.GetDisplay(type)) return place->ShowOffer(offer);
    return false;
}

void PromoManager::RegisterDisplayComponent(PromotionComponent& component) {
    Places().emplace_back(&component);
    if (PromoManager* engine = Instance()) component.OnRegister(engine->GetOffersForComponent(component));
}

void PromoManager::UnregisterDisplayComponent(PromotionComponent& component) {
    std::erase(Places(), &component);
}

std::vector<Ref<Offer>> PromoManager::GetOffersForComponent(PromotionComponent& component) {
    std::vector<Ref<Offer>> fitting;
    for (const Ref<Offer>& offer : std::vector(activeOffers)) {  // asking an offer may change the list
        if (!offer || !offer->IsReady()) continue;
        offer->UpdateDisplayConfigs();
        if (!offer->GetDisplay(component.displayType)) continue;
        if (offer->IsVisible() && component.OfferMeetsRequirementsToShow(*offer)) fitting.push_back(offer);
    }
    std::erase(fitting, nullptr);
    std::ranges::stable_sort(fitting, OfferPriorityComparer);
    if (component.numberOfDisplays >= 0 && std::ssize(fitting) > component.numberOfDisplays)
        fitting.resize(static_cast<size_t>(component.numberOfDisplays));
    return fitting;
}

void PromoManager::AddOfferToComponents(Offer& offer) {
    for (const Ref<PromotionComponent>& place : std::vector(Places())) {
        if (!place || !offer.GetDisplay(place->displayType)) continue;
        const std::vector<Ref<Offer>> fitting = GetOffersForComponent(*place);
        if (std::ranges::find(fitting, &offer) != fitting.end())
            Guard("OnOfferIsReady", *place, [&] { place->OnOfferIsReady(offer, fitting); });
    }
}

void PromoManager::RemoveOfferFromComponents(Offer& offer) {
    for (const Ref<PromotionComponent>& place : std::vector(Places()))
        if (place && offer.GetDisplay(place->displayType)) Guard("OnOfferDeactivated", *place, [&] { place->OnOfferDeactivated(offer); });
}

bool PromoManager::IsOfferInFocusForDisplay(Offer& offer, DisplayType place, const std::function<void()>& whenLeft) {
    return std::ranges::any_of(std::vector(Places()), [&](const Ref<PromotionComponent>& one) {
        return one && one->displayType == place && one->IsOfferInFocus(offer, whenLeft);
    });
}
bool PromoManager::IsOfferInFocusForAnyDisplay(Offer& offer, const std::function<void()>& whenLeft) {
    return std::ranges::any_of(offer.Config->displayConfigs, [&](const PromotionDisplayConfig& display) {
        return IsOfferInFocusForDisplay(offer, display.Type, whenLeft);
    });
}

// Actions

void PromoManager::ExecuteAction(Offer& offer, const std::string& actionId, const PromotionComponent* component) {
    offer.Config->ProcessDataAccess("ActionConfigs", playerValues);
    const ActionConfig* found = offer.Config->GetAction(actionId);
    if (!found) return Log::Error("Action with Action ID {} doesn't exist.", actionId);
    const ActionConfig action = *found;
    const bool isUsedUp = action.ActionLimit != 0 && offer.GetActionCount(actionId) >= action.ActionLimit;
    if (isUsedUp || !ActionDelegate::Knows(action.MethodName)) return;
    if (component) component->ReportAction(offer, action);

    const auto forget = [&] {
        std::erase_if(waitingActions, [&](const WaitingAction& one) { return one.offer == offer.Name() && one.action == actionId; });
    };
    forget();
    waitingActions.push_back(
        {offer.Name(), actionId, action.MethodName, action.Parameter, {}});  // its end may be told before Execute returns
    const ActionResult result = delegates.action->Execute(action.MethodName, action.Parameter, offer);
    if (result == ActionResult::Delayed) return SaveWaitingActions();
    forget();
    ProcessActionInfo(offer, actionId, result == ActionResult::Success);
}

void PromoManager::NotifyActionSuccess(const std::string& methodName, const std::string& parameter, bool success) {
    const auto isIt = [&](const WaitingAction& one) { return one.method == methodName && one.parameter == parameter && !one.outcome; };
    const auto last = std::find_if(waitingActions.rbegin(), waitingActions.rend(), isIt);
    if (last == waitingActions.rend()) return;
    last->outcome = success;
    SaveWaitingActions();
    if (Offer* offer = GetOffer(last->offer)) ProcessDelayedActionInfo(*offer);
}

void PromoManager::ProcessDelayedActionInfo(Offer& offer) {
    const auto isIt = [&](const WaitingAction& one) { return one.outcome && one.offer == offer.Name(); };
    for (auto one = std::ranges::find_if(waitingActions, isIt); one != waitingActions.end();
         one = std::ranges::find_if(waitingActions, isIt)) {
        const WaitingAction ended = *one;
        waitingActions.erase(one);
        ProcessActionInfo(offer, ended.action, *ended.outcome);
        SaveWaitingActions();
    }
}

void PromoManager::ProcessActionInfo(Offer& offer, const std::string& actionId, bool success) {
    const ActionConfig* found = offer.Config->GetAction(actionId);
    if (!found) return;  // a new version of the campaign has it no more
    const ActionConfig& action = *found;
    const std::string of = "_" + offer.Name() + "_" + actionId;
    if (success) {
        const bool isUsedUp = ++offer.actionCounts[actionId] == action.ActionLimit;
        offer.OnActionSuccess(action.ActionDismissesVisual || (isUsedUp && action.LimitDismissesVisual),
                              isUsedUp && action.LimitDeactivatesOffer, isUsedUp && action.LimitKillsOffer);
        if (isUsedUp) events.PublishPromoEvent("ActionLimitReached" + of);
    }
    events.PublishPromoEvent((success ? "ActionSuccess" : "ActionFailure") + of);
    SaveOfferData(offer);
}

void PromoManager::SaveWaitingActions() {
    Json list = Json::List();
    for (const WaitingAction& one : waitingActions) {
        Json& entry = list.Add(
            Json::Object({{"OfferName", one.offer}, {"ActionId", one.action}, {"MethodName", one.method}, {"Parameter", one.parameter}}));
        if (one.outcome) entry.Set("Success", *one.outcome);
    }
    SaveInPromoSystemDomain(waitingKey, list.Write());
}

void PromoManager::LoadWaitingActions() {
    const Json actions = Json::Parse(LoadFromPromoSystemDomain(waitingKey)).value_or(Json());
    for (const Json& one : actions.Items())
        waitingActions.push_back({one["OfferName"].AsText(), one["ActionId"].AsText(), one["MethodName"].AsText(),
                                  one["Parameter"].AsText(), one.Has("Success") ? std::optional(one["Success"].AsSwitch()) : std::nullopt});
}

}  // namespace Corvalen::PromoSystem
