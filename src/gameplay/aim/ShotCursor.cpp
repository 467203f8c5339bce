#include "gameplay/aim/ShotCursor.h"

#include <algorithm>
#include <array>

#include "engine/device/Screen.h"
#include "engine/math/Easing.h"
#include "engine/math/Random.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/FlatPen.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/state/RoomsAbove.h"

namespace {

constexpr float screenWidth = 750;                         // what the sizes below are meant for
constexpr float straightAngle = 26, turningPower = 0.06f;  // aiming further aside turns the camera
constexpr float shakesFrom = 0.9f;
constexpr float circleRadius = 44, ballRing = 50;
constexpr float arrowWidth = 13, arrowTip = 6, outlineWidth = 4;
constexpr float patternLength = 46;

}  // namespace

REGISTER(ShotCursor, FlatRenderer) {
    FIELDS(bands, outline, MinRandomSize, MaxRandomSize, ShowCursorAnimationTreshold);
}

void ShotCursor::UpdateSling(Vector2 touch, float drag, float power) {
    const GolfPlayer* player = AimedBall::Player();
    const InputsManager* inputs = InputsManager::Instance();
    if (!player || !inputs || !inputs->InputBall) return;
    const Vector2 ball = AimedBall::OnScreen(*player);
    finger = InputsManager::CircleClamp(touch, ball, inputs->InputBall->FullPowerDistance());
    if (drag > shakesFrom) {
        const float most = Scalar::Lerp(MinRandomSize, MaxRandomSize, (drag - shakesFrom) / (1 - shakesFrom));
        finger += Vector2(Random::Shared().Fraction(-most, most), Random::Shared().Fraction(-most, most));
    }
    isShown = true;
    stretch = drag;
    gone = 0;
    bands.Choose(power);
    TurnCamera(finger, ball, power);
}

void ShotCursor::TurnCamera(Vector2 touch, Vector2 ball, float power) {
    const float aside = AimedBall::CalculateAngleRotation(touch, ball);
    if (std::fabs(aside) <= straightAngle || power <= turningPower) return;
    const StageManager* stage = StageManager::Instance();
    if (IMatchCamera* camera = RoomAbove<IMatchCamera>())
        camera->UpdateCameraRotationWhileAiming(stage && stage->IsMirroredHole() ? -aside : aside);
}

void ShotCursor::OnShoot(float animationDelay) {
    InputsManager* inputs = InputsManager::Instance();
    if (!inputs || !inputs->InputBall || !inputs->InputBall->IsInputEnable()) return;
    inputs->SetInputEnabled(false);
    animation.Stop();
    if (IsActiveAndEnabled() && animationDelay > ShowCursorAnimationTreshold)
        animation = Start(ShotAnimation(animationDelay));
    else
        EndShotAnimation();
}

Routine ShotCursor::ShotAnimation(float duration) {
    isReleasing = true;
    for (float left = duration; left >= 0;) {
        left -= FrameTime::Delta();
        gone = Scalar::Clamp01(Easing::EaseInExpo(Scalar::Clamp01((duration - left) / duration), 0, 1, 1));
        co_await NextFrame();
    }
    EndShotAnimation();
}

void ShotCursor::EndShotAnimation() {
    isShown = isReleasing = false;
    bands.Reset();
    if (InputsManager* inputs = InputsManager::Instance()) inputs->SetInputEnabled(true);
}

void ShotCursor::OnDisable() {
    FlatRenderer::OnDisable();
    if (isReleasing) EndShotAnimation();
}

void ShotCursor::OnFrame() {
    const InputsManager* inputs = InputsManager::Instance();
    if (!isReleasing && !(inputs && inputs->InputBall && inputs->InputBall->IsDragging)) isShown = false;
    bands.Advance(FrameTime::Delta());
    flow = Scalar::Repeat(flow + FrameTime::Delta() * (1.2f + 1.8f * stretch), 1);
}

void ShotCursor::Build(const Camera& eye) {
    const GolfPlayer* player = AimedBall::Player();
    if (!isShown || !player || &eye != Camera::Main()) return;
    const float unit = Screen::Size().x / screenWidth;
    FlatPen pen(vertices, indices, FlatPen::BeforeCamera(eye, 1.5f * unit));

    const Vector2 ball = AimedBall::OnScreen(*player), circle = Vector2::Lerp(finger, ball, gone);
    const Color tint = bands.Now();
    const float radius = Scalar::Lerp(circleRadius * (0.75f + 0.35f * stretch), circleRadius * 0.5f, gone) * unit;

    pen.Arc(ball, ballRing * unit, 3.5f * unit, outline);
    pen.Arc(ball, ballRing * unit, 1.8f * unit, Color::white.WithAlpha(0.9f));
    DrawArrow(pen, circle, ball, unit);
    pen.Disc(circle, radius + outlineWidth * unit, outline);
    pen.Disc(circle, radius, Color::white);
    pen.Disc(circle, radius - 6 * unit, tint);
}

void ShotCursor::DrawArrow(FlatPen& pen, Vector2 from, Vector2 to, float unit) const {
    const Vector2 way = to - from, along = way.Normalized(), aside{-along.y, along.x};
    const float length = way.Length() - ballRing * unit;
    if (length <= 0) return;
    const Color tint = bands.Now();
    auto halfWidth = [&](float distance) { return Scalar::Lerp(arrowWidth + 10 * stretch, arrowTip, distance / length) * unit; };
    auto band = [&](float wider, const Color& start, const Color& end) {
        const std::array points{FlatPen::Point{from, halfWidth(0) + wider * unit, start},
                                FlatPen::Point{from + along * length, halfWidth(length) + wider * unit, end}};
        pen.Stroke(points);
    };
    band(outlineWidth, outline, outline);
    band(0, tint, Color::Lerp(tint, Color::white, 0.35f));

    const float step = patternLength * unit;
    for (float at = flow * step; at < length; at += step) {
        const float half = halfWidth(at) * 0.62f;
        const Color white = Color::white.WithAlpha(0.9f * Scalar::Clamp01((length - at) / step));
        const Vector2 tip = from + along * at;
        const std::array chevron{FlatPen::Point{tip - along * half + aside * half, 2.4f * unit, white},
                                 FlatPen::Point{tip, 2.4f * unit, white},
                                 FlatPen::Point{tip - along * half - aside * half, 2.4f * unit, white}};
        pen.Stroke(chevron);
    }
}
