#include "engine/picture/Camera.h"

#include "engine/objects/Layers.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/Material.h"
#include "engine/picture/Picture.h"
#include "engine/picture/RenderTexture.h"
#include "engine/picture/Stage.h"

REGISTER(Camera) {
    FIELDS(fieldOfView, orthographic, orthographicSize, nearClip, farClip, depth, cullingMask);
    Field("sees", &Camera::SetSeenLayers);
    FIELDS(viewport, clear, background, shadows);
    METHODS(Render);
}

Camera* Camera::Main() {
    for (Camera* camera : Stage::Current().cameras)
        if (camera->Object().tag == "MainCamera") return camera;
    return nullptr;
}

Camera* Camera::Seeing(int layer) {
    Camera* last = nullptr;
    for (Camera* camera : Stage::Current().cameras)
        if (camera->Sees(layer) && !camera->target && (!last || camera->depth >= last->depth)) last = camera;
    return last;
}

void Camera::OnEnable() {
    Picture::Current();  // from now on there is something to draw
    Stage::Current().cameras.push_back(this);
}
void Camera::OnDisable() {
    std::erase(Stage::Current().cameras, this);
    Picture::Forget(*this);
}
void Camera::Render() {
    Picture::Current().DrawNow(*this);
}

void Camera::CopyFrom(const Camera& other) {
    fieldOfView = other.fieldOfView;
    orthographic = other.orthographic;
    orthographicSize = other.orthographicSize;
    nearClip = other.nearClip;
    farClip = other.farClip;
    depth = other.depth;
    cullingMask = other.cullingMask;
    viewport = other.viewport;
    clear = other.clear;
    background = other.background;
    target = other.target;
    replacement = other.replacement;
    shadows = other.shadows;
    ownAspect = other.ownAspect;
    ownProjection = other.ownProjection;
}

void Camera::SetSeenLayers(const std::vector<std::string>& layers) {
    cullingMask = 0;
    for (const std::string& layer : layers) cullingMask |= Layers::Mask(layer);
}

Rect Camera::PixelRect() const {
    auto width = static_cast<float>(target ? target->Width() : Picture::Width());
    auto height = static_cast<float>(target ? target->Height() : Picture::Height());
    return {viewport.x * width, viewport.y * height, viewport.width * width, viewport.height * height};
}

float Camera::Aspect() const {
    if (ownAspect) return *ownAspect;
    Rect pixels = PixelRect();
    return pixels.height > 0 && pixels.width > 0 ? pixels.width / pixels.height : 1;
}

Matrix4 Camera::Projection() const {
    if (ownProjection) return *ownProjection;
    float aspect = Aspect(), size = orthographicSize;
    if (orthographic) return Matrix4::Orthographic(-size * aspect, size * aspect, -size, size, nearClip, farClip);
    return Matrix4::Perspective(fieldOfView, aspect, nearClip, farClip);
}

Matrix4 Camera::ViewToWorld() const {
    return Matrix4::Place(Object().Position(), Object().Rotation());
}

Vector3 Camera::WorldToViewport(const Vector3& point) const {
    Vector3 seen = ViewToWorld().Inverse().Point(point);
    Vector3 clip = Projection().Project(seen);
    return {clip.x * 0.5f + 0.5f, clip.y * 0.5f + 0.5f, seen.z};
}

Vector3 Camera::ViewportToWorld(const Vector3& point) const {
    Matrix4 back = Projection().Inverse();
    Vector3 start = back.Project({point.x * 2 - 1, point.y * 2 - 1, -1});
    Vector3 end = back.Project({point.x * 2 - 1, point.y * 2 - 1, 0});  // still close: at the far end little precision is left
    float along = (point.z - start.z) / (end.z - start.z);
    return ViewToWorld().Point(Vector3::LerpUnclamped(start, end, along));
}

Ray Camera::ViewportToRay(Vector2 point) const {
    Vector3 origin = ViewportToWorld({point.x, point.y, nearClip});
    return {origin, (ViewportToWorld({point.x, point.y, nearClip + 1}) - origin).Normalized()};
}

Vector3 Camera::WorldToScreen(const Vector3& point) const {
    Rect pixels = PixelRect();
    Vector3 share = WorldToViewport(point);
    return {pixels.x + share.x * pixels.width, pixels.y + share.y * pixels.height, share.z};
}

Vector3 Camera::ScreenToWorld(const Vector3& point) const {
    Rect pixels = PixelRect();
    return ViewportToWorld({(point.x - pixels.x) / pixels.width, (point.y - pixels.y) / pixels.height, point.z});
}

Ray Camera::ScreenToRay(Vector2 point) const {
    Rect pixels = PixelRect();
    return ViewportToRay({(point.x - pixels.x) / pixels.width, (point.y - pixels.y) / pixels.height});
}
