// Whole matches, as the server leads them.
#include <gmock/gmock.h>

#include <set>

#include "protocol/Message.h"
#include "protocol/Profile.h"
#include "server/PlayedMatch.h"
#include "server/match/Round.h"

using golf::req;

namespace {

constexpr int classic = 1, rush = 2;
constexpr int coins = 8000;

std::vector<int> PositionsOf(const std::vector<golf::rank_data>& rank) {
    std::vector<int> positions;
    for (const golf::rank_data& row : rank) positions.push_back(row.position);
    return positions;
}

/// Two who have played before, so that they may meet.
struct TwoPlayers : ServerTable {
    TwoPlayers() {
        server.Run([&] {
            for (PlayedMatch* game : {&a, &b}) {
                Player& player = server.Find(game->Stored().Id())->player;
                golf::user_data counted;
                counted.games_played = 10;
                player.Remember("profile", counted);
            }
        });
    }
    PlayedMatch a{server}, b{server};
};

}  // namespace

TEST(Round, FirstMatchGoesFromQueueToResults) {
    ServerTable table;
    PlayedMatch game(table.server);
    const int before = game.Stored().Owned(coins);
    game.Queue(classic);
    ASSERT_TRUE(PlayUntil(table, {&game}, [&] { return game.Count(req::update_user_stats) == 1; }));

    EXPECT_EQ(game.match.players.size(), 6u);
    EXPECT_EQ(std::set(game.match.holes_sequence.begin(), game.match.holes_sequence.end()).size(), 3u);
    EXPECT_EQ(game.Count(req::change_ownership), 5);
    EXPECT_EQ(game.Count(req::next_hole), 2);
    int suddenDeaths = 0;
    for (const req& message : game.heard)
        if (message.type == req::hole_completed) suddenDeaths += message.hole_completed_data->start_sudden_death;
    EXPECT_EQ(suddenDeaths, 3);

    const golf::update_user_stats& results = *game.Last(req::update_user_stats)->update_user_stats_data;
    EXPECT_THAT(PositionsOf(results.rank), testing::ElementsAre(1, 2, 3, 4, 5, 6));
    const auto own = std::ranges::find(results.rank, game.Id(), &golf::rank_data::match_id);
    const int prizes[] = {150, 75, 25, 0, 0, 0};
    EXPECT_EQ(game.Stored().Owned(coins), before - 50 + prizes[own->position - 1]);
    EXPECT_EQ(results.timed_bag_info->new_user_timed_bag->id, 3100u);

    game.Send(PlayedMatch::Message(req::quit_game));
    EXPECT_EQ(game.Count(req::game_ended), 0);
    ASSERT_TRUE(PlayUntil(
        table, {&game}, [&] { return table.server.rounds.Count() == 0; }, 2));
}

/// The tutorial ends with that box, and until then no popup comes by itself.
TEST(Round, WhoLeavesTheFirstMatchWinsTheFirstBoxInTheNext) {
    ServerTable table;
    PlayedMatch game(table.server);
    game.Queue(classic);
    ASSERT_TRUE(PlayUntil(table, {&game}, [&] { return game.Count(req::game_started) == 1; }));
    game.Send(PlayedMatch::Message(req::quit_game));
    game.Queue(classic);
    ASSERT_TRUE(PlayUntil(table, {&game}, [&] { return game.Count(req::update_user_stats) == 1; }));
    EXPECT_EQ(game.Last(req::update_user_stats)->update_user_stats_data->timed_bag_info.OrDefault().new_user_timed_bag.OrDefault().id, 3100u);
}

TEST(Round, RushEndsForEachAtItsOwnTime) {
    ServerTable table;
    PlayedMatch game(table.server);
    game.isRush = true;
    game.Queue(rush);
    ASSERT_TRUE(PlayUntil(table, {&game}, [&] { return game.Count(req::update_user_stats) == 1; }));
    const std::vector<golf::rank_data> first = game.Last(req::update_user_stats)->update_user_stats_data->rank;
    const auto own = std::ranges::find(first, game.Id(), &golf::rank_data::match_id);
    EXPECT_GT(own->time, 0);
    for (const golf::rank_data& row : first) EXPECT_EQ(row.time == 0, row.position > own->position);

    // The bots go on while the player looks at the results.
    ASSERT_TRUE(PlayUntil(table, {&game}, [&] {
        const req* later = game.Last(req::user_match_ended);
        return later && std::ranges::none_of(later->user_match_ended_data->rank, [](const golf::rank_data& row) { return row.time == 0; });
    }));
    EXPECT_EQ(game.Count(req::update_user_stats), 1);
}

TEST(Round, BotsThatCannotPlayDontHoldItUp) {
    ServerTable table;
    PlayedMatch game(table.server);
    game.playsBots = false;
    game.Queue(classic);
    EXPECT_TRUE(PlayUntil(
        table, {&game}, [&] { return game.Count(req::update_user_stats) == 1; }, 150));
    EXPECT_EQ(game.Last(req::update_user_stats)->update_user_stats_data->rank.front().match_id, game.Id());
}

