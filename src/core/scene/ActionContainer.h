#pragma once

#include <functional>

#include "engine/objects/Component.h"

/// Carries one action for the button on the same object.
class ActionContainer final : public Component {
public:
    void SetAction(std::function<void()> newAction) { action = std::move(newAction); }
    void InvokeAction();

private:
    NotCloned<std::function<void()>> action;
};
