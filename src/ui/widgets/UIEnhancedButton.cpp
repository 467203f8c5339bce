#include "ui/widgets/UIEnhancedButton.h"

#include "core/time/TimeManager.h"
#include "ui/GameSounds.h"

namespace {
constexpr double deltaBetweenClicks = 0.2;  // seconds
}

REGISTER(UIEnhancedButtonConfig) {
    Field("ResizeRate", &UIEnhancedButtonConfig::ResizeRate);
    Field("AnimationDataOnPress", &UIEnhancedButtonConfig::AnimationDataOnPress);
    Field("AnimationDataOnRelease", &UIEnhancedButtonConfig::AnimationDataOnRelease);
}
REGISTER(UIEnhancedButton, Button) {
    Field("ContentRT", &UIEnhancedButton::ContentRT);
    Field("Config", &UIEnhancedButton::Config);
    Field("playClickSound", &UIEnhancedButton::playClickSound);
}

void UIEnhancedButton::OnWake() {
    if (ContentRT) originalScale = ContentRT->Object().LocalScale();
    if (ContentRT && Config) pressedScale = 1;  // the curves do it
}

void UIEnhancedButton::OnEnable() {
    Button::OnEnable();
    Rest();
}

void UIEnhancedButton::OnPause(bool) {
    if (isAnimating) Rest();
}

void UIEnhancedButton::Rest() {
    isAnimating = false;
    pressCursor = 0;
    releaseCursor = 1;
    ShowScale(0);
}

void UIEnhancedButton::ShowScale(float part) {
    if (!ContentRT) return;
    float rate = Config ? Config->ResizeRate : 1;
    ContentRT->Object().SetLocalScale(originalScale * Scalar::LerpUnclamped(1, rate, part));
}

void UIEnhancedButton::OnFrame() {
    bool rests = !isAnimating && releaseCursor >= 1;
    if (!Config || !ContentRT || rests) return;
    float part = isAnimating ? AnimationData::Animate(Config->AnimationDataOnPress, pressCursor)
                             : AnimationData::Animate(Config->AnimationDataOnRelease, releaseCursor);
    ShowScale(IsInteractable() ? part : 0);
}

// Pressing

void UIEnhancedButton::OnPointerDown(PointerEvent& event) {
    Button::OnPointerDown(event);
    if (IsInteractable()) AnimateForward();
}
void UIEnhancedButton::OnPointerUp(PointerEvent& event) {
    Button::OnPointerUp(event);
    std::erase(downStateButtons, Ref<UIEnhancedButton>(this));
    AnimateBack();
}
void UIEnhancedButton::OnPointerExit(PointerEvent& event) {
    Button::OnPointerExit(event);
    AnimateBack();
}

void UIEnhancedButton::AnimateForward() {
    downStateButtons.push_back(this);
    isAnimating = true;
    pressCursor = !Config || Config->AnimationDataOnPress.IsInterruptable ? 0 : 1 - releaseCursor;
    releaseCursor = 0;
}

void UIEnhancedButton::AnimateBack() {
    if (!isAnimating || !Config) return;
    isAnimating = false;
    pressCursor = 0;
    releaseCursor = Config->AnimationDataOnRelease.IsInterruptable ? 1 : 0;
    if (releaseCursor >= 1) ShowScale(0);
}

void UIEnhancedButton::ReleaseAll() {
    for (const Ref<UIEnhancedButton>& button : std::exchange(downStateButtons, {}))
        if (button) button->AnimateBack();
}

void UIEnhancedButton::OnPointerClick(PointerEvent& event) {
    if (!CanBeUsed()) return;
    double now = TimeManager::time();
    if (now >= lastClickTime && now - lastClickTime <= deltaBetweenClicks) return;
    lastClickTime = now;
    ReleaseAll();
    if (playClickSound) GameSounds::Play("click");
    Button::OnPointerClick(event);
}
