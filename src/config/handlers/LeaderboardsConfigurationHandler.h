#pragma once

#include <array>
#include <string>
#include <string_view>

#include "config/document/RecordTable.h"
#include "config/handlers/ConfigHandler.h"
#include "config/player/CostData.h"

/// What the places of one step win.
struct LeaderboardPrize {
    int prizeOrder = 0;     // the step, 1 to 4
    std::string prizeType;  // "cash", the id of a box, or anything else for coins
    int prizeValue = 0;
    int bracket = 0;  // the last place of the step

    CostData::CurrencyTypes GetPrizeType() const { return CostData::TypeOf(prizeType); }
    /// The box that is the prize; 0 when it is none.
    int BoxId() const;
    bool IsBox() const { return BoxId() != 0; }
};

struct LeaderboardLeague {
    int ID = 0;
    std::string name;  // also names its prizes
    int bracket = 0;   // the highest player level
};

/// The weekly competition: which league a level plays in, and what its places win.
class LeaderboardsConfigurationHandler final : public ConfigHandler {
public:
    /// Competitions can be marked as the kind with the lower prizes; set at every session start.
    enum class LeaderboardTag { NONE, LOW };
    static inline LeaderboardTag CurrLeaderboardTag = LeaderboardTag::NONE;

    void OnConfigFileProcessed() override;

    // Of a leaderboard: "world", "country", "friends" or a league's name. Steps count from 1.
    const LeaderboardPrize* GetLeaderboardPrize(std::string_view name, int step) const;
    int GetLeaderboardPrizeAmount(std::string_view name, int step) const;
    CostData::CurrencyTypes GetLeaderboardPrizeType(std::string_view name, int step) const;
    /// The first and the last place of the step; 1 when there is no such prize.
    int GetLeaderboardPrizePlacementMin(std::string_view name, int step) const;
    int GetLeaderboardPrizePlacementMax(std::string_view name, int step) const;

    // Of a league. An unknown league has no prize, and 0 for everything else.
    const LeaderboardPrize* GetLeaderboardLeaguePrize(int leagueId, int step) const;
    int GetLeaderboardLeaguePrizeAmount(int leagueId, int step) const;
    CostData::CurrencyTypes GetLeaderboardLeaguePrizeType(int leagueId, int step) const;
    int GetLeaderboardLeaguePrizePlacementMin(int leagueId, int step) const;
    int GetLeaderboardLeaguePrizePlacementMax(int leagueId, int step) const;

    const RecordTable<int, LeaderboardLeague>& Leagues() const { return leaguesById; }
    int GetLeagueLevelRangeMin(int leagueId) const;
    int GetLeagueLevelRangeMax(int leagueId) const;
    /// League 1 for a level above all leagues.
    int GetLeagueIdFromLevel(int level) const;

private:
    struct LeaderboardsConfiguration {
        std::string name;
        std::array<LeaderboardPrize, 4> leaderboardPrizes;
    };
    using Prizes = RecordTable<std::string, LeaderboardsConfiguration>;
    static Prizes ReadPrizes(const std::string& sheet);

    Prizes leaderboards, leaderboardsLow;
    RecordTable<int, LeaderboardLeague> leaguesById;
};
