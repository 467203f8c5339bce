#pragma once

#include "engine/canvas/CanvasElement.h"
#include "engine/canvas/OuterDrag.h"
#include "engine/canvas/ScrollMotion.h"

class ScrollBar;

/// A window on something larger. `content` is a rectangle below it (found by its name "content"), usually with a layout group and a fitter.
/// A drag across its direction goes to the scroll view around it, so lists may stand in lists.
class ScrollView : public CanvasElement, public DragHandler {
public:
    Ref<RectPlace> content;
    /// The part where content is seen; the view's own rectangle when empty.
    Ref<RectPlace> viewport;

    /// Set in a layout; SetScrollBar does it later.
    Ref<ScrollBar> bar;

    bool horizontal = false, vertical = true;
    bool inertia = true;
    /// False: stops dead at its ends.
    bool elastic = true;
    float slowdown = 0.135f;
    /// After a drag it settles on a multiple of so many units; 0: anywhere.
    float snap = 0;

    /// (0, 1) is the upper left end of the content, (1, 0) the lower right one.
    Event<Vector2> Scrolled;

    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 part);
    /// Units a second by which the content moves.
    Vector2 Velocity() const;
    void SetVelocity(Vector2 velocity);
    void StopMovement();
    void ScrollToTop() { SetNormalizedPosition({0, 1}); }
    void ScrollToBottom() { SetNormalizedPosition({0, 0}); }
    /// Brings a place of the content (units from its upper left corner, y downwards) to the start of the window.
    void ScrollTo(Vector2 place, float seconds = 0);
    /// Brings something on the content to the middle of the window, as far as the content goes.
    void ScrollTo(const RectPlace& item, float seconds = 0);
    bool IsDragging() const { return dragging; }
    bool IsMoving() const;
    /// Null takes the bar away.
    void SetScrollBar(ScrollBar* bar, bool isHorizontal = false);

    void OnDragPossible(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnWheel(PointerEvent& event) override;
    void OnWake() override;
    void OnLateFrame() override;
    void OnDisable() override;

private:
    const RectPlace& Window() const;
    Vector2 Offset() const;  // of the content's upper left corner from the window's, y downwards
    void SetOffset(Vector2 offset);
    void Measure();
    void MoveContent();
    void ShowBars();

    ScrollMotion motion[2];
    Ref<ScrollBar> bars[2];
    Vector2 grabbedAt, grabbed, shown{-1, -1};
    Vector2 glideFrom, glideTo;
    float glideTime = 0, glideLength = 0;
    bool dragging = false;
    OuterDrag outer;
};
