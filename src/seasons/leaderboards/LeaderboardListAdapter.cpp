#include "seasons/leaderboards/LeaderboardListAdapter.h"

#include <algorithm>

#include "engine/device/Screen.h"

REGISTER(LeaderboardListAdapter, RecyclingList) {
    Field("playerLeaderboardItemTop", &LeaderboardListAdapter::playerLeaderboardItemTop);
    Field("playerLeaderboardItemBottom", &LeaderboardListAdapter::playerLeaderboardItemBottom);
}

namespace {
struct LeaderboardItemViewsHolder final : RowHolder {
    Ref<UILeaderboardItem> item;
    void CollectViews() override { item = root->Get<UILeaderboardItem>(); }
};
}  // namespace

std::unique_ptr<RowHolder> LeaderboardListAdapter::CreateViewsHolder(int itemIndex) {
    return NewHolder<LeaderboardItemViewsHolder>(itemIndex);
}

void LeaderboardListAdapter::UpdateViewsHolder(RowHolder& row) {
    static_cast<LeaderboardItemViewsHolder&>(row).item->SetData(Data[row.itemIndex], category, fromLastWeek);
}

/// As many rows as look well on a short and on a long phone.
float LeaderboardListAdapter::RowHeight() const {
    const bool isLong = Screen::Height() > 2 * Screen::Width();
    return WindowSize() / (isLong ? 6.0f : 5.0f) - 0.9f * spacing;
}

void LeaderboardListAdapter::Show(Board::Entries entries, std::optional<golf::leaderboard_entry> own, LeaderboardCategories of,
                                  bool fromLastWeekResults) {
    Initialize();
    category = of;
    fromLastWeek = fromLastWeekResults;
    hasOwn = own.has_value();
    const auto found = !own ? entries.end() : std::ranges::find(entries, own->user_id, &golf::leaderboard_entry::user_id);
    ownIndex = found == entries.end() ? -1 : static_cast<int>(found - entries.begin());
    if (hasOwn && ownIndex < 0) entries.emplace_back();  // room for the card below the last row
    itemSize = RowHeight();
    Data.ResetItems(std::move(entries));
    for (const Ref<UILeaderboardItem>& card : {playerLeaderboardItemTop, playerLeaderboardItemBottom}) {
        RectPlace::Of(card->Object()).SetHeight(itemSize);
        if (own) card->SetData(*own, category, fromLastWeek);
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

void LeaderboardListAdapter::RefreshRows(const std::string& userId) {
    for (int i = 0; i < VisibleCount(); i++)
        if (RowHolder* row = VisibleHolder(i); Data[row->itemIndex].user_id == userId) UpdateViewsHolder(*row);
}
