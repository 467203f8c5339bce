#pragma once

#include "customization/CharacterCustomizationManager.h"
#include "customization/screens/ItemGrid.h"

class UICustomizationItem;

/// Ball skins, trails or hole effects.
class UICustomizationEquipmentSectionSimple final : public ItemGrid {
protected:
    void TakeData(const std::any& data) override;
    int Load() override;
    std::string Title() const override;
    Vector2 CellSize() const override;
    SceneObject& TakeCell(int index) override;
    void ReturnCell(SceneObject& cell) override;

private:
    void ItemReleased(UICustomizationItem& tapped);

    EquipmentUIGroups group = EquipmentUIGroups::skins;
    std::vector<int> items;  // ids, in the order of the cells
};
