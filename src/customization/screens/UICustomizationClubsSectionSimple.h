#pragma once

#include "config/Enumerations.h"
#include "customization/screens/ItemGrid.h"

class UIClubItem;

/// The clubs of one terrain: what is in the bag first, then what the player has, then what can be found.
class UICustomizationClubsSectionSimple final : public ItemGrid {
public:
    /// Explains the stats.
    void OnClickInfo();
    /// The upgrade was started on the bag's card of this club.
    void OnEquippedClubUpgraded(const UIClubItem& item);

protected:
    void TakeData(const std::any& data) override;
    int Load() override;
    std::string Title() const override;
    Vector2 CellSize() const override;
    SceneObject& TakeCell(int index) override;
    void ReturnCell(SceneObject& cell) override;

private:
    void OnClubReleased(UIClubItem& item);
    void OnClubUpgraded(UIClubItem& item);

    TerrainType terrain = TerrainType::Grass;
    std::vector<int> clubs;  // ids, in the order of the cells
};
