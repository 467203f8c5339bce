#include "matchview/light/ShadowMapCamera.h"

#include <cmath>

#include "engine/objects/Layers.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Lighting.h"
#include "engine/picture/Picture.h"
#include "engine/picture/Projector.h"
#include "engine/picture/RenderTexture.h"
#include "gameplay/course/Hole.h"
#include "gameplay/course/StageManager.h"

REGISTER(ShadowMapCamera) {
    FIELDS(casters, receivers, dirLight, strength, extraSpace, receiverPosition, UseLigtPosition, ProjecotrfixedRotation,
           ProjecotrFixedPosition, size, aspect, reach, pixels, changes);
}
REGISTER(ShadowFollow) {
    FIELDS(Target);
}

namespace {

std::uint32_t MaskOf(const std::vector<std::string>& layers) {
    std::uint32_t mask = 0;
    for (const std::string& layer : layers) mask |= Layers::Mask(layer);
    return mask;
}

}  // namespace

void ShadowMapCamera::OnWake() {
    cam = Get<Camera>();
    projector = Get<Projector>();
    Expect(cam && projector, "a shadow of the sun needs a camera and a projector on its object");
    if (StageManager* stage = StageManager::Instance()) stage->AllHolesLoaded.Once(this, &ShadowMapCamera::OnAllHolesLoaded);

    const float behind = std::fabs(extraSpace);  // where the thing is
    cam->cullingMask = MaskOf(casters);
    cam->clear = CameraClear::Color;
    cam->background = {0, 0, 0, 0};
    cam->orthographic = true;
    cam->orthographicSize = size;
    cam->SetAspect(aspect);
    cam->nearClip = 0.05f;
    cam->farClip = behind + 2 * size * std::max(aspect, 1.0f);
    cam->depth = -5;
    cam->shadows = false;
    TextureOptions options;
    options.mips = !changes;  // making them anew in every frame would cost more than the picture
    if (!changes) options.filter = TextureFilter::Trilinear;
    cam->target = RenderTexture::Create(static_cast<int>(static_cast<float>(pixels) * aspect), pixels, options);
    cam->replacement = Material::Create("unlit");
    cam->replacement->SetMainColor(Color::black);

    projector->orthographicSize = size;
    projector->aspectRatio = aspect;
    projector->nearClip = behind;
    projector->farClip = behind + reach;
    projector->ignoreLayers = cam->cullingMask | (receivers.empty() ? 0 : ~MaskOf(receivers));
    projector->leftInShade = 0;
    projector->SetSharedMaterial(Material::Find("sunShadow")->Copy());
    projector->SharedMaterial()->SetTexture("_MainTex", cam->target);
}

void ShadowMapCamera::OnStart() {
    StandInTheLight();
    const float left = 1 - strength;
    Material::SetGlobalColor("_ShadowColor", {left, left, left, left});
}

void ShadowMapCamera::OnAllHolesLoaded(bool success) {
    if (success) StandInTheLight();
}

void ShadowMapCamera::StandInTheLight() {
    if (!dirLight && EnvData::CurrentEnvData) dirLight = EnvData::CurrentEnvData->MainLight;
    const Hole* hole = GetInParents<Hole>(true);
    if (!dirLight && hole) dirLight = hole->DirLight;
    if (!dirLight || !UseLigtPosition) {
        Object().SetLocalEulerAngles(ProjecotrfixedRotation);
        Object().SetLocalPosition(ProjecotrFixedPosition);
        return;
    }
    const SceneObject* thing = receiverPosition ? receiverPosition.Get() : Object().Parent();
    Object().SetRotation(dirLight->Object().Rotation());
    if (thing) Object().SetPosition(thing->Position() + Object().Forward() * extraSpace);
}

/// Far away and behind the camera nobody sees whether it moves.
bool ShadowMapCamera::IsNeeded() const {
    constexpr int settled = 3;
    constexpr float farthest = 45;
    if (!changes) return frameCount < settled;
    const Camera* eye = Camera::Main();
    if (!eye) return false;
    const Vector3 way = Object().Position() - eye->Object().Position();
    return way.Length() < farthest && Vector3::Dot(way, eye->Object().Forward()) > -2 * size - std::fabs(extraSpace);
}

void ShadowMapCamera::OnLateFrame() {
    if (cam->IsEnabled() && Picture::IsDrawing()) frameCount++;
    if (const bool isNeeded = IsNeeded(); isNeeded != cam->IsEnabled()) cam->SetEnabled(isNeeded);
}

void ShadowFollow::OnLateFrame() {
    if (Target) Object().SetPosition(Target->Position());
}
