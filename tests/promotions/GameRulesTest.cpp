// What rules know of the game, and when they run.

#include <gmock/gmock.h>

#include "ads/GolfVideoAds.h"
#include "config/GolfABTests.h"
#include "customization/Wardrobe.h"
#include "gameplay/state/MatchState.h"
#include "menu/Menu.h"
#include "menu/doors/Purchases.h"
#include "promotions/PromotionReports.h"
#include "promotions/rules/GolfRuledActions.h"
#include "rewards/RoomsAbove.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct Store : Feature<IPurchases> {
    void Buy(const std::string&, Ended) override {}
    void Checkout(const std::string&, std::function<void(Prizes&)>) override {}
    std::optional<Offer> Find(const std::string&) const override { return {}; }
    bool HasPaid() const override { return false; }
};

/// A new player, and the rules of the sheet, which tell by their names that they ran.
class GameRules : public testing::Test {
protected:
    GameRules() {
        auto& sheet = ConfigurationHandlers::Current().ruledActionConfigurationHandler->rules;
        sheet.clear();
        for (const Enumeration::Value& event : EnumerationOf(RuleEvent()).Values()) {
            const std::string name(event.name);
            sheet.push_back({name, true, R"({"SendAdjustEventAction": {"value": ")" + name + R"("}})", R"({"PassRule": null})", ""});
        }
        PromotionReports::AttributionEvent.Do(&store, [this](const std::string& event) { told.push_back(event); });
        StartGame();
        Login("anna");
    }
    ~GameRules() override {
        PromotionReports::AttributionEvent.Clear();
        GolfABTests::SetGroups({});
    }

    void StartGame() {
        if (rules) rules->Object().DestroyNow();
        rules = &SceneObject::Create("Rules").Add<GolfRuledActions>();
        world.RunFrame();
    }
    void Login(const std::string& player) {
        rules->OnSessionStarted();
        rules->Data.OnSessionState(player);
        told.clear();
    }
    void Upgrade(int club) { world.clubs->Upgraded.Raise(*world.clubs->GetClub(club)); }
    void Play(const std::vector<int>& ranks) {
        for (int rank : ranks) rules->OnMatchEnded(rank);
    }
    void Pass(double seconds) {
        world.clocks.Advance(seconds);
        Menu::HomePageShown.Raise();
    }
    static bool Holds(const std::string& rule) { return Orv_RuledActions::Rule::Make(Json::Parse(rule).value())->ConditionIsMet(); }

    Wardrobe world;
    Store store;
    Ref<GolfRuledActions> rules;
    std::vector<std::string> told;
};

}  // namespace

