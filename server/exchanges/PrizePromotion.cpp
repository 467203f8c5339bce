// "Own all of these, and a box is yours."
#include <algorithm>

#include "protocol/Message.h"
#include "server/Exchange.h"
#include "server/rewards/Drops.h"

/// The row of the prize, if the player has all that it asks for, and hasn't got it yet.
static const Sheets::Row* PrizeDue(const Player& player, const std::string& promotion, const Sheets& sheets) {
    const Sheets::Row* prize = sheets.Find("pomRewards", "promoId", promotion);
    if (!prize || player.Owned(prize->Number("rewardProductId")) > 0) return nullptr;
    const bool ownsAll = std::ranges::all_of(sheets.Rows("pomProductsList"), [&](const Sheets::Row& product) {
        return product.Text("promoId") != promotion ||
               player.Owned(product.Number("productId")) >= product.Number("productNeededQuantity", 1);
    });
    return ownsAll ? prize : nullptr;
}

EXCHANGE(pom_prize_request) {
    Player& player = client.player;
    golf::req answer = golf::Message(golf::req::bag_response);
    golf::bag_response& result = answer.bag_response_data.Make();
    result.result = golf::bag_response::bag_not_owned;
    if (const Sheets::Row* prize = PrizeDue(player, request.pom_id, server.sheets)) {
        const Sheets::Row* box = server.sheets.Find("bagsList", "itemsType", prize->Text("promoBagCategory"));
        result.result = golf::bag_response::success;
        if (box) result.items_won = Drops::OfBox(server.sheets, box->Number("id"), player, server.random);
        result.items_won.push_back({.items_id = prize->Number("rewardProductId"), .quantity = 1});
        Drops::Give(player, result.items_won, server.sheets);
    }
    result.products = Drops::PlainBoxesOf(player);
    client.Send(answer);
}
