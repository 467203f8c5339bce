/*
 * Reads the customization items, their types and their groups into three tables keyed by id, which
 * other handlers then use through the getters. Plain columns are bound straight to fields, while
 * cells that need translating go through functions hooked in with Also. Nothing here reads another
 * handler, so this one can be built early, and the club handler needs it to be.
 */
#include "config/handlers/CustomizationDataHandler.h"

#include "config/document/CellText.h"
#include "config/document/Sheet.h"
#include "engine/data/Utf8.h"

namespace {

// Turns a list of wearers into filter bits. For "Ball, Club" the parts are split at the comma and
// trimmed, then 1 and 2 are joined to 3, which equals FilterAll. "None" adds no bit, so "None,
// Club" gives 2. An unknown word throws instead of being skipped, so a misspelt wearer can't
// quietly change who may wear the item.
int ReadMask(const std::string& text) {
    // Letter case is ignored only when the word is the whole cell. Inside a list the names must
    // match exactly, so "ball" is rejected.
    if (Utf8::EqualIgnoringCase(text, "all")) return FilterAll;
    int mask = FilterNone;
    for (const std::string& entry : CellText::Split(text, ',')) {
        const std::string_view part = Utf8::Trimmed(entry);
        if (part == "Ball")
            mask |= FilterBall;
        else if (part == "Club")
            mask |= FilterClub;
        else if (part == "All")
            mask |= FilterAll;
        else if (part != "None")
            throw BadCell(Format("\"characterMask\" names \"{}\", which nobody wears", part));
    }
    return mask;
}

// Handles the cells whose text doesn't map directly to a field. Unlike the mask, an unknown
// collection tag is tolerated and becomes none.
void ReadOddColumns(const ConfigurationRow& row, CustomizationItemConfig& item) {
    item.CharacterMask = ReadMask(row.GetString("characterMask"));
    item.SpecialCollectionTag =
        Parse<CustomizationSpecialCollectionTag>(row.GetString("specialCollectionTag")).value_or(CustomizationSpecialCollectionTag::none);
    // Only the exact word "YES" sets these two flags; "yes" or "true" leaves them false.
    item.FoundInBags = row.GetString("foundInBags") == "YES";
    item.OwnedByDefault = row.GetString("default") == "YES";
}

Sheet<CustomizationItemConfig> ItemSheet() {
    return Sheet<CustomizationItemConfig>("customizationList")
        .Column("id", &CustomizationItemConfig::ID)
        .Column("type", &CustomizationItemConfig::TypeId)
        .Column("group", &CustomizationItemConfig::GroupId)
        .Column("tag", &CustomizationItemConfig::Tag)
        .Column("rarity", &CustomizationItemConfig::Rarity)
        .Column("defaultItemId", &CustomizationItemConfig::DefaultItemId)
        .Column("collectionId", &CustomizationItemConfig::CollectionId)
        .Column("dealTag", &CustomizationItemConfig::DealPurchaseTag)
        .Column("upgradeTag", &CustomizationItemConfig::UpgradePurchaseTag)
        .Column("sortingOrder", &CustomizationItemConfig::SortingOrderInUi)
        .Column("minClientVersion", &CustomizationItemConfig::MinClientVersion)
        .Column("maxClientVersion", &CustomizationItemConfig::MaxClientVersion)
        .Column("package", &CustomizationItemConfig::Package)
        .Also(ReadOddColumns);
}

Sheet<CustomizationItemTypeConfig> CustomizationItemTypeSheet() {
    return Sheet<CustomizationItemTypeConfig>("customizationItemType")
        .Column("id", &CustomizationItemTypeConfig::ID)
        .Column("typeTag", &CustomizationItemTypeConfig::TypeTag)
        .Column("comboCriteria", &CustomizationItemTypeConfig::ComboCriteria)
        .Column("neededItemsIds", &CustomizationItemTypeConfig::NeededItemsIds)
        .Column("excludedItemsIds", &CustomizationItemTypeConfig::ExcludedItemsIds)
        .Column("excludedTypesIds", &CustomizationItemTypeConfig::ExcludedTypesIds)
        .Column("fallBack", &CustomizationItemTypeConfig::UnequipFallback)
        .Column("chanceTempChanges", &CustomizationItemTypeConfig::ChanceTempChanges)
        .Column("botFullRandomChance", &CustomizationItemTypeConfig::BotFullRandomChance)
        .Also([](const ConfigurationRow& row, CustomizationItemTypeConfig& type) {
            // The chance is read as a whole number but kept as text, so the default of -1 reaches
            // readers as the string "-1".
            type.BotEquipChance = std::to_string(row.GetInt("botEquipChance", -1));
        });
}

Sheet<CustomizationItemGroupConfig> CustomizationItemGroupSheet() {
    return Sheet<CustomizationItemGroupConfig>("customizationItemGroup")
        .Column("id", &CustomizationItemGroupConfig::ID)
        .Column("groupTag", &CustomizationItemGroupConfig::GroupTag)
        .Column("categoryTag", &CustomizationItemGroupConfig::CategoryTag)
        .Column("defaultItemId", &CustomizationItemGroupConfig::DefaultItemID);
}

}  // namespace

// The three tables are filled independently: ids that items give for their type or group are not
// checked against the other two.
void CustomizationDataHandler::OnConfigFileProcessed() {
    items = ItemSheet().ReadTable(&CustomizationItemConfig::ID);
    types = CustomizationItemTypeSheet().ReadTable(&CustomizationItemTypeConfig::ID);
    groups = CustomizationItemGroupSheet().ReadTable(&CustomizationItemGroupConfig::ID);
}
