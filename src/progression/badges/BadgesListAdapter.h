#pragma once

#include "engine/canvas/ImageView.h"
#include "ui/scrolling/ListAdapter.h"

struct BadgeData;

/// A badge. Its picture comes in a pack; until it's there something turns in its place.
class UIBadgeItem final : public Component {
public:
    Ref<ImageView> badgeIcon;
    Ref<SceneObject> loadingIcon;

    void Setup(int badgeId);

    void OnEnable() override;

private:
    void Refresh();
    void OnBadgeLoaded(int badgeId, const BadgeData& badge);

    int id = 0;
};

/// The badges of a player side by side, as wide as they need. More than a few can be dragged.
///
///     <badgeStrip name="badges"/>         and then: badges->ShowBadges(player.Badges);
class BadgesListAdapter final : public ListAdapter<int> {
public:
    int maxItemsCount = 5;  // that are seen at once

    /// The latest first; nothing is there without any.
    void ShowBadges(std::vector<int> badges);

    std::unique_ptr<RowHolder> CreateViewsHolder(int itemIndex) override;
    void UpdateViewsHolder(RowHolder& row) override;
};
