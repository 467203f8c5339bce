#include "core/visual/WorldLooks.h"

#include "engine/canvas/RectPlace.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Renderer.h"
#include "engine/time/Clocks.h"

REGISTER(BillboardObject) {
    FIELDS(cam);
}

REGISTER(ScrollingUVs) {
    FIELDS(materialIndex, uvAnimationRate, uvJumpRate, jumpForX, jumpForY, textureName, autoRewind, minUV, maxUV);
}

REGISTER(FadeTextMesh) {
    FIELDS(TextColor, Delay, Duration, StartAlpha);
}

REGISTER(DeactivateAfter) {
    METHODS(Init);
}
REGISTER(SortingOrder) {
    FIELDS(SortingOrderNum);
}

REGISTER(ParticleCameraRatioFitter) {
    FIELDS(uiRatioReference, myCamera);
}

void BillboardObject::OnLateFrame() {
    if (!cam) cam = Camera::Main();
    if (!cam) return;
    const SceneObject& eye = cam->Object();
    Object().LookAt(Object().Position() + eye.Forward(), eye.Up());
}

void ScrollingUVs::OnEnable() {
    direction = {1, 1};
    uvOffset = minUV;
}

void ScrollingUVs::OnFrame() {
    Advance(&Vector2::x, jumpForX);
    Advance(&Vector2::y, jumpForY);
    auto* renderer = Get<Renderer>();
    if (!renderer || !renderer->IsEnabled()) return;
    if (auto material = renderer->OwnMaterial(materialIndex)) material->SetTextureOffset(textureName, uvOffset);
}

void ScrollingUVs::Advance(float Vector2::*axis, bool jumps) {
    uvOffset.*axis += direction.*axis * uvAnimationRate.*axis * FrameTime::Delta();
    if (!autoRewind) return;
    bool isForwards = direction.*axis > 0;
    bool hasArrived = isForwards ? uvOffset.*axis >= maxUV.*axis : uvOffset.*axis <= minUV.*axis;
    if (!hasArrived) return;
    direction.*axis = isForwards ? -1 : 1;
    if (jumps) uvOffset += uvJumpRate;
}

void FadeTextMesh::OnEnable() {
    startTime = FrameTime::Now();
    alpha = StartAlpha;
    Show();
}

void FadeTextMesh::OnFrame() {
    constexpr float FrameLength = 0.02f;
    if (FrameTime::Now() - startTime < Delay) return;
    alpha -= FrameLength / Duration;
    Show();
}

void FadeTextMesh::Show() {
    auto* renderer = Get<Renderer>();
    if (!renderer) return;
    if (auto material = renderer->OwnMaterial()) material->SetMainColor(TextColor.WithAlpha(alpha));
}

void DeactivateAfter::Init(float seconds) {
    deactivateAt = FrameTime::Now() + seconds;
}

void DeactivateAfter::OnFrame() {
    if (deactivateAt < 0 || FrameTime::Now() <= deactivateAt) return;
    deactivateAt = -1;
    Object().SetActive(false);
}

void SortingOrder::OnWake() {
    if (auto* renderer = Get<Renderer>()) renderer->sortingOrder = SortingOrderNum;
}

void ParticleCameraRatioFitter::OnEnable() {
    constexpr double RatioOfNormalScreens = 0.562;
    if (!myCamera) myCamera = Get<Camera>();
    if (!myCamera || !uiRatioReference) return;
    float ratio = uiRatioReference->Width() / uiRatioReference->Height();
    if (static_cast<double>(ratio) >= RatioOfNormalScreens) return;
    bool isVeryTall = ratio <= 0.5f;
    float lower = isVeryTall ? 0.18f : 0.13166f, height = isVeryTall ? 0.32f : 0.23653f;
    myCamera->viewport = {0, ratio * lower + 0.00095f, 1, 1.00105f - ratio * height};
}
