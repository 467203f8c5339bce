// Rules of single handlers that a table of columns doesn't show.

#include <gtest/gtest.h>

#include <climits>

#include "TestWorld.h"
#include "config/FeatureSwitches.h"
#include "config/GolfABTests.h"
#include "config/RoomsAbove.h"
#include "config/Sheets.h"
#include "config/handlers/BoxesConfigurationHandler.h"
#include "config/handlers/ClubConfigurationHandler.h"
#include "config/handlers/GameplayFeaturesHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/handlers/HoleConfigHandler.h"
#include "config/handlers/LeaderboardsConfigurationHandler.h"
#include "config/handlers/LuckyShotConfigHandler.h"
#include "config/handlers/MonkeyConfigHandler.h"
#include "config/handlers/ProgressionConfigurationHandlers.h"
#include "config/handlers/PromotionsConfigurationHandlers.h"
#include "config/handlers/ShootoutRingsHandler.h"
#include "config/handlers/ShopConfigurationHandler.h"
#include "config/handlers/StageDownloadHelperConfigurationHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/handlers/VideoAdsConfigurationHandler.h"
#include "config/player/BoxItem.h"
#include "config/player/PlayerData.h"
#include "engine/data/Log.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "protocol/Request.h"

namespace {

class Handlers : public testing::Test {
protected:
    ~Handlers() override { GolfABTests::SetGroups({}); }

    const TemporaryPlayerFolder folder;
};

std::vector<int> Ids(const std::vector<const HoleConfig*>& holes) {
    std::vector<int> ids;
    for (const HoleConfig* hole : holes) ids.push_back(hole->ID);
    return ids;
}

}  // namespace

TEST_F(Handlers, GeneralValuesConvertOrGiveTheDefault) {
    const HandlersFor handlers(
        R"({"generalList": [{" rateIsEnabled ": true, "one": "1", "half": 2.5, "more": 3.5, "list": "3,,4", "facebookLoginBonus":
        {"name": "fb_login_prize", "default": "8000|100", "A": "8001|10"}, "tested": {"name": "x", "default": 5, "B": 7}}], "pointsList": [{"shots": 1, "points": 10}]})");
    GeneralConfigHandler& general = *handlers.GeneralConfigs;
    EXPECT_TRUE(general.GetBoolValue("rateIsEnabled", false));
    EXPECT_FALSE(general.GetBoolValue("one", false));
    EXPECT_EQ(general.GetIntValue("one", 0), 1);
    EXPECT_EQ(general.GetIntValue("half", 0), 2);
    EXPECT_EQ(general.GetIntValue("more", 0), 4);
    EXPECT_EQ(general.GetIntValue("tested", 1), 1);
    EXPECT_EQ(general.GetFloatValue("half", 0), 2.5f);
    EXPECT_EQ(general.GetFloatValue("tested", 1), 1);
    EXPECT_EQ(general.GetIntArray("list", ','), (std::vector{3, 0, 4}));
    EXPECT_EQ(general.GetPointsByShotsCount(1), 10);
    EXPECT_EQ(general.GetPointsByShotsCount(9), 0);
    EXPECT_EQ(general.GetLoginPrizeInfo().productID, 8000);

    for (auto [group, expected] : {std::pair{"B", 7}, {"", 5}, {"C", 1}}) {
        if (*group)
            GolfABTests::SetGroups({{"x", group}});
        else
            GolfABTests::SetGroups({});
        EXPECT_EQ(general.GetIntAbTestedValue("tested", 1), expected) << group;
    }
    GolfABTests::SetGroups({{"fb_login_prize", "A"}});
    general.SaveLoginPrizeInfo();
    EXPECT_EQ(general.GetLoginPrizeInfo().amount, 10);
}

