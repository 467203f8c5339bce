#pragma once

#include "customization/screens/CardSection.h"

/// Ball skins, trails or hole effects.
class UICustomizationEquipmentSectionSimple final : public CardSection<UICustomizationItem, EquipmentUIGroups> {
private:
    std::vector<Entry> Find() const override;
    std::string Title() const override;
    void Fill(UICustomizationItem& card, int id) override;
    void ItemReleased(UICustomizationItem& tapped);
};
