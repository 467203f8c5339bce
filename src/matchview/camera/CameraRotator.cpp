#include "engine/device/Input.h"
#include "engine/time/Clocks.h"
#include "matchview/camera/CameraManager.h"

namespace {

constexpr float usualRate = 60;      // the spins are tuned for so many frames a second
constexpr float straightAngle = 26;  // aiming less far aside doesn't turn the camera

/// The part that goes in this time when `part` of it goes in one usual frame.
float Decay(float part, float seconds) {
    return 1 - std::pow(1 - Scalar::Clamp01(part), seconds * usualRate);
}

}  // namespace

REGISTER(CameraRotationSettings) {
    FIELDS(Name, FriciotnMult, MaxSpeed, SpeedMult);
}
REGISTER(CameraRotator) {
    FIELDS(followHole, RotationSpeedWhileAiming, rotationSpeedMult, SlowMovementCheched, minAngleThreshold, minPercentageThreshold);
}

void CameraRotator::Turn(float degrees) {
    Object().SetRotation(Quaternion::AngleAxis(degrees, Vector3::up) * Object().Rotation());
}

void CameraRotator::UpdateCameraRotationAngle(float direction, float touchSpeed) {
    rotationAngle = lastRotationAngle = 0;
    if (rotationOnInputEnabled) rotationAngle = touchSpeed * 0.01f * (rotation.SpeedMult * 0.001f * direction);
}

void CameraRotator::UpdateCameraRotationWhileAiming(float degrees) {
    if (!rotationOnInputEnabled) return;
    const float speed = std::clamp((std::fabs(degrees) - straightAngle) * RotationSpeedWhileAiming * 0.001f, 0.0f, rotation.MaxSpeed);
    Turn(-Scalar::Sign(degrees) * speed * rotationSpeedMult * FrameTime::Delta() * usualRate);
}

void CameraRotator::LookAtPositionInstant(const Vector3& player, const Vector3& position) {
    Object().SetForward(position - Vector3(player.x, 0, player.z));
}

void CameraRotator::RotateCameraToHole(const Vector3& player, float seconds) {
    const Quaternion toMiddle = Quaternion::LookRotation(-player.Flat());
    Object().SetRotation(Quaternion::Slerp(Object().Rotation(), toMiddle, seconds));
}

void CameraRotator::DoUpdate(float seconds) {
    if (!Target || !IsEnabled()) return;
    constexpr float stillAngle = 0.01f;
    if (std::fabs(rotationAngle) > stillAngle) {
        if (SlowMovementCheched && lastRotationAngle == 0)
            lerpCoeff = std::fabs(rotationAngle) < minAngleThreshold ? minPercentageThreshold : 2 * rotation.FriciotnMult / usualRate;
        rotationAngle *= 1 - Decay(lerpCoeff, seconds);
        Turn((IsInputInverted ? rotationAngle : -rotationAngle) * seconds * usualRate);
        lastRotationAngle = rotationAngle;
    } else {
        rotationAngle = 0;
    }

    if (Input::PointerIsDown()) followHole = false;
    const Vector3 place = Target->Position();
    const float distance = Vector3(place.x, 0, place.z).Length();
    if (followHole && distance > 5 && distance < 10) RotateCameraToHole(place, seconds);
    Object().SetLocalEulerAngles({0, Object().LocalEulerAngles().y, 0});
}
