#include "journeys/screens/MenuScreens.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "menu/Menu.h"
#include "shop/screen/UIShopBoxInfoPopup.h"
#include "shop/screen/UIShopPopup.h"
#include "shop/deals/UIShopDealDescriptionPopup.h"
#include "ui/screens/UIManager.h"

static void ShowShop(const char* section) {
    UIShopPopup::AreaToBeShownAtStartup = section;
    Menu::Open("UIShopPage");
}
static void ShowBox(const char* product) {
    ShowShop("Boxes");
    UIManager::Instance->Get<UIShopBoxInfoPopup>()->Setup(*ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData(product));
    UIManager::Instance->Show<UIShopBoxInfoPopup>();
}

static const MenuScreens shop = {
    {"UIShopPage", [] { ShowShop(""); }},
    {"UIShopPage_boxes", [] { ShowShop("Boxes"); }},
    {"UIShopPage_gems", [] { ShowShop("HardCurrency"); }},
    {"UIShopPage_coins", [] { ShowShop("SoftCurrency"); }},
    {"UIShopBoxInfoPopup", [] { ShowBox("bag_common"); }},
    {"UIShopBoxInfoPopup_vip", [] { ShowBox("bag_vip"); }},
    {"UIShopDealDescriptionPopup", [] { UIShopDealDescriptionPopup::ShowClubDeal(0); }},
    {"UIFreeCoinsPopup", [] { Menu::Open("UIFreeCoinsPopup"); }},
};
