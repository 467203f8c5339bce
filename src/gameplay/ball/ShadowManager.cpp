#include "gameplay/ball/ShadowManager.h"

#include <algorithm>
#include <array>
#include <optional>

#include "engine/objects/Layers.h"
#include "engine/objects/TypeInfo.h"
#include "engine/physics/Physics.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/CourseLayers.h"

namespace {

/// How far below the ball a pond begins, if it does before the ground.
std::optional<float> ToWater(const Vector3& ball, float ground) {
    std::array<RayHit, 16> hits;
    const int count = Physics::RaycastAll({ball, -Vector3::up}, hits, ground, ~0u);
    const auto end = hits.begin() + count;
    const auto water = std::find_if(hits.begin(), end, [](const RayHit& hit) { return hit.collider->Object().tag == "UnderWater"; });
    return water == end ? std::nullopt : std::optional(water->distance);
}

}  // namespace

REGISTER(ShadowManager) {
    FIELDS(ShadowProjectorGO, ShadowBlobGO, ShadowProjector, IsDynamicShadow, offset, raydistance, shadowMultyplyer,
           underwaterFadeDistance);
}

void ShadowManager::OnWake() {
    player = GetInParents<GolfPlayer>(true);
}

void ShadowManager::OnStart() {
    ApplyKind();
}

void ShadowManager::Enable() {
    Object().SetActive(true);
    ApplyKind();
}

void ShadowManager::Disable() {
    Object().SetActive(false);
    ShadowProjectorGO->SetActive(false);
    ShadowBlobGO->SetActive(false);
}

void ShadowManager::ApplyKind() {
    isPlayer = player->IsPlayer();
    ShadowProjectorGO->SetActive(isPlayer);
    ShadowBlobGO->SetActive(!isPlayer);
}

void ShadowManager::OnLateFrame() {
    if (IsDynamicShadow || player->Looks().IsGfxFreezedForSilentReconnection()) return;
    if (isPlayer)
        ThrowShadow();
    else
        LayBlob();
}

void ShadowManager::ThrowShadow() {
    ShadowProjectorGO->SetActive(!player->IsInHole);
    ShadowProjectorGO->SetPosition(player->Looks().BallGfxTransform->Position());
    const Vector3 ball = player->BallRigidbody().Position();
    const Vector3 above = ball + Vector3::up * 0.1f;
    const RayHit ground =
        Physics::SphereCast({above, -Vector3::up}, player->BallRadius(), raydistance, CourseLayers::Ground(), Triggers::Ignore);
    if (!ground) return;
    const float height = Vector3::Distance(ground.point, ball);
    constexpr float intoWater = 0.45f;  // the surface is seen lower than it is felt; the bottom is deeper
    const std::optional<float> toWater = ToWater(ball, height);
    const bool isUnderWater = ground.collider->Object().tag == "UnderWater";
    ShadowProjector->farClip = toWater ? *toWater + intoWater : isUnderWater ? underwaterFadeDistance : shadowMultyplyer * height;
}

void ShadowManager::LayBlob() {
    constexpr float reach = 100;
    const Vector3 ball = player->BallRigidbody().Position();
    const std::uint32_t blobLayer = Layers::Mask("BlobShadow");
    const RayHit ground = Physics::Raycast({ball, -Vector3::up}, reach, CourseLayers::Ground() | blobLayer);
    if (!ground || (ground.collider->IsTrigger() && !(blobLayer >> ground.collider->Object().layer & 1u))) return;
    // The ground is seen lower than it is felt, just as the ball is.
    const Vector3 seen = ground.point - ball + player->Looks().BallGfxTransform->Position();
    ShadowBlobGO->SetPosition(seen + ground.normal * offset);
    ShadowBlobGO->SetRotation(Quaternion::LookRotation(Vector3::Cross(ground.normal, Vector3::right), ground.normal));
}
