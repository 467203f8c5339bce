#include "customization/screens/ItemGrid.h"

#include <algorithm>
#include <cmath>

#include "customization/screens/UICustomizationTabsPage.h"
#include "customization/screens/Views.h"
#include "ui/scrolling/UISectionScroller.h"

REGISTER(ItemGrid, UIScrollableArea) {
    FIELDS(tfSectionName, tfCount, itemsContainer, titleContainer, footerContainer, spacing, baseYDistance, columnCount);
}

void ItemGrid::OnCreate(const std::any& data, UISectionScroller& owner) {
    scrollAnchor = 1;
    scroller = &owner;
    TakeData(data);
    Measure();
}

void ItemGrid::OnRefreshData(const std::any&) {
    ReturnAll();
    Measure();
    PlaceCells();
}

void ItemGrid::Measure() {
    count = Load();
    Views::Write(tfSectionName, Title());
    Views::Write(tfCount, Count());
    const float width = CellSize().x + spacing.x;
    columns = std::max(columnCount, static_cast<int>((RectPlace::Of(scroller->Object()).Width() + spacing.x) / width));
    const int rows = (count + columns - 1) / columns;
    const float grid = baseYDistance + static_cast<float>(rows) * Pitch();
    RectPlace::Of(Object()).SetHeight(grid + (titleContainer ? titleContainer->Height() : 0) +
                                      (footerContainer ? footerContainer->Height() : 0));
}

bool ItemGrid::OnShow(int, bool) {
    PlaceCells();
    return true;
}

/// Cells of the rows that the window shows, and one row more on either side.
void ItemGrid::PlaceCells() {
    if (!scroller || !itemsContainer || count == 0) return;
    const auto window = RectPlace::Of(scroller->Object()).WorldCorners();
    const SceneObject& container = itemsContainer->Object();
    const float top = itemsContainer->Area().YMax() - baseYDistance;
    auto rowAt = [&](const Vector3& edge) { return static_cast<int>(std::floor((top - container.ToLocalPoint(edge).y) / Pitch())); };
    const int rows = (count + columns - 1) / columns;
    const int first = std::clamp(rowAt(window[1]) - 1, 0, rows) * columns;
    const int end = std::min(std::clamp(rowAt(window[0]) + 2, 0, rows) * columns, count);

    std::erase_if(cells, [&](const auto& entry) {
        if (entry.first >= first && entry.first < end && entry.second) return false;
        if (entry.second) ReturnCell(*entry.second);
        return true;
    });
    for (int index = first; index < end; index++) {
        if (cells.contains(index)) continue;
        SceneObject& cell = TakeCell(index);
        cell.SetParent(&itemsContainer->Object(), Keep::Local);
        cell.SetLocalScale({1, 1, 1});
        RectPlace& place = RectPlace::Of(cell);
        const Vector2 size = CellSize();
        place.SetAnchorMin({0.5f, 1});  // rows stand in the middle of wide screens
        place.SetAnchorMax({0.5f, 1});
        place.SetPivot({0.5f, 0.5f});
        const float column = static_cast<float>(index % columns) - static_cast<float>(columns - 1) / 2;
        const auto row = static_cast<float>(index / columns);
        place.SetAnchoredPosition({column * (size.x + spacing.x), -baseYDistance - row * Pitch() - size.y / 2});
        cells.emplace(index, &cell);
    }
}

void ItemGrid::ReturnAll() {
    for (const auto& [index, cell] : std::exchange(cells, {}))
        if (cell) ReturnCell(*cell);
}

UICustomizationTabsPage& ItemGrid::Page() const {
    UICustomizationTabsPage* page = GetInParents<UICustomizationTabsPage>(true);
    Expect(page != nullptr, "a section of the customize page stands elsewhere");
    return *page;
}
