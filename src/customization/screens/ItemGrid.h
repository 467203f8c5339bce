#pragma once

#include <map>
#include <string>

#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Text.h"
#include "ui/scrolling/UIScrollableArea.h"

class UICustomizationTabsPage;

/// A section of the customize page: a title, and cells in rows. Only those near the window exist; they come from the page's pool.
class ItemGrid : public UIScrollableArea {
public:
    Ref<Text> tfSectionName, tfCount;
    Ref<RectPlace> itemsContainer, titleContainer, footerContainer;
    Vector2 spacing{14, 16};
    float baseYDistance = 8;  // to the first row
    int columnCount = 3;      // more where the screen is wide

    void OnCreate(const std::any& data, UISectionScroller& scroller) override;
    void OnRefreshData(const std::any& data) override;
    bool OnInstantiate(int) override { return true; }
    bool OnShow(int, bool) override;
    void OnHide() override { ReturnAll(); }
    void OnDestroying() override { ReturnAll(); }
    void OnScroll(float, float) override { PlaceCells(); }

protected:
    virtual void TakeData(const std::any& data) = 0;
    /// Looks up what there is to show; gives the number of cells.
    virtual int Load() = 0;
    virtual std::string Title() const = 0;
    /// Of all that can be found, how much the player has: "5/24".
    virtual std::string Count() const = 0;
    virtual Vector2 CellSize() const = 0;
    /// From the pool, filled in.
    virtual SceneObject& TakeCell(int index) = 0;
    virtual void ReturnCell(SceneObject& cell) = 0;

    template <typename Action>
    void ForCells(Action action) const {
        for (const auto& [index, cell] : cells)
            if (cell) action(*cell);
    }
    UICustomizationTabsPage& Page() const;

private:
    void Measure();
    void PlaceCells();
    void ReturnAll();
    float Pitch() const { return CellSize().y + spacing.y; }

    Ref<UISectionScroller> scroller;
    int count = 0, columns = 1;
    std::map<int, Ref<SceneObject>> cells;  // those that are placed, by their index
};
