#include "customization/screens/CharacterCustomizationUIManager.h"

#include <algorithm>

#include "config/player/PlayerData.h"
#include "engine/storage/Settings.h"

REGISTER(CharacterCustomizationUIManager) {}

namespace {

constexpr const char* categoryKey = "LastSelectedUICategory";

std::string GroupKey(EquipmentUICategories category) {
    return std::string(Name(category)) + "LastSelectedUIGroup";
}

}  // namespace

EquipmentUICategories CharacterCustomizationUIManager::LastSelectedUICategory() {
    return static_cast<EquipmentUICategories>(Settings::Player().GetInt(categoryKey));
}
void CharacterCustomizationUIManager::SetLastSelectedUICategory(EquipmentUICategories category) {
    Settings::Player().SetInt(categoryKey, static_cast<int>(category));
}

std::vector<EquipmentUIGroups> CharacterCustomizationUIManager::GetUIEquipGroups(EquipmentUICategories category) {
    if (category == EquipmentUICategories::style) return {EquipmentUIGroups::skins};
    return {};
}

EquipmentUIGroups CharacterCustomizationUIManager::GetLastSelectedUIGroup(EquipmentUICategories category) {
    const std::vector<EquipmentUIGroups> groups = GetUIEquipGroups(category);
    const EquipmentUIGroups first = groups.empty() ? EquipmentUIGroups::skins : groups.front();
    return static_cast<EquipmentUIGroups>(Settings::Player().GetInt(GroupKey(category), static_cast<int>(first)));
}
void CharacterCustomizationUIManager::SetLastSelectedUIGroup(EquipmentUICategories category, EquipmentUIGroups group) {
    Settings::Player().SetInt(GroupKey(category), static_cast<int>(group));
}

int CharacterCustomizationUIManager::HowManyNewEquipsByUISlotGroup(EquipmentUIGroups group) const {
    auto found = AllEquipsInUIGroups.find(group);
    if (found == AllEquipsInUIGroups.end()) return 0;
    const UserProducts& products = *PlayerData::Instance()->UserProducts;
    return static_cast<int>(std::count_if(found->second.begin(), found->second.end(), [&](int id) {
        const ProductInfo* owned = products.GetProductInfo(id);
        return owned && owned->isNew;
    }));
}

int CharacterCustomizationUIManager::HowManyNewEquipsByUICategories(EquipmentUICategories category) const {
    int count = 0;
    for (EquipmentUIGroups group : GetUIEquipGroups(category)) count += HowManyNewEquipsByUISlotGroup(group);
    return count;
}
