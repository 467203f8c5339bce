#include "promotions/offers/Trigger.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/objects/TypeInfo.h"

namespace Corvalen::PromoSystem {

/// Lists come back from the store as objects.
static std::vector<Json> ItemsOf(const Json& stored) {
    std::vector<Json> items = stored.Items();
    for (const Json::Member& member : stored.Members()) items.push_back(member.value);
    return items;
}

// Names

void PromoEventDispatcher::PublishPromoEvent(const std::string& name) {
    constexpr int deepest = 64, mostTimes = 8;
    if (depth == 0) {
        for (auto& [other, event] : events) event.times = 0;
        if (BeforeFirst) BeforeFirst();
    }
    NamedEvent& event = events[name];
    if (depth < deepest && event.times < mostTimes) {
        const Within call(depth);
        event.times++;
        event.heard.Raise(name);
    } else if (!std::exchange(event.isCutOff, true)) {
        Log::Error("Offers call each other without end, by the event {}", name);
    }
}

MultiTriggerEvent::MultiTriggerEvent(const MultiTriggerEventInfo& info, PromoEventDispatcher& events, std::function<void()> completed)
    : info(info), events(events), completed(std::move(completed)) {}

void MultiTriggerEvent::SetEnabled(bool on) {
    if (std::exchange(isEnabled, on) == on) return;
    for (const std::string& name : info.EventsNames)
        on ? events.Named(name).Once(this, &MultiTriggerEvent::EventReceived)
           : events.Named(name).Remove(this, &MultiTriggerEvent::EventReceived);
}

void MultiTriggerEvent::EventReceived(const std::string& name) {
    if (!isEnabled) return;  // switched off by somebody who heard it first
    heard.insert(name);
    if (!info.ActivateOnFirstEvent && heard.size() < info.EventsNames.size()) return;
    completed();
    heard.clear();
}

Json MultiTriggerEvent::Save() const {
    Json names = Json::List();
    for (const std::string& name : heard) names.Add(name);
    return names;
}

void MultiTriggerEvent::Load(const Json& stored) {
    heard.clear();
    for (const Json& name : ItemsOf(stored))
        if (std::ranges::find(info.EventsNames, name.AsText()) != info.EventsNames.end()) heard.insert(name.AsText());
}

// What all have in common

Trigger::Trigger(std::shared_ptr<const TriggerConfig> given, PromoEventDispatcher& events, std::function<void()> activated)
    : config(std::move(given)),
      events(events),
      activated(std::move(activated)),
      resets(config->ResetEventInfo, events, [this] { ResetTrigger(); }),
      enables(config->EnableEventInfo, events, [this] { SetEnabled(true); }),
      disables(config->DisableEventInfo, events, [this] { SetEnabled(false); }) {}

void Trigger::SetEnabled(bool on) {
    if (std::exchange(isEnabled, on) != on) UpdateState();
}

void Trigger::UpdateState() {
    isListening = true;
    resets.SetEnabled(isEnabled || !config->ResetOnDisable);
    enables.SetEnabled(true);
    disables.SetEnabled(isEnabled);
    if (!isEnabled && config->ResetOnDisable) ResetTrigger();
}

void Trigger::ResetTrigger() {
    for (MultiTriggerEvent* set : {&resets, &enables, &disables}) set->ResetTriggerEvents();
    activations = 0;
    clock = lastActivation = -1;
}

void Trigger::Activate(int64_t time) {
    lastActivation = time;
    if (config->MaxActivations >= 1) activations++;
    activated();
    for (const std::string& name : config->OnActivateEvents) events.PublishPromoEvent(name);
}

Json Trigger::Save() const {
    return Json::Object({{"Kind", detail::SimpleName(typeid(*config))},
                         {"Enabled", isEnabled},
                         {"Listens", isListening},
                         {"LastActivationTimestamp", lastActivation},
                         {"NumActivations", activations},
                         {"currentTimestamp", clock},
                         {"disableTriggerEvent", disables.Save()},
                         {"enableTriggerEvent", enables.Save()},
                         {"resetTriggerEvent", resets.Save()}});
}

void Trigger::Restore(const Json& stored) {
    stored["Kind"].AsText() == detail::SimpleName(typeid(*config)) ? Load(stored) : SetEnabled(stored["Enabled"].AsSwitch());
}

void Trigger::Load(const Json& stored) {
    lastActivation = stored["LastActivationTimestamp"].AsWhole(-1);
    activations = stored["NumActivations"].AsInt();
    clock = stored["currentTimestamp"].AsWhole(-1);
    isEnabled = stored["Enabled"].AsSwitch();
    resets.Load(stored["resetTriggerEvent"]);
    enables.Load(stored["enableTriggerEvent"]);
    disables.Load(stored["disableTriggerEvent"]);
    if (isEnabled || stored["Listens"].AsSwitch()) UpdateState();
}

// By names

namespace {

class TriggerOnEvent final : public Trigger {
public:
    TriggerOnEvent(std::shared_ptr<const TriggerOnEventConfig> own, PromoEventDispatcher& events, std::function<void()> activated)
        : Trigger(own, events, std::move(activated)),
          needed(own->maxCount),
          names(own->activationEventConfig, events, [this] { Count(); }) {}