TEST_F(Handlers, TiersCostAndPayByTestGroup) {
    const HandlersFor handlers(
        R"({"newPlayerMatchesList": [{"id": 2, "terrainType": "Ice", "tierGameplay": "rush", "feeAlternatives": 1, "prizeAlternatives": 1}],
        "playerMatchesList": [{"id": 1, "terrainType": "Sand", "tierGameplay": "standard", "fee": 50, "prize": "150,75", "availableForChallenge": 2,
        "feeAlternatives": {"name": "tier_fees", "default": 50, "A": 40}, "prizeAlternatives": {"name": "tier_fees", "default": "150|75", "A": "300|100|0"}},
        {"id": 3, "terrainType": "Sand", "tierGameplay": "standard"}]})");
    const auto& tiers = handlers.TiersConfigs->TiersConfigByID;
    ASSERT_EQ(tiers.Count(), 2u) << "a tier without alternatives is left out";
    EXPECT_EQ(tiers.begin()->ID, 1);
    const TierConfig& tier = *handlers.TiersConfigs->GetTierConfig(1);
    EXPECT_TRUE(tier.isComingSoonInChallenge);
    EXPECT_EQ(tier.GetFee(), 50);
    EXPECT_EQ(tier.GetPrize(1), 75);
    EXPECT_EQ(tier.GetPrize(2), 0);
    GolfABTests::SetGroups({{"tier_fees", "A"}});
    EXPECT_EQ(tier.GetFee(), 40);
    EXPECT_EQ(tier.GetPrize(1), 100);
    EXPECT_EQ(tier.PrizesCount(), 2);
}

TEST_F(Handlers, TiersShowMorePlayersThanThereAre) {
    TestWorld world;
    PlayerData& player = SceneObject::Create("player").Add<PlayerData>();
    const HandlersFor handlers(
        R"({"playerMatchesList": [{"id": 1, "terrainType": "Sand", "tierGameplay": "standard", "feeAlternatives": 1, "prizeAlternatives": 1,
        "populationThresholds": "100,1000", "populationMultipliers": "5,2", "populationRandomPlusPerc": "0,0"}]})");
    const TierConfig& tier = *handlers.TiersConfigs->GetTierConfig(1);
    for (auto [real, shown] : {std::pair{50, 500}, {400, 800}, {5000, 10000}}) {
        golf::session_state session;
        session.tier_population = {{1, real, {}}};
        player.Initialize(session, true);
        world.clocks.Advance(31);
        EXPECT_EQ(tier.GetTierDisplayPopulation(), shown);
    }
    player.Initialize(golf::session_state(), true);
    EXPECT_EQ(tier.GetTierDisplayPopulation(), 10000) << "the number changed too soon";
}

TEST_F(Handlers, HolesKeepTheirOrderWithinAnEnvironment) {
    const HandlersFor handlers(
        R"({"envs": [{"id": 1, "sceneName": "forest", "clubTerrainType": "Grass", "bundle": ""}, {"id": 2, "sceneName": "sea", "clubTerrainType": "Soup"}],
        "holes": [{"id": 7, "envID": 2}, {"id": 9, "envID": 1, "holeTemplateName": "Brook", "difficulty": 1}], "newHoles": [{"id": 3, "envID": 1, "difficulty": 2}, {"id": 4, "minClientVersion": 3}],
        "luckyShotHoles": [], "newLuckyShotHoles": [], "shootoutHoles": [{"id": 5, "envID": 1, "downloadBotsAssetBundle": 0, "difficulty": 3}],
        "holesToDownloadPerPlayerLevel": [{"playerLevel": 3, "difficultyOfHolesToDownload": 1}, {"playerLevel": 8, "difficultyOfHolesToDownload": 2}]})");
    const HoleConfigHandler& holes = *handlers.HolesConfigs;
    EXPECT_EQ(holes.GetAllEnvs().Count(), 1u);
    EXPECT_EQ(Ids(holes.GetHoleConfigsByEnvId(1)), (std::vector{9, 3, 5}));
    EXPECT_EQ(Ids(holes.GetHoleConfigs()), (std::vector{3, 5, 9, 7}));
    EXPECT_TRUE(holes.GetHoleConfig(5)->DownloadBotsAssetBundle);
    EXPECT_EQ(holes.GetHoleConfig(4), nullptr);
    EXPECT_EQ(holes.GetHoleConfigBySceneName("Brook"), nullptr);
    EXPECT_EQ(holes.GetConfigForTemplateRegistering("brook")->ID, 9);

    const StageDownloadHelperConfigurationHandler& downloads = *handlers.StageDownloadHelperConfigs;
    for (auto [level, expected] : {std::pair{1, std::vector{9, 7}}, {4, {3, 9, 7}}, {50, {3, 9, 7}}})
        EXPECT_EQ(Ids(downloads.GetHolesToDownloadForLevel(level)), expected) << level;
    EXPECT_EQ(Ids(downloads.GetHolesToDownloadRightAfterTutorial()), (std::vector{9}));
}

