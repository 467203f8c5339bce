#include "server/rewards/Purchases.h"

#include "protocol/Player.h"

using Result = golf::purchase_product_result;
using Update = golf::user_info_update;

namespace {

Update NewBalance(const Player& player, int currency, int change) {
    return {
        .type = currency == Player::Coins ? Update::coins : Update::cash, .delta_amount = change, .final_amount = player.Owned(currency)};
}

}  // namespace

Result Purchases::Buy(Player& player, const std::string& id, const Sheets& sheets) {
    Result answer{.purchase_id = id, .result = Result::invalid_purchase};
    const Sheets::Row* row = sheets.Find("purchasesList", "id", id);
    const std::string kind = row ? row->Text("productType") : "";
    const bool isBox = kind == "type_bag", isCoins = kind == "type_soft_currency";
    if (!isBox && !isCoins && kind != "type_golden_shot") return answer;

    const int currency = row->Text("currency") == "coins" ? Player::Coins : Player::Cash;
    const int price = row->Number("price"), product = row->Number("productId"), amount = row->Number("amount", 1);
    if (player.Owned(currency) < price) {
        answer.result = Result::insufficent_funds;
        return answer;
    }
    answer.result = Result::success;
    player.Give(currency, -price);
    answer.product_updates.push_back(NewBalance(player, currency, -price));
    player.Give(product, amount);
    if (isCoins)
        answer.product_updates.push_back(NewBalance(player, Player::Coins, amount));
    else  // the game adds the final amount to what it has of boxes
        answer.product_updates.push_back({.type = Update::product,
                                          .delta_amount = amount,
                                          .final_amount = isBox ? amount : player.Owned(product),
                                          .product_id = product});
    return answer;
}
