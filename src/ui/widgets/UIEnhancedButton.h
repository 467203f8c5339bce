#pragma once

#include <vector>

#include "core/visual/InputUtils.h"
#include "engine/canvas/Button.h"
#include "engine/math/Curve.h"

/// How buttons give way under a finger and spring back.
class UIEnhancedButtonConfig final : public Asset {
public:
    float ResizeRate = 1;  // size when fully pressed
    AnimationData AnimationDataOnPress, AnimationDataOnRelease;
};

/// The game's button. It clicks, and takes one tap in a moment: of two buttons that are hit almost together, the first one counts.
class UIEnhancedButton : public Button {
public:
    Ref<RectPlace> ContentRT;            // the part that changes its size; the whole button without one
    Ref<UIEnhancedButtonConfig> Config;  // without it the button moves as all of the game do, to its pressedScale
    bool playClickSound = true;

    /// For a new game, whose time begins anew: earlier clicks don't count.
    static void ForgetClicks() { lastClickTime = -1; }

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerClick(PointerEvent& event) override;

    void OnWake() override;
    void OnEnable() override;
    void OnPause(bool) override { LetGo(); }

protected:
    float MoveDepth(float goal, float seconds) override;

private:
    void ShowDepth(float depth);

    static inline std::vector<Ref<UIEnhancedButton>> downStateButtons;
    static inline double lastClickTime = -1;  // game time

    Vector3 originalScale{1, 1, 1};  // of the content
    float contentScale = 1;          // times this when held
    bool isAnimating = false;        // pressed
    float cursor = 1;                // on the curve of its last movement
};
