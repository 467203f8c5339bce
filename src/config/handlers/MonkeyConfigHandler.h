#pragma once

#include <map>
#include <vector>

#include "config/BotLevel.h"
#include "config/handlers/ConfigHandler.h"

/// How likely a bot needs so many shots more or less than par.
struct BotCalibration {
    int DistanceFromPar = 0;
    float Rate = 0;
};

/// How a level of bots plays. Times are in seconds.
struct MonkeyConfig {
    float MinReactionTimeForFirstShotInRush = 0, MaxReactionTimeForFirstShotInRush = 0;
    float MinReactionTimeForFirstShotInClassic = 0, MaxReactionTimeForFirstShotInClassic = 0;
    float ReactionTimeMultiplierSuddenDeath = 0;
    float WaitingTimeLoadScene = 0;
    float MinReactionTimeInClassic = 0, MaxReactionTimeInClassic = 0;
    float MinReactionTimeInRush = 0, MaxReactionTimeInRush = 0;
    float MaxTimeForNextStep = 0;
    /// The least likely first, for drawing one by its chance.
    std::vector<BotCalibration> CalibrationsClassic, CalibrationsRush;
    /// The best and the worst result that can come out; -100 when none can.
    int Par_Minus = 0, Par_Adder = 0, Par_MinusClassic = 0, Par_AdderClassic = 0;
};

class MonkeyConfigHandler final : public ConfigHandler {
public:
    void OnConfigFileProcessed() override;
    /// A level without a row plays like the nearest one below it, or the first there is.
    const MonkeyConfig& GetNew(BotLevel botLevel) const;

private:
    std::map<BotLevel, MonkeyConfig> botNewConfigsByBotLevel;
};
