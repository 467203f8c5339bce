// What the server gives, and what it refuses without changing anything.
#include <gmock/gmock.h>

#include "protocol/LuckyShot.h"
#include "protocol/Message.h"
#include "protocol/Settings.h"
#include "protocol/Shop.h"
#include "server/OnePlayer.h"
#include "server/Profile.h"
#include "server/Tier.h"
#include "server/rewards/Drops.h"
#include "server/rewards/Progress.h"

using golf::req;
using golf::user_timed_bag;

namespace {

constexpr int coins = 8000, cash = 8001, hour = 60 * 60;

struct RewardsTable : OnePlayer {
    const user_timed_bag& Slot(int slot) const { return game.Stored().state.user_timed_bags[static_cast<size_t>(slot) - 1]; }
};

}  // namespace

TEST(Rewards, TimedBoxFromSlotToCards) {
    RewardsTable table;
    table.Change([](Player& player) {
        for (int slot : {0, 1}) {
            player.state.user_timed_bags[slot].status = user_timed_bag::collected;
            player.state.user_timed_bags[slot].id = 3101;
        }
    });
    auto start = [&](int slot) {
        req request = PlayedMatch::Message(req::start_timed_bag_for_slot_request);
        request.start_timed_bag_for_slot_request_field.Make().slot = slot;
        return *table.Ask(request, req::start_timed_bag_for_slot_response).start_timed_bag_for_slot_response_field;
    };
    auto open = [&](int slot) {
        req request = PlayedMatch::Message(req::open_timed_bag_for_slot_request);
        request.open_timed_bag_for_slot_request_field.Make().slot = slot;
        return *table.Ask(request, req::open_timed_bag_for_slot_response).open_timed_bag_for_slot_response_field;
    };
    EXPECT_EQ(start(3).result, golf::start_timed_bag_for_slot_response::timed_bag_not_collected);
    EXPECT_EQ(start(7).result, golf::start_timed_bag_for_slot_response::timed_bag_not_collected);
    const auto started = start(2);
    EXPECT_EQ(started.result, golf::start_timed_bag_for_slot_response::success);
    EXPECT_EQ(started.user_timed_bags.front().slot, 2);
    EXPECT_EQ(started.user_timed_bags.front().seconds_remaining, 3u * hour);
    EXPECT_EQ(start(1).result, golf::start_timed_bag_for_slot_response::timed_bag_being_opened);
    EXPECT_EQ(open(2).result, golf::open_timed_bag_for_slot_response::timed_bag_not_ready);

    table.server.Advance(2 * hour);
    req buy = PlayedMatch::Message(req::open_timed_bag_for_product_request);
    buy.open_timed_bag_for_product_request_field.Make().slot = 2;
    const int before = table.game.Stored().Owned(cash);
    table.Ask(buy, req::open_timed_bag_for_product_response);
    EXPECT_EQ(table.game.Stored().Owned(cash), before - 6);  // an hour is left, ten minutes cost one

    const auto opened = open(2);
    ASSERT_EQ(opened.result, golf::open_timed_bag_for_slot_response::success);
    EXPECT_THAT(opened.items_won.size(), testing::AllOf(testing::Ge(3u), testing::Le(4u)));
    for (const golf::item_won& item : opened.items_won) EXPECT_GE(table.game.Stored().Owned(item.items_id), item.quantity);
    EXPECT_EQ(table.Slot(2).status, user_timed_bag::empty);
    EXPECT_EQ(open(2).result, golf::open_timed_bag_for_slot_response::timed_bag_not_ready);
}

