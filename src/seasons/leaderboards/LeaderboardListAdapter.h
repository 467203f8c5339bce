#pragma once

#include <optional>

#include "seasons/leaderboards/UILeaderboardItem.h"
#include "ui/scrolling/ListAdapter.h"

/// The players on a board. The player's own row is always in sight: once it has left the window, a copy stays at that edge.
class LeaderboardListAdapter final : public ListOfRows<UILeaderboardItem, BoardRow> {
public:
    Ref<UILeaderboardItem> playerLeaderboardItemTop, playerLeaderboardItemBottom;

    /// `own` may stand among the rows or somewhere below them.
    void Show(std::vector<BoardRow> rows, const std::optional<golf::leaderboard_entry>& own, BoardRow::ScoreType score);
    void Clear() { Show({}, std::nullopt, BoardRow::ScoreType::winnings); }

    void OnListFrame() override { CheckTopAndBottomCards(); }

private:
    float RowHeight() const;
    void CheckTopAndBottomCards();

    bool hasOwn = false;
    int ownIndex = -1;  // in the list; -1 for below its end
};
