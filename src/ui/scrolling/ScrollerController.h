#pragma once

#include <cmath>
#include <vector>

#include "core/events/Signal.h"
#include "engine/canvas/CanvasElement.h"
#include "engine/canvas/OuterDrag.h"
#include "engine/canvas/ScrollMotion.h"

/// A list of pages, or of items of one size, that settles on one of them: the actual item, in the middle of the window. A flick goes on to
/// the neighbour. The items are the children of the content, anchored to its middle: <pages itemSize="560" itemsSpace="20"> ... </pages>
///
/// Normalized positions are 0 at the first item and 1 at the last.
class ScrollerController final : public CanvasElement, public DragHandler {
public:
    Ref<RectPlace> scrollerContent;  // "content" in a layout
    bool horizontal = true;
    bool initOnStart = true;
    float itemsMargin = 0, itemsSpace = 0;  // before the first and after the last item, and between two
    float itemSize = 0;                     // along the list
    float offset = 0;                       // shifts the content along the list
    float slideVelThreshold = 500;          // units a second: slower than that, it settles
    float speedThreshold = 10;              // faster than that when let go, it goes on to the neighbour
    float lerpCoeff = 7.5f;                 // how quickly it settles
    float snapError = 0.0003f;              // normalized
    bool snappingOn = true;
    bool autoResizeOnAwake = false;         // the sizes grow with the screen
    float itemsScaleOut = 1;                // of the items beside the actual one
    bool changeLastSiblingEnabled = false;  // the actual item is drawn over the others
    bool disactivateItemsOutOfScroll = true;
    bool useInertia = true;
    KDT::Core::Signal onActualItemIdxChanged;  // with the new index

    /// Takes in the active children; with a count, the list is longer than what it has objects for.
    void Init(int preSize = -1);
    int ItemCount() const { return scrollTotItems; }
    const std::vector<Ref<SceneObject>>& Items() const { return items; }

    // Going to an item
    int GetActualItemIdx() const { return scrollActualItemIdx; }
    /// Jumps there.
    void SetScrollActualItemIdx(int value);
    void GoToPrevious();
    void GoToNext();
    /// The player can't drag beyond these; parts of an item count.
    void SetupMinMaxDragIdx(float minIdx, float maxIdx);
    bool IsMoving() const { return lerping || dragging || haveToSnap; }
    bool IsDragging() const { return dragging; }
    /// Units a second.
    float Speed() const { return std::abs(static_cast<float>(motion.velocity)); }

    // Places
    float GetNormalizedScrollPos() const;
    void SetNormalizedScrollPos(float value);
    int GetNearestIdx(float normalized) const;
    float GetNormalizedSnap(int idx) const { return static_cast<float>(idx) * Step(); }
    /// Of an item from the middle of the content.
    Vector2 IdxToLocalPosition(float idx) const;

    // All item objects that it ever had, also those that a shorter list doesn't need
    /// Takes new children of the content in.
    void CollectItems();
    const std::vector<Ref<SceneObject>>& ItemsPool() const { return itemsPool; }
    int ItemsPoolSize() const { return static_cast<int>(itemsPool.size()); }
    /// Back in the content, at that place. Null when there are not so many.
    SceneObject* GetItemFromPool(int idx, bool activate);
    void ClearPool();
    /// Takes a child out of the content, switched off.
    void DeattachChild(int idx);

    void OnDragPossible(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWake() override;
    void OnStart() override;
    void OnFrame() override { FrameStep(); }
    void OnPause(bool paused) override;
    void OnDisable() override;

private:
    void FrameStep();
    void DecideSnap();
    void Settle();
    void HoldWithinLimit();
    void NoticeActualItem();
    void Announce(int idx);
    void UpdateItemsScaleOut();
    void SwitchItemsOutOfView();
    void GlideTo(int idx);
    void LetGo();

    float CenterOf(float idx) const { return itemsMargin + itemSize / 2 + (itemSize + itemsSpace) * idx; }
    float Step() const { return scrollTotItems > 1 ? 1 / static_cast<float>(scrollTotItems - 1) : 1; }
    float ContentLength() const;
    float WindowLength() const;
    /// Of an item's place from the middle of the window, along the list.
    float FromMiddle(Vector2 localPosition) const;
    void MoveContent();

    ScrollMotion motion;  // 0 at the first item
    std::vector<Ref<SceneObject>> items, itemsPool;
    std::vector<Ref<SceneObject>> outOfView;  // those that are off for that reason alone
    int scrollTotItems = 0, scrollActualItemIdx = 0;
    bool isInitialized = false, haveToSnap = false, lerping = false, dragging = false, justReleased = false;
    float snapValueTo = 0, releaseSpeed = 0;
    bool withDragLimit = false;
    float dragMinIdx = 0, dragMaxIdx = 1;
    double grabbed = 0;
    Vector2 grabbedAt;
    OuterDrag outer;
};