/// An order names no set: one that was made for yesterday's must not buy what stands in its place today.
TEST(Rewards, DealsAreSoldToWhoHasHeardOfThem) {
    RewardsTable table;
    const auto hear = [&] {
        for (int second = 0; second < 3; second++) {
            table.server.Advance(1);
            table.game.Tick(table.server.Now());
        }
    };
    const auto buy = [&](const char* deal) {
        const int before = table.game.Stored().Owned(coins);
        req order = PlayedMatch::Message(req::purchase_product_request);
        order.purchase_product_request_data =
            golf::purchase_product{.purchase_id = deal, .quantity = 1, .is_deal = deal != std::string("daily_deal")};
        const auto result = table.Ask(order, req::purchase_product_response).purchase_product_response_data->result;
        const bool hasPaid = table.game.Stored().Owned(coins) < before;
        EXPECT_EQ(hasPaid, result == golf::purchase_product_result::success);
        return hasPaid;
    };
    table.Change([](Player& player) { player.Give(coins, 10'000); });
    hear();
    EXPECT_TRUE(buy("deal_common"));
    EXPECT_TRUE(buy("daily_deal"));

    table.game.Cut();
    table.server.Advance(24 * hour);
    table.game.Reconnect();
    EXPECT_FALSE(buy("deal_common"));
    EXPECT_FALSE(buy("daily_deal"));
    hear();
    EXPECT_TRUE(buy("deal_common"));
    EXPECT_TRUE(buy("daily_deal"));
}

TEST(Rewards, EveryBoxFitsThePageAndBringsClubsWithTheirCards) {
    RewardsTable table;
    Player player = table.game.Stored();
    player.state.user_level = 20;
    for (const char* sheet : {"timedBagsList", "bagsList"}) {
        for (const Sheets::Row& row : table.server.sheets.Rows(sheet)) {
            SCOPED_TRACE(row.Text("id"));
            const int box = row.Number("id"), promised = row.Number("cardsPrizeDesc", row.Number("itemsNumber"));
            for (int i = 0; i < 20; i++) {
                const auto items = std::string(sheet) == "bagsList"
                                       ? Drops::OfBox(table.server.sheets, box, player, table.server.random)
                                       : Drops::OfTimedBox(table.server.sheets, box, player, table.server.random);
                ASSERT_THAT(items.size(), testing::AllOf(testing::Ge(1u), testing::Le(4u)));
                Drops::Give(player, items, table.server.sheets);
                int cards = 0;
                for (const golf::item_won& item : items) {
                    const bool isMoney = item.items_id == coins || item.items_id == cash;
                    cards += !isMoney ? item.quantity : item.duplicate_id ? 1 : 0;
                    EXPECT_GT(item.quantity, 0);
                    const Sheets::Row* club = table.server.sheets.Find("club", "quantityId", std::to_string(item.items_id));
                    EXPECT_TRUE(!club || player.Owned(club->Number("id")) >= 1);
                }
                EXPECT_EQ(cards, promised);
            }
        }
    }
}

TEST(Rewards, ClubUpgrades) {
    struct Case {
        int club, cards, coins;
        golf::upgrade_product_result::result_enum result;
    };
    using Result = golf::upgrade_product_result;
    for (auto [club, cards, money, result] :
         {Case{500, 4, 50, Result::success}, Case{500, 3, 50, Result::insufficient_level}, Case{500, 4, 49, Result::insufficient_funds},
          Case{501, 9, 999, Result::invalid_purchase}, Case{1, 9, 999, Result::invalid_purchase}}) {
        SCOPED_TRACE(testing::Message() << club << " " << cards << " " << money);
        RewardsTable table;
        table.Change([&](Player& player) {
            player.Give(6000, cards - player.Owned(6000));
            player.Give(coins, money - player.Owned(coins));
        });
        const int level = table.game.Stored().Owned(club), gems = table.game.Stored().Owned(cash);
        req request = PlayedMatch::Message(req::upgrade_product);
        request.upgrade_product_data = golf::upgrade_product{.id = club, .quantity = 1};
        const Result& answer = *table.Ask(request, req::upgrade_product_result).upgrade_product_result_data;
        EXPECT_EQ(answer.result, result);
        EXPECT_EQ(answer.purchase_id, std::to_string(club));
        const bool isUp = result == Result::success;
        EXPECT_EQ(table.game.Stored().Owned(club), level + isUp);
        EXPECT_EQ(table.game.Stored().Owned(coins), money - (isUp ? 50 : 0));
        EXPECT_EQ(table.game.Stored().Owned(cash), gems + isUp);
    }
}

TEST(Rewards, LuckyShotOnceForNothingThenForGold) {
    RewardsTable table;
    auto status = [&] {
        return *table.Ask(PlayedMatch::Message(req::lucky_shot_update_request), req::lucky_shot_update_response)
                    .lucky_shot_update_response_data;
    };
    auto shoot = [&](int ring) {
        const int hole = status().holeId;
        table.game.Send(PlayedMatch::Message(req::minigame_request));
        req request = PlayedMatch::Message(req::minigame_result);
        request.minigame_result_data = golf::minigame_result{.result = ring, .secondary_id = hole};
        return *table.Ask(request, req::minigame_response).minigame_response_data;
    };
    EXPECT_EQ(status().prizeId, 1);
    const int before = table.game.Stored().Owned(coins);
    const auto free = shoot(1);
    EXPECT_EQ(free.result, golf::minigame_response::success);
    EXPECT_EQ(free.prize->delta_amount, 500);
    EXPECT_EQ(table.game.Stored().Owned(coins), before + 500);
    EXPECT_EQ(status().prizeId, 3) << "better ones at the weekend";

    EXPECT_EQ(shoot(0).result, golf::minigame_response::not_eligible);  // nothing to shoot with
    table.Change([](Player& player) { player.Give(99990, 3); });
    EXPECT_EQ(shoot(1).prize->delta_amount, 75);
    EXPECT_EQ(shoot(1).result, golf::minigame_response::not_eligible);  // won already
    EXPECT_EQ(shoot(-1).result, golf::minigame_response::not_eligible);
    EXPECT_EQ(table.game.Stored().Owned(99990), 0);

    // A new day, with another hole and a free shot, while the player aims: what he was told holds for this ball.
    table.Change([](Player& player) { player.Give(99990, 1); });
    const int hole = status().holeId;
    table.server.Advance(24 * hour);
    table.game.Send(PlayedMatch::Message(req::minigame_request));
    req late = PlayedMatch::Message(req::minigame_result);
    late.minigame_result_data = golf::minigame_result{.result = 2, .secondary_id = hole};
    EXPECT_EQ(table.Ask(late, req::minigame_response).minigame_response_data->prize->delta_amount, 2000);
    EXPECT_EQ(table.game.Stored().Owned(99990), 0);
    EXPECT_EQ(status().prizeId, 1);
    EXPECT_NE(status().holeId, hole);
    table.server.Advance(24 * hour);
    shoot(-1);
    EXPECT_EQ(status().prizeId, 2) << "on a Monday";
}

TEST(Rewards, ANewLandBeginsWithAFreeMatch) {
    RewardsTable table;
    const auto holesAtHome = [&] {
        table.game.StartAnew();
        return table.game.state.new_holes_info_data.front().index;
    };
    const int before = holesAtHome();
    Progress::Won won;
    table.Change([&](Player& player) {
        const Tier home = *Tier::Find(table.server.sheets, 1);
        while (won.unlockedTiers.empty()) won = Progress::Pay(table.server, player, home, {.position = 1});
    });
    const int ticket = Tier::Find(table.server.sheets, static_cast<int>(won.unlockedTiers.front()))->freeTicket;
    EXPECT_EQ(won.unlockPrizes.at(0).items_id, ticket);
    EXPECT_EQ(table.game.Stored().Owned(ticket), 1);
    EXPECT_GT(holesAtHome(), before) << "there are harder ones at home, too";
}

TEST(Rewards, WhoMayPlayInALandHasAClubForIt) {
    const RewardsTable table;
    Player player = table.game.Stored();
    const std::vector<Tier> tiers = {{.id = 17, .levelNeeded = 23, .terrain = "Sakura"},
                                     {.id = 13, .levelNeeded = 12, .terrain = "Jungle"}};
    const auto give = [&](int level) {
        player.state.user_level = level;
        return Progress::GiveFirstClubs(player, tiers, table.server.sheets);
    };
    const auto bag = player.state.equipped_items->clubs;
    EXPECT_TRUE(give(22).empty());
    EXPECT_EQ(player.state.equipped_items->clubs, bag);
    EXPECT_EQ(give(23), std::vector{6050});
    EXPECT_EQ(player.Owned(550), 1);
    EXPECT_EQ(player.Owned(6050), 1);
    EXPECT_EQ(player.state.equipped_items->clubs.back(), 550);
    EXPECT_TRUE(give(24).empty()) << "once is enough";
}

TEST(Rewards, BadRequestsChangeNothing) {
    RewardsTable table;
    const std::string before = golf::Encode(table.game.Stored().state);
    std::vector<req> requests;
    auto& forged = requests.emplace_back(PlayedMatch::Message(req::update_equipped_items));
    forged.update_equipped_items_data = golf::customization_info{.clubs = {504}, .ball_items = {21}};  // not owned
    auto& purchase = requests.emplace_back(PlayedMatch::Message(req::purchase_product_request));
    purchase.purchase_product_request_data = golf::purchase_product{.purchase_id = "gems_5", .quantity = 1};  // costs money
    for (req::type_enum type : {req::bag_request, req::open_timed_bag_for_slot_request, req::open_timed_bag_for_product_request,
                                req::upgrade_product, req::consume_perk_request, req::minigame_result, req::hole_completed, req::shot_taken,
                                req::quit_game, req::change_ownership, req::field_ready, req::shootout_end})
        requests.push_back(PlayedMatch::Message(type));
    for (const req& request : requests) {
        SCOPED_TRACE(request.type);
        table.game.Send(request);
        EXPECT_EQ(golf::Encode(table.game.Stored().state), before);
    }
}

TEST(Rewards, PlayerThatCannotBeReadAgainIsPutBack) {
    RewardsTable table;
    req settings = PlayedMatch::Message(req::update_settings);
    settings.update_settings_request_data.Make().settings = {{}};  // names no setting
    table.game.Send(settings);
    table.game.StartAnew();
    EXPECT_EQ(table.game.state.settings.size(), 2u);  // as a new player has them
    EXPECT_TRUE(table.server.players.FindById(table.game.state.user_id));
}
