#pragma once

#include "core/events/Signal.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Text.h"

/// Shows one of four objects, by the state of the button on the same object. Objects that are missing are done without.
class ButtonStateSwapper final : public Component, public HoverHandler {
public:
    Ref<SceneObject> normalObject, overObject, disabledObject, selectedObject;
    Ref<Text> tfLabel;
    Color labelNormalColor, labelOverColor, labelDisabledColor, labelSelectedColor;
    KDT::Core::Signal onNormalSignal, onOverSignal, onDisabledSignal, onSelectedSignal;  // with this swapper, when the state is entered

    void SetSelected(bool value);
    bool IsSelected() const { return selected; }
    void SetEnabled();
    void SetDisabled();

    void OnPointerEnter(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnWake() override;
    void OnEnable() override { UpdateGfx(); }
    void OnDisable() override { isOver = false; }
    void OnFrame() override;

private:
    void UpdateGfx();

    Ref<Button> button;
    bool isButtonEnabled = true, isOver = false, selected = false;
};
