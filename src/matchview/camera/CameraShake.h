#pragma once

#include <string>

#include "engine/data/Enumeration.h"
#include "engine/math/Vector.h"
#include "engine/objects/Component.h"

class Camera;

enum class ShakeTypes { Horizontal, MoreLeft, MoreRight, Vertical, MoreDown, MoreUp, Random, None };
VALUE_NAMES(ShakeTypes, Horizontal, MoreLeft, MoreRight, Vertical, MoreDown, MoreUp, Random, None)
enum class EasingTypes { EaseInOutQuad, EaseInOutCubic, EaseOutQuad, EaseOutCubic, EaseInQuad, EaseInCubic, Lerp, SmoothDamp, None };
VALUE_NAMES(EasingTypes, EaseInOutQuad, EaseInOutCubic, EaseOutQuad, EaseOutCubic, EaseInQuad, EaseInCubic, Lerp, SmoothDamp, None)

/// Makes an offset that swings and dies away, for whoever moves a camera by it; and eases its camera's field of view. Runs on the game's
/// time.
class CameraShake final : public Component {
public:
    Ref<Camera> cameraRef;

    /// Ignored while a stronger one has more than a moment to go. Times are those of rising and of dying away.
    void StartShake(ShakeTypes type, float strength, float duration, float smoothStart, float smoothEnd, bool source = true,
                    bool target = true);
    /// For clips and layouts, which can name one value: of ShakeTypes, and degrees.
    void ShakeUsually(const std::string& type);
    void EaseFieldOfViewTo(float target) { OnStartFovEasing(target, EasingTypes::EaseInOutQuad, 0.5f); }
    /// Stops swinging; the offset stays.
    void EndShake();
    void EndShakeImmediately();
    Vector3 Noise() const { return noise * noiseStrength; }
    bool MustShakeSource() const { return shakeSource; }
    bool MustShakeTarget() const { return shakeTarget; }

    void OnStartFovEasing(float target, EasingTypes type, float duration);
    void OnResetSmoothdamp() { easingSmoothDamp = easingsmoothDampVel = 0; }
    void OnResetFov();
    void OnTimeout();
    void OnFinished() { isFinished = true; }

    bool isFinished = false, isOnGround = false;

    void OnFrame() override;

private:
    void PickDirection();
    void Swing(double now);
    void EaseFieldOfView(double now);
    float EasedShare(double now);

    ShakeTypes noiseShakeType = ShakeTypes::None;
    Vector3 noise, noiseDir, currentVelocity;
    float noiseStrength = 0, noiseStrengthVel = 0, noiseTarget = 0, smoothStartSpeed = 0, smoothEndSpeed = 0;
    double noiseEndTime = -1, nextNoiseDirTime = -1;
    bool noiseActive = false, first = false, shakeSource = true, shakeTarget = true;

    EasingTypes fovEasingType = EasingTypes::None;
    double fovEasingStartTime = -1;
    float fovEasingDuration = 0, fovStart = 0, fovTarget = 0, easingSmoothDamp = 0, easingsmoothDampVel = 0;
};
