// What can be read in an offer, but makes little sense: each is one line in the log, and the offer is played all the same. What can't be
// read was told before, and its offer is left out.
#include <algorithm>
#include <set>

#include "engine/data/Text.h"
#include "promotions/offers/OfferConfig.h"
#include "promotions/offers/PromoDelegates.h"

namespace Corvalen::PromoSystem {

static constexpr int64_t lastDate = 253'402'300'799;  // of the year 9999

static bool IsDate(int64_t date) {
    return date >= -1 && date <= lastDate;
}

// Triggers

static void CheckNames(const MultiTriggerEventInfo& info, const std::string& what, const OnMistake& tell) {
    for (size_t i = 0; i < info.EventsNames.size(); i++)
        if (info.EventsNames[i].empty()) tell(Format("{} - element {} in activation events is empty.", what, i));
    const std::set<std::string> different(info.EventsNames.begin(), info.EventsNames.end());
    if (different.size() < info.EventsNames.size() && !info.ActivateOnFirstEvent)
        tell(what + " waits for the same event twice, which never comes");
}

void TriggerConfig::Check(const OnMistake& tell) const {
    for (const MultiTriggerEventInfo* names : {&ResetEventInfo, &EnableEventInfo, &DisableEventInfo}) CheckNames(*names, TriggerName, tell);
}

void TriggerOnEventConfig::Check(const OnMistake& tell) const {
    TriggerConfig::Check(tell);
    if (activationEventConfig.EventsNames.empty()) tell(TriggerName + " must define at least 1 activation event");
    CheckNames(activationEventConfig, TriggerName, tell);
}

void TriggerOnDeltaTimeConfig::Check(const OnMistake& tell) const {
    TriggerConfig::Check(tell);
    if (DeltaTime < 1) tell(TriggerName + " must define a deltaTime.");
}

void TriggerOnDateConfig::Check(const OnMistake& tell) const {
    TriggerConfig::Check(tell);
    if (ActivationDates.empty()) tell(TriggerName + " must define activation dates.");
    if (!std::ranges::all_of(ActivationDates, IsDate)) tell(TriggerName + " has a date that no calendar knows");
}

void TriggerOnRecurringDateConfig::Check(const OnMistake& tell) const {
    TriggerConfig::Check(tell);
    if (ActivationDates.empty()) tell(TriggerName + " must define activation dates.");
    const auto isTime = [](const DateComponents& date) { return date.hour < 24 && date.minute < 60; };
    if (!std::ranges::all_of(ActivationDates, isTime)) tell(TriggerName + " has a time that no clock shows");
}

void TriggerOnNestedTriggersConfig::Check(const OnMistake& tell) const {
    TriggerConfig::Check(tell);
    if (triggerConfigs.empty()) tell(TriggerName + " has no triggers of its own");
    for (const std::shared_ptr<TriggerConfig>& child : triggerConfigs)
        if (child) child->Check(tell);  // one that couldn't be read was told
}

// Events

static void Add(const std::vector<std::string>& names, std::set<std::string>& all) {
    all.insert(names.begin(), names.end());
}

void TriggerConfig::AddEvents(EventNames& all) const {
    Add(OnActivateEvents, all.published);
    for (const MultiTriggerEventInfo* names : {&ResetEventInfo, &EnableEventInfo, &DisableEventInfo}) Add(names->EventsNames, all.awaited);
}
void TriggerOnEventConfig::AddEvents(EventNames& all) const {
    TriggerConfig::AddEvents(all);
    Add(activationEventConfig.EventsNames, all.awaited);
}
void TriggerOnNestedTriggersConfig::AddEvents(EventNames& all) const {
    TriggerConfig::AddEvents(all);
    for (const std::shared_ptr<TriggerConfig>& child : triggerConfigs) child->AddEvents(all);
}

EventNames OfferConfig::Events() const {
    EventNames all;
    for (const std::shared_ptr<TriggerConfig>& trigger : Triggers()) trigger->AddEvents(all);
    all.published.insert({"DismissDisplays_" + name, "DisplayGotDismissed_" + name});
    for (const PromotionDisplayConfig& display : displayConfigs)
        all.published.insert("DisplayGotDismissed_" + name + "_" + ::Name(display.Type));
    for (const ActionConfig& action : actionConfigs)
        for (const char* outcome : {"ActionSuccess_", "ActionFailure_", "ActionLimitReached_"})
            all.published.insert(outcome + name + "_" + action.ActionId);
    return all;
}

// What an offer shows and does

std::vector<std::shared_ptr<TriggerConfig>> OfferConfig::Triggers() const {
    std::vector<std::shared_ptr<TriggerConfig>> all = {startTriggerConfig,     wakeUpTriggerConfig, badgeEndTriggerConfig,
                                                       interruptTriggerConfig, resumeTriggerConfig, killTriggerConfig,
                                                       resetTriggerConfig,     popupTriggerConfig};
    std::erase(all, nullptr);
    return all;
}

template <typename Item, typename Key>
static bool HasTwice(const std::vector<Item>& items, Key Item::*key) {
    std::set<Key> known;
    return !std::ranges::all_of(items, [&](const Item& item) { return known.insert(item.*key).second; });
}

void OfferConfig::Check() {
    const OnMistake tell = [this](std::string_view mistake) { Warn(mistake); };
    if (offerId.empty()) offerId = name;
    if (!IsDate(startDate) || !IsDate(endOfActivationDate) || !IsDate(endDate)) TellMistake("it has a date that no calendar knows");
    CheckDates(tell);
    if (resumeTriggerConfig && !interruptTriggerConfig) tell("Resume trigger requires an interrupt trigger to be defined");
    for (const std::shared_ptr<TriggerConfig>& trigger : Triggers()) trigger->Check(tell);

    if (HasTwice(displayConfigs, &PromotionDisplayConfig::Type)) tell("of two layouts for one place the first counts");
    if (HasTwice(actionConfigs, &ActionConfig::ActionId)) tell("of two actions with one id the first counts");
    for (const PromotionDisplayConfig& display : displayConfigs)
        if (std::string fault; !display.setsDataJsonString.empty() && !Json::Parse(display.setsDataJsonString, &fault))
            TellMistake("its sets can't be read: " + fault);
    for (const ActionConfig& action : actionConfigs) {
        if (!ActionDelegate::Knows(action.MethodName)) tell(Format("the action {} can't do \"{}\"", action.ActionId, action.MethodName));
        if (!action.OfferName.empty() && action.OfferName != name)
            tell(Format("the action {} names the offer {}", action.ActionId, action.OfferName));
    }
}

void OfferConfig::CheckDates(const OnMistake& tell) {
    if (endOfActivationDate < 0) endOfActivationDate = endDate;
    if (endDate <= 0) return;
    if (endDate < startDate) tell("EndDate must be later than startDate");
    if (endDate >= endOfActivationDate && endOfActivationDate > startDate) return;
    tell("EndOfActivationDate must be earlier than endDate and later than startDate");
    endOfActivationDate = endDate;
}

}  // namespace Corvalen::PromoSystem
