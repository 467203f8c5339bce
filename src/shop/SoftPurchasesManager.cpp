#include "shop/SoftPurchasesManager.h"

#include "config/player/EarlyChange.h"
#include "protocol/Message.h"
#include "protocol/Player.h"
#include "protocol/Shop.h"

REGISTER(SoftPurchasesManager) {}

/// What the server took. An answer that doesn't say it means the price that was asked.
static int Paid(const golf::purchase_product_result& sold, const CostData& price) {
    using Update = golf::user_info_update;
    const Update::type_enum currency = price.CurrencyType == CostData::HardCurrency ? Update::cash : Update::coins;
    for (const Update& update : sold.product_updates)
        if (update.type == currency && update.delta_amount < 0) return -static_cast<int>(update.delta_amount);
    return price.Cost;
}

Question SoftPurchasesManager::RequestSoftPurchase(const Order& order, Heard heard) {
    if (const auto open = orders.find(order.product); open != orders.end()) {
        open->second.heard = std::move(heard);
        return open->second.asked;
    }
    const EarlyChange price(order.price.CurrencyType, -order.price.Cost);
    golf::req request = golf::Message<golf::req::purchase_product_request>(
        {.purchase_id = order.product, .quantity = order.quantity, .is_deal = order.isClubDeal});
    Open& open = orders[order.product];
    open.heard = std::move(heard);
    open.asked = Question::Ask<golf::req::purchase_product_response>(std::move(request), this, [=, this](const auto& answer) {
        const auto ended = orders.extract(order.product);
        if (const auto* sold = answer.Success()) price.Settle(-Paid(*sold, order.price));
        if (answer) Answered.Raise((*answer).purchase_product_response_data.OrDefault());
        ended.mapped().heard(answer);
    });
    return open.asked;
}
