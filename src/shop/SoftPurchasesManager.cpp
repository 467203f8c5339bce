#include "shop/SoftPurchasesManager.h"

#include <algorithm>

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Shop.h"
#include "shop/OnPurchaseProduct.h"

REGISTER(SoftPurchasesManager) {}

void SoftPurchasesManager::OnWake() {
    Manager::OnWake();
    ServeRoomsBelow<IPurchases>(this);
}

void SoftPurchasesManager::OnStart() {
    if (GolfNetworkManager* link = GolfNetworkManager::Instance()) link->OnConnectionEnded.Once(this, &SoftPurchasesManager::GiveUp);
}

void SoftPurchasesManager::Buy(const std::string& product, std::function<void(bool)> ended) {
    requests.push_back({product, std::move(ended)});
    OnPurchaseProduct::Request(product, 1);
}

void SoftPurchasesManager::ReceiveSoftPurchase(const golf::purchase_product_result& answer, bool isCounted) {
    const bool isBought = answer.result == golf::purchase_product_result::success;
    if (isBought && !isCounted) FinalizePurchase(answer);
    const auto asked = std::ranges::find(requests, answer.purchase_id, &Request::product);
    if (asked == requests.end()) return;
    const auto ended = std::move(asked->ended);
    requests.erase(asked);
    if (ended) ended(isBought);
}

void SoftPurchasesManager::FinalizePurchase(const golf::purchase_product_result& answer) {
    UserProducts& products = *PlayerData::Instance()->UserProducts;
    for (const golf::user_info_update& update : answer.product_updates) {
        products.UpdateProduct(update.product_id, update.type, static_cast<uint64_t>(update.final_amount), false);
        if (ProductIdsMapper::ProductIsLuckyShot(update.product_id)) products.SetLuckyShotOwned(static_cast<int>(update.final_amount));
    }
}

void SoftPurchasesManager::GiveUp() {
    for (const Request& request : std::exchange(requests, {}))
        if (request.ended) request.ended(false);
}
