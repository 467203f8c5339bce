#include "ui/widgets/UIEnhancedButton.h"

#include "core/time/TimeManager.h"
#include "ui/GameSounds.h"

namespace {
constexpr double deltaBetweenClicks = 0.2;  // seconds
}

REGISTER(UIEnhancedButtonConfig) {
    FIELDS(ResizeRate, AnimationDataOnPress, AnimationDataOnRelease);
}
REGISTER(UIEnhancedButton, Button) {
    FIELDS(ContentRT, Config, playClickSound);
}

void UIEnhancedButton::OnWake() {
    if (Config)
        pressedScale = Config->ResizeRate;
    else
        Config = Assets::Find<UIEnhancedButtonConfig>("button");
    if (!ContentRT) return;
    originalScale = ContentRT->Object().LocalScale();
    contentScale = std::exchange(pressedScale, 1.0f);
}

void UIEnhancedButton::OnEnable() {
    Button::OnEnable();
    isAnimating = false;
    cursor = 1;
    ShowDepth(0);
}

float UIEnhancedButton::MoveDepth(float goal, float seconds) {
    if (!Config) return Button::MoveDepth(goal, seconds);
    const bool isPressed = goal == 1;
    const AnimationData& curve = isPressed ? Config->AnimationDataOnPress : Config->AnimationDataOnRelease;
    if (std::exchange(isAnimating, isPressed) != isPressed) {
        if (isPressed)
            cursor = curve.IsInterruptable ? 0 : 1 - cursor;
        else
            cursor = curve.IsInterruptable ? 1 : 0;
    }
    const float onCurve = AnimationData::Animate(curve, cursor, seconds), depth = cursor < 1 ? onCurve : goal;
    ShowDepth(depth);
    return depth;
}

void UIEnhancedButton::ShowDepth(float depth) {
    if (ContentRT) ContentRT->Object().SetLocalScale(originalScale * Scalar::LerpUnclamped(1, contentScale, depth));
}

void UIEnhancedButton::OnPointerDown(PointerEvent& event) {
    Button::OnPointerDown(event);
    if (CanBeUsed()) downStateButtons.push_back(this);
}

void UIEnhancedButton::OnPointerClick(PointerEvent& event) {
    if (!CanBeUsed()) return;
    double now = TimeManager::time();
    if (now >= lastClickTime && now - lastClickTime <= deltaBetweenClicks) return;
    lastClickTime = now;
    for (const Ref<UIEnhancedButton>& button : std::exchange(downStateButtons, {}))
        if (button) button->LetGo();
    if (playClickSound) GameSounds::Play("click");
    Button::OnPointerClick(event);
}
