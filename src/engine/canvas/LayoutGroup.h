#pragma once

#include "engine/canvas/CanvasElement.h"
#include "engine/canvas/Text.h"

/// Overrides what its object would like to be when a group places it. Values below 0 leave it to the content.
class LayoutElement final : public CanvasElement {
public:
    float LeastWidth() const { return least.x; }
    float LeastHeight() const { return least.y; }
    float PreferredWidth() const { return preferred.x; }
    float PreferredHeight() const { return preferred.y; }
    void SetLeastWidth(float units) { Set(least.x, units); }
    void SetLeastHeight(float units) { Set(least.y, units); }
    void SetPreferredWidth(float units) { Set(preferred.x, units); }
    void SetPreferredHeight(float units) { Set(preferred.y, units); }
    /// Its share of room that is left over.
    void SetFlexibleWidth(float share) { Set(flexible.x, share); }
    void SetFlexibleHeight(float share) { Set(flexible.y, share); }
    /// The group passes it over.
    bool IsIgnored() const { return ignored; }
    void SetIgnored(bool on);

    void OnEnable() override { LayoutChanged(); }
    void OnDisable() override { LayoutChanged(); }

private:
    friend class LayoutPass;
    void Set(float& value, float units);
    Vector2 least{-1, -1}, preferred{-1, -1}, flexible{-1, -1};
    bool ignored = false;
};

/// Makes its own rectangle as large as its content would like.
class ContentFitter final : public CanvasElement {
public:
    bool FitsWidth() const { return width; }
    bool FitsHeight() const { return height; }
    void SetFitsWidth(bool on);
    void SetFitsHeight(bool on);

    void OnEnable() override { LayoutChanged(); }
    void OnDisable() override { LayoutChanged(); }

private:
    bool width = false, height = false;
};

/// Places the active children of its object, in their order. Switched off, it leaves them where they are.
class LayoutGroup : public CanvasElement, public SizeSource {
public:
    const Edges& Padding() const { return padding; }
    void SetPadding(const Edges& units);
    /// Where the children stand when there is room left over.
    void SetAlign(TextAlign value);

    void OnEnable() override;
    void OnDisable() override;

protected:
    friend class LayoutPass;
    friend class RectPlace;
    /// Settles the children along one axis; x comes first.
    virtual void Arrange(int axis) = 0;

    std::vector<RectPlace*> Items() const;
    /// 0 at the left or top, 1 at the right or bottom.
    float AlignAlong(int axis) const;
    float PaddingBefore(int axis) const { return axis == 0 ? padding.left : padding.top; }
    float PaddingAlong(int axis) const { return axis == 0 ? padding.Across() : padding.Down(); }

    // For the groups' own use
    static float LeastOf(const RectPlace& item, int axis);
    static float PreferredOf(const RectPlace& item, int axis);
    static float FlexibleOf(const RectPlace& item, int axis);
    static float SizeOf(const RectPlace& item, int axis);
    /// From the left or upper edge of the group.
    static void Put(RectPlace& item, int axis, float start, float size);

private:
    Edges padding;
    TextAlign align = TextAlign::TopLeft;
    uint32_t childrenThen = 0;
};

/// Children side by side (<row>) or below each other (<column>).
///
/// Children keep the size that they were given, or take that of their content. `stretch` shares the room that is left over among all
/// children, `fill` makes them as large as the group across its direction. They shrink when there is too little room, down to their least
/// size.
class LineGroup : public LayoutGroup {
public:
    float Spacing() const { return spacing; }
    void SetSpacing(float units);
    void SetStretches(bool on);
    bool Fills() const { return fills; }
    void SetFills(bool on);

    SizeWish WishedSize(int axis) const override;

protected:
    /// 0: side by side, 1: below each other.
    virtual int Direction() const = 0;
    void Arrange(int axis) override;

private:
    void ArrangeAlong(const std::vector<RectPlace*>& items);
    void ArrangeAcross(const std::vector<RectPlace*>& items);

    float spacing = 0;
    bool stretches = false, fills = false;
};

class RowGroup final : public LineGroup {
    int Direction() const override { return 0; }
};

class ColumnGroup final : public LineGroup {
    int Direction() const override { return 1; }
};

/// Cells of one size, row by row.
class GridGroup final : public LayoutGroup {
public:
    Vector2 CellSize() const { return cell; }
    void SetCellSize(Vector2 units);
    Vector2 Spacing() const { return spacing; }
    void SetSpacing(Vector2 units);
    /// How many cells a row has; 0: as many as fit.
    int Columns() const { return columns; }
    void SetColumns(int count);

    SizeWish WishedSize(int axis) const override;

protected:
    void Arrange(int axis) override;

private:
    int ColumnsNow(int items) const;
    Vector2 cell{100, 100}, spacing;
    int columns = 0;
};
