#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/canvas/CanvasElement.h"
#include "engine/canvas/OuterDrag.h"
#include "engine/canvas/ScrollMotion.h"

class ScrollBar;

/// One row object of a recycling list. Games derive from it and keep the row's widgets in fields.
class RowHolder : public Tracked {
public:
    Ref<SceneObject> root;
    Ref<RectPlace> place;
    int itemIndex = -1;  // the item that it shows

    /// Clones the template into the list's content, active, and collects the views.
    void Init(const SceneObject& rowTemplate, SceneObject& content, int index);
    /// Look up the row's widgets here, once.
    virtual void CollectViews() {}
};

/// A list of any length that shows it with the few row objects that fit into its window. Games derive an adapter from it:
///
///     class FriendsListAdapter : public RecyclingListOf<UIFriendData> {
///         std::unique_ptr<RowHolder> CreateViewsHolder(int index) override { return NewHolder<FriendItemViewsHolder>(index); }
///         void UpdateViewsHolder(RowHolder& row) override { ... show Data[row.itemIndex] ... }
///     };
///
/// Rows stand in `content`, which is as large as the window; a row's anchored position tells its distance from the window's start.
/// The row templates may stand in `content` too: they are switched off when the list starts.
class RecyclingList : public CanvasElement, public DragHandler {
public:
    // Set by designers
    bool horizontal = false;
    Ref<SceneObject> itemTemplate;
    Ref<RectPlace> content;  // found by its name "content"; else the list's own rectangle
    Edges padding;
    float spacing = 0;
    float itemSize = 0;  // along the list; 0: as large as the template
    bool dragEnabled = true, inertia = true, elastic = true;
    Ref<ScrollBar> bar;

    // What adapters override
    virtual std::unique_ptr<RowHolder> CreateViewsHolder(int itemIndex) = 0;
    /// Shows the item `row.itemIndex` in a row that may have shown another one.
    virtual void UpdateViewsHolder(RowHolder& row) = 0;
    /// Whether a row that went out of sight may serve this item.
    virtual bool IsRecyclable(const RowHolder& /*row*/, int /*itemIndex*/) const { return true; }
    /// Along the list; rows may still be resized one by one.
    virtual float SizeOfItem(int /*itemIndex*/) const { return DefaultItemSize(); }
    /// Each frame, after rows were placed.
    virtual void OnListFrame() {}
    /// Before the list's own handling of a drag's end.
    virtual void OnListEndDrag(PointerEvent&) {}

    // Items. ListData calls these by itself.
    bool IsInitialized() const { return *initialized; }
    /// Finds its parts and the template's size; happens by itself at the first use.
    void Initialize();
    void ResetItems(int count, bool keepPosition = false);
    void InsertItems(int at, int count);
    void RemoveItems(int at, int count);
    /// Shows everything in sight anew, after the window or the data changed.
    void Refresh();
    /// Takes effect at once; rows behind it move. The start of the window stays where it is.
    void ResizeItem(int itemIndex, float size);
    int ItemCount() const { return static_cast<int>(sizes.size()); }
    float DefaultItemSize() const;

    // Rows in sight, in the order of the items
    int VisibleCount() const { return static_cast<int>(rows->size()); }
    RowHolder* VisibleHolder(int number) const;
    RowHolder* HolderOf(int itemIndex) const;
    template <typename T>
    T* HolderOf(int itemIndex) const {
        return dynamic_cast<T*>(HolderOf(itemIndex));
    }

    // Scrolling
    /// 1 at the start of the list, 0 at its end.
    double NormalizedPosition() const;
    void SetNormalizedPosition(double part);
    /// Units a second by which rows move: positive y towards the end of a vertical list.
    Vector2 Velocity() const;
    void SetVelocity(Vector2 velocity);
    void StopMovement();
    bool IsDragging() const { return dragging; }
    /// `offset` is where in the window (0 start, 1 end) the item's own point `itemPivot` comes to stand. Stays within the ends.
    void ScrollTo(int itemIndex, float offset = 0, float itemPivot = 0);
    /// False, and nothing happens, when there is no such item.
    bool SmoothScrollTo(int itemIndex, float seconds, float offset = 0, float itemPivot = 0, std::function<void()> done = {});
    void CancelScroll();
    /// Units between the list's start and the window's start.
    double Offset() const { return motion.position; }
    void SetOffset(double units);
    float WindowSize() const;
    double ContentSize() const;
    Event<double> Scrolled;  // with the normalized position
    void SetScrollBar(ScrollBar* newBar);

    void OnDragPossible(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWheel(PointerEvent& event) override;
    void OnWake() override;
    void OnLateFrame() override;
    void OnDisable() override;

protected:
    /// A holder of that class on a clone of a template, the list's own when none is given.
    template <typename T>
    std::unique_ptr<RowHolder> NewHolder(int itemIndex, SceneObject* rowTemplate = nullptr) {
        auto holder = std::make_unique<T>();
        InitHolder(*holder, itemIndex, rowTemplate);
        return holder;
    }

private:
    using Rows = std::vector<std::unique_ptr<RowHolder>>;

    void InitHolder(RowHolder& holder, int itemIndex, SceneObject* rowTemplate);
    double StartOf(int itemIndex) const;
    int ItemAt(double place) const;
    void UpdateStarts() const;
    void Measure();
    void MeasureTemplate();
    void PlaceRows();
    bool FillWindow();
    void PlaceRow(RowHolder& row);
    std::unique_ptr<RowHolder> TakeHolder(int itemIndex);
    void RecycleAll();
    double GoalFor(int itemIndex, float offset, float itemPivot) const;
    void RunGlide(float seconds);

    std::vector<float> sizes;
    mutable std::vector<double> starts;  // one more than there are items
    mutable bool startsAreOld = true;
    NotCloned<Rows> rows, spare;
    ScrollMotion motion;
    NotCloned<bool> initialized;
    bool dragging = false, needsPlacing = true, placing = false;
    double grabbedAt = 0, shownOffset = -1;
    Vector2 grabbed;
    float templateSize = 0, shownWindow = -1;

    struct Glide {
        double from = 0;
        int item = -1;
        float offset = 0, itemPivot = 0, seconds = 0, time = 0;
        std::function<void()> done;
    };
    Glide glide;
    OuterDrag outer;
};

/// The items of a list, and the list's knowledge of them kept in step.
template <typename T>
class ListData {
public:
    explicit ListData(RecyclingList& list) : list(&list) {}

    int Count() const { return static_cast<int>(items.size()); }
    T& operator[](int index) { return items.at(static_cast<size_t>(index)); }
    const T& operator[](int index) const { return items.at(static_cast<size_t>(index)); }
    const std::vector<T>& Items() const { return items; }

    void ResetItems(std::vector<T> all, bool keepPosition = false) {
        items = std::move(all);
        list->ResetItems(Count(), keepPosition);
    }
    void InsertItemsAt(int at, const std::vector<T>& more) {
        items.insert(items.begin() + at, more.begin(), more.end());
        list->InsertItems(at, static_cast<int>(more.size()));
    }
    void RemoveItemsFrom(int at, int count) {
        items.erase(items.begin() + at, items.begin() + at + count);
        list->RemoveItems(at, count);
    }

private:
    RecyclingList* list;
    std::vector<T> items;
};

/// A recycling list with its data.
template <typename T>
class RecyclingListOf : public RecyclingList {
public:
    ListData<T> Data{*this};

protected:
    RecyclingListOf() = default;
    RecyclingListOf(const RecyclingListOf& other) : RecyclingList(other), Data(*this) {}
};
