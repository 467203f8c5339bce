#pragma once

#include <map>
#include <memory>

#include "seasons/pass/UISeasonScrollerPrizeRow.h"
#include "ui/scrolling/UIScrollableArea.h"

struct SeasonConfigData;

/// All ranks of the season below each other. Only the rows in sight exist.
class UISeasonScrollerPrizeSection final : public UIScrollableArea {
public:
    std::string row = "seasonRow";  // the layout of a row
    float spacing = 5;

    /// The row of that index, from 1; null while it is out of sight.
    UISeasonScrollerPrizeRow* GetItemByIndex(int index) const;
    /// The position of the last row in sight, from 0; -1 without any.
    int GetLowestItem() const { return rows.empty() ? -1 : rows.rbegin()->first - 1; }
    /// The lower a row stands, the later it is drawn.
    void SetupSiblingIndexes();
    void OnPlayerBecomePremium();
    void OnSeasonPrizeClaimed(const SeasonManager::ClaimedPrize& prize);
    /// Those in sight.
    void RefreshRows(int firstRank, int lastRank);
    float RowHeight() const { return elementSize + spacing; }

    /// The data is the pool of the prizes' views.
    void OnCreate(const std::any& data, UISectionScroller& scroller) override;
    void OnRefreshData(const std::any& data) override;
    bool OnInstantiate(int phase) override;
    bool OnShow(int phase, bool fromAbove) override;
    void OnHide() override;
    void OnDestroying() override { OnHide(); }
    void OnScroll(float from, float to) override;

private:
    void AddRow(int position);
    void ReleaseRow(UISeasonScrollerPrizeRow& old);

    const SeasonConfigData* season = nullptr;
    Ref<UISectionScroller> scrollerReference;
    Ref<UISeasonItemPool> seasonItemPool;
    NotCloned<std::unique_ptr<QueuePool<UISeasonScrollerPrizeRow>>> itemsPool;
    std::map<int, Ref<UISeasonScrollerPrizeRow>> rows;  // in sight, by index
    float elementSize = 0;
};
