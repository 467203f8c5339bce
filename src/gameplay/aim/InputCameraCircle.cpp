#include "config/ConfigurationHandlers.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "core/visual/InputUtils.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/state/MatchState.h"
#include "gameplay/state/RoomsAbove.h"
#include "net/GameStatus.h"

REGISTER(InputCameraCircle) {}

void InputCameraCircle::OnStart() {
    const GeneralConfigHandler& values = *ConfigurationHandlers::Current().GeneralConfigs;
    ballZone = values.GetFloatValue("MinDistFromBallToAvoidCameraRotation", 0);
    ballZoneSpeed = values.GetFloatValue("inputCameraCircleSpeedThreshold", 0);
    if (InputProvider* provider = InputProvider::Instance()) provider->AddReceiver(this);
}

bool InputCameraCircle::IsInputEnable() const {
    const MatchState* match = MatchState::Instance();
    return isInputEnabled && !(match && match->IsStartCameraAnimationActive);
}

bool InputCameraCircle::IsAimingInstead() const {
    const InputsManager* inputs = InputsManager::Instance();
    return inputs && inputs->InputBall && inputs->InputBall->IsDragging;
}

bool InputCameraCircle::IsOnBall(const GolfPlayer& player, Vector2 touch) {
    const InputsManager* inputs = InputsManager::Instance();
    return inputs && inputs->InputBall && Vector2::Distance(AimedBall::OnScreen(player), touch) < inputs->InputBall->TouchRadius();
}

void InputCameraCircle::ResetInputValues() {
    lastTouchAngle = 0;
    IsDragging = false;
}

void InputCameraCircle::OnFrame() {
    if (!IsInputEnable()) return ResetInputValues();
    const GolfPlayer* player = AimedBall::Player();
    if (player && !player->IsMoving()) center = AimedBall::OnScreen(*player);
}

void InputCameraCircle::OnInputDown(Vector2 position) {
    const GolfPlayer* player = AimedBall::Player();
    if (!player || InputsManager::CanNotUseInput(IsInputEnable())) return;
    const bool isInRush = GameStatus::Is(GameStateTypes::PlayingRush);
    const bool isSlow = player->BallRigidbody().Velocity().SquaredLength() <= ballZoneSpeed * ballZoneSpeed;
    if (isInRush && isSlow && Vector2::Distance(center, position) * InputUtils::Oodpi() <= ballZone) return;
    if (IsDragging || IsAimingInstead() || IsOnBall(*player, position)) return;
    lastTouchAngle = AimedBall::CalculateAngleRotation(position, center);
    lastTouchPosition = position;
    IsDragging = true;
}

void InputCameraCircle::OnInputPressed(Vector2 position) {
    if (InputsManager::CanNotUseInput(IsInputEnable())) return;
    if (IsAimingInstead()) {
        IsDragging = false;
        return;
    }
    const Vector2 way = position - lastTouchPosition;
    lastTouchPosition = position;
    const float seconds = FrameTime::Delta();
    if (!IsDragging || seconds <= 0) return;

    constexpr float flickeringAngle = 0.2f;                                  // degrees for each inch a second: less is a trembling finger
    const float speed = way.Length() * InputUtils::Oodpi() * 100 / seconds;  // hundredths of an inch a second
    const float angle = AimedBall::CalculateAngleRotation(position, center);
    const float turned = Scalar::DeltaAngle(angle, lastTouchAngle);
    lastTouchAngle = angle;
    if (std::fabs(turned) <= flickeringAngle * speed / 100) return;
    if (IMatchCamera* camera = RoomAbove<IMatchCamera>()) camera->UpdateCameraRotationAngle(Scalar::Sign(turned), speed);
}

void InputCameraCircle::OnInputUp(Vector2) {
    ResetInputValues();
}
