#pragma once

#include <map>
#include <vector>

#include "config/BotLevel.h"
#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

/// A band of distances from the flag, both ends included.
struct ShootoutRing {
    int Id = 0;
    float Min = 0, Max = 0;
};

struct ShootoutRingWithChance {
    const ShootoutRing* ring = nullptr;
    int Chance = 0;
};

/// Where the shootout shots of bots end.
class ShootoutRingsHandler final : public ConfigHandler {
public:
    void OnConfigFileProcessed() override;

    /// Null for the level `impossible`, which has no list of its own.
    const std::vector<ShootoutRingWithChance>* GetShootoutList(BotLevel level) const;
    /// For a random number from 0 to 99; null when the chances of the level don't reach that far.
    const ShootoutRing* GetShootoutRing(BotLevel level, int random) const;

private:
    RecordTable<int, ShootoutRing> ringsConfigs;
    std::map<BotLevel, std::vector<ShootoutRingWithChance>> ringsConfigsByLevel;
};
