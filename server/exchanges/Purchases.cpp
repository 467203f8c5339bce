// What is paid with coins or cash.
#include "protocol/Shop.h"
#include "server/Exchange.h"
#include "server/rewards/Clubs.h"
#include "server/rewards/Drops.h"

EXCHANGE(upgrade_product) {
    golf::req answer;
    answer.type = golf::req::upgrade_product_result;
    answer.upgrade_product_result_data = Clubs::Upgrade(client.player, request.upgrade_product_data.OrDefault().id, client.server.sheets);
    client.Send(answer);
}

EXCHANGE(consume_perk_request) {
    constexpr int first = 9000, last = 9999;
    const int power = static_cast<int>(request.consume_perk_request_data.OrDefault().perk_id);
    const bool isOwned = power >= first && power <= last && client.player.Owned(power) > 0;
    if (isOwned) client.player.Give(power, -1);
    golf::req answer;
    answer.type = golf::req::consume_perk_response;
    answer.consume_perk_response_data.Make().result =
        isOwned ? golf::consume_perk_response::success : golf::consume_perk_response::not_owned;
    client.Send(answer);
}

// Boxes, coins and golden shots. What costs money is bought elsewhere.
EXCHANGE(purchase_product_request) {
    using Result = golf::purchase_product_result;
    using Update = golf::user_info_update;
    constexpr int coins = 8000, cash = 8001;
    const std::string& id = request.purchase_product_request_data.OrDefault().purchase_id;
    const Sheets& sheets = client.server.sheets;
    Player& player = client.player;

    golf::req answer;
    answer.type = golf::req::purchase_product_response;
    Result& result = answer.purchase_product_response_data.Make();
    result.purchase_id = id;
    result.result = Result::invalid_purchase;
    const Sheets::Row* row = sheets.Find("purchasesList", "id", id);
    const std::string kind = row ? row->Text("productType") : "";
    if (kind == "type_bag" || kind == "type_soft_currency" || kind == "type_golden_shot") {
        const int currency = row->Text("currency") == "coins" ? coins : cash;
        const int price = row->Number("price"), product = row->Number("productId"), amount = row->Number("amount", 1);
        if (player.Owned(currency) < price) {
            result.result = Result::insufficent_funds;
        } else {
            result.result = Result::success;
            player.Give(currency, -price);
            player.Give(product, amount);
            result.product_updates.push_back(
                {.type = currency == coins ? Update::coins : Update::cash, .delta_amount = -price, .final_amount = player.Owned(currency)});
            if (kind == "type_soft_currency")
                result.product_updates.push_back({.type = Update::coins, .delta_amount = amount, .final_amount = player.Owned(coins)});
            else  // the game adds the final amount to what it has of boxes
                result.product_updates.push_back({.type = Update::product,
                                                  .delta_amount = amount,
                                                  .final_amount = kind == "type_bag" ? amount : player.Owned(product),
                                                  .product_id = product});
        }
    }
    client.Send(answer);
}
