// The configuration that is built into the game: whatever a value names must exist.

#include <gmock/gmock.h>

#include <map>
#include <set>

#include "config/ConfigurationFiles.h"
#include "config/Sheets.h"
#include "config/document/CellText.h"
#include "config/handlers/ClubConfigurationHandler.h"
#include "config/handlers/CustomizationDataHandler.h"
#include "config/handlers/GoalsConfigurationHandlers.h"
#include "config/handlers/HoleConfigHandler.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/handlers/ProgressionConfigurationHandlers.h"
#include "config/handlers/SeasonConfigurationHandler.h"
#include "config/handlers/ShopConfigurationHandler.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/player/ProductIdsMapper.h"
#include "core/gameevents/GameEventsSystem.h"
#include "core/text/XMLReader.h"
#include "engine/data/DataNode.h"
#include "engine/data/Log.h"
#include "engine/storage/Files.h"

namespace {

using Ids = ProductIdsMapper;
using Names = std::set<std::string>;

class BuiltInConfiguration : public testing::Test {
protected:
    BuiltInConfiguration() {
        Files::SetGameFolder(ASSETS);
        EXPECT_TRUE(files.LoadBuiltIn());
        ConfigurationParser::Initialize(files.GameConfig());
        VersionMatrix::Rebuild();
    }

    static Names Column(std::initializer_list<std::string> sheets, const std::string& column) {
        Names names;
        for (const auto& row : ConfigurationParser::GetList(sheets))
            if (row->Has(column)) names.insert(row->GetString(column));
        return names;
    }

    /// What the cells of a column name, each with its place. Lists are separated by commas; "none", 0 and -1 name nothing.
    static std::map<std::string, std::string> Named(const std::string& sheet, const std::string& column) {
        std::map<std::string, std::string> named;
        int line = 0;
        for (const auto& row : ConfigurationParser::GetList(sheet)) {
            line++;
            for (const std::string& name : row->GetStringArray(column, ','))
                if (!name.empty() && name != "none" && name != "0" && name != "-1")
                    named.emplace(name, sheet + ", row " + std::to_string(line) + ", " + column);
        }
        return named;
    }

    ConfigurationFiles files;
};

}  // namespace

TEST_F(BuiltInConfiguration, NamesNothingThatDoesNotExist) {
    const std::initializer_list<std::string> holeSheets = {"holes", "newHoles", "luckyShotHoles", "newLuckyShotHoles", "shootoutHoles"};
    const std::initializer_list<std::string> tierSheets = {"playerMatchesList", "newPlayerMatchesList"};
    const Names envs = Column({"envs"}, "id"), items = Column({"customizationList"}, "id"), catalog = Column({"purchasesList"}, "id");
    const Names upgrades = Column({"purchasesUpgradesList"}, "type"), sections = Column({"shopSections"}, "sectionID");
    const Names tiers = Column(tierSheets, "id"), ads = Column({"videoAdsIds"}, "id"), kits = Column({"starterKits"}, "id");
    struct Reference {
        std::string sheet, column;
        const Names& existing;
    };
    for (const Reference& reference : {Reference{"playerMatchesList", "environment", envs},
                                       {"newPlayerMatchesList", "environment", envs},
                                       {"playerMatchesList", "starterKitId", kits},
                                       {"holes", "envID", envs},
                                       {"newHoles", "envID", envs},
                                       {"luckyShotHoles", "envID", envs},
                                       {"newLuckyShotHoles", "envID", envs},
                                       {"shootoutHoles", "envID", envs},
                                       {"customizationList", "type", Column({"customizationItemType"}, "id")},
                                       {"customizationList", "group", Column({"customizationItemGroup"}, "id")},
                                       {"customizationList", "defaultItemId", items},
                                       {"customizationList", "upgradeTag", upgrades},
                                       {"customizationList", "dealTag", catalog},
                                       {"customizationItemType", "fallBack", items},
                                       {"customizationItemGroup", "defaultItemId", items},
                                       {"club", "id", items},
                                       {"club", "minTier", tiers},
                                       {"club", "minTierUnlckClient", tiers},
                                       {"purchasesExtraProducts", "id", catalog},
                                       {"purchasesList", "shopSection", sections},
                                       {"timedBagsList", "tierId", tiers},
                                       {"dailyMissionsAdditional", "missionId", Column({"dailyMissions"}, "missionId")},
                                       {"seasons", "seasonRankId", Column({"seasonRankAdvanced"}, "seasonRankId")},
                                       {"pomProductsList", "promoId", Column({"pomRewards"}, "promoId")},
                                       {"pomProductsList", "actionId", catalog},
                                       {"videoAdsPlacements", "ids", ads},
                                       {"leaguesList", "name", Column({"leaderboardsPrizesBonus"}, "name")},
                                       {"leaguesList", "name", Column({"lowerLeaderboardsPrizesBonus"}, "name")}})
        for (const auto& [name, place] : Named(reference.sheet, reference.column))
            EXPECT_TRUE(reference.existing.contains(name)) << place << " names " << name << ", which is nowhere";

    EXPECT_THAT(envs, testing::IsSubsetOf(Column(holeSheets, "envID"))) << "an environment has no holes";
}

