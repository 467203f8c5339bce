#pragma once

#include <string>
#include <utility>
#include <vector>

#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"
#include "engine/math/Color.h"

class LuckyShotConfigHandler final : public ConfigHandler {
public:
    /// One ring of the target; ring 0 is the innermost.
    struct LuckyShotDiscConfig {
        int DiscID = 0;
        float DiscInnerRadius = 0, DiscOuterRadius = 0, AdditionalOuterRadius = 0;
        Color DiscColor;
    };
    /// What a shot can win: in the hole first, then ring by ring.
    struct LuckyShotPrizeConfig {
        int PrizeSetID = 0;
        std::string PrizeTag;                                 // "daily_free" marks the free shot of the day
        std::vector<std::pair<std::string, int>> PrizesList;  // kind and amount
        std::vector<int> IconIDs;
    };

    void OnConfigFileProcessed() override;
    // Null when there is none.
    const LuckyShotDiscConfig* GetGoldenShotDiscConfig(int discID) const { return discs.Find(discID); }
    const LuckyShotPrizeConfig* GetGoldenShotPrizesConfig(int id) const { return prizes.Find(id); }

private:
    RecordTable<int, LuckyShotDiscConfig> discs;
    RecordTable<int, LuckyShotPrizeConfig> prizes;
};
