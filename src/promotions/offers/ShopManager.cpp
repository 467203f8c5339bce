#include "promotions/offers/ShopManager.h"

#include "engine/objects/TypeInfo.h"

using Corvalen::PromoSystem::ShopManager;

REGISTER(ShopManager) {
    Field("shopObject", &ShopManager::shopObject);
    Field("scrollRect", &ShopManager::scrollRect);
    Method("OnExitButtonClick", &ShopManager::OnExitButtonClick);
}