    void SetCurrentTimestamp(int64_t now) override {
        if (CanActivate()) clock = std::max(clock, now);
    }
    int64_t LastActivation(int64_t otherwise) const override { return otherwise; }
    int EventCount() const override { return count; }
    void ResetTrigger() override {
        Trigger::ResetTrigger();
        names.ResetTriggerEvents();
        count = 0;
    }
    void SoftResetTrigger() override {
        Trigger::SoftResetTrigger();
        count = 0;
    }
    Json Save() const override {
        Json stored = Trigger::Save();
        stored.Set("Count", count);
        stored.Set("activationEvent", names.Save());
        return stored;
    }
    void Load(const Json& stored) override {
        count = stored["Count"].AsInt();
        names.Load(stored["activationEvent"]);
        Trigger::Load(stored);
    }

private:
    void Count() {
        count++;
        if (!CanActivate() || count < needed) return;
        count = 0;
        Activate(clock);
    }
    void UpdateState() override {
        names.SetEnabled(isEnabled);
        Trigger::UpdateState();
    }

    const int needed;
    int count = 0;
    MultiTriggerEvent names;
};

// By time

class TriggerOnDeltaTime final : public Trigger {
public:
    TriggerOnDeltaTime(std::shared_ptr<const TriggerOnDeltaTimeConfig> own, PromoEventDispatcher& events, std::function<void()> activated)
        : Trigger(own, events, std::move(activated)), catchesUp(own->allowTriggerMoreThanOnceOnUpdate), period(own->DeltaTime) {}

    void SetCurrentTimestamp(int64_t now) override {
        if (!CanActivate() || now < clock) return;
        if (clock < 0) start = now;
        clock = now;
        if (period < 1) return;
        constexpr int64_t most = 100;  // after a long absence the oldest don't count
        int64_t due = (clock - start) / period;
        if (catchesUp && due > most) start += (due - most) * period;
        for (due = std::min(due, catchesUp ? most : 1); due > 0 && CanActivate() && clock >= 0; due--) {
            start += period;
            Activate(start);
        }
    }
    int64_t TimeOfNextActivation() const override { return clock < 0 || start + period < clock ? -1 : start + period; }
    int64_t NextAfter(int64_t time) const override { return time + period; }
    void ResetTrigger() override {
        Trigger::ResetTrigger();
        start = -1;
    }
    void SoftResetTrigger() override { clock = start = -1; }
    Json Save() const override {
        Json stored = Trigger::Save();
        stored.Set("startTimestamp", start);
        stored.Set("deltaTime", period);
        return stored;
    }
    void Load(const Json& stored) override {
        start = stored["startTimestamp"].AsWhole(-1);
        period = stored["deltaTime"].AsInt(period);
        Trigger::Load(stored);
    }

private:
    const bool catchesUp;
    int period;  // one that runs keeps its length when the offer is changed
    int64_t start = -1;
};

/// At dates; the next one is looked for when it is needed.
class TriggerOnDateBase : public Trigger {
public:
    using Trigger::Trigger;

