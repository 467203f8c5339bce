/*
 * Turns progress made in the game into analytics events sent through GolfHalvern::Report. OnStart
 * ties the handlers to achievements, seasons, starter kits, opened boxes and the customization
 * page. Achievements, ranks, kits and boxes are reported as they happen. The customization
 * handlers instead share one stored visit: OnCustomizationEnter opens it, and OnCustomizationExit
 * reports and clears it when the tab changes or the screen is left, so a duration covers a single
 * tab.
 */
#include "analytics/reports/ProgressReports.h"

#include <algorithm>

#include "analytics/GolfHalvern.h"
#include "analytics/UIStateDetector.h"
#include "analytics/reports/ReportValues.h"
#include "config/ConfigurationHandlers.h"
#include "config/handlers/TierStarterKitsConfigurationHandler.h"
#include "engine/data/Numbers.h"
#include "engine/time/Clocks.h"
#include "progression/achievements/AchievementsManager.h"
#include "rewards/RoomsAbove.h"
#include "seasons/pass/SeasonManager.h"
#include "tiers/TierStarterKitsManager.h"

REGISTER(ProgressReports) {}

void ProgressReports::OnStart() {
    AchievementsManager::Instance()->OnAchievementLeveledUp.Do(this, &ProgressReports::OnAchievementCompleted);
    AchievementsManager::Instance()->OnAchievementRewardCollected.Do(this, &ProgressReports::OnAchievementCollected);
    SeasonManager::Instance()->RankGained.Do(this, &ProgressReports::OnSeasonRankUp);
    TierStarterKitsManager::Activated.Do(this, [](int kit, int activations) { OnStarterKitActivation(kit, activations); });
    RewardMoments::BoxOpened.Do(this, [](auto... box) { OnChestOpened(box...); });
    UICustomizationTabsPage::TabChanged.Add(this, &ProgressReports::OnCustomizationTabChange);
    UICustomizationTabsPage::KindChosen.Add(this, &ProgressReports::OnCustomizationEnter);
    UIStateDetector::Instance()->Left.Add(this, &ProgressReports::OnScreenLeft);
}

// Achievements, season, offers of kits

static void ReportAchievement(const Achievement& achievement, int level, const char* action) {
    const auto& rewards = achievement.Config.AchiRewards;
    const auto index = static_cast<size_t>(level);
    // The level is used as the index of the reward. A level past the end, or a negative one, which
    // the cast turns into a huge number, gets a default reward instead of reading out of bounds:
    // with 3 rewards, level 2 takes the last one and level 3 the default.
    const AchievementConfig::Reward reward = index < rewards.size() ? rewards[index] : AchievementConfig::Reward();
    GolfHalvern::Report("achievement", Json::Object({{"achievement_id", achievement.Config.TagTitle},
                                                     {"action", action},
                                                     {"reward_amount", reward.amount},
                                                     {"reward_type", reward.isHardCurrency ? "cash" : "coins"}}));
}

void ProgressReports::OnAchievementCompleted(const Achievement& achievement, int level) {
    ReportAchievement(achievement, level, "completed");
}
void ProgressReports::OnAchievementCollected(const Achievement& achievement, int level) {
    ReportAchievement(achievement, level, "collected");
}

void ProgressReports::OnSeasonRankUp() {
    const SeasonManager& season = *SeasonManager::Instance();
    // A copy, because the next line strips it down to its digits: "season_12" is sent as 12.
    // Digits from separate places run together, so "s2_w3" would give 23. What does not parse is
    // sent as 0.
    std::string digits = season.seasonId;
    std::erase_if(digits, [](char letter) { return letter < '0' || letter > '9'; });
    GolfHalvern::Report("season_rank_up",
                        Json::Object({{"current_rank", season.Rank()}, {"season_id", Numbers::ParseInt(digits).value_or(0)}}));
}

void ProgressReports::OnStarterKitActivation(int kit, int activations) {
    // The result may be null; the activation is then still reported, with an empty name.
    const TierStarterKitsData* data = ConfigurationHandlers::Current().TierStarterKitsConfigs->GetStarterKitsData(kit);
    GolfHalvern::Report("starter_kit_activation",
                        Json::Object({{"activations_count", activations}, {"starter_kit_name", data ? data->Package : ""}}));
}

// Boxes

void ProgressReports::OnChestOpened(BoxCategory category, const Prizes& contents, bool isAnother) {
    // Any other category leaves the type null, and the box is not reported at all.
    const char* type = category == BoxCategory::common    ? "standard"
                       : category == BoxCategory::premium ? "premium"
                       : category == BoxCategory::vip     ? "vip"
                                                          : nullptr;
    if (!type) return;
    Json items = Json::List();
    for (const auto& item : contents) items.Add(Json::Object({{"item", ItemOf(item->id)}, {"amount", item->quantity}}));
    // The placement is the page shown now if isAnother is set, and otherwise the page before it.
    GolfHalvern::Report("chest",
                        Json::Object({{"chest_items", std::move(items)},
                                      {"chest_type", type},
                                      {"placement", isAnother ? UIStateDetector::CurrentPage() : UIStateDetector::PreviousPage()}}));
}

// The page of clubs and balls

void ProgressReports::OnCustomizationTabChange(UICustomizationTabsPage::CustomizationTabs tab) {
    // The exit must come first: it reports the old tab from the stored visit, which the enter then
    // overwrites. The other way round, the old tab would be lost and the new one reported with
    // almost no duration.
    OnCustomizationExit();
    OnCustomizationEnter(tab);
}

/// What the player has looked at since the last change of tab was only on his way here.
void ProgressReports::OnCustomizationEnter(UICustomizationTabsPage::CustomizationTabs tab) {
    // The page is stored now, since another one may be current by the time the exit reports the
    // visit.
    customization = {.CurrentTab = tab, .Placement = UIStateDetector::CurrentPage(), .entryTimeStamp = FrameTime::Now()};
}

void ProgressReports::OnScreenLeft(const std::string& name) {
    if (name == "CustomizationTabsPage") OnCustomizationExit();
}

void ProgressReports::OnCustomizationExit() {
    // Tab changes and leaving the screen both end up here, so there may be no open visit; then
    // nothing is sent.
    if (!customization) return;
    // Indexed by the value of the tab without a check, so the order must follow CustomizationTabs
    // and a new tab needs a name here.
    constexpr const char* names[] = {"Clubs", "Effects", "Skins", "Trails"};
    GolfHalvern::Report("character_customisation", Json::Object({{"category", names[static_cast<size_t>(customization->CurrentTab)]},
                                                                 {"duration", Rounded(FrameTime::Now() - customization->entryTimeStamp)},
                                                                 {"placement", customization->Placement}}));
    // Keeps a later exit from reporting the same visit again.
    customization.reset();
}
