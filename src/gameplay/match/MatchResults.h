#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "config/GameplayTypes.h"
#include "config/player/Earning.h"
#include "engine/data/Enumeration.h"
#include "gameplay/ball/GolfPlayer.h"
#include "protocol/Boxes.h"

struct TierConfig;

/// One row of a ranking.
struct PlayerInRankData {
    Ref<GolfPlayer> Player;  // empty once it has left
    std::uint32_t PlayerID = 0;
    std::string PlayerLongUserId, PlayerNickName;
    int rank = 0, score = -1;
    int time = 0;  // milliseconds
    GolfPlayer::ShootoutStatus shootoutStatus = GolfPlayer::ShootoutStatus::normal;
    int shootoutPosition = -1;
    float shootoutFlagDist = 0;
};

struct PlayerLeftInfo {
    std::uint32_t ID = 0;
    std::string displayName, longUserId;
};

/// What the last match brought. The end of a match writes it, the reward page and rooms of friends read it.
struct MatchResultsData {
    GameplayTypes GamePlayType = GameplayTypes::none;
    const TierConfig* TierCfg = nullptr;  // null for an unknown tier
    std::vector<PlayerInRankData> Ranks;
    int Winnings = 0, PlayerRank = 1;
    bool IsLevellingUp = false;
    int PrevLevel = 0, NewLevel = 0;
    bool WonGame = false;  // one of the first three
    bool WasAwayTooLong = false;
    int XpEarned = 0, SeasonPoint = 0;
    int BoxEarned = -1;  // id of the timed box; -2 when all slots were full
    std::vector<std::uint32_t> UnlockedTierIds;
    std::vector<golf::item_won> CompletionPrizes, UnlockPrizes;

    // What the balance lacks of it, see MatchEarnings. Copies of this record share them.
    std::shared_ptr<Earning> Prize;
    std::vector<std::shared_ptr<Earning>> LevelAwards;  // of each new level
};
