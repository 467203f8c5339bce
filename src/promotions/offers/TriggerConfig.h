#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/objects/Asset.h"

namespace Corvalen::PromoSystem {

/// Names that a trigger waits for: all of them, in any order, or the first that comes.
struct MultiTriggerEventInfo {
    std::vector<std::string> EventsNames;
    bool ActivateOnFirstEvent = false;
};

/// When one step of an offer happens. All times are promotion time (PromoTime), -1 for none.
struct TriggerConfig : Part {
    std::string TriggerName;
    int MaxActivations = 0;  // then it is silent until it is reset; 0 for no end
    bool ResetOnDisable = false;
    std::vector<std::string> OnActivateEvents;  // published after each activation
    MultiTriggerEventInfo ResetEventInfo, EnableEventInfo, DisableEventInfo;
};

struct TriggerOnEventConfig final : TriggerConfig {
    int maxCount = 1;  // complete sets for one activation
    MultiTriggerEventInfo activationEventConfig;
};

struct TriggerOnDeltaTimeConfig final : TriggerConfig {
    int DeltaTime = 0;  // seconds, from the first time that it is given
    bool allowTriggerMoreThanOnceOnUpdate = false;
};

struct TriggerOnDateConfig final : TriggerConfig {
    std::vector<int64_t> ActivationDates;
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
};

struct TriggerOnNestedTriggersConfig : TriggerConfig {
    std::vector<std::shared_ptr<TriggerConfig>> triggerConfigs;
};
struct TriggerOnNestedAndTriggersConfig final : TriggerOnNestedTriggersConfig {};
struct TriggerOnNestedOrTriggersConfig final : TriggerOnNestedTriggersConfig {};
struct TriggerOnNestedSequencedTriggersConfig final : TriggerOnNestedTriggersConfig {};

}  // namespace Corvalen::PromoSystem
