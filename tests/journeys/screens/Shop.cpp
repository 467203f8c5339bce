#include "protocol/Shop.h"

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ProductsDataHandler.h"
#include "config/player/PlayerData.h"
#include "engine/storage/Settings.h"
#include "journeys/screens/MenuScreens.h"
#include "menu/Menu.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"
#include "shop/deals/UIShopDealDescriptionPopup.h"
#include "shop/freerewards/UIFreeCoinsPopup.h"
#include "shop/screen/UIShopBoxInfoPopup.h"
#include "shop/screen/UIShopPopup.h"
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

/// A day with these offers beside the main one.
static void ShowOffers(std::vector<golf::shop_deal_card> offers, bool isEnding = false) {
    golf::shop_deal_status set{.cards = std::move(offers), .seconds_remaining = isEnding ? 3 : 40'000, .creation_timestamp = 1};
    set.cards.push_back(
        {.id = "daily_deal", .items = {602}, .quantities = {1}, .costs = {500}, .currencies = {"coin"}, .remaining = 1, .max_buyable = 1});
    Settings::Player().SetInt(PlayerData::Instance()->Id() + "_deal_timestamp", set.creation_timestamp);  // no promotion pushes it aside
    GolfDailyDealsManager::Instance()->ReceivedDataFromServer(set);
    ShowShop("DailyOffers");
}
static golf::shop_deal_card Offer(const char* id, std::vector<int> items, std::vector<int> quantities, int remaining = 1) {
    using Card = golf::shop_deal_card;
    return {.box_type = items.size() > 1 ? Card::big : Card::small,
            .id = id,
            .items = std::move(items),
            .quantities = std::move(quantities),
            .costs = {80},
            .currencies = {"cash"},
            .remaining = remaining,
            .max_buyable = 1};
}
static void ShowOffer(golf::shop_deal_card offer) {
    const std::string id = offer.id;
    ShowOffers({std::move(offer)});
    UIShopDealDescriptionPopup::ShowDailyOffer(id);
}

static const MenuScreens shop = {
    {"UIShopPage_big",
     [] {
         ShowOffers({Offer("deal_big_chest", {3001, 8000}, {1, 1000})});
     }},
    {"UIShopPage_medium",
     [] {
         ShowOffers({Offer("deal_ball", {5}, {1}), Offer("deal_coins", {8000}, {2500})});
     }},
    {"UIShopPage_soldout",
     [] {
         ShowOffers({Offer("deal_club_cards", {501}, {5}, 0), Offer("deal_big_chest", {3001}, {1})});
     }},
    {"UIShopPage_ending",
     [] {
         ShowOffers({Offer("deal_ball", {5}, {1}), Offer("deal_coins", {8000}, {2500})}, true);
     }},
    {"UIShopDealDescriptionPopup_two",
     [] {
         ShowOffer(Offer("deal_big_chest", {3001, 8000}, {1, 1000}));
     }},
    {"UIShopDealDescriptionPopup_ball", [] { ShowOffer(Offer("deal_ball", {5}, {1})); }},
    {"UIShopPage", [] { ShowShop(""); }},
    {"UIShopPage_boxes", [] { ShowShop("Boxes"); }},
    {"UIShopPage_gems", [] { ShowShop("HardCurrency"); }},
    {"UIShopPage_coins", [] { ShowShop("SoftCurrency"); }},
    {"UIShopBoxInfoPopup", [] { ShowBox("bag_common"); }},
    {"UIShopBoxInfoPopup_vip", [] { ShowBox("bag_vip"); }},
    {"UIShopDealDescriptionPopup", [] { UIShopDealDescriptionPopup::ShowClubDeal(0); }},
    {"UIFreeCoinsPopup", [] { Menu::Open("UIFreeCoinsPopup"); }},
    {"UIFreeCoinsPopup_apple",
     [] {
         Menu::Open("UIFreeCoinsPopup");
         auto& popup = *UIManager::Instance->Get<UIFreeCoinsPopup>();
         popup.loginRoot->SetActive(false);
         popup.loginChoiceRoot->SetActive(true);  // as devices with an Apple login show it
     }},
    {"UIShopPage_test_deals",
     [] {
         GolfDailyDealsManager::Instance()->SetupTestDeals(4, true);
         ShowShop("DailyOffers");
     }},
};
