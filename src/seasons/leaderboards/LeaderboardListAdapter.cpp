#include "seasons/leaderboards/LeaderboardListAdapter.h"

#include <algorithm>

#include "engine/device/Screen.h"

REGISTER(LeaderboardListAdapter, RecyclingList) {
    FIELDS(playerLeaderboardItemTop, playerLeaderboardItemBottom);
}

/// As many rows as look well on a short and on a long phone. They keep their size when a message stands above them.
float LeaderboardListAdapter::RowHeight() const {
    const bool isLong = Screen::Height() > 2 * Screen::Width();
    return RectPlace::Of(*Object().Parent()).Height() / (isLong ? 6.0f : 5.0f) - 0.9f * spacing;
}

void LeaderboardListAdapter::Show(std::vector<BoardRow> rows, const std::optional<golf::leaderboard_entry>& own,
                                  BoardRow::ScoreType score) {
    Initialize();
    for (BoardRow& row : rows) row.score = score;
    hasOwn = own.has_value();
    const auto isOwn = [&](const BoardRow& row) { return own && row.entry.user_id == own->user_id; };
    const auto found = std::ranges::find_if(rows, isOwn);
    ownIndex = found == rows.end() ? -1 : static_cast<int>(found - rows.begin());
    if (hasOwn && ownIndex < 0) rows.emplace_back();  // room for the card below the last row
    itemSize = RowHeight();
    Data.ResetItems(std::move(rows));
    for (const Ref<UILeaderboardItem>& card : {playerLeaderboardItemTop, playerLeaderboardItemBottom}) {
        RectPlace::Of(card->Object()).SetHeight(itemSize);
        if (own) card->Setup({.entry = *own, .score = score});
    }
    CheckTopAndBottomCards();
}

void LeaderboardListAdapter::CheckTopAndBottomCards() {
    const double start = padding.top + ownIndex * (DefaultItemSize() + spacing) - Offset();
    const bool isAbove = hasOwn && ownIndex >= 0 && start < 0;
    const bool isBelow = hasOwn && (ownIndex < 0 || start + DefaultItemSize() > WindowSize());
    playerLeaderboardItemTop->Object().SetActive(isAbove);
    playerLeaderboardItemBottom->Object().SetActive(isBelow);
}
