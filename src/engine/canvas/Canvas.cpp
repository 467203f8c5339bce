#include "engine/canvas/Canvas.h"

#include <algorithm>

#include "engine/canvas/CanvasPainter.h"
#include "engine/canvas/CanvasSystem.h"
#include "engine/device/Screen.h"
#include "engine/objects/TypeInfo.h"
#include "engine/picture/Camera.h"

REGISTER(Canvas) {
    Field("space", &Canvas::SetSpace);
    Field("order", &Canvas::SetOrder);
    FIELDS(takesInput);
}
REGISTER(CanvasGroup) {
    Field("alpha", &CanvasGroup::SetAlpha);
    FIELDS(interactable, blocksTouches, ignoresParents);
}
REGISTER(Mask) {
    Field("inset", &Mask::margin);
}
REGISTER(CanvasCamera) {
    FIELDS(distance);
}

float Canvas::ScaleFactor() {
    Vector2 screen = Screen::Size();
    float factor = std::min(screen.x / referenceSize.x, screen.y / referenceSize.y);
    return factor > 0 ? factor : 1;
}
Vector2 Canvas::SizeOnScreen() {
    Vector2 size = Screen::Size() / ScaleFactor();
    return size.x > 0 && size.y > 0 ? size : referenceSize;
}

Canvas* Canvas::Of(const SceneObject& object) {
    Canvas* topmost = nullptr;
    for (const SceneObject* at = &object; at; at = at->Parent())
        if (Canvas* canvas = at->Get<Canvas>()) topmost = canvas;
    return topmost;
}

void Canvas::SetSpace(CanvasSpace value) {
    space = value;
    if (!IsActiveAndEnabled() || Of(Object()) != this) return;
    FitToScreen();
    CanvasSystem::Current().Add(*this);
}
void Canvas::SetOrder(int value) {
    order = value;
    if (IsActiveAndEnabled() && Of(Object()) == this) CanvasSystem::Current().Add(*this);
}

int Canvas::DrawCalls() const {
    return *painter ? (*painter)->DrawCalls() : 0;
}

void Canvas::FitToScreen() {
    if (!FillsScreen()) return;
    RectPlace& place = Place();
    Vector2 size = SizeOnScreen();
    if (place.sizeDelta != size || place.wanted != size) {
        place.anchorMin = place.anchorMax = place.pivot = {0.5f, 0.5f};
        place.SetSizeDelta(size);
    }
    Vector2 middle = size * (worldUnitsPerUnit / 2);
    Object().SetPosition({middle.x, middle.y, Object().Position().z});
    Object().SetLocalScale(Vector3::one * worldUnitsPerUnit);
}

void Canvas::OnWake() {
    if (Of(Object()) == this) FitToScreen();
}
void Canvas::OnEnable() {
    if (Of(Object()) != this) return;  // one inside another is a part of it
    painter = std::make_shared<CanvasPainter>();
    FitToScreen();
    CanvasSystem::Current().Add(*this);
}
void Canvas::OnDisable() {
    if (!*painter) return;
    CanvasSystem::Current().Remove(*this);
    painter->reset();
}

void CanvasCamera::OnLateFrame() {
    Camera* camera = Get<Camera>();
    if (!camera) return;
    Vector2 half = Canvas::SizeOnScreen() * (Canvas::worldUnitsPerUnit / 2);
    camera->orthographic = true;
    camera->orthographicSize = half.y;
    Object().SetPosition({half.x, half.y, -distance});
    Object().SetRotation(Quaternion::identity);
}

bool CanvasGroup::LetsUse(const SceneObject& object) {
    for (const SceneObject* at = &object; at; at = at->Parent())
        if (auto* group = at->Get<CanvasGroup>(); group && group->IsEnabled()) {
            if (!group->interactable) return false;
            if (group->ignoresParents) return true;
        }
    return true;
}

Rect Mask::Window() const {
    Rect area = Place().Area();
    return {area.x + margin.left, area.y + margin.bottom, area.width - margin.Across(), area.height - margin.Down()};
}

// Between the screen and the rectangles

namespace {

/// The point of the canvas that is seen at a pixel.
Vector3 WorldPointAt(const Canvas* canvas, Vector2 pixels) {
    if (!canvas || canvas->FillsScreen()) return Vector3(pixels / Canvas::ScaleFactor() * Canvas::worldUnitsPerUnit);
    const SceneObject& object = canvas->Object();
    const Camera* camera = Camera::Seeing(object.layer);
    if (!camera) return {};
    Ray ray = camera->ScreenToRay(pixels);
    Vector3 normal = object.Forward();
    float slope = Vector3::Dot(ray.direction, normal);
    float distance = std::abs(slope) > 1e-6f ? Vector3::Dot(object.Position() - ray.origin, normal) / slope : -1;
    return distance > 0 ? ray.origin + ray.direction * distance : Vector3{1e9f, 1e9f, 1e9f};
}

}  // namespace

Vector2 RectPlace::FromScreen(Vector2 pixels) const {
    Settle();
    const Canvas* canvas = GetCanvas();
    Vector3 world = WorldPointAt(canvas, pixels);
    if (canvas && canvas->FillsScreen()) world.z = canvas->Object().Position().z;
    return Object().ToLocalPoint(world);
}

Vector2 RectPlace::ToScreen(Vector2 point) const {
    Settle();
    Vector3 world = Object().ToWorldPoint(point);
    const Canvas* canvas = GetCanvas();
    if (!canvas || canvas->FillsScreen()) return Vector2(world) / Canvas::worldUnitsPerUnit * Canvas::ScaleFactor();
    const Camera* camera = Camera::Seeing(canvas->Object().layer);
    return camera ? Vector2(camera->WorldToScreen(world)) : Vector2{};
}
