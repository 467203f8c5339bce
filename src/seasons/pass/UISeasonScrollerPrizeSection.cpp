#include "seasons/pass/UISeasonScrollerPrizeSection.h"

#include <algorithm>

#include "config/handlers/SeasonConfigurationHandler.h"
#include "engine/objects/Layout.h"
#include "ui/scrolling/UISectionScroller.h"

REGISTER(UISeasonScrollerPrizeSection, UIScrollableArea) {
    FIELDS(row, spacing);
}

void UISeasonScrollerPrizeSection::OnCreate(const std::any& data, UISectionScroller& scroller) {
    scrollAnchor = 1;
    scrollerReference = &scroller;
    seasonItemPool = std::any_cast<Ref<UISeasonItemPool>>(data);
    season = SeasonManager::Instance()->Config();
    SceneObject& rowTemplate = *Layout::Load(row);
    elementSize = RectPlace::Of(rowTemplate).Height();
    itemsPool = std::make_unique<QueuePool<UISeasonScrollerPrizeRow>>(*rowTemplate.Get<UISeasonScrollerPrizeRow>(), &Object(), 0);
    const auto count = static_cast<float>(SeasonManager::Instance()->RankCount());
    RectPlace::Of(Object()).SetHeight(std::max(0.0f, count * RowHeight() - spacing));
}

void UISeasonScrollerPrizeSection::OnRefreshData(const std::any& data) {
    OnHide();
    seasonItemPool = std::any_cast<Ref<UISeasonItemPool>>(data);
    OnScroll(0, 0);
}

bool UISeasonScrollerPrizeSection::OnInstantiate(int) {
    OnScroll(0, 0);
    return true;
}

bool UISeasonScrollerPrizeSection::OnShow(int, bool) {
    OnScroll(0, 0);
    return true;
}

void UISeasonScrollerPrizeSection::OnHide() {
    for (const auto& [index, old] : std::exchange(rows, {}))
        if (old) ReleaseRow(*old);
}

// Rows

void UISeasonScrollerPrizeSection::OnScroll(float, float) {
    if (!season) return;
    const RectPlace& place = RectPlace::Of(Object());
    const auto window = RectPlace::Of(scrollerReference->Object()).WorldCorners();
    const float top = place.Area().y + place.Area().height;
    const auto depth = [&](const Vector3& corner) { return top - Object().ToLocalPoint(corner).y; };  // below the section's upper edge
    const int count = static_cast<int>(season->progression.size());
    const int first = std::clamp(static_cast<int>(std::floor(depth(window[1]) / RowHeight())), 0, count);
    const int end = std::clamp(static_cast<int>(std::floor(depth(window[0]) / RowHeight())) + 1, first, count);

    for (auto entry = rows.begin(); entry != rows.end();) {
        const bool isOut = entry->first <= first || entry->first > end;
        if (isOut && entry->second) ReleaseRow(*entry->second);
        entry = isOut ? rows.erase(entry) : std::next(entry);
    }
    for (int position = first; position < end; position++)
        if (!rows.contains(position + 1)) AddRow(position);
}

void UISeasonScrollerPrizeSection::AddRow(int position) {
    const SeasonManager& manager = *SeasonManager::Instance();
    const SeasonProgressionConfigData& data = *season->progression[static_cast<size_t>(position)];
    const int rank = data.rank, shown = manager.Rank() - (manager.RankUp ? 1 : 0);
    UISeasonScrollerPrizeRow& next = itemsPool->get()->GetItemFromPool();
    next.Setup(data, *seasonItemPool,
               {.isCurrent = rank == shown - 1,
                .isSkippable = rank == shown,
                .locked = rank >= shown,
                .usePreviousItemsState = manager.RankUp && rank <= shown && rank >= manager.LastSeenProgressionData.rank});
    next.IndexInScroller = position + 1;
    RectPlace& place = RectPlace::Of(next.Object());
    place.SetAnchor(Anchor::FillTop);
    place.SetHeight(elementSize);
    place.SetAnchoredPosition({0, -static_cast<float>(position) * RowHeight()});
    rows[position + 1] = &next;
    SetupSiblingIndexes();
}

void UISeasonScrollerPrizeSection::ReleaseRow(UISeasonScrollerPrizeRow& old) {
    old.ReleaseSeasonItems();
    itemsPool->get()->ReleaseItem(old);
}

void UISeasonScrollerPrizeSection::SetupSiblingIndexes() {
    for (const auto& [index, next] : rows)
        if (next) next->Object().SetAsLastSibling();
}

UISeasonScrollerPrizeRow* UISeasonScrollerPrizeSection::GetItemByIndex(int index) const {
    const auto found = rows.find(index);
    return found == rows.end() ? nullptr : found->second.Get();
}

// What happens to the player

void UISeasonScrollerPrizeSection::OnPlayerBecomePremium() {
    for (const auto& [index, next] : rows)
        if (next) next->RefreshOnPlayerBecomePremium();
}

void UISeasonScrollerPrizeSection::OnSeasonPrizeClaimed(const SeasonManager::ClaimedPrize& prize) {
    RefreshRows(prize.rank, prize.rank);
}

void UISeasonScrollerPrizeSection::RefreshRows(int firstRank, int lastRank) {
    for (int rank = firstRank; rank <= lastRank; rank++)
        if (UISeasonScrollerPrizeRow* next = GetItemByIndex(rank + 1)) next->Refresh();
}
