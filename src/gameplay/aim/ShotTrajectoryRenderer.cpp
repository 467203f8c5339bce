#include "gameplay/aim/ShotTrajectoryRenderer.h"

#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/FlatPen.h"
#include "gameplay/ball/ClubStatHandler.h"

REGISTER(ShotTrajectoryRenderer, FlatRenderer) {
    FIELDS(liesOnGround, spacing, dotRadius, outlineWidth, speed, outline);
}

void ShotTrajectoryRenderer::OnFrame() {
    flow = Scalar::Repeat(flow + speed * FrameTime::Delta(), spacing);
}

void ShotTrajectoryRenderer::Build(const Camera& eye) {
    const Vector3 eyeRight = eye.Object().Right(), eyeUp = eye.Object().Up(), from = eye.Object().Position();
    constexpr float clearOfBall = 0.3f, rimDistance = 5;
    float done = 0, next = clearOfBall + flow;  // along the whole line
    for (size_t i = 1; i < points.size(); ++i) {
        const Vector3 way = points[i] - points[i - 1], along = way.Normalized();
        const float length = way.Length();
        const Vector3 aside = Vector3::Cross(Vector3::up, along).Normalized();
        for (; next < done + length; next += spacing) {
            const float opacity = Scalar::Lerp(startAlpha, endAlpha, next / fadeLength) * Scalar::Clamp01((next - clearOfBall) / spacing);
            if (opacity <= 0.01f) continue;
            const Vector3 place = points[i - 1] + along * (next - done);
            const FlatPen::Paper paper =
                liesOnGround ? FlatPen::Paper{place, aside, along, 0.015f} : FlatPen::Paper{place, eyeRight, eyeUp, 0.015f};
            FlatPen pen(vertices, indices, paper);
            // Far away the dark rim would outweigh the colour.
            const float rim = std::min(1.0f, rimDistance / Vector3::Distance(place, from));
            pen.Disc({}, dotRadius + outlineWidth * rim, outline.WithAlpha(outline.a * opacity * rim));
            pen.Disc({}, dotRadius, color.WithAlpha(opacity));
        }
        done += length;
    }
}

Color ControlSwing::Advance(const ClubStatControlConfig& control, float power, float seconds) {
    if (power < control.PowerThreshold) {
        currentSign = 0;
        return Color::white;
    }
    static constexpr Color calm{0.8f, 1, 0.6f, 1}, wild{1, 0.27f, 0.2f, 1};  // both stand out from grass
    const float speed = Scalar::Lerp(control.MinSpeed, control.MaxSpeed, Scalar::InverseLerp(control.PowerThreshold, 1, power));
    currentSign = Scalar::MoveTowards(currentSign, targetSign, speed * seconds);
    if (currentSign == targetSign) targetSign = -targetSign;
    return Color::Lerp(calm, wild, std::fabs(currentSign));
}
