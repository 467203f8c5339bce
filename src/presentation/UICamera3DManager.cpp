#include "presentation/UICamera3DManager.h"

#include <algorithm>

#include "core/time/TimeManager.h"
#include "engine/math/Random.h"
#include "ui/screens/UIFader.h"
#include "ui/screens/UIManager.h"

REGISTER(UICamera3DManager) {
    FIELDS(camAnim, CamRoot);
}
REGISTER(ShakeDispatcher) {
    FIELDS(isEnabled);
    METHODS(ShakeCamera);
}

/// How far the camera and its goal go, in world units: the strength at the peak, and where it is cut off.
struct UICamera3DManager::Shake {
    float duration;  // seconds
    float sourceNoiseStrength, sourceNoiseStrengthMax;
    float targetNoiseStrength, targetNoiseStrengthMax;
};

namespace {

constexpr float narrowAspect = 0.5f, moreOnNarrowScreens = 8;  // degrees
constexpr float shakeSpeed = 9;                                // part of the way to the next place, a second

/// Up to the peak in the middle, and down again.
float Envelope(float progress) {
    return 2 * std::min(progress, 1 - progress);
}

void MoveByChance(Vector3& noise, float strength, float most) {
    const Vector3 goal = Random::Shared().Direction() * std::min(strength, most);
    noise = Vector3::Lerp(noise, goal, shakeSpeed * TimeManager::deltaTime());
}

}  // namespace

void UICamera3DManager::OnWake() {
    Manager::OnWake();
    UI3Dcamera = camAnim->Get<Camera>();
    fsm.Target = this;
    const auto play = [](const char* clip) { return [clip](UICamera3DManager& self) { self.camAnim->Play(clip); }; };
    fsm.AddState(UICamera3DState::Main, &UICamera3DManager::EnterMain, {}, {}, &UICamera3DManager::LeaveMain);
    fsm.AddState(UICamera3DState::BoxAppear, play("boxAppear"), {}, {}, {});
    fsm.AddState(UICamera3DState::BoxOpen, play("boxOpen"), {}, {}, {});
    fsm.AddState(UICamera3DState::BoxBurst, play("boxBurst"), {}, {}, {});
}

void UICamera3DManager::EnterMain() {
    camAnim->Play("main");
    if (UIManager::Instance && UIManager::Instance->Fader) UIManager::Instance->Fader->ClearFade();
    widenedBy = UI3Dcamera->Aspect() < narrowAspect ? moreOnNarrowScreens : 0;
    UI3Dcamera->fieldOfView += widenedBy;
}

void UICamera3DManager::LeaveMain() {
    UI3Dcamera->fieldOfView -= std::exchange(widenedBy, 0);
}

void UICamera3DManager::OnMain() {
    fsm.SetState(UICamera3DState::Main);
    shake = nullptr;
    camSourceNoise = camTargetNoise = {};
}

void UICamera3DManager::StartCamShake(CamShakeType type) {
    static constexpr Shake soft{0.15f, 0.0125f, 0.00625f, 0.014f, 0.007f}, hard{0.25f, 0.02f, 0.01f, 0.024f, 0.012f};
    shake = type == CamShakeType::soft ? &soft : &hard;
    camShakeStartTime = TimeManager::time();
}

void UICamera3DManager::OnFrame() {
    if (shake) AdvanceShake();
    const SceneObject& object = Object();
    const Vector3 goal = object.Position() + object.Forward() + camTargetNoise;
    CamRoot->SetPosition(camSourceNoise);
    CamRoot->SetRotation(Quaternion::LookRotation(goal - camSourceNoise, object.Up()));
}

void UICamera3DManager::AdvanceShake() {
    const float progress = static_cast<float>(TimeManager::time() - camShakeStartTime) / shake->duration;
    const float strength = progress < 1 ? Envelope(progress) : 0;
    MoveByChance(camSourceNoise, strength * shake->sourceNoiseStrength, shake->sourceNoiseStrengthMax);
    MoveByChance(camTargetNoise, strength * shake->targetNoiseStrength, shake->targetNoiseStrengthMax);
    if (progress >= 1) shake = nullptr;
}

void ShakeDispatcher::ShakeCamera() {
    if (!isEnabled) return;
    if (UICamera3DManager* camera = UICamera3DManager::Instance()) camera->StartCamShake(UICamera3DManager::CamShakeType::soft);
}
