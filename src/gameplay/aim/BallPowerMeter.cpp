#include "gameplay/aim/BallPowerMeter.h"

#include "engine/canvas/RectPlace.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/ClubStatHandler.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/StageManager.h"
#include "net/GameStatus.h"

REGISTER(UIBallPowerMeter) {
    FIELDS(tfCurrentValue, tfLastValue, bands);
}
REGISTER(BallPowerMeter) {
    FIELDS(ui);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// What is shown

void UIBallPowerMeter::SetValue(float normalizedValue) {
    if (!std::isfinite(normalizedValue) || normalizedValue < 0) return;
    tmpLastValue = static_cast<int>(std::ceil(normalizedValue * 100));
    if (tfCurrentValue) tfCurrentValue->SetText((tmpLastValue > 0 ? std::to_string(tmpLastValue) : "") + "%");
    if (tfLastValue) tfLastValue->SetText(lastShotValue >= 1 ? "(" + std::to_string(lastShotValue) + "%)" : "");
    bands.Choose(normalizedValue);
}

void UIBallPowerMeter::HideValue() {
    if (tfCurrentValue) tfCurrentValue->SetText("");
    if (tfLastValue) tfLastValue->SetText("");
}

void UIBallPowerMeter::ResetValue() {
    HideValue();
    lastShotValue = 0;
}

void UIBallPowerMeter::Shot() {
    HideValue();
    lastShotValue = tmpLastValue;
}

void UIBallPowerMeter::OnFrame() {
    bands.Advance(FrameTime::Delta());
    if (tfCurrentValue) tfCurrentValue->SetColor(bands.Now());
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// What is measured

float BallPowerMeter::Speed(const ClubStatPowerConfig& club, float power, float multiplier) {
    return (power + club.Amplitude * club.AnimationCurve.At(power)) * multiplier;
}

void BallPowerMeter::OnEnable() {
    const InputsManager* inputs = InputsManager::Instance();
    GolfPlayer* player = AimedBall::Player();
    const bool isLuckyShot = GameStatus::Is(GameStateTypes::PlayingLuckyShot);
    isEnable = Settings::Player().GetInt("PowerMeter") == 1 && !isLuckyShot && inputs && inputs->InputBall && player && ui;
    if (!isEnable) return;
    constexpr int bestClub = 4;
    const ClubStatPowerConfig* best = player->PlayerClubStatHandler().GetPowerConfigByIndex(bestClub);
    maxVelocity =
        Speed(best ? *best : player->PlayerClubStatHandler().PowerConfig, 1 - inputs->InputBall->ShotThreshold, player->PowMultiplier);
    ui->ResetValue();
    player->Shot.WhileActive(this, &BallPowerMeter::OnShot);
    if (StageManager* stage = StageManager::Instance()) stage->CurrentHoleAssigned.WhileActive(this, &BallPowerMeter::NewMatchStarted);
}

void BallPowerMeter::OnShot() {
    ui->Shot();
}

void BallPowerMeter::NewMatchStarted(bool success) {
    if (success) ui->ResetValue();
}

void BallPowerMeter::OnLateFrame() {
    const InputsManager* inputs = InputsManager::Instance();
    const GolfPlayer* player = AimedBall::Player();
    if (!isEnable || !inputs || !player || !ui) return;
    const InputBall& aim = *inputs->InputBall;
    if (aim.CurrentShootPower < aim.ShotThreshold || (!aim.IsDragging && !aim.IsShooting)) return ui->HideValue();
    RectPlace& place = RectPlace::Of(Object());
    if (const RectPlace* around = place.ParentPlace()) {
        const Vector2 ball = around->FromScreen(AimedBall::OnScreen(*player));
        Object().SetLocalPosition({ball.x, ball.y, 0});
    }
    const float value =
        Speed(player->PlayerClubStatHandler().PowerConfig, aim.CurrentShootPower - aim.ShotThreshold, player->PowMultiplier);
    if (aim.IsDragging && maxVelocity > 0) ui->SetValue(value / maxVelocity);
}
