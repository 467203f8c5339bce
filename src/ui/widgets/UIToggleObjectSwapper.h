#pragma once

#include "core/events/Signal.h"
#include "engine/canvas/Button.h"

/// A switch that shows one object while it is on and another one while it is off. Its button calls OnToggleClick.
class UIToggleObjectSwapper final : public Component {
public:
    Ref<SceneObject> OnGo, OffGo;
    KDT::Core::Signal OnToggleSignal;  // with the new state, when the player changed it
    Ref<Button> button;

    bool IsOn() const { return isOn; }
    void SetIsOn(bool on);
    void SetToggle(bool active) { SetIsOn(active); }
    void OnToggleClick();

private:
    bool isOn = true;
};
