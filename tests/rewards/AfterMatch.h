#pragma once

#include "config/handlers/TiersConfigurationHandler.h"
#include "rewards/RewardWorld.h"
#include "rewards/match/UIRewardPage.h"

/// A match has just ended.
struct AfterMatch : RewardWorld {
    using RewardWorld::RewardWorld;

    /// Six players; the local one at this place.
    void Finish(int place, GameplayTypes mode = GameplayTypes::standard) {
        MatchResultsData results;
        results.GamePlayType = mode;
        results.TierCfg = ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(1);
        results.PlayerRank = place;
        results.WonGame = place <= 3;
        results.Winnings = place <= 3 ? results.TierCfg->GetPrize(place - 1) : 0;
        results.XpEarned = 12;
        constexpr const char* names[] = {"Maple", "Oscar the Great of Fairway Hills", "Lina", "Пётр", "Birdie99", "Kai"};
        for (int i = 0; i < 6; i++) {
            PlayerInRankData rank;
            const bool isPlayer = i + 1 == place;
            rank.PlayerID = isPlayer ? 1 : static_cast<std::uint32_t>(i + 10);
            rank.PlayerNickName = isPlayer ? "Robin" : names[i];
            rank.PlayerLongUserId = "Guest_" + std::to_string(i);
            rank.rank = i + 1;
            rank.score = 8 + i / 2 * 3;
            rank.time = 41'200 + i * 3'450;
            results.Ranks.push_back(rank);
        }
        match->LastMatchResults = results;
        game->state = GameStateTypes::Reward;
    }
    UIRewardPage& Page() { return *Screens().Get<UIRewardPage>(); }
    void Show() {
        Screens().Show<UIRewardPage>();
        RunFrame();
    }
};
