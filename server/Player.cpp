#include "server/Player.h"

#include <algorithm>

#include "config/ConfigurationVersion.h"
#include "protocol/Boxes.h"
#include "protocol/LuckyShot.h"
#include "protocol/Match.h"
#include "protocol/PiggyBank.h"
#include "protocol/Player.h"
#include "protocol/Settings.h"
#include "protocol/Shop.h"
#include "server/Sheets.h"

namespace {

constexpr int BoxSlots = 4;

void AddTiers(golf::session_state& state, const Sheets& sheets) {
    std::string matches;
    for (const auto* sheet : {"playerMatchesList", "newPlayerMatchesList"}) {
        for (const Sheets::Row& tier : sheets.Rows(sheet)) {
            int id = tier.Number("id");
            state.tiers_status.push_back(
                {.id = static_cast<std::uint32_t>(id),
                 .status = tier.Number("levelLockForTrophies") <= 1 ? golf::tier_status::unlocked : golf::tier_status::locked});
            matches += (matches.empty() ? "" : ",") + ('"' + std::to_string(id) + "\":[0,0,0]");
        }
    }
    state.matches_status = "{" + matches + "}";
}

void AddRewards(golf::session_state& state, const Sheets& sheets) {
    for (int slot = 1; slot <= BoxSlots; slot++) state.user_timed_bags.push_back({.slot = slot, .status = golf::user_timed_bag::empty});
    state.daily_bonus_type = golf::session_state::coins;
    state.daily_bonus_quantity = sheets.First("generalList").Number("freeCoinsBonus", 500);

    const auto& holes = sheets.Rows("luckyShotHoles");
    state.lucky_shot_status = golf::lucky_shot{.holeId = holes.empty() ? 5001 : holes.front().Number("id"),
                                               .prizeId = 1,
                                               .spawnPointId = 1,
                                               .already_won = {0, 0, 0, 0},
                                               .golden_prizes = {false, false, false, false}};
}

}  // namespace

Player Player::Create(const std::string& id, const std::string& name, const Sheets& sheets) {
    Player player;
    golf::session_state& state = player.state;
    state.latest_configuration = DEFAULT_LATEST;
    state.user_id = id;
    state.user_display_name = name;
    state.user_coins = 1000;
    state.user_bucks = 100;
    state.user_level = 1;
    state.country_code = "GB";
    state.is_first_login_ever = true;
    state.equipped_items = golf::customization_info{.clubs = {500, 600, 700, 812, 900}, .ball_items = {0, 1000, 1500}};
    for (int product : {500, 600, 700, 812, 900, 0, 1000, 1500}) state.products.push_back({.id = product, .quantity = 1});
    for (int cards : {6000, 6100, 6200, 6312, 6400}) state.products.push_back({.id = cards, .quantity = 1});  // one for each of these clubs
    state.user_abtests = {{.test_id = "shootout", .test_group = "A"}, {.test_id = "common_bag_video_card", .test_group = "A"}};
    state.tutorial_data.Make();
    AddTiers(state, sheets);
    AddRewards(state, sheets);
    return player;
}

std::int32_t Player::Owned(std::int32_t product) const {
    if (product == Player::Coins) return static_cast<std::int32_t>(state.user_coins);
    if (product == Player::Cash) return static_cast<std::int32_t>(state.user_bucks);
    auto found = std::ranges::find(state.products, product, &golf::product_info::id);
    return found == state.products.end() ? 0 : found->quantity;
}

void Player::Give(std::int32_t product, std::int32_t quantity) {
    auto total = [&](std::uint64_t owned) {
        return static_cast<std::uint64_t>(std::max<std::int64_t>(0, static_cast<std::int64_t>(owned) + quantity));
    };
    if (product == Player::Coins) {
        state.user_coins = total(state.user_coins);
    } else if (product == Player::Cash) {
        state.user_bucks = total(state.user_bucks);
    } else {
        auto found = std::ranges::find(state.products, product, &golf::product_info::id);
        if (found == state.products.end()) found = state.products.insert(found, {.id = product});
        found->quantity = std::max(0, found->quantity + quantity);
    }
}

golf::user_info_update Player::News(std::int32_t product, std::int32_t change) const {
    using Update = golf::user_info_update;
    return {.type = product == Coins  ? Update::coins
                    : product == Cash ? Update::cash
                                      : Update::product,
            .delta_amount = change,
            .final_amount = Owned(product),
            .product_id = product};
}
