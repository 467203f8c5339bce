#pragma once

#include <vector>

#include "engine/math/Curve.h"
#include "engine/objects/Asset.h"
#include "engine/objects/Component.h"

// What a club's stat levels mean for a shot. Each table has one record a level.

struct ClubStatAccuracyConfig {
    float Value = 0, Malus = 0;
};
struct ClubStatParabolicAccuracyConfig {
    float ParabolicCurveMultiplier = 0;
};
struct ClubStatPowerConfig {
    float Amplitude = 1;
    Curve AnimationCurve;  // over the shot's power
};
struct ClubStatParabolicPowerConfig {
    Curve AnimationCurve;
};
struct ClubStatGuideLineConfig {
    float AlphaColorMultiplier = 1;
    ::Curve Curve;
};
struct ClubStatParabolicGuideLineConfig {
    float ParabolicCurveMultiplier = 0, MinPowThresholdEndPoint = 0, MaxPowThresholdEndPoint = 0;
};
struct ClubStatControlConfig {
    float PowerThreshold = 0.79f, MinSpeed = 4, MaxSpeed = 8;
};
struct NewClubStatControlConfig {
    float PowerThreshold = 0.79f, MinColorSpeed = 2, MaxColorSpeed = 4, MinLineWidth = 0.1f, MaxLineWidth = 0.3f;
};

/// All tables in one asset, "ClubStats".
class ClubStatTables final : public Asset {
public:
    std::vector<ClubStatAccuracyConfig> accuracyConfigList;
    std::vector<ClubStatParabolicAccuracyConfig> parabolicAccuracyConfigList;
    std::vector<ClubStatPowerConfig> powerConfigList;
    std::vector<ClubStatParabolicPowerConfig> parabolicPowerConfigList;
    std::vector<ClubStatGuideLineConfig> guideLineConfigList, guideLineConfigListNEW;
    std::vector<ClubStatParabolicGuideLineConfig> parabolicGuideLineConfigList;
    std::vector<ClubStatControlConfig> controlConfigList;
    std::vector<NewClubStatControlConfig> newControlConfigList;
};

enum class ClubStatType { Accuracy, Power, Guideline, Control };

/// The club in a participant's hand.
class ClubStatHandler final : public Component {
public:
    /// Takes the record of a stat level, counted from 0; nothing changes for one that isn't in the table.
    void SetClubConfig(ClubStatType stat, int index);

    /// Of a power level from 0; null beyond the table.
    const ClubStatPowerConfig* GetPowerConfigByIndex(int index) const;

    int CurrentClubStatsPower = 0;
    int GuidelineIndex = 0;  // the level of GuideLineConfig, from 0
    ClubStatAccuracyConfig AccuracyConfig;
    ClubStatParabolicAccuracyConfig ParabolicAccuracyConfig;
    ClubStatPowerConfig PowerConfig;
    ClubStatParabolicPowerConfig ParabolicPowerConfig;
    ClubStatGuideLineConfig GuideLineConfig;
    ClubStatParabolicGuideLineConfig ParabolicGuideLineConfig;
    ClubStatControlConfig ControlConfig;
    NewClubStatControlConfig NewControlConfig;

    void OnWake() override;

private:
    bool useNewGuidelineSimple = false;
};
