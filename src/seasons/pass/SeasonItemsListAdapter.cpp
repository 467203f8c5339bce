#include "seasons/pass/SeasonItemsListAdapter.h"

REGISTER(SeasonItemsListAdapter, RecyclingList) {
    FIELDS(pool);
}

namespace {
struct SeasonItemViewsHolder final : RowHolder {
    UISeasonItemPool::SeasonItemPoolData prize;
};
}  // namespace

std::unique_ptr<RowHolder> SeasonItemsListAdapter::CreateViewsHolder(int itemIndex) {
    return NewHolder<SeasonItemViewsHolder>(itemIndex);
}

void SeasonItemsListAdapter::UpdateViewsHolder(RowHolder& row) {
    UISeasonItemData prize = Data[row.itemIndex];
    prize.itemStatus = ItemDataStatus::UNCLAIMABLE;
    pool->Show(static_cast<SeasonItemViewsHolder&>(row).prize, prize, prize.itemStatus, *row.root);
}
