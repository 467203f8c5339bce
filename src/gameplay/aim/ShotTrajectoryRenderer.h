#pragma once

#include <vector>

#include "engine/picture/FlatRenderer.h"

/// A row of dots that runs along a line of points and fades.
class ShotTrajectoryRenderer final : public FlatRenderer {
public:
    std::vector<Vector3> points;
    Color color;
    float startAlpha = 1, endAlpha = 0, fadeLength = 10;  // units from the start until the end's opacity

    bool liesOnGround = true;  // otherwise the dots face the camera
    float spacing = 0.5f, dotRadius = 0.07f, outlineWidth = 0.03f;
    float speed = 1;  // units a second
    Color outline{0, 0, 0, 0.4f};

    void OnFrame() override;

protected:
    void Build(const Camera& eye) override;
    const char* UsualMaterial() const override { return "picture"; }

private:
    float flow = 0;
};

/// The colour of a line beyond the strength that a club controls: it swings between two, the faster the stronger the shot.
class ControlSwing {
public:
    Color Advance(const struct ClubStatControlConfig& control, float power, float seconds);

private:
    float currentSign = 0, targetSign = 1;
};
