#include "ui/widgets/UIToggleObjectSwapper.h"

REGISTER(UIToggleObjectSwapper) {
    Field("OnGo", &UIToggleObjectSwapper::OnGo);
    Field("OffGo", &UIToggleObjectSwapper::OffGo);
    Field("OnToggleSignal", &UIToggleObjectSwapper::OnToggleSignal);
    Field("button", &UIToggleObjectSwapper::button);
    Method("OnToggleClick", &UIToggleObjectSwapper::OnToggleClick);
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
