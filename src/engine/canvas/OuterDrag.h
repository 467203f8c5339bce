#pragma once

#include "engine/canvas/PointerEvents.h"

/// What a scroller does with drags that run across its direction: the next one around it gets them, so that lists may stand in lists.
/// The scroller hands on every call here first; true means that the drag is somebody else's.
class OuterDrag {
public:
    /// The finger's way so far goes more sideways than up or down.
    static bool RunsAcross(const PointerEvent& event);

    void OnDragPossible(const SceneObject& scroller, PointerEvent& event);
    /// False when nobody around the scroller takes drags.
    bool Begin(const SceneObject& scroller, PointerEvent& event);
    bool Continue(PointerEvent& event) const;
    bool End(PointerEvent& event);
    void Forget() { receiver = nullptr; }

private:
    NotCloned<Ref<SceneObject>> receiver;
};
