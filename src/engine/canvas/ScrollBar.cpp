#include "engine/canvas/ScrollBar.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"

namespace {
constexpr float shortest = 0.08f;  // of the bar: still to be caught with a finger
}

REGISTER(ScrollBar) {
    FIELDS(handle, horizontal);
}

void ScrollBar::Show(double newStart, double part) {
    start = static_cast<float>(std::clamp(newStart, 0.0, 1.0));
    length = static_cast<float>(std::clamp(part, static_cast<double>(shortest), 1.0));
    if (!handle) return;
    handle->Object().SetActive(part < 0.999);  // nothing to scroll
    float from = start * (1 - length), to = from + length;
    handle->SetAnchorMin(horizontal ? Vector2{from, 0} : Vector2{0, 1 - to});
    handle->SetAnchorMax(horizontal ? Vector2{to, 1} : Vector2{1, 1 - from});
}

namespace {

float PartOf(const RectPlace& bar, const PointerEvent& event, bool horizontal) {
    Rect area = bar.Area();
    Vector2 point = bar.FromScreen(event.position);
    return horizontal ? (point.x - area.XMin()) / std::max(area.width, 1.0f) : (area.YMax() - point.y) / std::max(area.height, 1.0f);
}

}  // namespace

void ScrollBar::OnPointerDown(PointerEvent& event) {
    float at = PartOf(Place(), event, horizontal), from = start * (1 - length);
    grabbed = at >= from && at <= from + length ? at - from : length / 2;  // beside the handle: it comes to the finger
    OnDrag(event);
}

void ScrollBar::OnDrag(PointerEvent& event) {
    if (length >= 1) return;
    Moved.Raise(Scalar::Clamp01((PartOf(Place(), event, horizontal) - grabbed) / (1 - length)));
}
