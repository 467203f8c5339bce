#pragma once

#include <string>
#include <vector>

#include "config/CustomizationEnumerations.h"
#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

/// Which parts of a player can wear an item; a set of bits.
enum CharacterFilterFlag { FilterNone = 0, FilterBall = 1, FilterClub = 2, FilterAll = 3 };

/// Something that players own and equip: a ball skin, a trail, a hole effect or a club.
struct CustomizationItemConfig {
    int ID = 0;
    int TypeId = 0, GroupId = 0;
    std::string Tag;  // names its model and its text
    CustomizationItemRarity Rarity = CustomizationItemRarity::common;
    int DefaultItemId = 0;  // equipped in its place when it can't be; itself or a negative one for none
    int CollectionId = 0;   // 0 for none
    CustomizationSpecialCollectionTag SpecialCollectionTag = CustomizationSpecialCollectionTag::none;
    int CharacterMask = 0;
    int SortingOrderInUi = 0;  // the highest first
    std::string UpgradePurchaseTag, DealPurchaseTag;
    float BotEquipChanceMultiplier = 0;
    int MinClientVersion = 0, MaxClientVersion = 0;
    std::string Package;  // of its look; "none" and empty mean that it comes with the game
    bool FoundInBags = false, OwnedByDefault = false;

    bool IsInPack() const { return !Package.empty() && Package != "none"; }
};

/// How items of one type go together.
struct CustomizationItemTypeConfig {
    int ID = 0;
    std::string TypeTag;
    CustomizationItemTypeComboCriteria ComboCriteria = CustomizationItemTypeComboCriteria::Additive;
    std::vector<int> NeededItemsIds, ExcludedItemsIds, ExcludedTypesIds;
    int UnequipFallback = -1;  // negative for none
    std::string BotEquipChance;
    std::string ChanceTempChanges;
    float BotFullRandomChance = 0;
};

/// Where items stand on the screens.
struct CustomizationItemGroupConfig {
    int ID = 0;
    std::string GroupTag, CategoryTag;
    int DefaultItemID = 0;
};

class CustomizationDataHandler final : public ConfigHandler {
public:
    void OnConfigFileProcessed() override;

    const RecordTable<int, CustomizationItemConfig>& GetItems() const { return items; }
    const RecordTable<int, CustomizationItemTypeConfig>& GetTypes() const { return types; }
    const RecordTable<int, CustomizationItemGroupConfig>& GetGroups() const { return groups; }

private:
    RecordTable<int, CustomizationItemConfig> items;
    RecordTable<int, CustomizationItemTypeConfig> types;
    RecordTable<int, CustomizationItemGroupConfig> groups;
};