TEST_F(Handlers, LeaderboardsPayPlacesInSteps) {
    const HandlersFor handlers(R"({"leaguesList": [{"id": 0, "name": "a", "leagueBracket": 5}, {"id": 1, "name": "b", "leagueBracket": 10}],
        "leaderboardsPrizesBonus": [{"name": "world", "first_bracket": 1, "second_bracket": 3, "first_prize_value": 9, "first_prize_type": "cash", "second_prize_type": "3001"}],
        "lowerLeaderboardsPrizesBonus": []})");
    LeaderboardsConfigurationHandler& boards = *handlers.LeaderboardsConfigs;
    EXPECT_EQ(boards.GetLeaderboardPrizeAmount("world", 1), 9);
    EXPECT_EQ(boards.GetLeaderboardPrizeType("world", 1), CostData::HardCurrency);
    EXPECT_EQ(boards.GetLeaderboardPrize("world", 2)->BoxId(), 3001);
    EXPECT_EQ(boards.GetLeaderboardPrizePlacementMin("world", 2), 2);
    EXPECT_EQ(boards.GetLeaderboardPrizePlacementMax("world", 2), 3);
    EXPECT_EQ(boards.GetLeaderboardPrizePlacementMax("friends", 1), 1);
    EXPECT_EQ(boards.GetLeaderboardLeaguePrizePlacementMax(7, 1), 0);
    EXPECT_EQ(boards.GetLeaderboardLeaguePrizePlacementMax(0, 1), 1);
    for (auto [level, league] : {std::pair{3, 0}, {7, 1}, {25, 1}}) EXPECT_EQ(boards.GetLeagueIdFromLevel(level), league) << level;
    EXPECT_EQ(boards.GetLeagueLevelRangeMin(1), 6);
    LeaderboardsConfigurationHandler::CurrLeaderboardTag = LeaderboardsConfigurationHandler::LeaderboardTag::LOW;
    EXPECT_EQ(boards.GetLeaderboardPrize("world", 1), nullptr);
    LeaderboardsConfigurationHandler::CurrLeaderboardTag = LeaderboardsConfigurationHandler::LeaderboardTag::NONE;
}

