#include "server/rewards/Clubs.h"

#include <algorithm>
#include <set>

golf::upgrade_product_result Clubs::Upgrade(Player& player, int club, const Sheets& sheets) {
    using Result = golf::upgrade_product_result;
    Result answer{.purchase_id = std::to_string(club), .result = Result::invalid_purchase};
    const Sheets::Row* row = sheets.Find("club", "id", std::to_string(club));
    const Sheets::Row* item = sheets.Find("customizationList", "id", std::to_string(club));
    const int level = player.Owned(club);
    if (!row || !item || level < 1) return answer;

    const std::vector<int> cardsNeeded = row->Numbers("maxValuePerLevel");
    const auto next = static_cast<size_t>(level);
    const Sheets::Row* prices = sheets.Find("purchasesUpgradesList", "type", item->Text("upgradeTag"));
    if (next >= cardsNeeded.size() || !prices || next > prices->Numbers("priceList").size()) return answer;
    if (player.Owned(row->Number("quantityId")) < cardsNeeded[next]) {
        answer.result = Result::insufficient_level;
        return answer;
    }
    const int price = prices->Numbers("priceList")[next - 1];
    const int currency = prices->Part("currencyList", level - 1) == "cash" ? Player::Cash : Player::Coins;
    if (player.Owned(currency) < price) {
        answer.result = Result::insufficient_funds;
        return answer;
    }
    player.Give(currency, -price);
    player.Give(club, 1);
    for (const Sheets::Row& reward : sheets.Rows("clubUpgradeRewards"))
        if (reward.Text("Rarity") == item->Text("rarity") && reward.Number("Level") == level + 1)
            player.Give(Player::Cash, reward.Number("RewardGemsAmount"));
    answer.result = Result::success;
    return answer;
}

golf::customization_info Clubs::Wearable(const Player& player, const golf::customization_info& wished, const Sheets& sheets) {
    golf::customization_info worn;
    std::set<std::string> types;
    auto take = [&](const std::vector<std::int32_t>& from, std::vector<std::int32_t>& to) {
        for (std::int32_t id : from) {
            const Sheets::Row* item = sheets.Find("customizationList", "id", std::to_string(id));
            if (!item || (player.Owned(id) < 1 && item->Text("default") != "YES")) continue;
            if (types.insert(item->Text("type")).second) to.push_back(id);
        }
    };
    take(wished.clubs, worn.clubs);
    take(wished.ball_items, worn.ball_items);
    return worn;
}
