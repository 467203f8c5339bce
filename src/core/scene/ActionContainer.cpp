#include "core/scene/ActionContainer.h"

#include "engine/objects/TypeInfo.h"

REGISTER(ActionContainer) {
    METHODS(InvokeAction);
}

void ActionContainer::InvokeAction() {
    std::function<void()> current = *action;  // the action may replace itself
    if (current) current();
}
