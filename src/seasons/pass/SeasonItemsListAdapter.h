#pragma once

#include "seasons/pass/UISeasonItemPool.h"
#include "ui/scrolling/ListAdapter.h"

/// A row of prizes to look at. None of them can be claimed here.
class SeasonItemsListAdapter final : public ListAdapter<UISeasonItemData> {
public:
    Ref<UISeasonItemPool> pool;

    std::unique_ptr<RowHolder> CreateViewsHolder(int itemIndex) override;
    void UpdateViewsHolder(RowHolder& row) override;
};