TEST_F(BuiltInConfiguration, GrantsOnlyProductsThatExist) {
    struct Kind {
        bool (*isIt)(int);
        Names existing;
    };
    const std::vector<Kind> kinds = {{Ids::ProductIsCustomizationItem, Column({"customizationList"}, "id")},
                                     {Ids::ProductIsBag, Column({"bagsList"}, "id")},
                                     {Ids::ProductIsTimedBag, Column({"timedBagsList"}, "id")},
                                     {Ids::ProductIsClubQuantity, Column({"club"}, "quantityId")},
                                     {Ids::ProductIsBallPower, Column({"perksList"}, "id")},
                                     {Ids::ProductIsBadge, Column({"badges"}, "id")},
                                     {Ids::ProductIsTierFreeTicket, Column({"playerMatchesList"}, "freeTicketId")},
                                     {Ids::ProductIsTierStarterKit, Column({"starterKits"}, "id")},
                                     {Ids::ProductIsPlaceholderItem, Column({"productsPlaceholders"}, "id")},
                                     {Ids::ProductIsPomItem, Column({"purchasesList"}, "productId")},
                                     {Ids::ProductIsPromotion, Column({"purchasesList"}, "productId")}};
    const auto exists = [&](const std::string& id) {
        const int product = CellText::ToInt(id);
        for (const Kind& kind : kinds)
            if (kind.isIt(product)) return kind.existing.contains(id);
        return product == Ids::SoftCurrency || product == Ids::HardCurrency || product == Ids::LuckyShot ||
               product == Ids::MissionReplace || product == Ids::MissionGetNew || product == Ids::PiggyBank;
    };
    for (const auto& [sheet, column] : std::vector<std::pair<std::string, std::string>>{{"purchasesList", "productId"},
                                                                                        {"purchasesExtraProducts", "bundleProductID1"},
                                                                                        {"purchasesExtraProducts", "bundleProductID2"},
                                                                                        {"purchasesExtraProducts", "bundleProductID3"},
                                                                                        {"purchasesExtraProducts", "bundleProductID4"},
                                                                                        {"seasonRankAdvanced", "freePrize01"},
                                                                                        {"seasonRankAdvanced", "premiumPrize01"},
                                                                                        {"collectionsTiers", "prizeId"},
                                                                                        {"pomRewards", "rewardProductId"},
                                                                                        {"pomProductsList", "productId"},
                                                                                        {"generalList", "luckyShotPremiumSkin"},
                                                                                        {"generalList", "luckyShotPremiumClub"},
                                                                                        {"generalList", "luckyShotPremiumTrail"}})
        for (const auto& [id, place] : Named(sheet, column)) EXPECT_TRUE(exists(id)) << place << " grants " << id << ", which is nowhere";
    for (const char* needed : {"golden_shot_0", "daily_miss_replace", "daily_miss_new", "deal_common", "deal_premium", "deal_vip"})
        EXPECT_TRUE(Column({"purchasesList"}, "id").contains(needed)) << needed;
}

