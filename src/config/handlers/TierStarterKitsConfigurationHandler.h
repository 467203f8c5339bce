#pragma once

#include <string>
#include <vector>

#include "config/document/ConfigurationABTestValue.h"
#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

/// An offer for a tier: free tickets and clubs, for a short time. Its id is also the product that buyers own.
struct TierStarterKitsData {
    int ID = 0;
    std::string Package;
    int LevelMax = 0;
    int Duration = 0;  // seconds
    ConfigurationABTestValue TriggerMatches;
    int FreeTicketsAmount = 0, ClubsAmount = 0;
    bool WithoutTimer = false, ShowPopupHeaderGold = false;

    /// Matches on the tier before each time the offer is made; negative for never.
    std::vector<int> GetTriggerMatches() const;
};

class TierStarterKitsConfigurationHandler final : public ConfigHandler {
public:
    RecordTable<int, TierStarterKitsData> StarterKitsByID;

    void OnConfigFileProcessed() override;
    bool IsStarterKitDefined(int starterKitId) const { return StarterKitsByID.Has(starterKitId); }
    /// Null, and a log line, when there is none.
    const TierStarterKitsData* GetStarterKitsData(int starterKitId) const;
};
