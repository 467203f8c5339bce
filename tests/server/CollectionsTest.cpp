// Collections and the piggy bank, as the server keeps them.
#include <gmock/gmock.h>

#include "protocol/Collections.h"
#include "protocol/PiggyBank.h"
#include "server/PlayedMatch.h"
#include "server/rewards/Collections.h"
#include "server/rewards/PiggyBanks.h"

namespace {

constexpr int cash = 8001;

struct Table : ServerTable {
    PlayedMatch game{server};
    Player player = game.Stored();
};

TEST(Collections, AreWorthMoreWithTheirWeakestClub) {
    Table table;
    Player& player = table.player;
    player.state.user_level = 5;
    const auto multiplier = [&] { return Collections::MultiplierOf(player, table.server.sheets); };
    const auto claim = [&](int tier) { return Collections::Claim(player, tier, table.server.sheets, table.server.random).status; };
    using Answer = golf::claim_collections_response;
    player.Give(501, 1);  // the sandpiper is there from the start
    EXPECT_EQ(multiplier(), 0) << "a ball is missing";
    EXPECT_EQ(claim(1), Answer::not_allowed);
    player.Give(1, 1);
    EXPECT_EQ(multiplier(), 1);
    player.Give(501, 3);
    EXPECT_EQ(multiplier(), 1) << "the other one is still at its first level";
    player.Give(600, 1);
    EXPECT_DOUBLE_EQ(multiplier(), 1.06);

    EXPECT_EQ(claim(2), Answer::not_allowed);
    EXPECT_EQ(claim(1), Answer::success);
    EXPECT_EQ(claim(1), Answer::already_claimed);
    player.state.user_level = 1;
    EXPECT_EQ(multiplier(), 0) << "not yet for beginners";
}

TEST(PiggyBanks, FillsIsPaidOnceAndGivesWay) {
    Table table;
    PracticeServer& server = table.server;
    server.Run([&] {
        Client& client = *server.Find(table.player.Id());
        Player& player = client.player;
        player.state.user_level = 3;
        player.Give(cash, 1000);
        PiggyBanks bank(server, player);
        using Result = golf::purchase_product_result;
        using Claim = golf::claim_piggy_response;

        EXPECT_EQ(bank.Buy("piggy_bank").result, Result::invalid_purchase) << "it isn't full";
        PiggyBanks::OnBoxOpened(client, 3111);  // of the third tier: like 3101
        EXPECT_EQ(bank.Status().current_progression, 20u);
        PiggyBanks::OnBoxOpened(client, 3000);
        EXPECT_EQ(bank.Status().current_progression, 50u);
        EXPECT_EQ(bank.Claim().status, Claim::failure) << "it isn't paid";
        EXPECT_EQ(bank.Buy("piggy_bank").result, Result::success);
        EXPECT_EQ(bank.Buy("piggy_bank").result, Result::invalid_purchase) << "twice";
        const int gems = player.Owned(cash);
        EXPECT_EQ(bank.Claim().status, Claim::success);
        EXPECT_EQ(player.Owned(cash), gems + 25);
        EXPECT_EQ(bank.Claim().status, Claim::failure);

        PiggyBanks::OnBoxOpened(client, 3002);
        EXPECT_EQ(bank.Buy("piggy_bank").result, Result::success);
        EXPECT_EQ(bank.Claim().next_piggy_bank->currency, "money");
        PiggyBanks::OnBoxOpened(client, 3002);
        PiggyBanks::OnBoxOpened(client, 3002);
        EXPECT_EQ(bank.Buy("piggy_bank_money").result, Result::invalid_purchase) << "that needs a receipt";
    });
    server.Advance(25 * 60 * 60);
    server.Run([&] {
        const golf::piggy other = PiggyBanks(server, server.Find(table.player.Id())->player).Status();
        EXPECT_EQ(other.currency, "cash") << "who doesn't pay money isn't stuck";
        EXPECT_EQ(other.id, "3");
        EXPECT_EQ(other.current_progression, other.goal);
    });
}

}  // namespace
