#pragma once

#include "ui/scrolling/ListAdapter.h"

/// Things for the ball one after the other, by their ids: a list that can settle on one of them. Its template is an item's cell.
class ItemsListAdapter final : public ListAdapter<int> {
public:
    void Initialize(std::vector<int> items);
    /// The first one in sight.
    int GetActualItemIdx() const;

    std::unique_ptr<RowHolder> CreateViewsHolder(int itemIndex) override;
    void UpdateViewsHolder(RowHolder& row) override;
    /// Brings the item to the middle of what is seen.
    void ISmoothScrollTo(int itemIndex, float duration, float offsetFromStart) override;
};
