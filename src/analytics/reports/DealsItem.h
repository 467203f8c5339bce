#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "shop/dailydeals/GolfDailyDealsManager.h"

class Json;
namespace golf {
struct purchase_product_result;
}

/// One thing in one of the day's offers, as a visitor of the shop found it and left it.
class DealsItem {
public:
    /// Those that are offered now.
    static std::vector<DealsItem> CreateDealsList();

    /// A random one is a placeholder until the player has bought it.
    int SettledId() const { return replacementId > 0 ? replacementId : id; }
    void Replace(int productId);
    void OnPurchaseEvent(std::uint64_t eventId);
    void UpdateStatusOnShopExit();

    Json CreateDealItemDict() const;
    const std::vector<std::uint64_t>& PurchaseEventIds() const { return purchaseEventIds; }

private:
    int id = 0, replacementId = 0;
    std::string offerId;
    const char *type = "", *dealStatus = "", *itemStatusBefore = "", *itemStatusAfter = "";
    std::vector<std::uint64_t> purchaseEventIds;
};

/// Learns what the random things of the day's offers turned out to be.
class DealsRandomItemReplacements {
public:
    void OnDealsChanged() { replacements.clear(); }
    /// `deal` was bought. Its random things are what came besides the others.
    void Detect(const DailyOffer& deal, const golf::purchase_product_result& purchase);
    void Apply(std::vector<DealsItem>& items) const;

private:
    std::map<int, int> replacements;  // by the placeholder
};
