#include "gameplay/ball/ShadowManager.h"

#include "engine/objects/Layers.h"
#include "engine/objects/TypeInfo.h"
#include "engine/physics/Physics.h"
#include "gameplay/ball/BallLooks.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/CourseLayers.h"

REGISTER(ShadowManager) {
    Field("ShadowProjectorGO", &ShadowManager::ShadowProjectorGO);
    Field("ShadowBlobGO", &ShadowManager::ShadowBlobGO);
    Field("ShadowProjector", &ShadowManager::ShadowProjector);
    Field("IsDynamicShadow", &ShadowManager::IsDynamicShadow);
    Field("offset", &ShadowManager::offset);
    Field("raydistance", &ShadowManager::raydistance);
    Field("shadowMultyplyer", &ShadowManager::shadowMultyplyer);
    Field("underwaterFadeDistance", &ShadowManager::underwaterFadeDistance);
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
    const bool isUnderWater = ground.collider->Object().tag == "UnderWater";
    ShadowProjector->farClip = isUnderWater ? underwaterFadeDistance : shadowMultyplyer * Vector3::Distance(ground.point, ball);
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
