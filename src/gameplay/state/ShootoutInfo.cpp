#include "gameplay/state/ShootoutInfo.h"

#include <algorithm>

bool ShootoutInfo::IsPlayerInShootout(std::uint32_t id) const {
    return std::ranges::any_of(rankInfo, [id](const ShootoutRankInfo& row) { return row.PlayerId == id; });
}

bool ShootoutInfo::HasPlayerQuitted(std::uint32_t id) const {
    return std::ranges::find(playerQuitted, id) != playerQuitted.end();
}

void ShootoutInfo::UpdateRank(std::uint32_t id, double flagDistance) {
    for (ShootoutRankInfo& row : rankInfo)
        if (row.PlayerId == id) row.flagDistance = flagDistance;
    std::ranges::stable_sort(rankInfo, {}, &ShootoutRankInfo::flagDistance);
}
