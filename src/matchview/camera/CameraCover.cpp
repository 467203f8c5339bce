#include "matchview/camera/CameraCover.h"

#include <algorithm>
#include <array>

#include "engine/objects/Layers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Clocks.h"
#include "matchview/camera/CameraManager.h"
#include "net/GameStatus.h"

namespace {

constexpr float alphaPerSecond = 3;  // at a FadeSpeed of 1: 0.05 in each of 60 frames
constexpr float cameraRadius = 0.1f;
constexpr float beforeBall = 0.11f;
constexpr size_t mostCovers = 20;

bool IsPlaying() {
    const GameStatus* game = GameStatus::Instance();
    return !game || !(game->IsOffgame() || game->CurrentGameState() == GameStateTypes::Login);
}

}  // namespace

REGISTER(CameraCoverObject) {
    FIELDS(changeMaterial, Renderers, TransparentMaterial, LerpTransparentFade, LerpFieldName, MinAlpha, MaxAlpha, FadeSpeed);
}
REGISTER(CameraCoverCheck) {}

void CameraCoverObject::OnWake() {
    if (Renderers.empty())
        for (MeshRenderer* renderer : Object().GetAll<MeshRenderer>()) Renderers.emplace_back(renderer);
    BoxCollider* box = Get<BoxCollider>();
    if (!box || Renderers.empty() || !Renderers[0]->GetMesh()) return;
    const Mesh& mesh = *Renderers[0]->GetMesh();
    box->SetCenter((mesh.lowest + mesh.highest) * 0.5f);
    box->SetSize(mesh.highest - mesh.lowest);
}

void CameraCoverObject::OnStart() {
    SetEnabled(false);  // works only while it fades
}

void CameraCoverObject::Fade(float goal) {
    if (goal == goalAlpha) return;
    goalAlpha = goal;
    if (!hasCoverredSet && changeMaterial && !TransparentMaterial.empty()) {
        originalMaterials.clear();
        for (size_t i = 0; i < Renderers.size(); ++i) {
            originalMaterials.push_back(Renderers[i] ? Renderers[i]->SharedMaterial() : nullptr);
            if (Renderers[i]) Renderers[i]->SetSharedMaterial(TransparentMaterial[std::min(i, TransparentMaterial.size() - 1)]->Copy());
        }
    }
    hasCoverredSet = true;
    if (!LerpTransparentFade) alpha = goal;
    SetEnabled(true);
}

void CameraCoverObject::OnFrame() {
    alpha = Scalar::MoveTowards(alpha, goalAlpha, FadeSpeed * alphaPerSecond * FrameTime::Delta());
    const PropertyName colour(LerpFieldName);
    for (const Ref<MeshRenderer>& renderer : Renderers) {
        if (!renderer) continue;
        const std::shared_ptr<Material> material = renderer->OwnMaterial();
        if (material) material->SetColor(colour, material->GetColor(colour).WithAlpha(alpha));
    }
    if (alpha == goalAlpha) SetEnabled(false);
    if (alpha == MaxAlpha && goalAlpha == MaxAlpha) TakeOriginals();
}

void CameraCoverObject::TakeOriginals() {
    for (size_t i = 0; i < originalMaterials.size(); ++i)
        if (i < Renderers.size() && Renderers[i]) Renderers[i]->SetSharedMaterial(originalMaterials[i]);
    originalMaterials.clear();
    hasCoverredSet = false;
}

/// Its own switch goes off after each fade; only a hidden hole takes the fade away.
void CameraCoverObject::OnDisable() {
    if (Object().IsActive()) return;
    alpha = goalAlpha = MaxAlpha;
    TakeOriginals();
}

void CameraCoverCheck::OnFrame() {
    const CameraManager* manager = CameraManager::Instance();
    if (!IsPlaying() || !manager || !manager->Follow || !manager->Follow->Target) return;
    for (const Ref<CameraCoverObject>& object : objectToSetTransparent)
        if (object) object->IsCovering = object->IsAroundCamera = false;
    FindCovers(manager->Follow->TargetPlace());
    std::erase_if(objectToSetTransparent, [](const Ref<CameraCoverObject>& object) {
        if (!object) return true;
        object->IsCovering ? object->OnTargetBeeinCovered() : object->OnTargetBeeinView();
        return !object->IsCovering;
    });
}

void CameraCoverCheck::FindCovers(const Vector3& ball) {
    const Vector3 camera = Object().Position(), way = ball - camera;
    const std::uint32_t layers = Layers::Mask("SeeThrough", "Moving");
    for (const Collider* around : Physics::OverlapSphere(camera, cameraRadius, layers)) Found(*around, true);
    std::array<RayHit, mostCovers> hits;
    const int count = Physics::RaycastAll({camera, way.Normalized()}, hits, std::max(0.0f, way.Length() - beforeBall), layers);
    for (int i = 0; i < count; ++i) Found(*hits[i].collider, false);
}

void CameraCoverCheck::Found(const Collider& collider, bool isAroundCamera) {
    CameraCoverObject* object = collider.Get<CameraCoverObject>();
    if (!object) return;
    object->IsCovering = true;
    object->IsAroundCamera |= isAroundCamera;
    if (!std::ranges::count(objectToSetTransparent, Ref<CameraCoverObject>(object))) objectToSetTransparent.emplace_back(object);
}

void CameraCoverCheck::ForceTransparent(CameraCoverObject& object, bool isTransparent) {
    if (object.IsCovering == isTransparent) return;
    object.IsCovering = isTransparent;
    isTransparent ? object.OnTargetBeeinCovered() : object.OnTargetBeeinView();
}

void CameraCoverCheck::ForceTransparentDelayed(CameraCoverObject& object, bool isTransparent, float delay) {
    Start(ForceLater(&object, isTransparent, delay));
}

Routine CameraCoverCheck::ForceLater(Ref<CameraCoverObject> object, bool isTransparent, float delay) {
    co_await Seconds(delay);
    if (object) ForceTransparent(*object, isTransparent);
}
