#include "progression/missions/MissionProductButton.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/player/PlayerData.h"

REGISTER(MissionProductButton) {
    FIELDS(product, priced, owned, price);
}

void MissionProductButton::Refresh() {
    const ProductData* row = ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(product);
    const PlayerData* player = PlayerData::Instance();
    if (!row || !player) return;
    const ProductInfo* had = player->UserProducts->GetProductInfo(row->ProductId);
    const bool isOwned = had && had->quantity > 0;
    priced->SetActive(!isOwned);
    owned->SetActive(isOwned);
    price->SetupAndActivate(row->PurchasePrice, row->PurchaseCurrency);
}
