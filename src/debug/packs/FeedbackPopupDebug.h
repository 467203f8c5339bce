#pragma once

#include "engine/canvas/Canvas.h"

/// A hint that slides out above its place, stays for a moment, and slides back. Switched on again it begins anew.
class FeedbackPopupDebug final : public Component {
public:
    float ShowAnimDuration = 0.3f, VisibleDuration = 3, HideAnimDuration = 0.5f;  // seconds

    void OnWake() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    void FitToChildren();
    void Show(float part);  // 0 at its base, 1 out

    Vector2 basePosition, visiblePosition;
    double enabledTime = 0;
    bool isFirstUpdate = false;
};

/// Stands for a moment, then slides to its hidden place and fades.
class HideAfterDebug final : public Component {
public:
    float HideAfterTime = 3.7f, HideAnimDuration = 0.3f;  // seconds
    Vector2 HiddenPosition;

    void OnWake() override;
    void OnEnable() override;
    void OnFrame() override;

private:
    Vector2 basePosition;
    double enabledTime = 0;
};
