#include "matchview/camera/CameraAutoTracking.h"

#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/StageManager.h"
#include "matchview/camera/CameraManager.h"
#include "matchview/camera/CameraPath.h"

REGISTER(CameraAutoTracking) {
    FIELDS(lerpSpeed, disableDistance, calmDistance, fastestTurn, gathering);
}

void CameraAutoTracking::OnStart() {
    const InputsManager* inputs = InputsManager::Instance();
    if (inputs && inputs->InputBall) inputs->InputBall->Shot.Once(this, &CameraAutoTracking::OnShot);
    if (StageManager* stage = StageManager::Instance()) stage->AllHolesLoaded.Once(this, &CameraAutoTracking::OnHolesLoaded);
    if (GolfPlayer* player = AimedBall::Player()) player->Spawned.Once(this, &CameraAutoTracking::OnSpawned);
}

void CameraAutoTracking::OnHolesLoaded(bool success) {
    const GolfPlayer* player = AimedBall::Player();
    Hole* hole = success && player ? player->CurrentHole() : nullptr;
    if (!hole || currentHole == hole) return;
    currentHole = hole;
    cameraPath = hole->GetInChildren<CameraPath>(true);
}

void CameraAutoTracking::OnShot(float, const Vector3&) {
    SwitchState(&stateAutoTracking);
}

void CameraAutoTracking::OnSpawned(const Vector3&) {
    OnHolesLoaded(true);
    SwitchState(&stateWait);
}

void CameraAutoTracking::DoUpdate(float delta) {
    left = 0;
    const CameraManager* manager = CameraManager::Instance();
    if (!IsEnabled() || !CurrentState() || !manager->EnableCameraRotation()) return;
    seconds = delta;
    CurrentState()->OnStateUpdate();
}

bool CameraAutoTracking::IsTurning() const {
    constexpr float hardlySeen = 10;  // degrees
    return std::fabs(left) > hardlySeen;
}

void CameraAutoTracking::KeepHeading() {
    newForward = CameraManager::Instance()->LookDirection();
    turning = 0;
}

bool CameraAutoTracking::IsPlayerTurning() {
    const InputsManager* inputs = InputsManager::Instance();
    return inputs &&
           ((inputs->InputBall && inputs->InputBall->IsDragging) || (inputs->InputCameraCircle && inputs->InputCameraCircle->IsDragging));
}

void CameraAutoTracking::Track() {
    const GolfPlayer* player = AimedBall::Player();
    if (!player || !currentHole || !cameraPath || !cameraPath->Goal) return SwitchState(&stateWait);
    SceneObject& rig = *CameraManager::Instance()->CameraContainer;
    const Vector3 toGoal = (cameraPath->Goal->Object().Position() - rig.Position()).Flat();
    const float still = player->IsMoving() ? calmDistance : disableDistance;
    if (toGoal.Length() <= still && !player->IsInHole) return TurnTowards(rig, CameraManager::Instance()->LookDirection());
    if (IsPlayerTurning()) return SwitchState(&stateWait);

    const Vector3 ball = player->BallRigidbody().Object().Position();
    if (!cameraPath->ThePlayerIsInDeadZone(ball)) {
        const Vector3 wanted = player->IsInHole ? cameraPath->GetPointToLookAtWhenInHole() - currentHole->GetHolePos()
                                                : cameraPath->GetCameraForwardFromPathTriangulation(ball);
        const Vector3 heading = wanted.Flat().Normalized();
        if (heading != Vector3::zero) newForward = Quaternion::AngleAxis(Drift(), Vector3::up) * heading;
    }
    TurnTowards(rig, newForward);
}

/// Who waits for the others looks around.
float CameraAutoTracking::Drift() {
    constexpr float widest = 22, period = 18;  // degrees, seconds
    waited = AimedBall::Player()->IsInHole ? waited + seconds : 0;
    return widest * std::sin(waited / period * 2 * Scalar::pi);
}

/// Slower the nearer it is, but it also takes a moment to get going: nothing that is looked at jumps. The player may have turned the view
/// away from where the rig looks: the view counts.
void CameraAutoTracking::TurnTowards(SceneObject& rig, const Vector3& forward) {
    const Vector3 now = CameraManager::Instance()->LookDirection();
    left = Vector3::Angle(now, forward) * (Vector3::Cross(now, forward).y < 0 ? -1.0f : 1.0f);
    turning = Scalar::MoveTowards(turning, std::clamp(left * lerpSpeed, -fastestTurn, fastestTurn), gathering * seconds);
    rig.SetForward(Quaternion::AngleAxis(turning * seconds, Vector3::up) * rig.Forward());
}
