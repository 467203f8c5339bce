/*
 * Passes a drag on to the nearest drag handler outside the scroller: Begin picks the receiver and
 * remembers it, Continue and End send to that same one, and all three return false when there is
 * none.
 */
#include "engine/canvas/OuterDrag.h"

#include <cmath>

#include "engine/canvas/PointerRelay.h"

namespace {
// The search starts at the parent, or the scroller could find itself.
SceneObject* Around(const SceneObject& scroller) {
    return PointerRelay::Nearest<DragHandler>(scroller.Parent());
}
}  // namespace

bool OuterDrag::RunsAcross(const PointerEvent& event) {
    const Vector2 way = event.position - event.pressPosition;
    // A tie is not across: 10 by 10 pixels gives false.
    return std::abs(way.x) > std::abs(way.y);
}

void OuterDrag::OnDragPossible(const SceneObject& scroller, PointerEvent& event) {
    Forget();
    PointerRelay::Send(Around(scroller), &DragHandler::OnDragPossible, event);
}

bool OuterDrag::Begin(const SceneObject& scroller, PointerEvent& event) {
    receiver = Ref<SceneObject>(Around(scroller));
    if (!*receiver) return false;
    PointerRelay::Send(*receiver, &DragHandler::OnBeginDrag, event);
    return true;
}

bool OuterDrag::Continue(PointerEvent& event) const {
    if (!*receiver) return false;
    PointerRelay::Send(*receiver, &DragHandler::OnDrag, event);
    return true;
}

bool OuterDrag::End(PointerEvent& event) {
    if (!*receiver) return false;
    // The receiver is cleared before the call, so a second End returns false.
    PointerRelay::Send(std::exchange(*receiver, nullptr), &DragHandler::OnEndDrag, event);
    return true;
}