/// One typing mistake of a designer: it's named, and everything else counts.
TEST_F(Handlers, NumbersThatCannotBeAreNamedAndDoNoHarm) {
    const std::string most = std::to_string(INT_MAX);
    const LogCapture log;
    const HandlersFor handlers(R"({"club": [{"id": -5, "tag": "odd", "type": "Grass"}, {"id": 500, "tag": "sound", "type": "Grass"}],
        "leaguesList": [{"id": 0, "name": "a", "leagueBracket": )" +
                               most + R"(}, {"id": 1, "name": "b", "leagueBracket": -3}],
        "leaderboardsPrizesBonus": [{"name": "world", "first_bracket": )" +
                               most + R"(, "second_bracket": 3}]})");
    EXPECT_EQ(handlers.ClubConfigs->GetClubConfig(-5), nullptr);
    EXPECT_NE(handlers.ClubConfigs->GetClubConfig(500), nullptr);
    const LeaderboardsConfigurationHandler& boards = *handlers.LeaderboardsConfigs;
    EXPECT_GT(boards.GetLeaderboardPrizePlacementMin("world", 2), 1);
    EXPECT_GT(boards.GetLeagueLevelRangeMin(1), 1);
    for (const std::string& named : {std::string("\"odd\" is left out"), std::string("leagueBracket can't be -3"),
                                     "leagueBracket can't be " + most, "first_bracket can't be " + most})
        EXPECT_TRUE(log.Contains(named)) << named;
}

TEST_F(Handlers, BotsDrawTheirResults) {
    const HandlersFor handlers(
        R"({"newCoefficients": [{"Difficulty": "hard", "Minus1ParRate": 0.2, "Minus0ParRate": 0.5, "Plus1ParRate": 0.3}, {"Difficulty": "HARD"}],
        "shootoutRings": [{"id": 1, "easy": 30, "hard": 0}, {"id": 2, "easy": 50, "hard": 100}, {"id": 3, "easy": 20}]})");
    const MonkeyConfig& bot = handlers.MonkeyConfigs->GetNew(BotLevel::hard);
    std::vector<int> order;
    for (const BotCalibration& calibration : bot.CalibrationsClassic) order.push_back(calibration.DistanceFromPar);
    EXPECT_EQ(order, (std::vector{-3, -2, 2, 3, -1, 1, 0}));
    EXPECT_EQ(bot.Par_MinusClassic, -1);
    EXPECT_EQ(bot.Par_AdderClassic, 1);
    EXPECT_EQ(bot.Par_Minus, -100);
    EXPECT_EQ(&handlers.MonkeyConfigs->GetNew(BotLevel::impossible), &bot);

    struct Case {
        BotLevel level;
        int random, ring;
    };
    for (auto [level, random, ring] : {Case{BotLevel::easy, 0, 1}, Case{BotLevel::easy, 30, 1}, Case{BotLevel::easy, 31, 2},
                                       Case{BotLevel::easy, 99, 3}, Case{BotLevel::impossible, 99, 2}})
        EXPECT_EQ(handlers.ShootoutRings->GetShootoutRing(level, random)->Id, ring) << random;
    EXPECT_EQ(handlers.ShootoutRings->GetShootoutRing(BotLevel::medium, 0), nullptr);
}

TEST_F(Handlers, TimedBoxesCostByTheirTime) {
    const HandlersFor handlers(
        R"({"timedBagsList": [{"id": 3100, "category": "premium", "time": 3600, "pricePerTime": 1, "timePerPrice": 600},
        {"id": 3101, "category": "timedPremium", "time": 1000, "pricePerTime": 1, "timePerPrice": 600}, {"id": 3102, "category": "vip", "time": 1000}]})");
    const BoxesConfigurationHandler& boxes = *handlers.BoxesConfigs;
    EXPECT_EQ(boxes.GetTimedBoxConfig(3100)->Category, BoxCategory::timedPremium);
    EXPECT_EQ(boxes.GetTimedBoxConfig(3101)->Category, BoxCategory::common);
    for (auto [id, price] : {std::pair{3100, 6}, {3101, 1}, {3102, 0}})
        EXPECT_EQ(boxes.GetTimedBoxConfig(id)->MaxPriceToOpen(), price) << id;

    struct SpedUp final : Tracked, IBoxOwner {
        void ResetBoxes() override {}
        void AddBoxes(int, int) override {}
        bool ChestSpeedUpActive() const override { return true; }
        std::vector<std::shared_ptr<BoxItem>> ParseItemsWon(const std::vector<golf::item_won>&) override { return {}; }
    };
    TestWorld world;
    SpedUp owner;
    Corvalen::Core::ServiceImplementationHolder<IBoxOwner>::SetImplementation(&owner);
    for (auto [id, price] : {std::pair{3100, 3}, {3101, 1}}) EXPECT_EQ(boxes.GetTimedBoxConfig(id)->MaxPriceToOpen(), price) << id;
}

