#include "customization/clubs/OnUpgradeProduct.h"

#include "customization/clubs/ClubsManager.h"
#include "engine/data/Numbers.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Shop.h"

CALLBACK_HANDLER(OnUpgradeProduct)

OnUpgradeProduct::OnUpgradeProduct() {
    RegisterEvent(golf::req::upgrade_product_result, &OnUpgradeProduct::Receive);
}

void OnUpgradeProduct::Request(int productId, int quantity) {
    golf::req request;
    request.type = golf::req::upgrade_product;
    request.upgrade_product_data.Make() = {productId, quantity};
    GolfNetworkManager::Send(std::move(request));
}

void OnUpgradeProduct::Receive(const golf::req& message) {
    const golf::upgrade_product_result& answer = message.upgrade_product_result_data.OrDefault();
    const std::optional<int> clubId = Numbers::ParseInt(answer.purchase_id);
    ClubsManager* clubs = ClubsManager::Instance();
    if (!clubs) return;
    if (clubId && answer.result == golf::upgrade_product_result::success)
        clubs->OnUpgradeBallResults(*clubId);
    else
        clubs->OnUpgradeProductError(clubId.value_or(0));
}