// Each holds only after what stands beside it.
TEST_F(GameRules, KnowThePlayer) {
    struct Case {
        const char* rule;
        std::function<void()> happens;
    };
    CurrenciesData& balances = *world.player->CurrenciesData;
    const std::vector<Case> cases = {
        {R"({"CurrentCoinsAmount": {"value": 4000000000}})", [&] { balances.SoftCurrency = 4'000'000'000; }},
        {R"({"CurrentGemsAmount": {"range": {"inferior": {"value": 100, "included": false}}}})", [&] { balances.HardCurrency = 101; }},
        {R"({"UserLevel": {"range": {"inferior": {"value": 3, "included": true}}}})", [&] { world.player->ActivityDetails->SetLevel(3); }},
        {R"({"WinStreak": {"value": 2}})",
         [&] {
             Play({1, 2, 1, 1});
         }},
        {R"({"LoseStreak": {"value": 3}})",
         [&] {
             Play({2, 3, 2});
         }},
        {R"({"PlayedMatchesAmount_UserIndependent": {"value": 8}})", [&] { Play({1}); }},
        {R"({"WatchedVideoAdsAmount_UserIndependent": {"value": 1}})",
         [&] { GolfVideoAds::Instance()->OnVideoAdsWatched.Raise("shop", "success"); }},
        {R"({"OpenedTimedChestsAmount_UserIndependent": {"value": 1}})",
         [&] {
             for (const auto& [isTimed, isTutorial] : {std::pair(true, false), {false, false}, {true, true}})
                 RewardMoments::BoxPageShown.Raise(isTimed, isTutorial);
         }},
        {R"({"TotalPlaytimeSeconds_UserIndependent": {"range": {"inferior": {"value": 600, "included": true}}}})", [&] { Pass(601); }},
        {R"({"SecondsFromInstallation": {"range": {"inferior": {"value": 86400, "included": true}}}})", [&] { Pass(86'400); }},
        {R"({"CurrentEquippedClub": {"clubId": 502}})",
         [&] {
             world.clubs->UpdateClubQuantity(502, 1, 1);
             world.clubs->EquipClub(502);
         }},
        {R"({"CurrentEquippedClub": {"terrainType": 0, "clubId": 500}})", [&] { world.clubs->EquipClub(500); }},
        {R"({"LastUpgradedClub": {"clubId": 600}})", [&] { Upgrade(600); }},
        {R"({"LastUpgradedClub": {"terrainType": 0}})", [&] { Upgrade(500); }},
        {R"({"CurrentEquippedClubUpgradeCost": {"clubId": 500, "range": {"inferior": {"value": 51, "included": true}}}})",
         [&] { world.clubs->UpdateClubQuantity(500, 2, 5); }},
        {R"({"CurrentEquippedClubUpgradeCardsNeeded": {"terrainType": 0, "value": 4}})",
         [&] { world.clubs->UpdateClubQuantity(500, 2, 6); }},
        {R"({"LastPurchasedProduct": {"value": "gems_small"}})", [&] { store.Settled.Raise("gems_small", true); }},
        {R"({"LastPurchasedProductIsContainedInto": {"value": ["coins_small", "coins_large"]}})",
         [&] { store.Settled.Raise("coins_large", true); }},
        {R"({"AbTestedRule": {"TestName": "rush", "Groups": {"default": {"FailRule": null}, "B": {"PassRule": null}}}})",
         [&] {
             GolfABTests::SetGroups({{"rush", "B"}});
         }},
        {R"({"AbTestedRule": {"TestName": "rush", "Groups": {"default": {"PassRule": null}, "B": {"FailRule": null}}}})",
         [&] { GolfABTests::SetGroups({}); }},
    };
    for (const auto& [rule, happens] : cases) {
        EXPECT_FALSE(Holds(rule)) << rule;
        happens();
        EXPECT_TRUE(Holds(rule)) << rule;
    }
    MatchState& match = SceneObject::Create("Match").Add<MatchState>();
    EXPECT_FALSE(Holds(R"({"LastMatchTier": {"value": 4}})"));
    match.CurrentSelectedTierId = 4;
    EXPECT_TRUE(Holds(R"({"LastMatchTier": {"value": 4}})"));
    EXPECT_FALSE(Holds(R"({"CurrentEquippedClubUpgradeCost": {"clubId": 502, "range": {"inferior": {"value": 0, "included": true}}}})"))
        << "it isn't in the bag";
    EXPECT_FALSE(Holds(R"({"CurrentEquippedClub": {"terrainType": 0}})")) << "it names no club";
}

// Whoever wrote it reads why.
TEST_F(GameRules, RefuseWhatIsNotWrittenAsTheyWantIt) {
    const std::vector<std::string> wrong = {"5",
                                            "[]",
                                            "\"x\"",
                                            "{}",
                                            R"({"value": 1.5})",
                                            R"({"value": {}})",
                                            R"({"range": 5})",
                                            R"({"range": {}})",
                                            R"({"value": 1, "range": {}})",
                                            R"({"clubId": "500", "value": 1})",
                                            R"({"clubId": 99999999999, "value": 1})",
                                            R"({"range": {"inferior": {"value": 1}}})",
                                            R"({"range": {"inferior": {"value": 1, "included": 1}}})",
                                            R"({"range": {"inferior": {"value": 1, "included": true}, "more": 1}})",
                                            R"({"TestName": "rush", "Groups": 5})"};
    int count = 0;
    for (const TypeInfo* type : Types::DerivedFrom(TypeOf<Orv_RuledActions::Rule>())) {
        const std::string& name = type->name;
        if (!type->makePart || name == "And" || name == "Or") continue;  // {} is fine for these
        count++;
        for (const std::string& parameters : wrong) {
            if (parameters == "{}" && (name == "PassRule" || name == "FailRule")) continue;
            EXPECT_THROW(Holds("{\"" + name + "\": " + parameters + "}"), Orv_RuledActions::RuleFault) << name << parameters;
        }
    }
    EXPECT_GE(count, 20);
}

TEST_F(GameRules, CountForEachPlayerAndForTheDevice) {
    const auto counted = [&](RuleCounter counter) {
        return std::pair(rules->Data.GetCounter(counter, true), rules->Data.GetCounter(counter, false));
    };
    Play({1, 1, 1});
    Login("ben");
    EXPECT_EQ(counted(RuleCounter::WinStreak), std::pair(0.0f, 3.0f));
    Play({2});
    StartGame();
    Login("anna");
    EXPECT_EQ(counted(RuleCounter::WinStreak), std::pair(3.0f, 3.0f));
    EXPECT_EQ(counted(RuleCounter::PlayedMatches), std::pair(3.0f, 4.0f));
    EXPECT_EQ(rules->Data.CurrentPurchasedProductID, "") << "only of this run of the game";

    const float before = counted(RuleCounter::TotalPlaytimeSeconds).second;
    Pass(100);
    rules->OnPause(true);
    world.clocks.Advance(600);
    Menu::HomePageShown.Raise();  // others hear earlier that the game goes on
    rules->OnPause(false);
    Pass(10);
    world.clocks.Advance(3600);
    StartGame();
    Login("anna");
    EXPECT_NEAR(counted(RuleCounter::TotalPlaytimeSeconds).second - before, 110, 1)
        << "neither a pause nor the time between two runs is play";
}

TEST_F(GameRules, RunWhenTheirEventHappens) {
    const auto events = [&](const std::function<void()>& happens) {
        told.clear();
        happens();
        return told;
    };
    EXPECT_THAT(events([&] { rules->OnSessionStarted(); }), ElementsAre("session_started"));
    EXPECT_THAT(events([&] { Play({2}); }), ElementsAre("match_ended"));
    EXPECT_THAT(events([&] { Upgrade(500); }), ElementsAre("club_upgrade_done"));
    EXPECT_THAT(events([&] { RewardMoments::BoxPageShown.Raise(false, true); }), ElementsAre("chest_opened"));
    EXPECT_THAT(events([&] { world.player->LevelReported.Raise(1); }), ElementsAre("level_updated"));
    EXPECT_THAT(events([&] { Menu::HomePageShown.Raise(); }), ElementsAre("playtime_updated"));
    EXPECT_THAT(events([&] { rules->OnPause(true); }), ElementsAre("application_paused", "playtime_updated"));
    EXPECT_THAT(events([&] { rules->OnPause(false); }), ElementsAre("playtime_updated"));
    EXPECT_THAT(events([&] { rules->OnTestEvent(); }), ElementsAre("test_event"));
    EXPECT_THAT(events([&] { store.Settled.Raise("coins_small", false); }), IsEmpty()) << "it wasn't sold";
    EXPECT_THAT(events([&] { store.Settled.Raise("coins_small", true); }), ElementsAre("purchase_completed"));
    world.player->CurrenciesData->AddHardCurrency(5);
    EXPECT_THAT(events([&] { store.Settled.Raise("coins_small", true); }), ElementsAre("purchase_completed", "hard_currency_spent"));
    for (const char* result : {"skipped", "not_available"})
        EXPECT_THAT(events([&] { GolfVideoAds::Instance()->OnVideoAdsWatched.Raise("shop", result); }), IsEmpty()) << result;
}
