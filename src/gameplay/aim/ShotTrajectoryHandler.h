#pragma once

#include "engine/objects/Component.h"
#include "gameplay/aim/GuidelinePath.h"
#include "gameplay/aim/ShotTrajectoryRenderer.h"
#include "gameplay/ball/GolfPlayer.h"

/// Marks where a shot out of the sand will come down.
class GuidelinePole final : public FlatRenderer {
public:
    Color color{1, 0.95f, 0.6f, 1};
    float poleColorLerpSpeed = 9;

    Vector3 place;
    bool isWanted = false;

    void OnLateFrame() override;

protected:
    void Build(const Camera& eye) override;
    const char* UsualMaterial() const override { return "picture"; }

private:
    float alpha = 0;
};

/// Shows where the shot that is being aimed will go: rolling, or out of the sand through the air.
class ShotTrajectoryHandler final : public Component {
public:
    Ref<ShotTrajectoryRenderer> line;  // on grass
    Ref<ShotTrajectoryRenderer> arc;   // out of sand
    Ref<GuidelinePole> pole;
    float baseLength = 1;  // times the club's curve
    int arcPoints = 20;
    Vector3 startOffset;  // of the line from the ball
    GuidelinePath::Rules rules;

    void OnStart() override;
    void OnLateFrame() override;

private:
    void OnTrajectoryChanged(GolfPlayer::ShotTrajectoryType type) { trajectory = type; }
    void ShowLine(const GolfPlayer& player, const Vector3& direction, float power, const Color& color);
    void ShowArc(const GolfPlayer& player, const Vector3& direction, float power, const Color& color);
    /// The part of the line that players see in this tier.
    static float TierFactor(const GolfPlayer& player);
    /// What is solid stands higher than its picture.
    static Vector3 LevelOffset(const GolfPlayer& player);

    GolfPlayer::ShotTrajectoryType trajectory = GolfPlayer::ShotTrajectoryType::Simple;
    ControlSwing swing;
};
