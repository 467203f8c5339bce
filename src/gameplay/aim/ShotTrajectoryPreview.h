#pragma once

#include "gameplay/aim/GuidelinePath.h"
#include "gameplay/aim/ShotTrajectoryRenderer.h"

class GolfPlayer;
class LineRenderer;

/// One plain line ahead of the ball that ends at the first wall, in place of the dots: for designers who want to compare.
/// Beyond the strength that the club controls it grows wider towards its end, and its colour swings.
class ShotTrajectoryPreview final : public Component {
public:
    Ref<LineRenderer> line;
    float trajectoryMaxLength = 1;  // times the club's curve
    Vector2 tiling{6, 1};           // of the texture along the line, which runs with the shot
    GuidelinePath::Rules rules;
    bool isControlStatEnabled = false;  // the width tells, too

    void SetControlStat(bool enabled) { isControlStatEnabled = enabled; }

    void OnStart() override;
    void OnFrame() override;

private:
    void Show(const GolfPlayer& player, const Vector3& direction, float power);
    void Animate();

    ControlSwing swing;
};
