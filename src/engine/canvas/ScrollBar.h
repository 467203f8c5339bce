#pragma once

#include "engine/canvas/CanvasElement.h"
#include "engine/canvas/PointerEvents.h"

/// Shows which part of a scroll view or list is seen. Its handle can be dragged.
class ScrollBar final : public CanvasElement, public PressHandler, public DragHandler {
public:
    Ref<RectPlace> handle;
    bool horizontal = false;

    /// Where the window begins (0 at the start, 1 at the end), and how much of the content it shows.
    void Show(double start, double part);
    Event<float> Moved;

    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;

private:
    float start = 0, length = 1, grabbed = 0;
};
