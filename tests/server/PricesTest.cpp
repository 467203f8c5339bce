// A price that is crossed out is one that the shop asks, for the same thing or for all that an offer holds.
#include <gtest/gtest.h>

#include <climits>

#include "server/OnePlayer.h"

namespace {

constexpr int coins = 8000, gems = 8001;

class Prices : public testing::Test, protected OnePlayer {
protected:
    const std::vector<Sheets::Row>& Rows() const { return server.sheets.Rows("purchasesList"); }
    static bool IsInShop(const Sheets::Row& row) { return !row.Text("shopSection").empty(); }

    /// The least that so much of a currency costs in packs.
    int CostOf(int currency, int amount) const {
        if (amount <= 0) return 0;
        int least = INT_MAX;
        for (const Sheets::Row& pack : Rows())
            if (IsInShop(pack) && pack.Number("productId") == currency && pack.Number("amount") * 8 > amount)
                least = std::min(least, pack.Number("price") + CostOf(currency, amount - pack.Number("amount")));
        return least;
    }
    int GemsFor(int product, int amount) const {
        if (product == gems) return amount;
        if (product == coins) return CostOf(coins, amount);
        for (const Sheets::Row& row : Rows())
            if (IsInShop(row) && row.Number("productId") == product) return amount * row.Number("price");
        return 0;
    }
};

}  // namespace

TEST_F(Prices, WhatIsCrossedOutWasAsked) {
    int offers = 0;
    for (const Sheets::Row& offer : Rows()) {
        const int before = offer.Number("previousPrice"), price = offer.Number("price");
        if (before == 0) continue;
        SCOPED_TRACE(offer.Text("id"));
        offers++;
        int worth = GemsFor(offer.Number("productId"), offer.Number("amount"));
        if (const Sheets::Row* pack = server.sheets.Find("purchasesExtraProducts", "id", offer.Text("id")))
            for (int i = 1; i <= pack->Number("numberOfProducts"); i++)
                worth +=
                    GemsFor(pack->Number("bundleProductID" + std::to_string(i)), pack->Number("bundleProductAmount" + std::to_string(i)));
        EXPECT_GE(offer.Text("currency") == "money" ? CostOf(gems, worth) : worth, before);
        EXPECT_NEAR(100 * (before - price) / before, offer.Number("freePercentage"), 1) << "the share that it is cheaper by";
    }
    EXPECT_GT(offers, 4);
    for (const Sheets::Row& deal : server.sheets.Rows("newShopDeal"))
        EXPECT_TRUE(deal.Text("id") != "deal_ball" || deal.Text("old_cost").empty()) << "nobody sells looks for another price";
}