TEST(Round, TwoPeopleAgreeAfterAnyLostLink) {
    // The link of one is cut right after the first message of each kind.
    for (req::type_enum type :
         {req::game_started, req::change_ownership, req::shot_taken, req::stop_moving, req::hole_completed, req::next_hole}) {
        SCOPED_TRACE(type);
        TwoPlayers table;
        PlayedMatch &a = table.a, &b = table.b;
        for (PlayedMatch* game : {&a, &b}) game->Queue(classic);
        bool isCut = false, isBack = false;
        double cutAt = 0;
        ASSERT_TRUE(PlayUntil(table, {&a, &b}, [&] {
            if (!isCut && a.Count(type) > 0) {
                isCut = true;
                a.Cut();
                cutAt = table.server.Now();
            }
            if (isCut && !isBack && table.server.Now() - cutAt > 8) {
                isBack = true;
                a.Reconnect();
            }
            return a.Count(req::update_user_stats) > 0 && b.Count(req::update_user_stats) > 0;
        }));
        const auto& rankOfA = a.Last(req::update_user_stats)->update_user_stats_data->rank;
        const auto& rankOfB = b.Last(req::update_user_stats)->update_user_stats_data->rank;
        EXPECT_EQ(rankOfA.size(), 6u);
        EXPECT_EQ(rankOfA, rankOfB);
        for (PlayedMatch* game : {&a, &b}) {
            EXPECT_EQ(game->Count(req::update_user_stats), 1);
            EXPECT_EQ(game->Stored().Recall<golf::user_data>("profile").games_played, 11);
        }
    }
}

TEST(Round, AStartThatNeverArrivedCostsNothing) {
    for (const bool isStartedAnew : {false, true}) {
        SCOPED_TRACE(isStartedAnew);
        ServerTable table;
        PlayedMatch game(table.server);
        const int before = game.Stored().Owned(coins);
        game.Queue(classic);
        game.BreakBefore(req::game_started);
        ASSERT_TRUE(PlayUntil(table, {&game}, [&] { return game.IsCut(); }));
        game.Cut();
        table.server.Advance(2);
        isStartedAnew ? game.StartAnew() : game.Reconnect();
        EXPECT_EQ(game.Stored().Owned(coins), before);
        EXPECT_EQ(static_cast<int>(game.state.user_coins), before);
        EXPECT_EQ(game.Stored().Recall<golf::user_data>("profile").games_played, 0);
        table.server.Advance(1);
        EXPECT_EQ(table.server.rounds.Count(), 0u);
    }
}

TEST(Round, BotsChangeHandsWhenTheirDriverGoes) {
    TwoPlayers table;
    PlayedMatch &a = table.a, &b = table.b;
    for (PlayedMatch* game : {&a, &b}) game->Queue(classic);
    ASSERT_TRUE(PlayUntil(table, {&a, &b}, [&] { return a.Count(req::hole_completed) > 0; }));
    PlayedMatch &driver = a.Count(req::change_ownership) ? a : b, &other = &driver == &a ? b : a;
    EXPECT_EQ(driver.Count(req::change_ownership), 4);
    EXPECT_EQ(other.Count(req::change_ownership), 0);
    driver.Send(PlayedMatch::Message(req::quit_game));
    ASSERT_TRUE(PlayUntil(table, {&a, &b}, [&] { return other.Count(req::update_user_stats) > 0; }));
    EXPECT_EQ(other.Count(req::change_ownership), 4);
    EXPECT_EQ(other.Last(req::quit_game)->quit_game_data->match_id, driver.Id());
    EXPECT_EQ(driver.Last(req::game_ended)->game_ended_data->type, golf::game_ended::quit_requested);
    EXPECT_EQ(other.Last(req::update_user_stats)->update_user_stats_data->rank.size(), 5u);
}

