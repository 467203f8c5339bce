/*
 * Builds the club records from three sheets and the customization catalog. The price lists are
 * read first, because AddCatalogData links a club to its prices while the club is being added. The
 * catalog is reached through ConfigurationHandlers::Current() without a null check, so the
 * customization handler has to be built before this one. Clubs point into the price table and the
 * id table points into the club list, so entries of either must not be moved or removed
 * afterwards.
 */
#include "config/handlers/ClubConfigurationHandler.h"

#include "config/ConfigurationHandlers.h"
#include "config/TerrainType.h"
#include "config/document/Sheet.h"
#include "config/handlers/CustomizationDataHandler.h"
#include "engine/data/Log.h"
#include "engine/data/Utf8.h"

namespace {

// One reward row, held only while loading; OnConfigFileProcessed turns it into a map entry keyed
// by rarity and level.
struct UpgradeReward {
    CustomizationItemRarity rarity{};
    int level = 0, gems = 0;
};

// The purchase tags, the rarity and the collection tag have no column here, since AddCatalogData
// takes them from the catalog item with the same id.
Sheet<ClubConfig> ClubSheet() {
    return Sheet<ClubConfig>("club", Gate::Range)
        .Column("id", &ClubConfig::Id)
        .Column("quantityId", &ClubConfig::QuantityId)
        .Column("tag", &ClubConfig::Tag)
        .Column("level", &ClubConfig::LevelToUnlock)
        .Column("type", &ClubConfig::Terrain)
        .Column("accuracy", &ClubConfig::AccuracyLevels)
        .Column("power", &ClubConfig::PowerLevels)
        .Column("guideline", &ClubConfig::GuidelineLevels)
        .Column("maxValuePerLevel", &ClubConfig::LevelValues)
        .Column("minClientVersion", &ClubConfig::MinClientVersion)
        .Column("minTier", &ClubConfig::MinTier)
        .Column("minTierUnlckClient", &ClubConfig::MinTierUnlockClient)
        .Column("package", &ClubConfig::AssetBundlePakageName);
}

Sheet<PurchaseUpgradesDataConfig> PurchaseUpgradesSheet() {
    return Sheet<PurchaseUpgradesDataConfig>("purchasesUpgradesList")
        .Column("type", &PurchaseUpgradesDataConfig::Type)
        .Column("priceList", &PurchaseUpgradesDataConfig::PriceList)
        .Column("currencyList", &PurchaseUpgradesDataConfig::CurrencyList);
}

Sheet<UpgradeReward> UpgradeRewardSheet() {
    return Sheet<UpgradeReward>("clubUpgradeRewards")
        .Column("Rarity", &UpgradeReward::rarity)
        .Column("Level", &UpgradeReward::level)
        .Column("RewardGemsAmount", &UpgradeReward::gems);
}

}  // namespace

void ClubConfigurationHandler::OnConfigFileProcessed() {
    purchaseUpgrades = PurchaseUpgradesSheet().ReadTable(&PurchaseUpgradesDataConfig::Type);
    for (ClubConfig& club : ClubSheet().Read()) {
        if (club.Id < 0) {
            Log::Warning("The club \"{}\" is left out: its id {} is none", club.Tag, club.Id);
            continue;
        }
        AddCatalogData(club);
        // A deque keeps the addresses of its elements when it grows at the end, so the pointer
        // stored on the next line stays good. A vector would break it.
        const ClubConfig& kept = ClubConfigs.emplace_back(std::move(club));
        ClubConfigsById.AddUnique(kept.Id, &kept);
    }
    // When a rarity and level pair is repeated, try_emplace keeps the amount of the first row.
    for (const UpgradeReward& reward : UpgradeRewardSheet().Read())
        gemsByRarityAndLevel.try_emplace({reward.rarity, reward.level}, reward.gems);
}

void ClubConfigurationHandler::AddCatalogData(ClubConfig& club) const {
    club.Tag = Utf8::Lower(club.Tag);
    // A club without a catalog item is still kept, with the default rarity and no collection tag.
    if (const CustomizationItemConfig* item = ConfigurationHandlers::Current().CustomizationConfigs->GetItems().Find(club.Id)) {
        club.UpgradePurchaseTag = item->UpgradePurchaseTag;
        club.DealPurchaseTag = item->DealPurchaseTag;
        club.Rarity = item->Rarity;
        club.SpecialCollectionTag = item->SpecialCollectionTag;
    }
    // This has to follow the catalog lookup, which is what fills in UpgradePurchaseTag.
    club.ProductData = GetPurchaseUpgradesInfo(club.UpgradePurchaseTag);
    if (club.ProductData) club.UpgradeCosts = club.ProductData->PriceList;
}

const ClubConfig* ClubConfigurationHandler::GetClubConfig(int id) const {
    // The table stores pointers, so Find yields a pointer to a pointer, and the outer one is null
    // for an unknown id.
    const ClubConfig* const* found = ClubConfigsById.Find(id);
    return found ? *found : nullptr;
}

int ClubConfigurationHandler::GetGemsQuantityForUpgrade(int level, CustomizationItemRarity rarity) const {
    auto found = gemsByRarityAndLevel.find({rarity, level});
    return found == gemsByRarityAndLevel.end() ? 0 : found->second;
}
