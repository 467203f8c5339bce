#include "engine/canvas/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/ImageView.h"
#include "engine/objects/TypeInfo.h"

REGISTER(Slider, Pressable) {
    FIELDS(fill, handle);
    Field("least", &Slider::SetLeast);
    Field("most", &Slider::SetMost);
    Field("wholeNumbers", &Slider::SetWholeNumbers);
    Field("value", &Slider::ShowValue);
    FIELDS(changed);
}

float Slider::Fitting(float wanted) const {
    if (std::isnan(wanted)) return value;
    if (wholeNumbers) wanted = std::round(wanted);
    return std::clamp(wanted, least, std::max(least, most));
}

void Slider::ShowValue(float newValue) {
    value = woken ? Fitting(newValue) : newValue;  // the limits may still be on their way
    Show();
}

void Slider::SetValue(float newValue) {
    float fitting = Fitting(newValue);
    if (fitting == value) return;
    ShowValue(fitting);
    Ref<Slider> self = this;
    NamedCall call = changed;
    call.Invoke(static_cast<double>(value));
    if (self) Changed.Raise(value);
}

void Slider::SetLeast(float limit) {
    least = limit;
    if (woken) ShowValue(value);
}
void Slider::SetMost(float limit) {
    most = limit;
    if (woken) ShowValue(value);
}
void Slider::SetWholeNumbers(bool on) {
    wholeNumbers = on;
    if (woken) ShowValue(value);
}
float Slider::NormalizedValue() const {
    return Scalar::InverseLerp(least, most, value);
}

void Slider::Show() {
    float part = NormalizedValue();
    if (fill) {
        // A picture knows best how to be filled: its round ends stay round.
        ImageView* picture = fill->Get<ImageView>();
        if (picture) picture->SetFill(part);
        fill->SetAnchorMin({0, fill->AnchorMin().y});
        fill->SetAnchorMax({picture ? 1 : part, fill->AnchorMax().y});
    }
    if (handle) {
        handle->SetAnchorMin({part, handle->AnchorMin().y});
        handle->SetAnchorMax({part, handle->AnchorMax().y});
    }
}

void Slider::Follow(const PointerEvent& event) {
    if (!CanBeUsed()) return;
    const RectPlace* track = handle ? handle->ParentPlace() : fill ? fill->ParentPlace() : &Place();
    if (!track) return;
    Rect area = track->Area();
    SetValue(least + (most - least) * Scalar::InverseLerp(area.XMin(), area.XMax(), track->FromScreen(event.position).x));
}

void Slider::OnPointerDown(PointerEvent& event) {
    Pressable::OnPointerDown(event);
    Follow(event);
}
void Slider::OnDrag(PointerEvent& event) {
    Follow(event);
}
void Slider::OnWake() {
    woken = true;
    ShowValue(value);
}
