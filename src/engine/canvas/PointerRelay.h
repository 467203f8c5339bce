#pragma once

#include "engine/canvas/PointerEvents.h"
#include "engine/objects/Fault.h"

/// Brings pointer events to their handlers: for toolkit widgets and for those that hand events on.
namespace PointerRelay {

template <typename Handler>
bool Handles(const SceneObject& object) {
    for (const Component* component : object.Components())
        if (component->IsActiveAndEnabled() && dynamic_cast<const Handler*>(component)) return true;
    return false;
}

/// This object, or the nearest around it that handles such events. Null when there is none.
template <typename Handler>
SceneObject* Nearest(SceneObject* object) {
    while (object && !Handles<Handler>(*object)) object = object->Parent();
    return object;
}

/// Every handler on the object gets it, in the order of the components.
template <typename Handler>
void Send(const Ref<SceneObject>& to, void (Handler::*step)(PointerEvent&), PointerEvent& event) {
    if (!to) return;
    std::vector<Ref<Component>> now(to->Components().begin(), to->Components().end());
    for (const Ref<Component>& component : now) {
        if (!component) continue;
        if (Handler* handler = dynamic_cast<Handler*>(component.Get()))
            Guard("A pointer event", *component, [&] { (handler->*step)(event); });
    }
}

}  // namespace PointerRelay