TEST_F(BuiltInConfiguration, HasATextForEveryKeyInEveryLanguage) {
    std::map<std::string, std::set<std::string>> texts;
    const auto root = KDT::XML::XMLReader::read(files.Text(ConfigurationFiles::LOCALIZATION_FILE));
    for (const auto& language : root->children.at(0)->children)
        for (const auto& text : language->children) {
            EXPECT_FALSE(text->cdata.empty()) << text->tagName;
            texts[language->attributes["id"]].insert(text->tagName);
        }

    std::map<std::string, std::string> keys;
    const auto need = [&](const std::string& sheet, const std::string& column, const std::string& ending = "") {
        for (const auto& [name, place] : Named(sheet, column)) keys.emplace(name + ending, place);
    };
    for (const char* sheet : {"playerMatchesList", "newPlayerMatchesList"}) need(sheet, "name", "_title");
    for (const char* ending : {"_title", "_desc"}) need("achievementsList", "localizationTag", ending);
    for (const char* column : {"title", "descr"}) need("dailyMissions", column);
    for (const char* column : {"title_id", "text_id"}) need("newShopDeal", column);
    for (const char* column : {"seasonTitleTag", "seasonDescriptionTag", "seasonCompletedTag", "incentivePassTags"})
        need("seasons", column);
    for (const char* column : {"freePrizeExclusive", "premiumPrizeExclusive"}) need("seasonRankAdvanced", column);
    for (const char* sheet : {"shopSections", "equipmentsSections"})
        for (const char* column : {"sectionName", "sectionDescription"}) need(sheet, column);
    need("club", "tag", "_name");
    need("customizationList", "tag");
    need("perksList", "name");
    need("purchasesList", "id");
    for (const auto& [id, place] : Named("customizationList", "collectionId")) keys.emplace("collection_" + id, place);
    for (const auto& [id, place] : Named("xpProgressionList", "rankingID"))
        keys.emplace(XPProgressionConfigurationHandler::RankKey(std::stoi(id)), place);

    for (const std::string& language : Column({"languageList"}, "id")) {
        EXPECT_EQ(texts[language], texts["en"]) << language;
        for (const auto& [key, place] : keys)
            EXPECT_TRUE(texts[language].contains(key)) << language << " has no text for " << key << " (" << place << ")";
    }
}

TEST_F(BuiltInConfiguration, HasATextForEveryKeyOfALayout) {
    const std::string texts = files.Text(ConfigurationFiles::LOCALIZATION_FILE);
    for (const std::string folder : {ASSETS "/screens", ASSETS "/widgets", ASSETS "/templates"})
        for (const std::string& file : Files::List(folder)) {
            const std::optional<DataNode> layout =
                file.ends_with(".xml") ? ParseXml(*Files::Read(folder + "/" + file), file) : std::nullopt;
            const auto look = [&](const auto& self, const DataNode& node) -> void {
                const std::string key(node.name == "item" ? "" : node.Get("key"));  // those of maps aren't texts
                EXPECT_TRUE(key.empty() || texts.find("<" + key + ">") != std::string::npos)
                    << file << ", line " << node.line << ": no text for " << key;
                for (const DataNode& child : node.children) self(self, child);
            };
            if (layout) look(look, *layout);
        }
}

TEST_F(BuiltInConfiguration, FillsEveryHandlerWithoutAComplaint) {
    const LogCapture log;
    ConfigurationHandlers handlers;
    handlers.InitializeHandlers();
    for (const LogCapture::Line& line : log.Lines()) ADD_FAILURE() << line.text;

    EXPECT_GE(handlers.TiersConfigs->TiersConfigByID.Count(), 8u);
    EXPECT_EQ(handlers.HolesConfigs->GetAllEnvs().Count(), 6u);
    EXPECT_GE(handlers.HolesConfigs->GetHoleConfigs().size(), 12u);
    EXPECT_EQ(handlers.XpProgressionConfigs->GetMaxRank(), 50);
    EXPECT_EQ(handlers.SeasonConfigs->GetSeasonData("season_1")->progression.size(), 30u);
    std::set<std::pair<TerrainType, CustomizationItemRarity>> clubs;
    for (const ClubConfig& club : handlers.ClubConfigs->ClubConfigs) {
        clubs.emplace(club.Terrain, club.Rarity);
        EXPECT_LE(club.LevelToUnlock, handlers.XpProgressionConfigs->GetMaxRank()) << club.Tag << " can't be had by anybody";
        EXPECT_EQ(club.UpgradeCosts.size() + 1, club.LevelValues.size()) << club.Tag;
        for (const auto* levels : {&club.AccuracyLevels, &club.PowerLevels, &club.GuidelineLevels})
            EXPECT_EQ(levels->size(), club.LevelValues.size()) << club.Tag;
    }
    EXPECT_EQ(clubs.size(), 6u * 4);
    for (const ShopSectionConfig& section : handlers.ShopConfigs->ShopSectionsList) {
        const bool isFilledByTheServer =
            std::set<std::string>{"Pom", "Promo", "DailyOffers", "PiggyBank", "Deals"}.contains(section.SectionID);
        EXPECT_EQ(section.Purchases.empty(), isFilledByTheServer) << section.SectionID;
    }
    for (const GolfMissionConfigData& mission : handlers.MissionsConfigs->missions)
        for (const std::string& event : mission.gameEvent)
            EXPECT_TRUE(ZOGameEvents::GameEventsSystem::FindType(event)) << mission.ID << " waits for " << event;
}