TEST_F(Handlers, ShopSectionsDependOnTheGroup) {
    const char* sheets =
        R"({"purchasesList": [{"id": "b", "shopSection": "Boxes"}, {"id": "a", "shopSection": "Boxes"}, {"id": "x", "shopSection": "Deals"}],
        "shopSections": [{"sectionID": "Boxes", "shouldExist": 1}, {"sectionID": "Gone", "shouldExist": 0}, {"sectionID": "Undecided"},
                         {"sectionID": "Deals", "shouldExist": {"name": "shop_deal_revamp_mixed", "default": "1", "A": "0"}}]})";
    const auto sections = [](const HandlersFor& handlers) {
        std::string all;
        for (const ShopSectionConfig* section : handlers.ShopConfigs->SectionsOfPlayer())
            all += section->SectionID + std::to_string(section->Purchases.size()) + " ";
        return all;
    };
    const HandlersFor handlers(sheets);
    EXPECT_EQ(sections(handlers), "Boxes2 Deals1 ");
    GolfABTests::SetGroups({{"shop_deal_revamp_mixed", "A"}});  // the session tells it after the sheets were read
    EXPECT_EQ(sections(handlers), "Boxes2 ");
}

TEST_F(Handlers, AdsShareTheirPlacements) {
    const HandlersFor handlers(
        R"({"videoAdsIds": [{"id": "a", "type": "RewardedVideo", "unitId": "A", "provider": "admob"}, {"id": "b", "unitId": "B", "unitIdAbTest": {"name": "t", "x": "X"}}],
        "videoAdsPlacements": [{"environment": "Production", "operatingSystem": "android", "placementId": "one", "ids": "a,b"},
                               {"environment": "PRODUCTION", "operatingSystem": "android", "placementId": "two", "ids": "b,c"}],
        "videoAdsProviders": [{"provider": "admob", "environment": "production", "operatingSystem": "android", "paramKey": "k", "paramValue": "old"},
                              {"provider": "admob", "environment": "production", "operatingSystem": "android", "paramKey": "k", "paramValue": "new"}]})");
    VideoAdsConfigurationHandler& ads = *handlers.videoAdsConfigurationHandler;
    ASSERT_EQ(ads.Configurations.size(), 1u);
    Adcenter::AdCenterConfiguration& production = ads.Configurations[0];
    EXPECT_EQ(production.AdConfigs.size(), 2u);
    ASSERT_EQ(production.PlacementConfigs.size(), 2u);
    EXPECT_EQ(production.ProviderConfigs[Adcenter::ProviderType::Admob]["k"], "new");
    GolfABTests::SetGroups({{"t", "x"}});
    ads.ResolveUnitIds();
    EXPECT_EQ(production.PlacementConfigs[0]->UnitIdKey, "A");
    EXPECT_EQ(production.PlacementConfigs[1]->UnitIdKey, "X");
}

