#include "customization/CharacterCustomizationManager.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/document/CellText.h"
#include "config/player/PlayerData.h"
#include "content/downloads/CustomizationDownloadManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/PlayerCustomizationDataManager.h"
#include "customization/looks/CharacterCustomizationModelSO.h"
#include "customization/looks/JointParentSetter.h"
#include "engine/data/Numbers.h"
#include "engine/math/Random.h"
#include "engine/objects/Layout.h"
#include "engine/storage/Settings.h"

REGISTER(CharacterCustomizationManager) {
    FIELDS(ballDefaultMat);
}

namespace {

constexpr const char* foundOrderKey = "_found_order_";
constexpr int trailOfEverybody = 1000, holeEffectOfEverybody = 1500;
constexpr float chanceOfType = 0.33f;  // that a random set has something of a type that may stay empty

/// "5:0.2;6:-0.1"; what is no such pair is left out.
std::map<int, float> ReadPairs(const std::string& text) {
    std::map<int, float> pairs;
    for (const std::string& entry : CellText::Split(text, ';')) {
        const size_t colon = entry.find(':');
        const std::optional<int> key = Numbers::ParseInt(entry.substr(0, colon));
        const std::optional<float> value = colon == std::string::npos ? std::nullopt : Numbers::ParseSingle(entry.substr(colon + 1));
        if (key && value) pairs[*key] = *value;
    }
    return pairs;
}

}  // namespace

BotOutfitChances BotOutfitChances::Of(const CustomizationItemTypeConfig& type) {
    BotOutfitChances chances{.BotEquipChanceByLevel = ReadPairs(type.BotEquipChance),
                             .ChanceTempChanges = ReadPairs(type.ChanceTempChanges)};
    for (const std::string& entry : CellText::Split(type.BotEquipChance, ';'))
        if (const std::optional<float> usual = Numbers::ParseSingle(entry)) chances.BotEquipChance = *usual;
    return chances;
}

Sprite* CustomizationItemData::Icon() const {
    if (Model) return Model->Icon();
    return OtherModel ? OtherModel->EquipIcon.Get() : nullptr;
}

bool CustomizationItemData::IsOwned() const {
    const PlayerData* player = PlayerData::Instance();
    return Config->OwnedByDefault || (player && player->UserProducts->IsProductOwned(ID()));
}

double CustomizationItemData::GetUISortingValue() const {
    const int rarity = static_cast<int>(Config->Rarity);
    if (!IsOwned()) return -1 - rarity - ID() * 0.0001;
    const PlayerCustomizationDataManager* equipment = PlayerCustomizationDataManager::Instance();
    const bool isWorn = equipment && equipment->IsEquipped(CustomizationSlotId::BallItems, ID());
    return ((isWorn ? 10 : 0) + rarity) * 1000 + FoundOrder * 0.1 + ID() * 0.0001;
}

void CharacterCustomizationManager::OnWake() {
    Manager::OnWake();
    if (ConfigurationManager* configuration = ConfigurationManager::Instance())
        configuration->ConfigurationFileProcessed.Add(this, &CharacterCustomizationManager::Initialize);
    Initialize();
}

void CharacterCustomizationManager::OnStart() {
    if (auto* packs = CustomizationDownloadManager::Get())
        packs->OnBundleLoadedInRam.Once(this, &CharacterCustomizationManager::OnPackLoaded);
}

void CharacterCustomizationManager::Initialize() {
    itemsById.clear();
    itemsByTag.clear();
    itemsByType.clear();
    items.clear();
    attachableMeshes.clear();
    configs = ConfigurationHandlers::Current().CustomizationConfigs;
    for (const CustomizationItemConfig& config : configs->GetItems()) {
        CustomizationItemData& item = items.emplace_back(Describe(config));
        itemsById.emplace(config.ID, &item);
        itemsByTag.emplace(config.Tag, &item);
        if (item.Type) itemsByType[config.TypeId].push_back(&item);
        SceneObject* part = config.IsInPack() && item.Model && !item.Model->GOName.empty() ? Layout::Load(item.Model->GOName) : nullptr;
        if (AttachableMesh* attachable = part ? part->Get<AttachableMesh>() : nullptr) attachableMeshes.emplace_back(attachable);
    }
    SortIntoGroups();
    Rebuilt.Raise();
}

