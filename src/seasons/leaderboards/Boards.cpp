#include "seasons/leaderboards/Boards.h"

#include <algorithm>

#include "config/ConfigurationHandlers.h"

using Category = LeaderboardCategories;
using Result = golf::leaderboard_result;
using Scores = golf::leaderboard_score_configuration;
using Standings = golf::leaderboard;
using State = StateManager::State;

static constexpr int lastStep = 4;

static const Board boards[] = {
    {Category::League, Result::league_t, nullptr, "ranking_league_tab", "ranking_league", "ranking_league_info_title",
     "ranking_league_info_descr", State::Leaderboard_League, &Standings::top_league_leaderboard, &Standings::user_league_leaderboard,
     &Scores::league_leaderboard_score_type},
    {Category::Friends, Result::friends_t, "friends", "ranking_friends_tab", "ranking_friends", "ranking_friends_info_title",
     "ranking_friends_info_descr", State::Leaderboard_Friends, &Standings::top_friends_leaderboard, &Standings::user_friends_leaderboard,
     &Scores::friends_leaderboard_score_type},
    {Category::Country, Result::country_t, "country", "ranking_country_tab", "ranking_country", "ranking_country_info_title",
     "ranking_info_descr", State::Leaderboard_Country, &Standings::top_country_leaderboard, &Standings::user_country_leaderboard,
     &Scores::country_leaderboard_score_type},
    {Category::World, Result::world_t, "world", "ranking_world_tab", "ranking_world", "ranking_world_info_title", "ranking_info_descr",
     State::Leaderboard_World, &Standings::top_world_leaderboard, &Standings::user_world_leaderboard,
     &Scores::world_leaderboard_score_type},
};

const Board& Board::Of(LeaderboardCategories category) {
    Expect(category != Category::NONE, "no board was chosen");
    return boards[static_cast<size_t>(category)];
}

const Board& Board::Of(Result::result_type result) {
    return *std::ranges::find(boards, result, &Board::result);
}

const LeaderboardPrize* Board::Prize(int step, int league) const {
    const LeaderboardsConfigurationHandler& configs = *ConfigurationHandlers::Current().LeaderboardsConfigs;
    return prizes ? configs.GetLeaderboardPrize(prizes, step) : configs.GetLeaderboardLeaguePrize(league, step);
}

std::string Board::Places(int step, int league) const {
    const LeaderboardPrize *prize = Prize(step, league), *before = step > 1 ? Prize(step - 1, league) : nullptr;
    if (!prize) return {};
    const int first = before ? before->bracket + 1 : prize->bracket;
    return first == prize->bracket ? std::to_string(first) : std::to_string(first) + "-" + std::to_string(prize->bracket);
}

int Board::StepOf(int rank, int league) const {
    for (int step = 1; step <= lastStep && rank > 0; step++)
        if (const LeaderboardPrize* prize = Prize(step, league); prize && rank <= prize->bracket) return step;
    return 0;
}

bool Board::IsPrizeless() const {
    constexpr int anyLeague = 1;
    const LeaderboardPrize* first = Prize(1, anyLeague);
    return !first || first->prizeValue < 1;
}
