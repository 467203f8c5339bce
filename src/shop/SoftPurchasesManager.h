#pragma once

#include <deque>
#include <functional>
#include <string>

#include "core/scene/Manager.h"
#include "menu/Purchases.h"

namespace golf {
struct purchase_product_result;
}

/// The way to everything that is paid with coins or gems. The server takes the price and gives the product; its answer brings both here.
class SoftPurchasesManager final : public Manager<SoftPurchasesManager>, public IPurchases {
public:
    void Buy(const std::string& product, std::function<void(bool isBought)> ended) override;
    /// `isCounted`: what was bought is among the player's things already.
    void ReceiveSoftPurchase(const golf::purchase_product_result& answer, bool isCounted);

    void OnWake() override;
    void OnStart() override;

private:
    struct Request {
        std::string product;
        std::function<void(bool)> ended;
    };
    void FinalizePurchase(const golf::purchase_product_result& answer);
    /// No answer comes over a link that is lost.
    void GiveUp();

    std::deque<Request> requests;  // answered in their order
};