CustomizationItemData CharacterCustomizationManager::Describe(const CustomizationItemConfig& config) const {
    CustomizationItemData item;
    item.Config = &config;
    item.Type = configs->GetTypes().Find(config.TypeId);
    if (const CustomizationItemGroupConfig* group = configs->GetGroups().Find(config.GroupId))
        item.Group = Parse<EquipmentUIGroups>(group->GroupTag).value_or(EquipmentUIGroups::skins);
    item.Model = GetCustomizationModel(config.Tag);
    if (item.Model && config.TypeId == CustomizationTypes::Skin && !item.Model->AppearancesList.empty() &&
        !item.Model->AppearancesList[0].Material)
        item.Model->AppearancesList[0].Material = ballDefaultMat;
    if (!item.Model) item.OtherModel = Assets::Find<CharacterCustomizationOtherModelSO>(config.Tag);
    item.FoundOrder = Settings::Player().GetInt(foundOrderKey + std::to_string(config.ID));
    return item;
}

const CustomizationItemData* CharacterCustomizationManager::GetCustomizationItem(int id) const {
    auto found = itemsById.find(id);
    return found == itemsById.end() ? nullptr : found->second;
}

const CustomizationItemData* CharacterCustomizationManager::GetCustomizationItem(std::string_view tag) const {
    auto found = itemsByTag.find(tag);
    return found == itemsByTag.end() ? nullptr : found->second;
}

CharacterCustomizationModelSO* CharacterCustomizationManager::GetCustomizationModel(std::string_view tag) const {
    return Assets::Find<CharacterCustomizationModelSO>(tag);
}

bool CharacterCustomizationManager::IsExternalCustomizationItemReady(int id) const {
    const CustomizationItemData* item = GetCustomizationItem(id);
    return item && item->Model;
}

std::vector<std::string> CharacterCustomizationManager::GetCustomizationItemsAssetBundlePacks(const std::vector<int>& ids) const {
    std::vector<std::string> packs;
    for (int id : ids) {
        const CustomizationItemData* item = GetCustomizationItem(id);
        if (item && item->Config->IsInPack() && std::ranges::find(packs, item->Config->Package) == packs.end())
            packs.push_back(item->Config->Package);
    }
    return packs;
}

// Groups

/// Where several groups of the sheet are of one kind, the first one counts.
void CharacterCustomizationManager::SortIntoGroups() {
    itemsByGroup.clear();
    std::map<EquipmentUIGroups, int> counted;
    for (const CustomizationItemGroupConfig& group : configs->GetGroups())
        counted.emplace(Parse<EquipmentUIGroups>(group.GroupTag).value_or(EquipmentUIGroups::skins), group.ID);
    for (const CustomizationItemData& item : items)
        if (auto group = counted.find(item.Group); group != counted.end() && group->second == item.Config->GroupId)
            itemsByGroup[item.Group].push_back(&item);
}

const std::vector<const CustomizationItemData*>& CharacterCustomizationManager::ItemsOfGroup(EquipmentUIGroups group) const {
    static const std::vector<const CustomizationItemData*> none;
    auto found = itemsByGroup.find(group);
    return found == itemsByGroup.end() ? none : found->second;
}

std::vector<const CustomizationItemData*> CharacterCustomizationManager::GetFilteredItems(EquipmentUIGroups group,
                                                                                          const ItemFilter& filter) const {
    std::vector<const CustomizationItemData*> found;
    std::ranges::copy_if(ItemsOfGroup(group), std::back_inserter(found), [&](const CustomizationItemData* item) {
        return (item->Config->CharacterMask & filter.character) && (!filter.ownedByPlayer || item->IsOwned()) &&
               (filter.includeNotLoaded || item->HasLooks()) &&
               (!filter.considerFoundInBags || item->Config->FoundInBags || item->IsOwned());
    });
    if (filter.sortByUIOrder)
        std::ranges::stable_sort(found, std::greater(), [](const CustomizationItemData* item) {
            return std::pair(item->Config->SortingOrderInUi, item->Config->Rarity);
        });
    return found;
}