    void SetCurrentTimestamp(int64_t now) override {
        if (!CanActivate() || now < 0) return;
        clock = std::max(clock, now);
        if (next == -1) next = GetClosestActivationTimestamp(clock);
        if (next > clock || (next == -1 && !PassedDatesCount())) return;
        Activate(std::exchange(next, GetClosestActivationTimestamp(clock)));
    }
    int64_t TimeOfNextActivation() const override { return next; }
    int64_t NextAfter(int64_t time) const override { return GetClosestActivationTimestamp(time); }
    void ResetTrigger() override {
        Trigger::ResetTrigger();
        next = -1;
    }
    void SoftResetTrigger() override { clock = next = -1; }
    Json Save() const override {
        Json stored = Trigger::Save();
        stored.Set("timeOfNextActivation", next);
        return stored;
    }
    void Load(const Json& stored) override {
        next = stored["timeOfNextActivation"].AsWhole(-1);
        Trigger::Load(stored);
    }

private:
    virtual int64_t GetClosestActivationTimestamp(int64_t time) const = 0;
    virtual bool PassedDatesCount() const = 0;

    int64_t next = -1;
};

class TriggerOnDate final : public TriggerOnDateBase {
public:
    TriggerOnDate(std::shared_ptr<const TriggerOnDateConfig> own, PromoEventDispatcher& events, std::function<void()> activated)
        : TriggerOnDateBase(own, events, std::move(activated)), dates(own->ActivationDates) {}

private:
    int64_t GetClosestActivationTimestamp(int64_t time) const override {
        int64_t closest = -1;
        for (int64_t date : dates)
            if (date > time && (closest == -1 || date < closest)) closest = date;
        return closest;
    }
    bool PassedDatesCount() const override { return true; }

    const std::vector<int64_t>& dates;
};

class TriggerOnRecurringDate final : public TriggerOnDateBase {
public:
    TriggerOnRecurringDate(std::shared_ptr<const TriggerOnRecurringDateConfig> own, PromoEventDispatcher& events,
                           std::function<void()> activated)
        : TriggerOnDateBase(own, events, std::move(activated)), dates(own->ActivationDates) {}

private:
    int64_t GetClosestActivationTimestamp(int64_t time) const override {
        int64_t closest = -1;
        for (const DateComponents& date : dates)
            if (const int64_t next = CalculateNextTimestamp(date, time); next > time && (closest == -1 || next < closest)) closest = next;
        return closest;
    }
    bool PassedDatesCount() const override { return false; }

    /// The minute first, then the hour, then the day.
    static int64_t CalculateNextTimestamp(const DateComponents& date, int64_t time) {
        constexpr int64_t minute = 60, hour = 60 * minute, day = 24 * hour;
        const auto ahead = [](int64_t wanted, int64_t present, int64_t round) { return ((wanted - present) % round + round) % round; };
        time -= time % minute;
        if (date.minute >= 0) time += ahead(date.minute, time / minute % 60, 60) * minute;
        if (date.hour >= 0) time += ahead(date.hour, time / hour % 24, 24) * hour;
        constexpr int64_t firstDay = 4;  // 1970 began on a Thursday
        if (date.weekday != WeekDay::None) time += ahead(static_cast<int64_t>(date.weekday) - 1, (time / day + firstDay) % 7, 7) * day;
        return time;
    }

    const std::vector<DateComponents>& dates;
};

// Of several others

enum class Nesting { And, Or, Sequence };

class TriggerOnNestedTriggers final : public Trigger {
public:
    TriggerOnNestedTriggers(std::shared_ptr<const TriggerOnNestedTriggersConfig> own, Nesting nesting, PromoEventDispatcher& events,
                            std::function<void()> activated)
        : Trigger(own, events, std::move(activated)), nesting(nesting) {
        for (const std::shared_ptr<TriggerConfig>& child : own->triggerConfigs)
            if (auto trigger = Trigger::InstantiateTrigger(child, events, [this, i = children.size()] { ActivatedTrigger(i); }))
                children.push_back({std::move(trigger)});
    }

