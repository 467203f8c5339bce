#include "engine/canvas/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/PointerRelay.h"
#include "engine/canvas/ScrollBar.h"
#include "engine/objects/TypeInfo.h"
#include "engine/time/Clocks.h"

REGISTER(ScrollView) {
    FIELDS(content, viewport, horizontal, vertical, inertia, elastic, slowdown, snap, bar);
}

namespace {
float Along(Vector2 v, int axis) {
    return axis == 0 ? v.x : v.y;
}
}  // namespace

const RectPlace& ScrollView::Window() const {
    return viewport ? *viewport : Place();
}

/// How far the window's upper left corner lies inside the content; both axes count towards the content's end.
Vector2 ScrollView::Offset() const {
    if (!content) return {};
    Rect window = Window().Area(), area = content->Area();
    Vector2 corner = content->Object().LocalPosition();
    const Vector3& scale = content->Object().LocalScale();
    return {window.XMin() - (corner.x + area.XMin() * scale.x), corner.y + area.YMax() * scale.y - window.YMax()};
}

void ScrollView::SetOffset(Vector2 offset) {
    Vector2 by = offset - Offset();
    if (std::abs(by.x) + std::abs(by.y) < 1e-4f) return;
    content->SetAnchoredPosition(content->AnchoredPosition() + Vector2{-by.x, by.y});
}

/// Takes over the present sizes, and places that code gave to the content: a drag goes on from there.
void ScrollView::Measure() {
    Vector2 window = Window().Size(), size = content->Size(), offset = Offset();
    for (int axis : {0, 1}) {
        ScrollMotion& along = motion[axis];
        along.inertia = inertia;
        along.elastic = elastic;
        along.slowdown = slowdown;
        along.window = Along(window, axis);
        along.end = std::max(Along(size, axis) - Along(window, axis), 0.0f);
        const float moved = Along(offset, axis) - static_cast<float>(along.position);
        if (std::abs(moved) <= 0.01f) continue;
        along.ShiftBy(moved);
        (axis == 0 ? grabbed.x : grabbed.y) += moved;
    }
}

void ScrollView::MoveContent() {
    Vector2 offset = Offset();
    if (horizontal) offset.x = static_cast<float>(motion[0].position);
    if (vertical) offset.y = static_cast<float>(motion[1].position);
    SetOffset(offset);
}

Vector2 ScrollView::NormalizedPosition() const {
    if (!content) return {0, 1};
    const_cast<ScrollView*>(this)->Measure();
    auto part = [](const ScrollMotion& along) { return static_cast<float>(along.Part()); };
    return {part(motion[0]), 1 - part(motion[1])};
}

void ScrollView::SetNormalizedPosition(Vector2 part) {
    if (!content) return;
    Measure();
    glideLength = 0;
    if (horizontal) motion[0].position = part.x * motion[0].end;
    if (vertical) motion[1].position = (1 - part.y) * motion[1].end;
    MoveContent();
}

Vector2 ScrollView::Velocity() const {
    return {static_cast<float>(-motion[0].velocity), static_cast<float>(motion[1].velocity)};
}
void ScrollView::SetVelocity(Vector2 velocity) {
    motion[0].velocity = -velocity.x;
    motion[1].velocity = velocity.y;
}
void ScrollView::StopMovement() {
    SetVelocity({});
    glideLength = 0;
}
bool ScrollView::IsMoving() const {
    return dragging || glideLength > 0 || motion[0].velocity != 0 || motion[1].velocity != 0;
}

void ScrollView::ScrollTo(Vector2 place, float seconds) {
    if (!content) return;
    Measure();
    auto held = [&](int axis) { return std::clamp(Along(place, axis), 0.0f, static_cast<float>(motion[axis].end)); };
    glideFrom = {static_cast<float>(motion[0].position), static_cast<float>(motion[1].position)};
    glideTo = {held(0), held(1)};
    glideTime = 0;
    glideLength = seconds;
    SetVelocity({});
    if (seconds > 0) return;
    for (int axis : {0, 1}) motion[axis].position = Along(glideTo, axis);
    MoveContent();
}

void ScrollView::ScrollTo(const RectPlace& item, float seconds) {
    if (!content) return;
    const Rect area = content->Area();
    const Vector2 middle(content->Object().ToLocalPoint(item.Object().ToWorldPoint(item.Area().Center())));
    ScrollTo(Vector2{middle.x - area.XMin(), area.YMax() - middle.y} - Window().Size() / 2, seconds);
}

