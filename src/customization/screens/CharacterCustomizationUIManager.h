#pragma once

#include <map>
#include <vector>

#include "customization/CharacterCustomizationManager.h"

enum class EquipmentUICategories { style, outfit, addon };
VALUE_NAMES(EquipmentUICategories, style, outfit, addon)

/// Remembers which kind of equipment the player looked at last, on this device.
class CharacterCustomizationUIManager final : public Manager<CharacterCustomizationUIManager> {
public:
    std::map<EquipmentUIGroups, std::vector<int>> AllEquipsInUIGroups;  // ids

    static EquipmentUICategories LastSelectedUICategory();
    static void SetLastSelectedUICategory(EquipmentUICategories category);
    static std::vector<EquipmentUIGroups> GetUIEquipGroups(EquipmentUICategories category);
    static EquipmentUIGroups GetLastSelectedUIGroup(EquipmentUICategories category);
    static void SetLastSelectedUIGroup(EquipmentUICategories category, EquipmentUIGroups group);

    int HowManyNewEquipsByUISlotGroup(EquipmentUIGroups group) const;
    int HowManyNewEquipsByUICategories(EquipmentUICategories category) const;
};
