#pragma once

#include <map>
#include <string>

#include "config/player/CostData.h"
#include "core/scene/Manager.h"
#include "net/Question.h"

namespace golf {
struct purchase_product_result;
}

/// Buys with coins and gems. Whoever buys has looked whether the player can pay, and takes in what the answer brings.
class SoftPurchasesManager final : public Manager<SoftPurchasesManager> {
public:
    struct Order {
        std::string product;  // a row of the sheet "purchasesList", or the id of a deal
        CostData price;       // shows as paid until the answer says otherwise
        bool isClubDeal = false;
        int quantity = 1;
    };
    /// A product that is ordered once more before the answer comes is bought once: only the last one hears of it.
    using Heard = std::function<void(const Question::Answer<golf::purchase_product_result>&)>;
    Question RequestSoftPurchase(const Order& order, Heard heard);

    /// Before the buyer hears it, who may open another screen. Whatever it says.
    Event<const golf::purchase_product_result&> Answered;

private:
    struct Open {
        Question asked;
        Heard heard;
    };
    std::map<std::string, Open> orders;  // by product
};
