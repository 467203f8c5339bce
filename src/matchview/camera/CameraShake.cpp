#include "matchview/camera/CameraShake.h"

#include <limits>

#include "core/time/TimeManager.h"
#include "engine/math/Easing.h"
#include "engine/math/Random.h"
#include "engine/picture/Camera.h"
#include "engine/time/Clocks.h"

namespace {
constexpr double swingSeconds = 0.1;
constexpr float fastestStrength = 3, fastestEasing = 6;
}  // namespace

REGISTER(CameraShake) {
    FIELDS(cameraRef);
    Method("StartShake", &CameraShake::ShakeUsually);
    Method("OnStartFovEasing", &CameraShake::EaseFieldOfViewTo);
    METHODS(EndShake, EndShakeImmediately, OnResetSmoothdamp, OnResetFov, OnTimeout, OnFinished);
}

void CameraShake::StartShake(ShakeTypes type, float strength, float duration, float smoothStart, float smoothEnd, bool source,
                             bool target) {
    const double now = TimeManager::time();
    if (strength < noiseTarget && noiseEndTime - now > swingSeconds) return;
    noiseTarget = strength;
    noiseEndTime = now + duration;
    smoothStartSpeed = smoothStart;
    smoothEndSpeed = smoothEnd;
    shakeSource = source;
    shakeTarget = target;
    noiseActive = true;
    first = false;
    noiseShakeType = type;
    PickDirection();
}

void CameraShake::ShakeUsually(const std::string& type) {
    constexpr float strength = 0.5f, duration = 0.4f, smooth = 0.1f;
    StartShake(Parse<ShakeTypes>(type).value_or(ShakeTypes::Random), strength, duration, smooth, smooth);
}

void CameraShake::EndShake() {
    if (noiseEndTime > 0) noiseEndTime = TimeManager::time();
    noiseActive = false;
}

void CameraShake::EndShakeImmediately() {
    noiseTarget = noiseStrength = 0;
    noise = {};
    noiseEndTime = TimeManager::time();
    noiseActive = false;
}

/// Towards the named side first, then back; a biased shake goes a little farther to its side.
void CameraShake::PickDirection() {
    const bool isBack = first;
    first = !first;
    nextNoiseDirTime = TimeManager::time() + swingSeconds;
    switch (noiseShakeType) {
        case ShakeTypes::Horizontal: noiseDir = {isBack ? 1.0f : -1.0f, 0, 0}; break;
        case ShakeTypes::Vertical: noiseDir = {0, isBack ? 1.0f : -1.0f, 0}; break;
        case ShakeTypes::MoreLeft: noiseDir = {isBack ? 0.9f : -1.1f, 0, 0}; break;
        case ShakeTypes::MoreRight: noiseDir = {isBack ? -0.9f : 1.1f, 0, 0}; break;
        case ShakeTypes::MoreDown: noiseDir = {0, isBack ? 0.9f : -1.1f, 0}; break;
        case ShakeTypes::MoreUp: noiseDir = {0, isBack ? -0.9f : 1.1f, 0}; break;
        case ShakeTypes::Random: noiseDir = Random::Shared().Direction(); break;
        case ShakeTypes::None: break;
    }
}

void CameraShake::OnFrame() {
    const double now = TimeManager::time();
    if (noiseActive) Swing(now);
    if (fovEasingStartTime >= 0) EaseFieldOfView(now);
}

void CameraShake::Swing(double now) {
    constexpr float smoothness = 0.1f, nothing = 0.01f, unlimited = std::numeric_limits<float>::infinity();
    noise = Vector3::SmoothDamp(noise, noiseDir, currentVelocity, smoothness, unlimited, FrameTime::Delta());
    if (now > nextNoiseDirTime) PickDirection();
    const float seconds = TimeManager::deltaTime();
    if (now < noiseEndTime) {
        noiseStrength = smoothStartSpeed > 0
                            ? Scalar::SmoothDamp(noiseStrength, noiseTarget, noiseStrengthVel, smoothStartSpeed, fastestStrength, seconds)
                            : noiseTarget;
    } else if (smoothEndSpeed > 0 && noiseStrength > nothing) {
        noiseStrength = noiseTarget = Scalar::SmoothDamp(noiseStrength, 0, noiseStrengthVel, smoothEndSpeed, fastestStrength, seconds);
    } else {
        noiseTarget = 0;
        noise = {};
        noiseActive = false;
    }
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// Field of view

void CameraShake::OnStartFovEasing(float target, EasingTypes type, float duration) {
    if (!cameraRef) return;
    fovEasingDuration = duration;
    fovEasingStartTime = TimeManager::time();
    fovEasingType = type;
    fovStart = cameraRef->fieldOfView;
    fovTarget = target;
}

float CameraShake::EasedShare(double now) {
    const auto passed = static_cast<float>(now - fovEasingStartTime);
    if (fovEasingType == EasingTypes::SmoothDamp)
        return easingSmoothDamp =
                   Scalar::SmoothDamp(easingSmoothDamp, 1, easingsmoothDampVel, fovEasingDuration, fastestEasing, FrameTime::FixedStep());
    if (passed >= fovEasingDuration) return 1;
    switch (fovEasingType) {
        case EasingTypes::EaseInOutQuad: return Easing::EaseInOutQuad(passed, 0, 1, fovEasingDuration);
        case EasingTypes::EaseInOutCubic: return Easing::EaseInOutCubic(passed, 0, 1, fovEasingDuration);
        case EasingTypes::EaseOutQuad: return Easing::EaseOutQuad(passed, 0, 1, fovEasingDuration);
        case EasingTypes::EaseOutCubic: return Easing::EaseOutCubic(passed, 0, 1, fovEasingDuration);
        case EasingTypes::EaseInQuad: return Easing::EaseInQuad(passed, 0, 1, fovEasingDuration);
        case EasingTypes::EaseInCubic: return Easing::EaseInCubic(passed, 0, 1, fovEasingDuration);
        case EasingTypes::Lerp: return passed / fovEasingDuration;
        default: return 0;
    }
}

void CameraShake::EaseFieldOfView(double now) {
    constexpr float asGoodAsThere = 0.999f;  // a damped value never quite arrives
    const float share = EasedShare(now);
    const bool isThere = share >= asGoodAsThere;
    if (cameraRef) cameraRef->fieldOfView = Scalar::Lerp(fovStart, fovTarget, isThere ? 1 : share);
    if (isThere) fovEasingStartTime = -1;
}

void CameraShake::OnResetFov() {
    constexpr float usual = 45;
    if (Camera* camera = Get<Camera>()) camera->fieldOfView = usual;
}

void CameraShake::OnTimeout() {
    isFinished = !isOnGround;
    isOnGround = false;
}
