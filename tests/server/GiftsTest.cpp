// Presents among friends, and competitions, on a clock that is moved: what is paid, how often, and when a week is over.
#include <gmock/gmock.h>

#include "protocol/Message.h"
#include "server/PlayedMatch.h"
#include "server/Profile.h"
#include "server/people/Boards.h"
#include "server/people/Cast.h"

using golf::gift_action_result;
using golf::leaderboard_award;
using golf::req;

namespace {

struct Friend : PlayedMatch {
    using PlayedMatch::PlayedMatch;

    gift_action_result::status_type Do(golf::gift_action_type type, const std::string& other) {
        req message = Message(req::gift_action_request);
        message.gift_action_request_data = golf::gift_action{.type = type, .other_party = golf::gifting_exchange_party{.user_id = other}};
        Send(message);
        Tick(0);
        return Last(req::gift_action_response)->gift_action_response_data->status;
    }
    const std::string& Id() const { return Stored().Id(); }
    auto Coins() const { return Stored().state.user_coins; }
    auto Cash() const { return Stored().state.user_bucks; }
    golf::leaderboard Board() {
        Send(Message(req::get_leaderboard_request));
        Tick(0);
        return *Last(req::get_leaderboard_response)->get_leaderboard_response_data;
    }
};

constexpr double day = 24 * 60 * 60;

}  // namespace

TEST(Gifts, AreGivenOnceADayAndTakenOnce) {
    ServerTable table;
    Friend anna(table.server, "17", "Anna Berg"), ben(table.server, "18", "Ben Lake");
    EXPECT_EQ(anna.Do(golf::send_gift, ben.Id()), gift_action_result::success);
    EXPECT_EQ(anna.Do(golf::send_gift, ben.Id()), gift_action_result::too_soon);
    EXPECT_EQ(anna.Do(golf::send_gift, "p1999x"), gift_action_result::internal_error) << "nobody";
    ben.Tick(0);
    const golf::gift_action gift = *ben.Last(req::gift_action_request)->gift_action_request_data;
    EXPECT_EQ(gift.other_party->user_id, anna.Id());
    const auto before = ben.Coins();
    EXPECT_EQ(ben.Do(golf::consume_gift, anna.Id()), gift_action_result::success);
    EXPECT_EQ(ben.Do(golf::consume_gift, anna.Id()), gift_action_result::already_consumed);
    EXPECT_EQ(ben.Coins(), before + gift.amount);

    // The device learns at a start how long it has to wait.
    anna.StartAnew();
    ASSERT_EQ(anna.state.last_sent_gifts.size(), 1u);
    EXPECT_GT(anna.state.last_sent_gifts[0].ttl_next, day - 60);
    const auto between = ben.Coins();
    for (int i = 0; i < 2; i++) {  // Ben is busy
        table.server.Advance(day);
        EXPECT_EQ(anna.Do(golf::send_gift, ben.Id()), gift_action_result::success);
    }
    for (int i = 0; i < 2; i++) EXPECT_EQ(ben.Do(golf::consume_gift, anna.Id()), gift_action_result::success);
    EXPECT_EQ(ben.Coins(), between + 2 * gift.amount) << "nothing was lost";
}

TEST(Competitions, EndWithPrizesThatArePaidOnce) {
    ServerTable table;
    Friend anna(table.server, "17", "Anna Berg");
    const auto win = [&](int coins) {
        table.server.Run([&] { Boards::Count(table.server, table.server.Find(anna.Id())->player, {.position = 1, .winnings = coins}); });
    };
    EXPECT_TRUE(anna.Board().user_world_leaderboard.empty()) << "nothing won yet";
    win(100);
    const golf::leaderboard early = anna.Board();
    const std::uint32_t first = early.user_world_leaderboard.at(0).rank;
    EXPECT_EQ(early.user_world_leaderboard[0].winnings, 100u);
    EXPECT_EQ(early.score_configuration->friends_leaderboard_score_type, golf::leaderboard_score_configuration::trophies);
    EXPECT_EQ(early.user_friends_leaderboard.at(0).winnings, 3u) << "trophies";
    for (int i = 0; i < 40; i++) win(10'000'000);
    const golf::leaderboard best = anna.Board();
    EXPECT_LT(best.user_world_leaderboard.at(0).rank, first);
    for (const auto* board : {&best.top_world_leaderboard, &best.top_friends_leaderboard, &best.top_league_leaderboard}) {
        EXPECT_EQ(board->at(0).user_id, anna.Id());
        EXPECT_TRUE(std::ranges::is_sorted(*board, std::greater(), &golf::leaderboard_entry::winnings));
    }

    anna.StartAnew();
    EXPECT_FALSE(anna.state.leaderboard_result_data) << "the week isn't over";
    const auto competition = anna.state.competition_id;
    const auto coins = anna.Coins(), cash = anna.Cash();
    table.server.Advance(anna.state.seconds_to_competition_end + 1);
    win(7);
    anna.Send(PlayedMatch::Message(req::get_friend_request));  // who plays on over the end loses nothing
    anna.StartAnew();
    EXPECT_EQ(anna.state.competition_id, competition + 1);
    ASSERT_TRUE(anna.state.leaderboard_result_data);
    ASSERT_EQ(anna.state.leaderboard_result_data->leaderboards.size(), 4u);
    std::int64_t coinsWon = 0, cashWon = 0;
    for (const golf::leaderboard_result& result : anna.state.leaderboard_result_data->leaderboards) {
        EXPECT_EQ(result.rank, 1u);
        ASSERT_FALSE(result.award.empty());
        if (result.award[0].type == leaderboard_award::coins) coinsWon += result.award[0].amount;
        if (result.award[0].type == leaderboard_award::cash) cashWon += result.award[0].amount;
    }
    EXPECT_GT(coinsWon + cashWon, 0);
    EXPECT_GE(static_cast<std::int64_t>(anna.Coins() - coins), coinsWon);
    EXPECT_GE(static_cast<std::int64_t>(anna.Cash() - cash), cashWon);

    const auto paid = anna.Coins();
    anna.Send(PlayedMatch::Message(req::get_friend_request));  // the game has shown it
    anna.StartAnew();
    EXPECT_FALSE(anna.state.leaderboard_result_data);
    EXPECT_EQ(anna.Coins(), paid);
    EXPECT_EQ(anna.Board().user_world_leaderboard.at(0).winnings, 7u) << "a new week";
}

/// Whatever somebody wins in a week: with as much in the next one he is among the first of his league.
TEST(Competitions, RivalsWinAboutAsMuch) {
    for (const int coins : {700, 5000, 40'000}) {
        SCOPED_TRACE(coins);
        ServerTable table;
        Friend player(table.server);
        const auto playWeek = [&] {
            for (int day = 0; day < 6; day++) {
                table.server.Run(
                    [&] { Boards::Count(table.server, table.server.Find(player.Id())->player, {.position = 1, .winnings = coins / 6}); });
                table.server.Advance(::day);
            }
        };
        playWeek();
        table.server.Advance(2 * day);
        player.StartAnew();
        table.server.Advance(player.state.seconds_to_competition_end - 6.5 * day);
        playWeek();
        EXPECT_LE(player.Board().user_league_leaderboard.at(0).rank, 10u);
        EXPECT_GT(player.Board().top_league_leaderboard.size(), 50u) << "and many are behind";
    }
}