int CharacterCustomizationManager::GetOwnedFilteredItemsCount(EquipmentUIGroups group) const {
    return static_cast<int>(std::ranges::count_if(ItemsOfGroup(group), [](const CustomizationItemData* item) {
        return item->Config->OwnedByDefault || (item->Config->FoundInBags && item->IsOwned());
    }));
}

int CharacterCustomizationManager::GetFilteredItemsCountFoundInBag(EquipmentUIGroups group) const {
    return static_cast<int>(std::ranges::count_if(
        ItemsOfGroup(group), [](const CustomizationItemData* item) { return item->Config->FoundInBags || item->Config->OwnedByDefault; }));
}

int CharacterCustomizationManager::GetOwnedFilteredClubsCount() const {
    const ClubsManager* clubs = ClubsManager::Instance();
    return !clubs ? 0 : static_cast<int>(std::ranges::count_if(clubs->GetClubList(), [&](const Club& club) {
        return club.IsOwned() && clubs->IsClubTypeUnlocked(club.Terrain());
    }));
}

const RecordTable<int, CustomizationItemTypeConfig>& CharacterCustomizationManager::GetTypes() const {
    return configs->GetTypes();
}

const std::vector<const CustomizationItemData*>& CharacterCustomizationManager::GetItemsOfType(int typeId) const {
    static const std::vector<const CustomizationItemData*> none;
    auto found = itemsByType.find(typeId);
    return found == itemsByType.end() ? none : found->second;
}

const CustomizationItemTypeConfig* CharacterCustomizationManager::GetCustomizationItemType(std::string_view typeTag) const {
    const auto& types = GetTypes();
    auto found = std::find_if(types.begin(), types.end(), [&](const CustomizationItemTypeConfig& type) { return type.TypeTag == typeTag; });
    return found == types.end() ? nullptr : &*found;
}

const CustomizationItemData* CharacterCustomizationManager::GetReplacement(const CustomizationItemData& item) const {
    const int ownDefault = item.Config->DefaultItemId;
    if (ownDefault >= 0 && ownDefault != item.ID())
        if (const CustomizationItemData* found = GetCustomizationItem(ownDefault)) return found;
    const CustomizationItemGroupConfig* group = configs->GetGroups().Find(item.Config->GroupId);
    return group ? GetCustomizationItem(group->DefaultItemID) : nullptr;
}

std::vector<int> CharacterCustomizationManager::GenerateRandomEquipmentSet(CharacterFilterFlag character) const {
    std::vector<int> set;
    for (const CustomizationItemTypeConfig& type : GetTypes()) {
        std::vector<int> candidates;
        for (const CustomizationItemData* item : GetItemsOfType(type.ID))
            if (item->Config->CharacterMask & character) candidates.push_back(item->ID());
        const bool takesPart = GetCustomizationItem(type.UnequipFallback) || Random::Shared().Chance(chanceOfType);
        if (takesPart && !candidates.empty())
            set.push_back(candidates[static_cast<size_t>(Random::Shared().Whole(0, static_cast<int>(candidates.size())))]);
    }
    return set;
}

void CharacterCustomizationManager::UpdateFoundOrderOfItem(int productId, int foundOrder) {
    auto found = itemsById.find(productId);
    if (found != itemsById.end()) found->second->FoundOrder = foundOrder;
}

void CharacterCustomizationManager::InsertMissingItemID(std::vector<int>& ballItems) {
    const CharacterCustomizationManager* catalogue = Instance();
    if (!catalogue) return;
    for (auto [type, usual] :
         {std::pair(CustomizationTypes::Trail, trailOfEverybody), std::pair(CustomizationTypes::HoleEffect, holeEffectOfEverybody)}) {
        const bool has = std::any_of(ballItems.begin(), ballItems.end(), [&, type = type](int id) {
            const CustomizationItemData* item = catalogue->GetCustomizationItem(id);
            return item && item->Config->TypeId == type;
        });
        if (!has) ballItems.push_back(usual);
    }
}