TEST_F(Handlers, LeaveOutWhatMakesNoSense) {
    const HandlersFor handlers(
        R"({"luckyShotPrizes": [{"PrizeSetID": 7, "PrizesType": "coins,gems", "PrizesAmount": "100,5", "PrizesIconID": "1,2,3"},
            {"PrizeSetID": 7, "PrizesType": "late", "PrizesAmount": "1", "PrizesIconID": "1"}, {"PrizeSetID": 8, "PrizesType": "coins,gems", "PrizesAmount": "100", "PrizesIconID": "1,2"},
            {"PrizeSetID": 9, "PrizesType": "coins", "PrizesAmount": "1e3", "PrizesIconID": "1"}],
        "lobbyButtonExtraData": [{"promoId": "ok", "appBundleIdAndroid": "", "appBundleId": "app", "startDate": "2020-01-01", "endDate": "2021-01-01", "shouldExist": {"name": "t", "A": 0}},
            {"promoId": "still", "startDate": "2020-01-01", "endDate": "2020-01-01"}, {"promoId": "timeless"}],
        "pomRewards": [{"promoId": "p", "rewardProductId": 1}, {"promoId": "p", "rewardProductId": 2}], "pomProductsList": [{"promoId": "p"}, {"promoId": "q"}, {"promoId": "p"}],
        "achievementsList": [{"id": 1, "levelIds": "1,2,3", "idAndroid": "a,1:b,7:c,x:c,0:d", "prizes": "5,6,7", "prizeCurrencies": "soft, HARD "}],
        "accuracyFeatures": [{"TierMin": 4, "TierMax": 6}, {"TierMin": 1, "TierMax": 3, "MinPlayerLevel": 9}]})");
    const auto* prizes = handlers.LuckyShotConfigs->GetGoldenShotPrizesConfig(7);
    EXPECT_EQ(prizes->PrizesList, (std::vector<std::pair<std::string, int>>{{"coins", 100}, {"gems", 5}}));
    EXPECT_EQ(prizes->IconIDs, (std::vector{1, 2}));
    EXPECT_FALSE(handlers.LuckyShotConfigs->GetGoldenShotPrizesConfig(8) || handlers.LuckyShotConfigs->GetGoldenShotPrizesConfig(9));

    const auto& offers = handlers.lobbyButtonExtraDataHandler->lobbyButtonExtraDataByPromoId;
    ASSERT_EQ(offers.Count(), 1u);
    EXPECT_EQ(offers.begin()->applicationBundleId, "app");
    EXPECT_TRUE(offers.begin()->shouldExist && offers.begin()->shouldExistAbtest);

    const auto* promotion = handlers.PomConfigHandler->promotions.Find("p");
    EXPECT_EQ(promotion->rewardItemId, 2);
    ASSERT_EQ(promotion->items.size(), 2u);
    EXPECT_EQ(promotion->items[1].buttonIndex, 1);

    const AchievementConfig& achievement = handlers.AchievementsConfigs->achies.at(0);
    EXPECT_EQ(achievement.AndroidID, (std::vector<std::string>{"d", "b", ""}));
    EXPECT_FALSE(achievement.AchiRewards[0].isHardCurrency);
    EXPECT_TRUE(achievement.AchiRewards[2].isHardCurrency);

    const AccuracyFeaturesConfigurationHandler& accuracy = *handlers.AccuracyConfigurationHandler;
    EXPECT_EQ(accuracy.MinPlayerLevel, 0);
    for (auto [tier, first] : {std::pair{5, 4}, {2, 1}, {9, 1}}) EXPECT_EQ(accuracy.GetAccuracyFeatureByTier(tier)->TierMin, first) << tier;
}

TEST_F(Handlers, AnEmptySheetLeavesTheFlagsOfOffers) {
    HandlersFor handlers(R"({"promoExtraData": [{"promoId": "quiet", "hasBubble": 0}, {"promoId": "loud", "hasBubble": 1}]})");
    const auto configure = [&](const char* sheet) {
        UseSheets(sheet);
        const LogCapture withoutTheMissingSheets;
        handlers.InitializeHandlers();
        return handlers.PromoExtraDataConfigHandler->infoByPromoId.Count();
    };
    EXPECT_EQ(configure(R"({"promoExtraData": []})"), 2u);
    EXPECT_EQ(configure(R"({"promoExtraData": [{"promoId": "loud"}]})"), 1u);
}

TEST_F(Handlers, SwitchesFollowTheGroups) {
    struct Case {
        const char* group;
        int shootout, rush, missions;
    };
    using S = ShootoutGameplayTypeConfig;
    using R = RushGameplayTypeConfig;
    using M = MissionsFeatureConfig;
    for (auto [group, shootout, rush, missions] :
         {Case{"A", S::Shootout, R::available_at_level, M::enabled}, Case{"B", S::Shootout, R::disabled, M::enabled},
          Case{"C", S::Shootout, R::disabled, M::enabled}, Case{"Control", S::TimeBased, R::available_since_start, M::disabled},
          Case{"default", S::TimeBased, R::available_since_start, M::disabled}}) {
        GolfABTests::SetGroups({{"shootout", group}, {"rush", group}, {"daily_missions", group}});
        S::Init(), R::Init(), M::Init();
        EXPECT_EQ(S::ConfigStandard(), shootout) << group;
        EXPECT_EQ(R::Config(), rush) << group;
        EXPECT_EQ(M::Config(), missions) << group;
    }
}
