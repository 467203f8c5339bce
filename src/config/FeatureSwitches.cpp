#include "config/FeatureSwitches.h"

#include "config/GolfABTests.h"

namespace {

/// Group A has the feature, the control group doesn't; any other group keeps what it had.
template <typename Switch>
void FollowGroup(AbTests test, Switch& value, Switch on, Switch off) {
    const std::string group = GolfABTests::GetGroupOrControl(test);
    if (group == "A")
        value = on;
    else if (group == GolfABTests::ControlGroupName || group == "Control")
        value = off;
}

}  // namespace

void ShootoutGameplayTypeConfig::Init() {
    const std::string group = GolfABTests::GetGroupForAbTest(AbTests::shootout);
    if (group.empty() || group == "Control")
        configStandardMode = TimeBased;
    else if (group == "A" || group == "B")
        configStandardMode = Shootout;
}

void RushGameplayTypeConfig::Init() {
    if (GolfABTests::GetGroupForAbTest(AbTests::rush) == "B")
        rushConfig = disabled;
    else
        FollowGroup(AbTests::rush, rushConfig, available_at_level, available_since_start);
}

FreeCoinsConfig::ABTestSetup FreeCoinsConfig::Config() {
    return GolfABTests::GetGroupForAbTest(AbTests::limited_free_coins) == "A" ? only_with_fb_login : none;
}

void PiggyBankFeatureConfig::Init() {
    FollowGroup(AbTests::piggy_bank, featureConfig, enabled, disabled);
}
void MissionsFeatureConfig::Init() {
    FollowGroup(AbTests::daily_missions, featureConfig, enabled, disabled);
}
