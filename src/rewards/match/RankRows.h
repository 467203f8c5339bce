#pragma once

#include <string>
#include <vector>

#include "gameplay/match/MatchResults.h"

struct ShootoutInfo;

/// A line of the ranking after a match, as it's shown.
struct RankRow {
    const PlayerInRankData* rank = nullptr;  // none for a player who left
    std::uint32_t playerId = 0;
    std::string userId, name;
    int place = 0;
    std::string time;   // "62.0s"; never the same in two rows that follow each other
    int stopwatch = 0;  // place among those with the same score, whose times decided; 0 for none
    bool hasLeft = false;
};

/// The rows from the winner down, and those who left below them. The times of ranks that would read the same are moved apart.
std::vector<RankRow> MakeRankRows(std::vector<PlayerInRankData>& ranks, const std::vector<PlayerLeftInfo>& left, size_t most,
                                  const ShootoutInfo* shootout);
