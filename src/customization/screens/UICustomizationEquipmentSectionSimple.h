#pragma once

#include "customization/screens/CardSection.h"

/// Ball skins, trails or hole effects.
class UICustomizationEquipmentSectionSimple final : public CardSection<UICustomizationItem, EquipmentUIGroups> {
public:
    /// What is worn or new may have changed.
    void RefreshStatus();

private:
    std::vector<Entry> Find() const override;
    std::string Title() const override;
    std::string Count() const override;
    void Fill(UICustomizationItem& card, int id) override;
    void ItemReleased(UICustomizationItem& tapped);
};
