#include "shop/piggybank/UIShopPiggyBankSection.h"

#include "shop/piggybank/GolfPiggyBankManager.h"

REGISTER(UIShopPiggyBankSection, UIScrollableArea) {
    FIELDS(piggyItem);
}

bool UIShopPiggyBankSection::ShouldExist() {
    const GolfPiggyBankManager* manager = GolfPiggyBankManager::Instance();
    return manager && manager->IsPiggyBankVisible();
}
