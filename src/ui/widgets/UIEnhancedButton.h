#pragma once

#include <vector>

#include "core/visual/InputUtils.h"
#include "engine/canvas/Button.h"
#include "engine/math/Curve.h"

/// How buttons give way under a finger: shared by all that name it.
class UIEnhancedButtonConfig final : public Asset {
public:
    float ResizeRate = 1;  // size when fully pressed
    AnimationData AnimationDataOnPress, AnimationDataOnRelease;
};

/// The game's button. It clicks, and takes one tap in a moment: of two buttons that are hit almost together, the first one counts.
class UIEnhancedButton : public Button {
public:
    Ref<RectPlace> ContentRT;            // the part that changes its size
    Ref<UIEnhancedButtonConfig> Config;  // without it nothing moves
    bool playClickSound = true;

    /// For a new game, whose time begins anew: earlier clicks don't count.
    static void ForgetClicks() { lastClickTime = -1; }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerExit(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

    void OnWake() override;
    void OnEnable() override;
    void OnFrame() override;
    void OnPause(bool paused) override;

private:
    void AnimateForward();
    void AnimateBack();
    void Rest();
    void ShowScale(float part);
    static void ReleaseAll();

    static inline std::vector<Ref<UIEnhancedButton>> downStateButtons;
    static inline double lastClickTime = -1;  // game time

    Vector3 originalScale{1, 1, 1};
    bool isAnimating = false;  // pressed
    float pressCursor = 0, releaseCursor = 1;
};
