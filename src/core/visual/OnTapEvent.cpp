#include "core/visual/OnTapEvent.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/TextField.h"
#include "engine/data/Numbers.h"
#include "engine/device/Input.h"
#include "engine/physics/Physics.h"
#include "engine/picture/Camera.h"
#include "engine/time/Clocks.h"

REGISTER(OnTapEvent) {
    FIELDS(Distance, Mask, Caller, Function, RaycastUI, TapType);
}

REGISTER(OnTapEventToButton) {
    FIELDS(IsEnabled);
    METHODS(OnTap);
}

REGISTER(NumberInputFieldButtonModifier) {
    FIELDS(refInputField, minValue, maxValue);
    METHODS(Signal_OnIncrementNumber, Signal_OnDecrementNumber);
}

void OnTapEvent::SetCamera(Camera* camera) {
    cam = camera;
}

void OnTapEvent::OnStart() {
    if (Caller && !Function.empty()) return;
    Caller = &Object();
    Function = "OnTap";
}

void OnTapEvent::OnFrame() {
    if (FrameTime::Scale() == 0) return;
    bool isTap = TapType == TapTypes::TapDown ? Input::PointerWentDown() : Input::PointerWentUp();
    if (!isTap || (RaycastUI && Pointer::ObjectAt(Input::PointerPosition()))) return;
    Camera* camera = cam ? cam.Get() : Camera::Main();
    if (!camera) return;
    RayHit hit = Physics::Raycast(camera->ScreenToRay(Input::PointerPosition()), Distance, Mask);
    if (hit && &hit.collider->Object() == &Object() && Caller) Caller->Send(Function);
}

void OnTapEventToButton::OnTap() {
    if (auto* button = Get<Button>(); button && IsEnabled) button->Click();
}

void NumberInputFieldButtonModifier::Change(int step) {
    if (!refInputField) return;
    std::optional<int> number = Numbers::ParseInt(refInputField->GetText());
    if (!number) return;
    int64_t changed = int64_t{*number} + step;
    if (step > 0 ? changed <= maxValue : changed >= minValue) refInputField->SetText(std::to_string(changed));
}
