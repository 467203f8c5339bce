#pragma once

#include "engine/canvas/ScrollView.h"

namespace ScrollRectExtensions {
inline void ScrollToTop(ScrollView& scrollView) {
    scrollView.SetNormalizedPosition({0, 1});
}
inline void ScrollToBottom(ScrollView& scrollView) {
    scrollView.SetNormalizedPosition({0, 0});
}
}  // namespace ScrollRectExtensions

/// Throws a scroll view further than the finger did. Stands after the scroll view on the same object.
class ScrollRectSpeedTweaker final : public Component, public DragHandler {
public:
    float speedEndDragMultiplier = 2;
    Ref<ScrollView> targetScrollRect;

    void OnWake() override;
    void OnEndDrag(PointerEvent& event) override;
};

/// What the snapping below asks of a list.
class IListSnap {
public:
    struct Visible {
        int itemIndex = -1;
        float positionY = 0;  // below 0 when it lies further in than the start of the window
    };
    virtual ~IListSnap() = default;
    virtual void ISmoothScrollTo(int itemIndex, float duration, float offsetFromStart) = 0;
    virtual void ICancelAnimations() = 0;
    /// The n-th item in sight; the index is -1 when there are not so many.
    virtual Visible IGetVisibleItemViewsHolder(int n) = 0;
    virtual Vector2 IGetCurrentVelocity() = 0;
    virtual int IGetItemsCount() = 0;
    virtual bool IGetIsDragging() = 0;
    virtual void ISetLastScrollIndex(int /*itemIndex*/) {}
};

/// Lets a vertical list settle on an item after it was let go.
class RecyclingListSnap final : public Component {
public:
    float velocityThreshold = 150;         // units a second: slower than that, it settles
    float positiveVelocityThreshold = 20;  // faster than that towards the end, it settles on the next item
    float scrollDuration = 0.45f;
    float normalizedOffsetFromStart = 0;  // where in the window the item comes to stand

    /// Lists tell it about the finger.
    void OnBeginDrag();
    void OnEndDrag() { canSnap = true; }

    void OnStart() override;
    void OnFrame() override { CheckScrollingBehavior(); }

private:
    void CheckScrollingBehavior();
    Ref<IListSnap> adapterRef;
    bool canSnap = false;
};
