#include "promotions/offers/ShopManager.h"

#include "engine/objects/TypeInfo.h"

using Corvalen::PromoSystem::ShopManager;

REGISTER(ShopManager) {
    FIELDS(shopObject, scrollRect);
    METHODS(OnExitButtonClick);
}
