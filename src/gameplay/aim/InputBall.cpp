#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "engine/device/Screen.h"
#include "engine/picture/Camera.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/aim/ShotCursor.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/state/MatchState.h"
#include "ui/states/AppStateManager.h"

namespace {

constexpr float wideRatio = 1.34f, tallRatio = 2;  // height by width
constexpr float wideWidth = 1024, usualWidth = 750, tallHeight = 1334;
constexpr float instantShotPower = 0.15f;  // softer shots don't wait for the cursor

}  // namespace

REGISTER(InputBall) {
    FIELDS(ShotDelay, ShotThreshold, TouchBallAreaRadius, MaxTouchDistance, Cursor);
}

void InputBall::OnStart() {
    const GeneralConfigHandler& values = *ConfigurationHandlers::Current().GeneralConfigs;
    if (values.GetBoolValue("InputCursorIphoneX", false)) tallScreenFactor = values.GetFloatValue("InputCursorMul", 0.88f);
    if (InputProvider* provider = InputProvider::Instance()) provider->AddReceiver(this);
}

float InputBall::PixelsPerUnit() {
    const Vector2 size = Screen::Size();
    return size.x / (size.y / size.x <= wideRatio ? wideWidth : usualWidth);
}

float InputBall::FullPowerDistance() const {
    const Vector2 size = Screen::Size();
    if (tallScreenFactor > 0 && size.y / size.x >= tallRatio) return size.y * tallScreenFactor * MaxTouchDistance / tallHeight;
    return MaxTouchDistance * PixelsPerUnit();
}

void InputBall::SetInputEnabled(bool enabled) {
    isInputEnabled = enabled;
    if (enabled) return;
    SetDragging(false);
    canShoot = false;
}

void InputBall::SetDragging(bool dragging) {
    IsDragging = dragging;
    if (MatchState* match = MatchState::Instance()) match->IsAiming = dragging;
}

void InputBall::OnInputDown(Vector2 position) {
    GolfPlayer* player = AimedBall::Player();
    if (!player || InputsManager::CanNotUseInput(isInputEnabled)) return;
    const bool isOnBall = Vector2::Distance(AimedBall::OnScreen(*player), position) < TouchRadius();
    if (isOnBall && player->SpeedCheckForStopOnTap()) player->StopMoving(false, false, false);
    if (isOnBall && player->CanShoot()) SetDragging(true);
}

void InputBall::OnInputPressed(Vector2 position) {
    GolfPlayer* player = AimedBall::Player();
    if (!player || !IsDragging || InputsManager::CanNotUseInput(isInputEnabled)) return;
    const float drag = Scalar::Clamp01(Vector2::Distance(AimedBall::OnScreen(*player), position) / FullPowerDistance());
    CurrentShootPower = drag * drag;
    CurrentDirection = DirectionFrom(position, *player);
    canShoot = true;
    if (Cursor) Cursor->UpdateSling(position, drag, CurrentShootPower);
    AppStateManager* state = AppStateManager::Instance();
    if (state && state->CurrentMinor() != "Aiming") state->ChangeMinorState("Aiming");
}

Vector3 InputBall::DirectionFrom(Vector2 finger, const GolfPlayer& player) {
    const Camera* camera = Camera::Main();
    if (!camera) return {};
    const Vector3 ball = AimedBall::Place(player);
    const Plane ground = Plane::Through(ball, Vector3::up);
    const Ray ray = camera->ScreenToRay(finger);
    constexpr float farAway = 1000;  // a finger above the horizon points at what lies below that place
    const auto distance = ground.Hit(ray);
    Vector3 point = ray.At(distance.value_or(farAway));
    point.y = ball.y;
    return (ball - point).Normalized();
}

void InputBall::OnInputUp(Vector2) {
    SetDragging(false);
    const GolfPlayer* player = AimedBall::Player();
    // Its time may be over, or something may have carried the ball off, since the drag began.
    if (!std::exchange(canShoot, false) || !player || !player->CanShoot() || InputsManager::CanNotUseInput(isInputEnabled)) return;
    const float delay = CurrentShootPower < instantShotPower ? 0 : ShotDelay * Scalar::Clamp01(CurrentShootPower);
    if (CurrentShootPower > ShotThreshold) {
        IsShooting = true;
        Start(OnShootDelayed(CurrentShootPower, CurrentDirection.Normalized(), delay));
    } else {
        AppStateManager::ChangeMinor("CanShoot");
    }
    if (Cursor) Cursor->OnShoot(delay);
}

Routine InputBall::OnShootDelayed(float power, Vector3 direction, float delay) {
    while (delay >= 0) {
        delay -= FrameTime::Delta();
        co_await NextFrame();
    }
    IsShooting = false;
    if (GolfPlayer* player = AimedBall::Player()) player->OnShoot(power, direction);
    Shot.Raise(power, direction);
}

void InputBall::GiveUp() {
    SetDragging(false);
    canShoot = false;
    if (Cursor) Cursor->OnShoot(0);
}
