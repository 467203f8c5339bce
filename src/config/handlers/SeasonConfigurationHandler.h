#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"

/// One rank of a season: its two prizes, each a product and how many of it. Product 0 is no prize.
struct SeasonProgressionConfigData {
    std::string rankTable;
    int rank = 0;
    int points = 0;  // all points of the season that complete the rank
    int freePrizeId = 0, freePrizeAmount = 0;
    int premiumPrizeId = 0, premiumPrizeAmount = 0;
    std::string freeExclusiveTag, premiumExclusiveTag;  // text keys of their labels, empty for none
    bool freePrizeInteresting = false, premiumPrizeInteresting = false;
    bool isMaxRank = false;
    int SkipCost = 0;  // gems
};

struct SeasonConfigData {
    std::string ID;
    std::string RankId;                                  // seasons with the same one share their ranks
    std::string TitleTag, DescriptionTag, CompletedTag;  // text keys
    std::string Package;                                 // content pack of its look
    /// Ranks after which players without the pass are offered it, and the texts for that.
    std::vector<int> IncentivePassTriggers;
    std::vector<std::string> IncentivePassTags;
    int UserLevelToUnlockFeature = 0;
    int TimerBadgeTimeBeforeEnd = 0, TimerBadgeInterval = 0;      // seconds
    std::vector<const SeasonProgressionConfigData*> progression;  // by rank, from 0
};

class SeasonConfigurationHandler final : public ConfigHandler {
public:
    void OnConfigFileProcessed() override;
    /// Null for an unknown season.
    const SeasonConfigData* GetSeasonData(std::string_view seasonId) const { return seasons.Find(seasonId); }
    const RecordTable<std::string, SeasonConfigData>& GetSeasonsData() const { return seasons; }
    std::vector<const SeasonConfigData*> GetSeasonDataByRankId(std::string_view rankId) const;

private:
    RecordTable<std::string, SeasonConfigData> seasons;
    std::vector<SeasonProgressionConfigData> ranks;
};
