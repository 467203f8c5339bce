#include "shop/OnPurchaseProduct.h"

#include "net/GolfNetworkManager.h"
#include "net/session/OnSessionState.h"
#include "protocol/Shop.h"
#include "shop/SoftPurchasesManager.h"

CALLBACK_HANDLER(OnPurchaseProduct)

OnPurchaseProduct::OnPurchaseProduct() {
    RegisterEvent(golf::req::purchase_product_response, &OnPurchaseProduct::Receive);
}

void OnPurchaseProduct::Request(const std::string& product, int quantity) {
    golf::req message;
    message.type = golf::req::purchase_product_request;
    message.purchase_product_request_data = golf::purchase_product{.purchase_id = product, .quantity = quantity};
    GolfNetworkManager::Send(std::move(message));
}

void OnPurchaseProduct::Receive(const golf::req& message) {
    if (SoftPurchasesManager* shop = SoftPurchasesManager::Instance())
        shop->ReceiveSoftPurchase(message.purchase_product_response_data.OrDefault(), OnSessionState::IsOlderThanSession(message));
}
