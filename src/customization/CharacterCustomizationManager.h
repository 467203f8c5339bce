#pragma once

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "config/handlers/CustomizationDataHandler.h"
#include "core/scene/Manager.h"

class AttachableMesh;
class CharacterCustomizationModelSO;
class CharacterCustomizationOtherModelSO;
class Material;
class Sprite;

enum class EquipmentUIGroups { skins, clubs, ballTrail, holeEffect };
VALUE_NAMES(EquipmentUIGroups, skins, clubs, ballTrail, holeEffect)

/// What its type id means for a ball.
namespace CustomizationTypes {
inline constexpr int Skin = 1, Trail = 5, HoleEffect = 6;
}

/// One thing that players can wear. Keep its id, not this record: a new configuration or content pack makes them all anew.
struct CustomizationItemData {
    const CustomizationItemConfig* Config = nullptr;
    const CustomizationItemTypeConfig* Type = nullptr;  // null for an unknown type
    EquipmentUIGroups Group = EquipmentUIGroups::skins;
    Ref<CharacterCustomizationModelSO> Model;            // null while it isn't there
    Ref<CharacterCustomizationOtherModelSO> OtherModel;  // of hole effects
    int FoundOrder = 0;

    int ID() const { return Config->ID; }
    bool HasLooks() const { return Model || OtherModel; }
    Sprite* Icon() const;  // null while it has none
    bool IsOwned() const;  // by the player
    /// For lists, the highest first: what is worn, then what is owned, the rarest and newest first.
    double GetUISortingValue() const;
};

/// Which things of a group are meant; all of them when nothing is said.
struct ItemFilter {
    CharacterFilterFlag character = FilterAll;  // one of these can wear it
    bool ownedByPlayer = false;
    bool includeNotLoaded = true;      // also those whose looks aren't there yet
    bool considerFoundInBags = false;  // only what boxes hold, and what the player owns all the same
    bool sortByUIOrder = false;        // as designers want it; otherwise in the order of the sheet
};

/// How likely it is that a bot wears something of a type. Designers' values, for whoever dresses bots.
struct BotOutfitChances {
    float BotEquipChance = 0.5f;
    std::map<int, float> BotEquipChanceByLevel;  // in its place, for these bots
    std::map<int, float> ChanceTempChanges;      // of other types' chances, once it wears one of this type

    static BotOutfitChances Of(const CustomizationItemTypeConfig& type);
};

/// The catalogue.
class CharacterCustomizationManager final : public Manager<CharacterCustomizationManager> {
public:
    std::shared_ptr<Material> ballDefaultMat;  // of ball skins that bring none

    Event<> Rebuilt;  // look things up again

    /// From the configuration and the looks that are there now.
    void Initialize();
    bool IsBuilt() const { return configs != nullptr; }
    const std::deque<CustomizationItemData>& GetAllItems() const { return items; }
    const CustomizationItemData* GetCustomizationItem(int id) const;
    const CustomizationItemData* GetCustomizationItem(std::string_view tag) const;
    CharacterCustomizationModelSO* GetCustomizationModel(std::string_view tag) const;
    /// It is known, and the model that it is worn with is there. What isn't worn, such as an effect of the cup, has none.
    bool IsExternalCustomizationItemReady(int id) const;
    /// Each once; none for what came with the game.
    std::vector<std::string> GetCustomizationItemsAssetBundlePacks(const std::vector<int>& ids) const;

    std::vector<const CustomizationItemData*> GetFilteredItems(EquipmentUIGroups group, const ItemFilter& filter = {}) const;
    // How far the player has come: things that boxes hold or that everybody has
    int GetOwnedFilteredItemsCount(EquipmentUIGroups group) const;
    int GetFilteredItemsCountFoundInBag(EquipmentUIGroups group) const;
    /// Of terrains that are open to the player.
    int GetOwnedFilteredClubsCount() const;

    /// Templates that came with content packs: parts of balls and clubs, named like the objects that the looks name.
    const std::vector<Ref<AttachableMesh>>& GetAttachableMeshes() const { return attachableMeshes; }

    /// All types, in the order of the sheet, and what belongs to them.
    const RecordTable<int, CustomizationItemTypeConfig>& GetTypes() const;
    const std::vector<const CustomizationItemData*>& GetItemsOfType(int typeId) const;
    const CustomizationItemTypeConfig* GetCustomizationItemType(std::string_view typeTag) const;
    /// What is put on in place of an item that can't be; null for nothing.
    const CustomizationItemData* GetReplacement(const CustomizationItemData& item) const;
    /// One item for most types, by chance.
    std::vector<int> GenerateRandomEquipmentSet(CharacterFilterFlag character) const;

    void UpdateFoundOrderOfItem(int productId, int foundOrder);
    /// Trail and hole effect, when the list has none.
    static void InsertMissingItemID(std::vector<int>& ballItems);

    void OnWake() override;
    void OnStart() override;

private:
    void OnPackLoaded(const std::string&) { Initialize(); }
    CustomizationItemData Describe(const CustomizationItemConfig& config) const;
    void SortIntoGroups();
    const std::vector<const CustomizationItemData*>& ItemsOfGroup(EquipmentUIGroups group) const;

    std::shared_ptr<const CustomizationDataHandler> configs;  // that the items were made from
    std::deque<CustomizationItemData> items;                  // in the order of the sheet
    std::vector<Ref<AttachableMesh>> attachableMeshes;
    std::unordered_map<int, CustomizationItemData*> itemsById;
    std::unordered_map<std::string_view, CustomizationItemData*> itemsByTag;
    std::unordered_map<int, std::vector<const CustomizationItemData*>> itemsByType;
    std::map<EquipmentUIGroups, std::vector<const CustomizationItemData*>> itemsByGroup;
};
