#pragma once

#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "config/CustomizationEnumerations.h"
#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

enum class TerrainType;

/// What the upgrades of a kind of club cost; the first entry is for leaving level 1.
struct PurchaseUpgradesDataConfig {
    std::string Type;
    std::vector<int> PriceList;
    std::vector<std::string> CurrencyList;
};

/// One kind of club. Lists have an entry for each club level.
struct ClubConfig {
    int Id = 0;
    int QuantityId = 0;  // the product id of its cards
    std::string UpgradePurchaseTag, DealPurchaseTag;
    std::string Tag;  // in lower case; names its model and its texts
    CustomizationItemRarity Rarity = CustomizationItemRarity::common;
    int LevelToUnlock = 0;
    CustomizationSpecialCollectionTag SpecialCollectionTag = CustomizationSpecialCollectionTag::none;
    TerrainType Terrain{};  // Grass
    std::vector<int> AccuracyLevels, PowerLevels, GuidelineLevels;
    std::vector<int> LevelValues;  // cards that complete each level
    int MinClientVersion = 0;
    int MinTier = 0, MinTierUnlockClient = 0;
    std::string AssetBundlePakageName;
    const PurchaseUpgradesDataConfig* ProductData = nullptr;  // null when its upgrades have no price
    std::vector<int> UpgradeCosts;
};

class ClubConfigurationHandler final : public ConfigHandler {
public:
    /// In the order of the sheet. Of two clubs with one id, the first is found by it.
    std::deque<ClubConfig> ClubConfigs;
    RecordTable<int, const ClubConfig*> ClubConfigsById;

    void OnConfigFileProcessed() override;

    const ClubConfig* GetClubConfig(int id) const;
    /// Gems for reaching this club level; 0 for none.
    int GetGemsQuantityForUpgrade(int level, CustomizationItemRarity rarity) const;
    const PurchaseUpgradesDataConfig* GetPurchaseUpgradesInfo(std::string_view upgradeType) const {
        return purchaseUpgrades.Find(upgradeType);
    }

private:
    void AddCatalogData(ClubConfig& club) const;

    RecordTable<std::string, PurchaseUpgradesDataConfig> purchaseUpgrades;
    std::map<std::pair<CustomizationItemRarity, int>, int> gemsByRarityAndLevel;
};
