#include "customization/screens/UIClubsItemSelector.h"

#include "config/TerrainType.h"
#include "core/text/Translation.h"
#include "customization/screens/Views.h"

REGISTER(UIClubsTerrainData) {
    FIELDS(TerrainIcon, TerrainBgColor, TerrainBgColorLine);
}
REGISTER(UIClubsItemSelector) {
    FIELDS(EnabledObj, DisabledObj, LockedObj, selectedArrowGo, unSelectedArrowGo, upgradeCountGO, icon, tfTitle, tfUpgradeCount, clubType,
           equipCategory);
    METHODS(OnItemClick);
}

const UIClubsTerrainData& UIClubsTerrainData::Of(TerrainType terrain) {
    static const UIClubsTerrainData plain;
    const UIClubsTerrainData* found = Assets::Find<UIClubsTerrainData>(std::string(::Name(terrain)));
    return found ? *found : plain;
}

void UIClubsItemSelector::OnStart() {
    const std::string terrain = Utf8::Lower(std::string(::Name(clubType)));
    Views::Write(tfTitle, Translation::Text(equipCategory.empty() ? "terrain_" + terrain : "customizations_category_" + equipCategory));
    if (equipCategory.empty()) Views::SetSprite(icon, UIClubsTerrainData::Of(clubType).TerrainIcon.Get());
}

void UIClubsItemSelector::ToggleSelectedStatus(bool selected) {
    Views::Show(EnabledObj, selected);
    Views::Show(DisabledObj, !selected);
    Views::Show(selectedArrowGo, selected);
    Views::Show(unSelectedArrowGo, !selected);
}

void UIClubsItemSelector::SetLockedActive(bool locked) {
    Views::Show(LockedObj, locked);
    if (locked) SetUpgradeCount(0);
}

void UIClubsItemSelector::SetUpgradeCount(int count) {
    Views::Show(upgradeCountGO, count > 0);
    Views::Write(tfUpgradeCount, std::to_string(count));
}
