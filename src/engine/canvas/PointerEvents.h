#pragma once

#include "engine/math/Vector.h"
#include "engine/objects/SceneObject.h"

/// What one finger does. The same event goes through all calls of a press; positions are pixels of the screen, y grows upwards.
struct PointerEvent {
    int finger = 0;
    Vector2 position, delta, pressPosition;
    double pressTime = 0;      // on the real clock
    Ref<SceneObject> under;    // the topmost object under the finger now
    Ref<SceneObject> pressed;  // the object that got the press
    Ref<SceneObject> dragged;  // the object that gets the drag
    bool isDragging = false;
    bool canClick = true;  // false: lifting the finger is no click any more
    float wheel = 0;       // turns of the mouse wheel, upwards positive; only in OnWheel
};

// A component receives these calls by deriving from the interface. They go to the touched object, or the nearest one around it that has a
// handler of the kind; all handlers there get them, in the order of the components.
// Overriding a method of a widget intercepts its step; calling the widget's own method goes on as usual.

class PressHandler {
public:
    virtual ~PressHandler() = default;
    virtual void OnPointerDown(PointerEvent&) {}
    /// Where the press ended: also outside the object, or because a drag began elsewhere.
    virtual void OnPointerUp(PointerEvent&) {}
};

class HoverHandler {
public:
    virtual ~HoverHandler() = default;
    /// A finger that is down came over the object, or left it. Goes to all handlers up the tree.
    virtual void OnPointerEnter(PointerEvent&) {}
    virtual void OnPointerExit(PointerEvent&) {}
};

class ClickHandler {
public:
    virtual ~ClickHandler() = default;
    /// Pressed and lifted on the same object without a drag in between; right after OnPointerUp.
    virtual void OnPointerClick(PointerEvent&) {}
};

class DragHandler {
public:
    virtual ~DragHandler() = default;
    /// The finger touched down here and may begin to drag: stop what moves.
    virtual void OnDragPossible(PointerEvent&) {}
    /// The finger moved far enough to mean it. A press on another object ends without a click.
    virtual void OnBeginDrag(PointerEvent&) {}
    virtual void OnDrag(PointerEvent&) {}
    virtual void OnEndDrag(PointerEvent&) {}
    /// The mouse wheel turned over the object; no finger is down.
    virtual void OnWheel(PointerEvent&) {}
};
