#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/objects/Asset.h"
#include "promotions/offers/OnMistake.h"

namespace Corvalen::PromoSystem {

/// Names that a trigger waits for: all of them, in any order, or the first that comes.
struct MultiTriggerEventInfo {
    std::vector<std::string> EventsNames;
    bool ActivateOnFirstEvent = false;
};

/// All names that somebody waits for, and all that somebody publishes.
struct EventNames {
    std::set<std::string> awaited, published;
};

/// When one step of an offer happens. All times are promotion time (PromoTime), -1 for none.
struct TriggerConfig : Part {
    std::string TriggerName;
    int MaxActivations = 0;  // then it is silent until it is reset; 0 for no end
    bool ResetOnDisable = false;
    std::vector<std::string> OnActivateEvents;  // published after each activation
    MultiTriggerEventInfo ResetEventInfo, EnableEventInfo, DisableEventInfo;

    virtual void Check(const OnMistake& tell) const;
    virtual void AddEvents(EventNames& all) const;
};

struct TriggerOnEventConfig final : TriggerConfig {
    int maxCount = 1;  // complete sets for one activation
    MultiTriggerEventInfo activationEventConfig;

    void Check(const OnMistake& tell) const override;
    void AddEvents(EventNames& all) const override;
};

struct TriggerOnDeltaTimeConfig final : TriggerConfig {
    int DeltaTime = 0;  // seconds, from the first time that it is given
    bool allowTriggerMoreThanOnceOnUpdate = false;

    void Check(const OnMistake& tell) const override;
};

struct TriggerOnDateConfig final : TriggerConfig {
    std::vector<int64_t> ActivationDates;

    void Check(const OnMistake& tell) const override;
};

enum class WeekDay { None, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };
VALUE_NAMES(WeekDay, None, Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday)

/// Of the local clock. None and -1 mean any.
struct DateComponents {
    WeekDay weekday = WeekDay::None;
    int hour = -1, minute = -1;
};
struct TriggerOnRecurringDateConfig final : TriggerConfig {
    std::vector<DateComponents> ActivationDates;

    void Check(const OnMistake& tell) const override;
};

struct TriggerOnNestedTriggersConfig : TriggerConfig {
    std::vector<std::shared_ptr<TriggerConfig>> triggerConfigs;

    void Check(const OnMistake& tell) const override;
    void AddEvents(EventNames& all) const override;
};
struct TriggerOnNestedAndTriggersConfig final : TriggerOnNestedTriggersConfig {};
struct TriggerOnNestedOrTriggersConfig final : TriggerOnNestedTriggersConfig {};
struct TriggerOnNestedSequencedTriggersConfig final : TriggerOnNestedTriggersConfig {};

}  // namespace Corvalen::PromoSystem
