#include "ui/widgets/UIToggleObjectSwapper.h"

REGISTER(UIToggleObjectSwapper) {
    FIELDS(OnGo, OffGo, OnToggleSignal, button);
    METHODS(OnToggleClick);
}

void UIToggleObjectSwapper::SetIsOn(bool on) {
    isOn = on;
    if (OnGo) OnGo->SetActive(on);
    if (OffGo) OffGo->SetActive(!on);
}

void UIToggleObjectSwapper::OnToggleClick() {
    SetIsOn(!isOn);
    OnToggleSignal.Invoke(isOn);
}
