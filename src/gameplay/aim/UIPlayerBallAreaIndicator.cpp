#include "gameplay/aim/UIPlayerBallAreaIndicator.h"

#include "engine/device/Screen.h"
#include "engine/picture/Camera.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/FlatPen.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/BallCollision.h"
#include "gameplay/ball/BallRespawn.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/state/MatchState.h"
#include "gameplay/state/RoomsAbove.h"
#include "net/GolfNetworkManager.h"

REGISTER(UIPlayerBallAreaIndicator, FlatRenderer) {
    FIELDS(outline);
}

void UIPlayerBallAreaIndicator::OnWake() {
    Current = this;
}

bool UIPlayerBallAreaIndicator::IsCircleEnabled() {
    return Current && Current->IsActiveAndEnabled() && Current->isShown;
}

void UIPlayerBallAreaIndicator::ResetCircle() {
    if (Current) Current->circleScale = 0;
}

bool UIPlayerBallAreaIndicator::MayAim(const GolfPlayer& player) {
    const InputsManager* inputs = InputsManager::Instance();
    const MatchState* match = MatchState::Instance();
    const GolfNetworkManager* link = GolfNetworkManager::Instance();
    const bool isLinked = !link || link->IsReconnectEnabled() || link->ConnectionState() == ConnectionEvaluatorState::Connected;
    const bool isPaused = match && (match->IsInPauseMenu || match->IsInCountDown);
    return inputs && inputs->IsInputEnable() && inputs->InputBall && inputs->InputBall->IsInputEnable() && isLinked && !isPaused &&
           !player.IsMoving() && !player.IsInMovingArea() && !(player.IsInShootoutHole() && player.ShotsCount() > 0);
}

bool UIPlayerBallAreaIndicator::IsHeld(const GolfPlayer& player) {
    const MatchState* match = MatchState::Instance();
    return player.IsInHole || player.RecentlyShot() || InputsManager::Instance()->InputBall->IsShooting || player.IsMagnetized() ||
           player.IsInForceTrigger() || !player.Ground().IsOnGround || player.Respawn().IsRespawning() ||
           (match && match->SuddenDeathTimerEnded);
}

bool UIPlayerBallAreaIndicator::IsCameraTurning() {
    const IMatchCamera* camera = RoomAbove<IMatchCamera>();
    return camera && camera->IsTurning();
}

void UIPlayerBallAreaIndicator::OnFrame() {
    const GolfPlayer* player = AimedBall::Player();
    if (!player || !MayAim(*player) || InputsManager::CanNotUseInput(true)) {
        isShown = false;
        circleScale = 0;
        return;
    }
    constexpr float smallest = 0.3f, growth = 8;
    const InputBall& aim = *InputsManager::Instance()->InputBall;
    const float drawn = aim.IsDragging ? Scalar::InverseLerp(0, aim.ShotThreshold, aim.CurrentShootPower) : 0;
    circleScale = aim.IsDragging ? Scalar::Lerp(1, smallest, drawn * drawn) : Scalar::Lerp(circleScale, 1, growth * FrameTime::Delta());
    if (IsCameraTurning() && !aim.IsDragging) circleScale = 0;
    isShown = drawn < 1 && !IsHeld(*player);
    pulse = Scalar::Repeat(pulse + FrameTime::Delta() / 1.6f, 1);
}

void UIPlayerBallAreaIndicator::Build(const Camera& eye) {
    const GolfPlayer* player = AimedBall::Player();
    if (!isShown || !player || &eye != Camera::Main() || IsCameraTurning()) return;
    const float unit = Screen::Size().x / 750, radius = InputsManager::Instance()->InputBall->TouchRadius() * 0.8f * circleScale;
    const Vector2 ball = AimedBall::OnScreen(*player);
    FlatPen pen(vertices, indices, FlatPen::BeforeCamera(eye, 1.5f * unit));
    pen.Arc(ball, radius, 4.5f * unit, outline);
    pen.Arc(ball, radius, 2.5f * unit, Color::white);
    // A second ring runs outwards and fades: touch me.
    pen.Arc(ball, radius * (1 + 0.3f * pulse), 2 * unit, Color::white.WithAlpha(0.7f * (1 - pulse)));
}
