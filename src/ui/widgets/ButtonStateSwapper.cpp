#include "ui/widgets/ButtonStateSwapper.h"

#include <array>

REGISTER(ButtonStateSwapper) {
    FIELDS(normalObject, overObject, disabledObject, selectedObject, tfLabel, labelNormalColor, labelOverColor, labelDisabledColor,
           labelSelectedColor, onNormalSignal, onOverSignal, onDisabledSignal, onSelectedSignal);
}

void ButtonStateSwapper::OnWake() {
    button = Get<Button>();
}

void ButtonStateSwapper::OnFrame() {
    if (selected || !button || button->IsInteractable() == isButtonEnabled) return;
    if (button->IsInteractable())
        SetEnabled();
    else
        SetDisabled();
}

void ButtonStateSwapper::SetSelected(bool value) {
    selected = value;
    if (!selected) isOver = false;
    UpdateGfx();
}
void ButtonStateSwapper::SetEnabled() {
    isButtonEnabled = true;
    UpdateGfx();
}
void ButtonStateSwapper::SetDisabled() {
    isButtonEnabled = isOver = false;
    UpdateGfx();
}

void ButtonStateSwapper::OnPointerEnter(PointerEvent&) {
    if (!isButtonEnabled || selected) return;
    isOver = true;
    UpdateGfx();
}
void ButtonStateSwapper::OnPointerExit(PointerEvent&) {
    if (!isButtonEnabled || selected) return;
    isOver = false;
    UpdateGfx();
}

void ButtonStateSwapper::UpdateGfx() {
    bool isFree = isButtonEnabled && !selected;
    struct State {
        const Ref<SceneObject>& object;
        KDT::Core::Signal& signal;
        bool isShown;
    };
    std::array states = {
        State{normalObject, onNormalSignal, isFree && (!isOver || !overObject)},
        State{overObject, onOverSignal, isFree && (isOver || !normalObject)},
        State{disabledObject, onDisabledSignal, !isButtonEnabled},
        State{selectedObject, onSelectedSignal, isButtonEnabled && selected},
    };
    for (const State& state : states)
        if (state.isShown && state.object && !state.object->IsActiveSelf()) state.signal.Invoke(Ref<Tracked>(this));
    for (const State& state : states)
        if (state.object) state.object->SetActive(state.isShown);
    if (tfLabel)
        tfLabel->SetColor(!isButtonEnabled ? labelDisabledColor
                          : selected       ? labelSelectedColor
                          : isOver         ? labelOverColor
                                           : labelNormalColor);
}
