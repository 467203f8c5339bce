#pragma once

#include "customization/screens/CardSection.h"

enum class TerrainType;

/// The clubs of one terrain: what is in the bag first, then what the player has, then what can be found.
class UICustomizationClubsSectionSimple final : public CardSection<UIClubItem, TerrainType> {
public:
    Ref<ImageView> icon, plate;  // of the terrain, with the title

    void OnCreate(const std::any& data, UISectionScroller& scroller) override;
    /// Explains the stats.
    void OnClickInfo();
    /// The upgrade was started on the bag's card of this club.
    void EquippedClubUpgraded(const UIClubItem& item);
    /// Its cards show what the player has now, but for those that are moving: they end there by themselves.
    void RefreshStatus();

private:
    std::vector<Entry> Find() const override;
    std::string Title() const override;
    std::string Count() const override;
    void Fill(UIClubItem& card, int id) override;
    void OnClubReleased(UIClubItem& tapped);
    void ClubUpgraded(UIClubItem& item);
};
