#include <gtest/gtest.h>

#include "protocol/Boxes.h"
#include "protocol/Message.h"
#include "server/OnePlayer.h"

// A legendary box, once, and only for who has all three packs.
TEST(PrizePromotion, GivesItsPrizeOnce) {
    using Answer = golf::bag_response;
    OnePlayer table;
    constexpr int packs[] = {40001, 40002, 40003}, prize = 40004;
    const auto claim = [&] {
        golf::req request = golf::Message(golf::req::pom_prize_request);
        request.pom_id = "pom_spring";
        return *table.Ask(request, golf::req::bag_response).bag_response_data;
    };
    const auto own = [&](int product) { table.Change([=](Player& player) { player.Give(product, 1); }); };
    own(packs[0]);
    own(packs[1]);
    EXPECT_EQ(claim().result, Answer::bag_not_owned);
    own(packs[2]);
    const Answer won = claim();
    EXPECT_EQ(won.result, Answer::success);
    EXPECT_GT(won.items_won.size(), 1u);
    EXPECT_EQ(won.items_won.back().items_id, prize);
    EXPECT_EQ(claim().result, Answer::bag_not_owned) << "again";
}
