#pragma once

#include <string>
#include <vector>

#include "config/handlers/LeaderboardsConfigurationHandler.h"
#include "protocol/Leaderboards.h"
#include "ui/states/AppState.h"

enum class LeaderboardCategories { NONE = -1, League, Friends, Country, World };

/// What differs between the four boards of the weekly competition.
struct Board {
    using Entries = std::vector<golf::leaderboard_entry>;

    LeaderboardCategories category;
    golf::leaderboard_result::result_type result;
    const char* prizes;                              // their name in the sheets; null for the leagues, which have one each
    const char *tab, *title, *infoTitle, *infoText;  // text keys
    StateManager::State state;
    Entries golf::leaderboard::*top;
    Entries golf::leaderboard::*own;  // the player's place; empty while he has won nothing this week
    golf::leaderboard_score_configuration::score_type golf::leaderboard_score_configuration::*score;

    static const Board& Of(LeaderboardCategories category);
    static const Board& Of(golf::leaderboard_result::result_type result);

    // Prizes, in steps from 1 to 4. The league counts on its own board alone.
    const LeaderboardPrize* Prize(int step, int league) const;
    /// "4-10"
    std::string Places(int step, int league) const;
    /// Of a place; 0 for one that wins nothing.
    int StepOf(int rank, int league) const;
    bool IsPrizeless() const;
};
