#include "rewards/match/RankRows.h"

#include <algorithm>

#include "core/text/UIUtils.h"
#include "gameplay/state/ShootoutInfo.h"

namespace {

std::string TimeText(int milliseconds) {
    return UIUtils::SecondsToTimeStringOnlySeconds(milliseconds, 1);
}

int Tenths(int milliseconds) {
    return (milliseconds + 50) / 100;
}

/// Times that are shown must differ, since the places do.
void MoveApart(std::vector<PlayerInRankData>& ranks) {
    constexpr int step = 100;  // milliseconds: one in the last digit
    int before = 0, beforeMoved = 0;
    for (PlayerInRankData& rank : ranks) {
        const bool isSlower = before > 0 && rank.time >= before;  // other rows are in another order, such as by score
        before = rank.time;
        if (isSlower && Tenths(rank.time) <= Tenths(beforeMoved)) rank.time = std::max(rank.time, beforeMoved + step);
        beforeMoved = rank.time;
    }
}

/// Who played the shootout has a place of its own; ties with those who stayed out of it are places that are shared, and the next one
/// comes as many later.
int PlaceAfter(int place, size_t index, const PlayerInRankData& before, const PlayerInRankData& rank, bool withShootout) {
    if (!withShootout) return static_cast<int>(index) + 1;
    const bool isBehind = before.score < rank.score || before.shootoutStatus != GolfPlayer::ShootoutStatus::normal;
    return isBehind ? static_cast<int>(index) + 1 : place;
}

void NumberTies(std::vector<RankRow>& rows) {
    for (size_t first = 0; first < rows.size();) {
        size_t end = first + 1;
        while (end < rows.size() && rows[end].rank->score == rows[first].rank->score) end++;
        const bool hasScore = rows[first].rank->score > 0;  // nobody has one when the match ends early for the player
        if (end - first > 1 && hasScore)
            for (size_t i = first; i < end; i++) rows[i].stopwatch = static_cast<int>(i - first) + 1;
        first = end;
    }
}

}  // namespace

std::vector<RankRow> MakeRankRows(std::vector<PlayerInRankData>& ranks, const std::vector<PlayerLeftInfo>& left, size_t most,
                                  const ShootoutInfo* shootout) {
    MoveApart(ranks);
    std::vector<RankRow> rows;
    for (size_t i = 0; i < std::min(ranks.size(), most); i++) {
        PlayerInRankData& rank = ranks[i];
        RankRow row{.rank = &rank, .playerId = rank.PlayerID, .userId = rank.PlayerLongUserId, .name = rank.PlayerNickName, .place = 1};
        if (i > 0) row.place = PlaceAfter(rows.back().place, i, ranks[i - 1], rank, shootout != nullptr);
        row.time = TimeText(rank.time);
        row.hasLeft = shootout && shootout->HasPlayerQuitted(rank.PlayerID);
        rows.push_back(std::move(row));
    }
    NumberTies(rows);
    for (const PlayerLeftInfo& player : left) {
        if (rows.size() >= most) break;
        rows.push_back({.playerId = player.ID,
                        .userId = player.longUserId,
                        .name = player.displayName,
                        .place = static_cast<int>(rows.size()) + 1,
                        .hasLeft = true});
    }
    return rows;
}
