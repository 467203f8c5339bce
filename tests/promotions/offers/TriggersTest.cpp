#include <gmock/gmock.h>

#include "promotions/offers/Trigger.h"

using namespace Corvalen::PromoSystem;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Times = std::vector<int64_t>;

/// A trigger that is switched on, and the moments that it tells.
struct Alarm {
    template <typename Config>
    explicit Alarm(Config config)
        : trigger(Trigger::InstantiateTrigger(std::make_shared<Config>(std::move(config)), events,
                                              [this] { rung.push_back(trigger->LastActivation(0)); })) {
        trigger->SetEnabled(true);
    }
    Times At(const Times& times) {
        rung.clear();
        for (int64_t time : times) trigger->SetCurrentTimestamp(time);
        return rung;
    }

    PromoEventDispatcher events;
    Times rung;
    std::unique_ptr<Trigger> trigger;
};

TriggerOnDeltaTimeConfig Every(int seconds, bool catchesUp = false, int most = 0) {
    TriggerOnDeltaTimeConfig config;
    config.DeltaTime = seconds;
    config.allowTriggerMoreThanOnceOnUpdate = catchesUp;
    config.MaxActivations = most;
    return config;
}
std::shared_ptr<TriggerConfig> When(std::vector<std::string> names) {
    auto config = std::make_shared<TriggerOnEventConfig>();
    config->activationEventConfig.EventsNames = std::move(names);
    return config;
}
template <typename Nested>
Nested Of(std::vector<std::shared_ptr<TriggerConfig>> children) {
    Nested config;
    config.triggerConfigs = std::move(children);
    return config;
}

}  // namespace

TEST(Triggers, PeriodsEndOneAfterTheOther) {
    EXPECT_THAT(Alarm(Every(60)).At({1000, 1030, 1060}), ElementsAre(1060));
    EXPECT_THAT(Alarm(Every(60)).At({1000, 1250, 1250, 1250, 1250, 1250}), ElementsAre(1060, 1120, 1180, 1240));
    EXPECT_THAT(Alarm(Every(60, true)).At({1000, 1250}), ElementsAre(1060, 1120, 1180, 1240));
    EXPECT_THAT(Alarm(Every(60, true, 2)).At({1000, 1250, 9999}), ElementsAre(1060, 1120));

    Alarm begun(Every(60)), later(Every(5000));
    begun.At({1000});
    later.trigger->Restore(begun.trigger->Save());
    EXPECT_THAT(later.At({1060}), ElementsAre(1060)) << "as long as when it began";
}

TEST(Triggers, DatesCountFromNowOn) {
    TriggerOnDateConfig dates;
    dates.ActivationDates = {100, 200};
    EXPECT_THAT(Alarm(dates).At({150, 199, 205}), ElementsAre(200));
    dates.ActivationDates = {100};
    dates.MaxActivations = 1;
    EXPECT_THAT(Alarm(dates).At({150, 151}), ElementsAre(-1)) << "all have passed";

    constexpr int64_t monday = 4 * 86400, hour = 3600, minute = 60;  // in January 1970
    TriggerOnRecurringDateConfig recurring;
    recurring.ActivationDates = {{WeekDay::None, 10, 30}};
    const int64_t half = monday + 10 * hour + 30 * minute;
    EXPECT_THAT(Alarm(recurring).At({half + 40, half + 50, half + minute, half + 23 * hour}), IsEmpty());
    EXPECT_THAT(Alarm(recurring).At({half + minute, half + 24 * hour}), ElementsAre(half + 24 * hour));
    recurring.ActivationDates = {{WeekDay::Monday, 10, 30}};
    EXPECT_THAT(Alarm(recurring).At({monday + 86400 + 10 * hour + 45 * minute + 20, half + 7 * 86400}), ElementsAre(half + 7 * 86400));
}

TEST(Triggers, OthersCombine) {
    Alarm both(Of<TriggerOnNestedAndTriggersConfig>({When({"a"}), std::make_shared<TriggerOnDeltaTimeConfig>(Every(60))}));
    both.At({1000, 1010});
    both.events.PublishPromoEvent("a");
    EXPECT_THAT(both.At({1059, 1060}), ElementsAre(1060));
    EXPECT_THAT(both.At({1070, 1130}), IsEmpty()) << "both are needed again";

    Alarm inTurn(Of<TriggerOnNestedSequencedTriggersConfig>({When({"a"}), When({"b"})}));
    inTurn.At({5});
    for (const char* name : {"b", "a", "b", "b"}) inTurn.events.PublishPromoEvent(name);
    EXPECT_EQ(inTurn.rung.size(), 1u);

    Alarm all(*std::static_pointer_cast<TriggerOnEventConfig>(When({"a", "b"})));
    for (const char* name : {"a", "a", "b", "b"}) all.events.PublishPromoEvent(name);
    EXPECT_EQ(all.rung.size(), 1u);
    const Json stored = all.trigger->Save();  // "b" was heard
    Alarm later(*std::static_pointer_cast<TriggerOnEventConfig>(When({"a", "b"})));
    later.trigger->Restore(stored);
    later.events.PublishPromoEvent("a");
    EXPECT_EQ(later.rung.size(), 1u);
}

TEST(Triggers, WithoutEndAreCutOff) {
    auto loop = std::static_pointer_cast<TriggerOnEventConfig>(When({"again"}));
    loop->OnActivateEvents = {"again"};
    Alarm alarm(*loop);
    alarm.events.PublishPromoEvent("again");
    EXPECT_LE(alarm.rung.size(), 64u);
}
