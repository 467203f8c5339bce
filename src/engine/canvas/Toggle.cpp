#include "engine/canvas/Toggle.h"

#include "engine/objects/TypeInfo.h"

REGISTER(Toggle, Pressable) {
    Field("on", &Toggle::ShowOn);
    FIELDS(mark, unmarked, changed);
}

void Toggle::ShowOn(bool value) {
    on = value;
    ShowMarks();
}

void Toggle::SetOn(bool value) {
    if (on == value) return;
    ToggleGroup* group = GetInParents<ToggleGroup>(true);
    if (group && !group->MayChange(*this, value)) return;
    ShowOn(value);
    Ref<Toggle> self = this;
    NamedCall call = changed;
    call.Invoke(value);
    if (self) Changed.Raise(value);
}

void Toggle::ShowMarks() {
    if (mark) mark->SetActive(on);
    if (unmarked) unmarked->SetActive(!on);
}

void Toggle::OnPointerClick(PointerEvent&) {
    if (CanBeUsed()) SetOn(!on);
}
void Toggle::OnWake() {
    ShowMarks();
}

REGISTER(ToggleGroup) {
    FIELDS(allowsNone);
}

Toggle* ToggleGroup::Selected() const {
    for (Toggle* toggle : Object().GetAllInChildren<Toggle>(true))
        if (toggle->IsOn()) return toggle;
    return nullptr;
}

/// Switches off the one that was on before.
bool ToggleGroup::MayChange(Toggle& toggle, bool on) {
    if (!on) return allowsNone;
    Toggle* before = Selected();
    if (!before || before == &toggle) return true;
    before->ShowOn(false);
    NamedCall call = before->changed;
    Ref<Toggle> other = before;
    call.Invoke(false);
    if (other) other->Changed.Raise(false);
    return true;
}