// Dragging

void ScrollView::OnDragPossible(PointerEvent& event) {
    StopMovement();
    outer.OnDragPossible(Object(), event);
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
    const bool isOurs = OuterDrag::RunsAcross(event) ? horizontal : vertical;
    if (!isOurs && outer.Begin(Object(), event)) return;
    if (!content) return;
    Measure();
    for (ScrollMotion& along : motion) along.Grab();
    dragging = true;
    grabbed = {static_cast<float>(motion[0].position), static_cast<float>(motion[1].position)};
    grabbedAt = Window().FromScreen(event.position);
}

void ScrollView::OnDrag(PointerEvent& event) {
    if (outer.Continue(event) || !dragging || !content) return;
    Measure();
    Vector2 moved = Window().FromScreen(event.position) - grabbedAt;
    if (horizontal) motion[0].Follow(grabbed.x, -moved.x);
    if (vertical) motion[1].Follow(grabbed.y, moved.y);
    MoveContent();
}

void ScrollView::OnEndDrag(PointerEvent& event) {
    if (outer.End(event) || !dragging) return;
    dragging = false;
    if (snap <= 0 || !content) return;

    // Where it would come to rest by itself, and the nearest good place from there
    float goal[2];
    for (int axis : {0, 1}) {
        goal[axis] = static_cast<float>(motion[axis].position);
        double run = -motion[axis].velocity / std::log(std::max(slowdown, 0.001f));
        double now = Along(grabbed, axis), steps = std::round((motion[axis].position + run) / snap);
        steps = std::clamp(steps, std::round(now / snap) - 1, std::round(now / snap) + 1);  // one page a swipe
        if (axis == 0 ? horizontal : vertical) goal[axis] = static_cast<float>(steps) * snap;
    }
    ScrollTo({goal[0], goal[1]}, 0.3f);
}

void ScrollView::OnWheel(PointerEvent& event) {
    if (vertical) return motion[1].Push(event.wheel);
    PointerRelay::Send(PointerRelay::Nearest<DragHandler>(Object().Parent()), &DragHandler::OnWheel, event);
}

// The frame

void ScrollView::OnWake() {
    if (!content)
        if (SceneObject* found = Object().FindDeep("content")) content = RectPlace::Find(*found);
    if (bar) SetScrollBar(bar.Get(), bar->horizontal);
}
void ScrollView::OnDisable() {
    dragging = false;
    outer.Forget();
    StopMovement();
}

void ScrollView::OnLateFrame() {
    if (!content) return;
    Measure();
    float seconds = FrameTime::RealDelta();
    if (glideLength > 0) {
        glideTime += seconds;
        float part = Scalar::Clamp01(glideTime / glideLength), eased = 1 - (1 - part) * (1 - part) * (1 - part);
        for (int axis : {0, 1}) motion[axis].position = Scalar::Lerp(Along(glideFrom, axis), Along(glideTo, axis), eased);
        if (part >= 1) glideLength = 0;
        MoveContent();
    } else if (dragging) {
        for (ScrollMotion& along : motion) along.Hold(seconds);
    } else {
        bool moves = horizontal && motion[0].Run(seconds);
        moves |= vertical && motion[1].Run(seconds);
        if (moves) MoveContent();
    }

    Vector2 now{static_cast<float>(motion[0].position), static_cast<float>(motion[1].position)};
    if (now == shown) return;
    shown = now;
    ShowBars();
    Scrolled.Raise(NormalizedPosition());
}

void ScrollView::SetScrollBar(ScrollBar* newBar, bool isHorizontal) {
    Ref<ScrollBar>& slot = bars[isHorizontal ? 0 : 1];
    if (slot) slot->Moved.RemoveAll(this);
    slot = newBar;
    if (!newBar) return;
    newBar->Moved.Do(this, [this, isHorizontal](float part) {
        Vector2 position = NormalizedPosition();
        SetNormalizedPosition(isHorizontal ? Vector2{part, position.y} : Vector2{position.x, 1 - part});
    });
}

void ScrollView::ShowBars() {
    for (int axis : {0, 1})
        if (bars[axis]) bars[axis]->Show(motion[axis].Part(), motion[axis].window / std::max(motion[axis].window + motion[axis].end, 1.0));
}