TEST(Round, TieForAPrizeIsPlayedOff) {
    TwoPlayers table;
    PlayedMatch &a = table.a, &b = table.b;
    // Both people need two strokes on each hole, bots more.
    a.Strokes = b.Strokes = [&](std::uint32_t id, int) { return id == a.Id() || id == b.Id() ? 2 : 4; };
    for (PlayedMatch* game : {&a, &b}) game->Queue(classic, true);
    ASSERT_TRUE(PlayUntil(table, {&a, &b}, [&] { return a.Count(req::shootout_starting) && b.Count(req::shootout_starting); }));
    const golf::shootout_starting& starting = *a.Last(req::shootout_starting)->shootout_starting_data;
    EXPECT_THAT(starting.stakes, testing::ElementsAre(1u, 2u));
    ASSERT_EQ(starting.other_players.size(), 1u);
    EXPECT_EQ(starting.other_players.front().id, b.Id());
    EXPECT_EQ(a.Last(req::next_hole)->next_hole_data->rank.front().points, 6) << "the total, before anybody moves";
    const int clocks = a.Count(req::start_sudden_death);
    EXPECT_TRUE(PlayUntil(
        table, {&a, &b}, [&] { return a.Count(req::start_sudden_death) > clocks; }, 10));

    req end = PlayedMatch::Message(req::shootout_end);
    end.shootout_end_data = golf::shootout_end{a.Id(), -5, "1.00_0.00_1.00"};
    a.Send(end);  // nobody is nearer than that
    for (PlayedMatch* game : {&a, &b}) {
        req shot = PlayedMatch::Message(req::shootout_taken);
        shot.shootout_taken_data = golf::shootout_taken{game->Id(), golf::vector{1, 0, 1}, golf::vector{0, 0, 0}};
        game->Send(shot);
        end.shootout_end_data = golf::shootout_end{game->Id(), game == &a ? 2.5 : 1.5, "1.00_0.00_1.00"};
        game->Send(end);
    }
    ASSERT_TRUE(PlayUntil(
        table, {&a, &b}, [&] { return a.Count(req::update_user_stats) && b.Count(req::update_user_stats); }, 5));
    const auto& rank = a.Last(req::update_user_stats)->update_user_stats_data->rank;
    EXPECT_EQ(rank[0].match_id, b.Id());
    EXPECT_EQ(rank[1].match_id, a.Id());
    EXPECT_EQ(rank[0].status, golf::rank_data::shootout_done);
}

TEST(Round, WhoLetsAShootoutPassIsLastHoweverNearHisBallLies) {
    TwoPlayers table;
    PlayedMatch &a = table.a, &b = table.b;
    a.Strokes = b.Strokes = [&](std::uint32_t id, int) { return id == a.Id() || id == b.Id() ? 2 : 4; };
    for (PlayedMatch* game : {&a, &b}) game->Queue(classic, true);
    ASSERT_TRUE(PlayUntil(table, {&a, &b}, [&] { return a.Count(req::shootout_starting) && b.Count(req::shootout_starting); }));
    req setup = PlayedMatch::Message(req::shootout_setup), shot = PlayedMatch::Message(req::shootout_taken);
    setup.shootout_setup_data = golf::shootout_setup{b.Id(), 0.5, golf::vector{1, 0, 1}};
    b.Send(setup);
    shot.shootout_taken_data = golf::shootout_taken{a.Id(), golf::vector{1, 0, 1}, golf::vector{0, 0, 0}};
    a.Send(shot);
    req end = PlayedMatch::Message(req::shootout_end);
    end.shootout_end_data = golf::shootout_end{a.Id(), 2.5, "1.00_0.00_1.00"};
    a.Send(end);
    ASSERT_TRUE(PlayUntil(table, {&a, &b}, [&] { return a.Count(req::update_user_stats) > 0; }));
    const auto& rank = a.Last(req::update_user_stats)->update_user_stats_data->rank;
    EXPECT_EQ(rank[0].match_id, a.Id());
    EXPECT_EQ(rank[1].distance, 0.5);
    ASSERT_EQ(a.Count(req::shootout_end), 1) << "the ranking during the match shows it, too";
    EXPECT_EQ(a.Last(req::shootout_end)->shootout_end_data->distance, 0.5);
}

TEST(Round, RefusesWhatNobodyMay) {
    ServerTable table;
    PlayedMatch game(table.server);
    for (int tier : {0, 3, 99}) {  // none, above the player's level, none
        game.Queue(tier);
        game.Tick(0);
        EXPECT_EQ(game.Last(req::enter_game_queue_response)->enter_game_queue_response_data->result,
                  golf::enter_game_queue_result::insufficent_funds);
    }
    game.Queue(classic);
    table.server.Run([&] { table.server.Find(game.Stored().Id())->player.Give(coins, -1000); });
    ASSERT_TRUE(PlayUntil(table, {&game}, [&] { return game.Count(req::game_ended) == 1; }));
    EXPECT_FALSE(game.isPlaying) << "the fee was spent in the queue";
    table.server.Run([&] { table.server.Find(game.Stored().Id())->player.Give(coins, 1000); });

    game.Queue(classic);
    ASSERT_TRUE(PlayUntil(table, {&game}, [&] { return game.isPlaying; }));
    req forged = PlayedMatch::Message(req::hole_completed);
    for (std::uint32_t who : {0u, 7u, 4000000000u}) {
        forged.hole_completed_data =
            golf::hole_completed{.match_id = who, .hole_id = static_cast<std::uint32_t>(game.match.holes_sequence[0])};
        game.Send(forged);
    }
    for (int hole : {2, 0}) {  // not yet; and without a stroke
        forged.hole_completed_data =
            golf::hole_completed{.match_id = game.Id(), .hole_id = static_cast<std::uint32_t>(game.match.holes_sequence[hole])};
        game.Send(forged);
    }
    game.Tick(0);
    EXPECT_EQ(game.Count(req::hole_completed), 0);
}
