#include "matchview/camera/CameraGoAway.h"

#include "engine/physics/Physics.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/CourseLayers.h"
#include "matchview/camera/CameraManager.h"

REGISTER(CameraGoAway) {
    FIELDS(maxAdditiveDistanceFromBall, minRaycastDistanceThreshold, maxRaycastDistanceThreshold, lerpSpeed);
}

Vector3 CameraGoAway::Goal(const Vector3& now) const {
    constexpr float farthest = 5, stillSpeed = 0.02f, partWhileAiming = 0.2f;
    const GolfPlayer& player = *AimedBall::Player();
    const RayHit ground = Physics::Raycast({player.BallRigidbody().Object().Position(), -Vector3::up}, Physics::unlimited,
                                           CourseLayers::Ground() | Layers::Mask("Environment"), Triggers::Ignore);
    if (!ground) return OriginalMainCameraLocalPosition;
    const bool moves = player.BallRigidbody().Velocity().SquaredLength() > stillSpeed * stillSpeed;
    if (moves && ground.distance > minRaycastDistanceThreshold) {
        const float height = Scalar::InverseLerp(minRaycastDistanceThreshold, maxRaycastDistanceThreshold, ground.distance);
        const Vector3 goal = now + now.Normalized() * (height * maxAdditiveDistanceFromBall);
        return goal.Length() > farthest ? goal.Normalized() * farthest : goal;
    }
    const InputsManager* inputs = InputsManager::Instance();
    if (!inputs || !inputs->InputBall || !inputs->InputBall->IsDragging) return OriginalMainCameraLocalPosition;
    return OriginalMainCameraLocalPosition * (1 + inputs->InputBall->CurrentShootPower * maxAdditiveDistanceFromBall * partWhileAiming);
}

void CameraGoAway::DoUpdate(float seconds) {
    const CameraManager* manager = CameraManager::Instance();
    const GolfPlayer* player = AimedBall::Player();
    if (!IsEnabled() || !manager || !player || player->IsInHole || manager->GetGameCameraState() == GameplaycameraState::Aereal) return;
    SceneObject& camera = manager->MainCamera->Object();
    camera.SetLocalPosition(Vector3::Lerp(camera.LocalPosition(), Goal(camera.LocalPosition()), lerpSpeed * seconds));
}
