#include "server/rewards/Purchases.h"

#include "protocol/Player.h"
#include "server/rewards/Drops.h"

using Result = golf::purchase_product_result;
using Update = golf::user_info_update;

namespace {

/// What the store was paid for: the product itself, by which others know that it was bought, and what comes with it.
std::vector<Update> Deliver(Player& player, const std::string& id, const Sheets::Row& row, const Sheets& sheets) {
    std::vector<Update> goods = {Drops::GiveBought(player, row.Number("productId"), row.Number("amount", 1), sheets)};
    if (const Sheets::Row* pack = sheets.Find("purchasesExtraProducts", "id", id))
        for (int i = 1; i <= pack->Number("numberOfProducts"); i++)
            goods.push_back(Drops::GiveBought(player, pack->Number("bundleProductID" + std::to_string(i)),
                                              pack->Number("bundleProductAmount" + std::to_string(i), 1), sheets));
    player.state.is_paying_customer = true;
    return goods;
}

}  // namespace

Result Purchases::Buy(Player& player, const golf::purchase_product& order, const Sheets& sheets) {
    const std::string& id = order.purchase_id;
    Result answer{.purchase_id = id, .result = Result::invalid_purchase};
    const Sheets::Row* row = sheets.Find("purchasesList", "id", id);
    if (row && row->Text("purchaseType") == "inapp_purchase") {
        if (order.multiplier_codes.empty()) return answer;
        answer.result = Result::success;
        if (player.records.try_emplace("receipt " + order.multiplier_codes.front(), id).second)
            answer.product_updates = Deliver(player, id, *row, sheets);
        return answer;
    }
    const std::string kind = row ? row->Text("productType") : "";
    if (kind != "type_bag" && kind != "type_soft_currency" && kind != "type_golden_shot" && kind != "type_daily_mission") return answer;

    const int currency = row->Text("currency") == "cash" ? Player::Cash : Player::Coins;
    const int price = row->Number("price"), product = row->Number("productId"), amount = row->Number("amount", 1);
    if (player.Owned(currency) < price) {
        answer.result = Result::insufficent_funds;
        return answer;
    }
    answer.result = Result::success;
    player.Give(currency, -price);
    answer.product_updates.push_back(player.News(currency, -price));
    answer.product_updates.push_back(Drops::GiveBought(player, product, amount, sheets));
    return answer;
}
