#pragma once

#include "engine/canvas/Text.h"
#include "gameplay/aim/ColorBands.h"

class InputBall;

/// Shows the strength of the shot that is being aimed, and that of the last one, in percent of what the best club can do.
class UIBallPowerMeter final : public Component {
public:
    Ref<Text> tfCurrentValue, tfLastValue;
    ColorBands bands;

    void SetValue(float normalizedValue);
    void HideValue();
    void ResetValue();
    /// What was shown becomes the last shot.
    void Shot();

    void OnFrame() override;

private:
    int tmpLastValue = 0, lastShotValue = 0;
};

/// Works out that strength beside the ball, for players who have switched it on: "PowerMeter" in the settings.
class BallPowerMeter final : public Component {
public:
    Ref<UIBallPowerMeter> ui;

    void OnEnable() override;
    void OnLateFrame() override;

private:
    void OnShot();
    void NewMatchStarted(bool success);
    /// Units a second.
    static float Speed(const struct ClubStatPowerConfig& club, float power, float multiplier);

    bool isEnable = false;
    float maxVelocity = 0;
};