    void SetCurrentTimestamp(int64_t now) override {
        if (!CanActivate()) return;
        for (Child& child : children)
            if (!child.isDone) child.trigger->SetCurrentTimestamp(now);
        if (isEnabled) clock = now;  // else it has done its work, and the next round begins with a time of its own
    }
    int64_t TimeOfNextActivation() const override {
        if (nesting == Nesting::Or) return FirstOfChildren();
        const size_t count = children.size();
        if (nesting != Nesting::Sequence || count == 0 || (count > 1 && !children[count - 2].isDone)) return -1;
        return children.back().trigger->TimeOfNextActivation();
    }
    void ResetTrigger() override {
        Trigger::ResetTrigger();
        for (Child& child : children) child.trigger->ResetTrigger();
        BeginAgain();
    }
    void SoftResetTrigger() override {
        Trigger::SoftResetTrigger();
        for (Child& child : children) child.trigger->SoftResetTrigger();
        BeginAgain();
    }
    Json Save() const override {
        Json stored = Trigger::Save(), list = Json::List();
        for (const Child& child : children) list.Add(Json::Object({{"Activated", child.isDone}, {"Trigger", child.trigger->Save()}}));
        stored.Set("triggersStatus", list);
        return stored;
    }
    void Load(const Json& stored) override {
        const std::vector<Json> list = ItemsOf(stored["triggersStatus"]);
        for (size_t i = 0; i < children.size() && i < list.size(); i++) {
            children[i].isDone = list[i]["Activated"].AsSwitch();
            children[i].trigger->Restore(list[i]["Trigger"]);
        }
        Trigger::Load(stored);
    }

private:
    struct Child {
        std::unique_ptr<Trigger> trigger;
        bool isDone = false;
    };

    /// Of those that know it: one is enough.
    int64_t FirstOfChildren() const {
        int64_t first = -1;
        for (const Child& child : children)
            if (const int64_t next = child.trigger->TimeOfNextActivation(); next >= 0 && (first < 0 || next < first)) first = next;
        return first;
    }
    void BeginAgain() {
        for (Child& child : children) child.isDone = false;
        isBeginning = true;
        if (isEnabled) UpdateState();
        isBeginning = false;
    }
    void UpdateState() override {
        bool isTurn = isEnabled;
        for (Child& child : children) {
            child.trigger->SetEnabled(isTurn && !child.isDone);
            if (isTurn && !child.isDone) child.trigger->SetCurrentTimestamp(clock);
            if (nesting == Nesting::Sequence && !child.isDone) isTurn = false;
        }
        Trigger::UpdateState();
    }
    void ActivatedTrigger(size_t index) {
        if (!CanActivate() || isBeginning) return;  // a date that has passed would begin it again without end
        Child& child = children[index];
        child.isDone = true;
        clock = child.trigger->LastActivation(clock);
        child.trigger->SetEnabled(false);
        const bool areAllDone = std::ranges::all_of(children, &Child::isDone);
        if (areAllDone || nesting == Nesting::Or)
            Activate(clock);
        else if (nesting == Nesting::Sequence && index + 1 < children.size())
            children[index + 1].trigger->SetEnabled(true);
    }
    void Activate(int64_t time) override {
        Trigger::Activate(time);
        for (Child& child : children) child.trigger->SoftResetTrigger();
        BeginAgain();
    }

    const Nesting nesting;
    std::vector<Child> children;
    bool isBeginning = false;
};

template <typename T>
std::shared_ptr<const T> As(const std::shared_ptr<const TriggerConfig>& config) {
    return std::dynamic_pointer_cast<const T>(config);
}

}  // namespace

std::unique_ptr<Trigger> Trigger::InstantiateTrigger(std::shared_ptr<const TriggerConfig> config, PromoEventDispatcher& events,
                                                     std::function<void()> activated) {
    const auto nested = [&](Nesting nesting) {
        return std::make_unique<TriggerOnNestedTriggers>(As<TriggerOnNestedTriggersConfig>(config), nesting, events, activated);
    };
    if (const auto own = As<TriggerOnEventConfig>(config)) return std::make_unique<TriggerOnEvent>(own, events, activated);
    if (const auto own = As<TriggerOnDeltaTimeConfig>(config)) return std::make_unique<TriggerOnDeltaTime>(own, events, activated);
    if (const auto own = As<TriggerOnDateConfig>(config)) return std::make_unique<TriggerOnDate>(own, events, activated);
    if (const auto own = As<TriggerOnRecurringDateConfig>(config)) return std::make_unique<TriggerOnRecurringDate>(own, events, activated);
    if (As<TriggerOnNestedAndTriggersConfig>(config)) return nested(Nesting::And);
    if (As<TriggerOnNestedOrTriggersConfig>(config)) return nested(Nesting::Or);
    if (As<TriggerOnNestedSequencedTriggersConfig>(config)) return nested(Nesting::Sequence);
    return nullptr;
}

}  // namespace Corvalen::PromoSystem
