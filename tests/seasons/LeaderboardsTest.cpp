// What the last week's competition has brought, and who may see it.
#include "engine/storage/Settings.h"
#include "matchview/MatchPages.h"
#include "protocol/Request.h"
#include "seasons/leaderboards/LeaderboardsManager.h"

namespace {

using golf::leaderboard_award;
using golf::leaderboard_result;

class Leaderboards : public testing::Test {
protected:
    Leaderboards() {
        world.player->CurrenciesData->SoftCurrency = 3000;
        world.player->CurrenciesData->HardCurrency = 50;
        state.competition_id = 42;
        state.seconds_to_competition_end = 100;
        state.leaderboard_result_data.Make();
    }
    void Place(leaderboard_result::result_type board, unsigned rank) {
        state.leaderboard_result_data->leaderboards.push_back({.type = board,
                                                               .rank = rank,
                                                               .award = {{leaderboard_award::cash, 3},
                                                                         {leaderboard_award::product, 2, 3001},
                                                                         {leaderboard_award::coins, 500},
                                                                         {leaderboard_award::coins, 0}}});
    }

    MatchPages world;
    LeaderboardsManager& boards = SceneObject::Create("Boards").Add<LeaderboardsManager>();
    golf::session_state state;
};

/// The steps of every board end at the places 1, 3, 10 and 50.
TEST_F(Leaderboards, PrizesAreHeldBackUntilTheyAreCollected) {
    Place(leaderboard_result::world_t, 1);
    Place(leaderboard_result::friends_t, 2);
    Place(leaderboard_result::country_t, 10);
    Place(leaderboard_result::league_t, 11);
    Place(leaderboard_result::league_t, 51);
    boards.SessionStateReceived(state);
    EXPECT_EQ(boards.CompetitionAwardResultList.size(), 3u) << "a prize of nothing is none";
    CurrenciesData& balances = *world.player->CurrenciesData;
    EXPECT_EQ(balances.SoftCurrency, 2500u);
    EXPECT_EQ(balances.HardCurrency, 47u);
    boards.awardedCoins->Credit();
    boards.awardedCoins->Credit();
    EXPECT_EQ(balances.SoftCurrency, 3000u);
    EXPECT_GT(boards.TimeToNextCompetition(), 0);
    world.clocks.Advance(101);
    EXPECT_EQ(boards.TimeToNextCompetition(), -1);
}

TEST_F(Leaderboards, LastWeekIsKeptForWhoPlayedIt) {
    Place(leaderboard_result::country_t, 2);
    leaderboard_result& country = state.leaderboard_result_data->leaderboards.front();
    country.country = "SE";
    country.top_players = {{.user_id = "a", .display_name = "An|##|na|", .level = 3, .rank = 1, .winnings = 70, .country_code = "SE"},
                           {.user_id = "b", .display_name = "Bo", .level = 4, .rank = 2, .winnings = 60, .country_code = "SE"}};
    boards.SessionStateReceived(state);
    const Board& board = Board::Of(LeaderboardCategories::Country);
    const auto week = boards.GetCompetitionResult(board);
    ASSERT_TRUE(week);
    EXPECT_EQ(week->place, "SE");
    ASSERT_EQ(week->topPlayers.size(), 2u);
    EXPECT_EQ(week->topPlayers[0].display_name, "An|##|na|");
    EXPECT_EQ(week->topPlayers[1].display_name, "Bo");
    EXPECT_EQ(week->topPlayers[1].winnings, 60u);

    Settings::Player().SetText("leaderboard_tp_country_t", "SE|An/na||0|3|1|a|70|##|SE|Bo||0|4|2|b|60|##|");
    const auto ofOlderVersion = boards.GetCompetitionResult(board);
    ASSERT_EQ(ofOlderVersion->topPlayers.size(), 2u);
    EXPECT_EQ(ofOlderVersion->topPlayers[0].display_name, "An/na");
    EXPECT_EQ(ofOlderVersion->topPlayers[1].winnings, 60u);

    const std::string owner = std::exchange(world.player->CoreDetails->Id, "somebody else");
    EXPECT_FALSE(boards.GetCompetitionResult(board));
    world.player->CoreDetails->Id = owner;
    boards.competitionId++;
    EXPECT_FALSE(boards.GetCompetitionResult(board)) << "that was two weeks ago";
}

}  // namespace
