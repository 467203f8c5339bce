#pragma once

#include <optional>

#include "seasons/leaderboards/UILeaderboardItem.h"
#include "ui/scrolling/ListAdapter.h"

/// The players on a board. The player's own row is always in sight: once it has left the window, a copy stays at that edge.
class LeaderboardListAdapter final : public ListAdapter<golf::leaderboard_entry> {
public:
    Ref<UILeaderboardItem> playerLeaderboardItemTop, playerLeaderboardItemBottom;

    /// `own` may stand among the rows or somewhere below them.
    void Show(Board::Entries entries, std::optional<golf::leaderboard_entry> own, LeaderboardCategories category, bool fromLastWeekResults);
    void RefreshRows(const std::string& userId);

    std::unique_ptr<RowHolder> CreateViewsHolder(int itemIndex) override;
    void UpdateViewsHolder(RowHolder& row) override;
    void OnListFrame() override { CheckTopAndBottomCards(); }

private:
    float RowHeight() const;
    void CheckTopAndBottomCards();

    LeaderboardCategories category = LeaderboardCategories::World;
    bool fromLastWeek = false, hasOwn = false;
    int ownIndex = -1;  // in the list; -1 for below its end
};
