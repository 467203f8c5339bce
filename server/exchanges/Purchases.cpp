// What is paid with coins or cash.
#include "server/rewards/Purchases.h"

#include "config/player/ProductIdsMapper.h"
#include "protocol/Message.h"
#include "server/Exchange.h"
#include "server/rewards/Clubs.h"
#include "server/rewards/Deals.h"
#include "server/rewards/PiggyBanks.h"
#include "server/rewards/Season.h"

/// Each purchase of a player has a number of its own.
static void Number(Player& player, golf::purchase_product_result& purchase) {
    constexpr const char* last = "last purchase";
    if (purchase.result != golf::purchase_product_result::success) return;
    purchase.virtual_purchase_event_id = player.Recall<golf::purchase_product_result>(last).virtual_purchase_event_id + 1;
    player.Remember(last, golf::purchase_product_result{.purchase_id = purchase.purchase_id,
                                                        .result = purchase.result,
                                                        .virtual_purchase_event_id = purchase.virtual_purchase_event_id});
}

EXCHANGE(upgrade_product) {
    client.Send(golf::Message<golf::req::upgrade_product_result>(
        Clubs::Upgrade(client.player, request.upgrade_product_data.OrDefault().id, server.sheets)));
}

EXCHANGE(consume_perk_request) {
    const int power = static_cast<int>(request.consume_perk_request_data.OrDefault().perk_id);
    const bool isOwned = ProductIdsMapper::ProductIsBallPower(power) && client.player.Owned(power) > 0;
    if (isOwned) client.player.Give(power, -1);
    golf::req answer = golf::Message(golf::req::consume_perk_response);
    answer.consume_perk_response_data.Make().result =
        isOwned ? golf::consume_perk_response::success : golf::consume_perk_response::not_owned;
    client.Send(answer);
}

EXCHANGE(purchase_product_request) {
    golf::req answer = golf::Message(golf::req::purchase_product_response);
    const golf::purchase_product order = request.purchase_product_request_data.OrDefault();
    const auto deal = Deals(server, client.player).Buy(order);
    PiggyBanks bank(server, client.player);
    const bool isBank = bank.IsSoldAs(order.purchase_id);
    answer.purchase_product_response_data = deal     ? *deal
                                            : isBank ? bank.Buy(order.purchase_id)
                                                     : Purchases::Buy(client.player, order, server.sheets);
    Number(client.player, *answer.purchase_product_response_data);
    client.Send(answer);
    Season::TellOfPass(client);
    if (isBank && answer.purchase_product_response_data->result == golf::purchase_product_result::success) bank.Open(client);
}
