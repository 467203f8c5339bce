#pragma once

#include "engine/picture/FlatRenderer.h"

class GolfPlayer;

/// Rings the ball while a finger may take it; draws in as the drag begins.
class UIPlayerBallAreaIndicator final : public FlatRenderer {
public:
    Color outline{0, 0, 0, 0.35f};

    /// The ball may be taken. The circle is only drawn once the camera looks down the hole, too.
    static bool IsCircleEnabled();
    /// It grows anew.
    static void ResetCircle();

    void OnWake() override;
    void OnFrame() override;

protected:
    void Build(const Camera& eye) override;
    const char* UsualMaterial() const override { return "picture"; }

private:
    /// The player could shoot if the ball were his to touch now.
    static bool MayAim(const GolfPlayer& player);
    static bool IsHeld(const GolfPlayer& player);
    static bool IsCameraTurning();

    static inline Ref<UIPlayerBallAreaIndicator> Current;
    bool isShown = false;
    float circleScale = 0, pulse = 0;
};
