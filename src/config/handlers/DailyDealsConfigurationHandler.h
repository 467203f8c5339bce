#pragma once

#include <string>
#include <vector>

#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

/// The texts and the former prices of an offer that the server makes.
struct DailyDealConfigDataData {
    std::string ID, TitleId, TextId;
    std::vector<int> OldCost;
};

class DailyDealsConfigurationHandler final : public ConfigHandler {
public:
    RecordTable<std::string, DailyDealConfigDataData> extraProductsDictionary;

    void OnConfigFileProcessed() override;
};
