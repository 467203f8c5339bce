// What a season owes is paid, whether its player comes in time or not.
#include <gmock/gmock.h>

#include "protocol/Message.h"
#include "protocol/SeasonPass.h"
#include "server/OnePlayer.h"
#include "server/rewards/Season.h"

using golf::req;
using golf::season_pass_prize;

namespace {

// Product ids, used alike for giving, for counting what is owned and for finding items in an
// answer.
constexpr int pass = 60000, box = 3000, exclusiveBall = 24;

struct SeasonOfOne : testing::Test, OnePlayer {
    // The level is set before the first request, so each test starts with a player of level 2 who
    // has already asked for the pass.
    SeasonOfOne() {
        Change([](Player& player) { player.state.user_level = 2; });
        Ask();
    }
    const req& Ask() { return OnePlayer::Ask(PlayedMatch::Message(req::get_season_pass_request), req::get_season_pass_response); }
    golf::claim_season_pass_prize_response Claim(season_pass_prize::prize_type type, std::uint32_t rank) {
        req request = PlayedMatch::Message(req::claim_season_pass_prize_request);
        request.claim_season_pass_prize_request_data.Make().prize = season_pass_prize{.type = type, .rank = rank};
        return *OnePlayer::Ask(request, req::claim_season_pass_prize_response).claim_season_pass_prize_response_data;
    }
    // Points go straight to the season inside the server's own run, so no match has to be played
    // for them.
    void Gain(int points) {
        server.Run([&] { Season(server, server.Find(game.Stored().Id())->player).AddPoints(static_cast<std::uint64_t>(points)); });
    }
    int Owned(int product) const { return game.Stored().Owned(product); }
};

}  // namespace

TEST_F(SeasonOfOne, BringsWhatNobodyCollected) {
    Change([](Player& player) { player.Give(pass, 1); });
    Ask();
    // Only the free prize of rank 0 is claimed below, so the premium one of that rank and the
    // prizes of rank 1 stay owed.
    Gain(20);  // two ranks
    ASSERT_EQ(Claim(season_pass_prize::free, 0).status, golf::claim_season_pass_prize_response::success);
    // Read after the claim, so that the sum further down covers just what is paid late.
    const int coins = Owned(Player::Coins);
    // This stops 60 short of the end of the extended time; the 120 that follow lead 60 past it.
    server.Advance(Season::running + Season::extended - 60);
    EXPECT_FALSE(Ask().claim_season_pass_prize_response_data) << "there is still time";
    server.Advance(120);
    const golf::Optional<golf::claim_season_pass_prize_response> owed = Ask().claim_season_pass_prize_response_data;
    ASSERT_TRUE(owed);
    const auto amountOf = [&](int product) {
        int amount = 0;
        // One product may come in several entries, so their quantities are summed.
        for (const golf::item_won& one : owed->items_won) amount += one.items_id == product ? one.quantity : 0;
        return amount;
    };
    EXPECT_EQ(amountOf(exclusiveBall), 1);
    EXPECT_EQ(Owned(exclusiveBall), 1);
    EXPECT_EQ(amountOf(box), 0) << "it's open";
    EXPECT_GT(owed->items_won.size(), 3u);
    // The late prizes are already in the stored player when the answer lists them, and the two
    // must agree to the coin.
    EXPECT_EQ(Owned(Player::Coins), coins + amountOf(Player::Coins));
    EXPECT_GE(amountOf(Player::Coins), 500) << "of the pass; those of the first rank were collected";
    EXPECT_FALSE(Ask().claim_season_pass_prize_response_data) << "once";
}

TEST_F(SeasonOfOne, PaysGemsForALookThatThePlayerHas) {
    Change([](Player& player) {
        player.Give(pass, 1);
        // The ball is owned before the claim, so the premium prize of rank 0 turns into gems and
        // the count stays at 1 instead of rising to 2.
        player.Give(exclusiveBall, 1);
    });
    Ask();
    const int gems = Owned(Player::Cash);
    const golf::claim_season_pass_prize_response claimed = Claim(season_pass_prize::premium, 0);
    EXPECT_EQ(claimed.prizes.at(0).type, golf::user_info_update::cash);
    EXPECT_EQ(Owned(Player::Cash), gems + claimed.prizes[0].delta_amount);
    EXPECT_EQ(Owned(exclusiveBall), 1);
}
