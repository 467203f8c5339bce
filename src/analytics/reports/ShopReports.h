#pragma once

#include <optional>
#include <string>
#include <vector>

#include "analytics/reports/DealsItem.h"
#include "engine/objects/Component.h"
#include "menu/Menu.h"

/// Visits of the shop and of the popup with free things, and the piggy bank.
class ShopReports final : public Component {
public:
    void OnStart() override;

private:
    void OnScreenEntered(const std::string& name);
    void OnScreenLeft(const std::string& name);

    // The shop
    void OnShopDoor(Menu::ShopDoor door);
    void OnShopEnter();
    void OnDealsChanged();
    void OnVirtualPurchase(const golf::purchase_product_result& purchase);
    void OnShopExit();

    // What is free
    void OnFreeItemsPopupEnter();
    void OnRewardReady();
    void OnFreeItemsPopupExit();

    struct ShopVisitData {
        double entryTimeStamp = 0;  // on the device's own clock
        std::string Origin, SectionEntry;
        bool ShopWasShownAsPopup = false;
        std::vector<DealsItem> DealsItems, ElapsedDealsItems;  // offered now, and those that they have replaced meanwhile
        std::vector<std::uint64_t> VirtualPurchaseEventIds;
    };
    std::optional<ShopVisitData> shopVisit;
    DealsRandomItemReplacements replacements;
    const char *openingButton = "", *buttonStatus = "normal";  // that led to the shop, and how it looked

    struct FreeItemsData {
        std::string Placement;
        std::string_view FreeCoins = "not_available", FreeChest = "not_available";
        int FreeCoinsAmount = 0;
        std::vector<bool> ProgressiveRewards = std::vector<bool>(4);  // steps of the ladder of videos
    };
    FreeItemsData freeItems;
};
