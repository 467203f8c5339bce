#pragma once

#include "config/BotLevel.h"
#include "config/handlers/MonkeyConfigHandler.h"
#include "engine/objects/Asset.h"

/// How a level of bots plays and learns. Designers make one for each level.
class MonkeyBrain final : public Asset {
public:
    BotLevel Type = BotLevel::easy;
    int ClubPower = 1;  // the club's power level, from 1

    // How it looks for a way while it learns
    int RaysCount = 8;
    float RaycastMaxDistance = 10, RaycastMaxHalfAngle = 90;
    bool AddForwardRay = true;
    float MinForce = 0.1f, MaxForce = 1;
    float shotDistanceThreshold = 3, shotDistanceThresholdOnSand = 0.5f;  // a shot that went less far isn't kept
    float SaveWrongShotRate = 0.1f;

    // What a recording may differ by when it is tested
    int MaxAdditiveShots = 3;
    float MaxTotalDistanceError = 0.1f;
    static constexpr float MaxTotalDistanceErrorSand = 2, MaxTotalDistanceErrorIce = 2;

    const MonkeyConfig& Config() const;

    /// The level's own, or the nearest one below it; one with default values while nobody has made any.
    static const MonkeyBrain& GetBrainByDifficulty(BotLevel level);
};
