// Deals that get dearer, and daily offers that make room for promotions.
#include "Feature.h"
#include "menu/doors/Promotions.h"
#include "protocol/Shop.h"
#include "rewards/RewardWorld.h"
#include "shop/SoftPurchasesManager.h"
#include "shop/Store.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"
#include "shop/deals/DealsManager.h"
#include "shop/deals/UIShopDealDescriptionPopup.h"

namespace {

TEST(PriceLadder, GoesUpWithEachThatIsSold) {
    struct Case {
        int remaining, most, boughtInThisSession;
        int price, former;
        const char* currency;
        bool canBeBought;
    };
    for (const auto& [remaining, most, boughtInThisSession, price, former, currency, canBeBought] : {
             Case{3, 3, 0, 100, 200, "coin", true}, Case{3, 3, 1, 250, 300, "coin", true},
             Case{1, 3, 0, 500, 300, "cash", true},   // two were sold before; the last former price holds
             Case{3, 3, 3, 500, 300, "cash", false},  // and the last price, too
             Case{4, 3, 0, 100, 200, "coin", true},   // more are left than there ever were
         }) {
        SCOPED_TRACE(price);
        const PriceLadder ladder{.prices = {100, 250, 500},
                                 .discounts = {200, 300},
                                 .currencies = {"coin", "coin", "cash"},
                                 .remaining = remaining,
                                 .most = most,
                                 .boughtInThisSession = boughtInThisSession};
        EXPECT_EQ(ladder.GetPrice(), price);
        EXPECT_EQ(ladder.GetDiscount(), former);
        EXPECT_EQ(ladder.GetCurrency(), currency);
        EXPECT_EQ(ladder.GetCanBeBought(), canBeBought);
    }
    EXPECT_EQ(PriceLadder().GetPrice(), 0);
}

struct Promotions : Feature<IPromotions> {
    ShopBadge GetShopBadge() const override { return {}; }
    bool IsOfferActive(const std::string&) const override { return false; }
    bool WantsStartPagePopup() const override { return false; }
    std::string LobbyButtonLayout() const override { return {}; }
    bool AreLoaded() const override { return areLoaded; }
    std::vector<std::string> ActiveAndWithBubbleOffers() const override { return active; }
    bool areLoaded = true;
    std::vector<std::string> active;
};

class DailyDealsTest : public testing::Test {
protected:
    /// The main deal and another one.
    void Receive(int generation) {
        golf::shop_deal_status set{.seconds_remaining = 1000, .creation_timestamp = generation};
        for (const char* id : {"daily_deal", "deal_coins", "none"})
            set.cards.push_back({.box_type = golf::shop_deal_card::small,
                                 .id = id,
                                 .items = {8000},
                                 .quantities = {500},
                                 .costs = {50},
                                 .currencies = {"cash"},
                                 .remaining = 1,
                                 .max_buyable = 1});
        deals.ReceivedDataFromServer(set);
    }
    size_t Offers() const { return deals.GetSpecialOffers().size(); }

    RewardWorld world;
    Promotions promotions;
    SceneObject& shop = SceneObject::Create("Shop");
    SoftPurchasesManager& purchases = shop.Add<SoftPurchasesManager>();
    Store& store = shop.Add<Store>();
    GolfDailyDealsManager& deals = shop.Add<GolfDailyDealsManager>();
};

TEST_F(DailyDealsTest, WaitForThePromotions) {
    promotions.areLoaded = false;
    Receive(1);
    EXPECT_EQ(Offers(), 1u) << "a promotion may come";
    promotions.areLoaded = true;
    world.RunFrame();
    EXPECT_EQ(Offers(), 2u);
}

TEST_F(DailyDealsTest, StepBackForAPromotionThatHasJustBegun) {
    Receive(1);
    deals.SaveCurrentDealsGenerationTimestamp();
    promotions.active = {"spring-sale"};
    promotions.OfferWithBubbleBegan.Raise("spring-sale");
    Receive(1);
    EXPECT_EQ(Offers(), 2u) << "the player knows these already";
    Receive(2);
    EXPECT_EQ(Offers(), 1u);

    world.clocks.Advance(700);  // the sheet says 600 seconds
    Receive(2);
    EXPECT_EQ(Offers(), 1u) << "this set stays as it was shown first";
    Receive(3);
    EXPECT_EQ(Offers(), 2u);

    promotions.OfferEnded.Raise("spring-sale");
    promotions.OfferWithBubbleBegan.Raise("summer");
    promotions.active = {};
    Receive(4);
    EXPECT_EQ(Offers(), 2u) << "it's over already";
}

TEST_F(DailyDealsTest, DevelopersHaveSetsOfTheirOwn) {
    deals.SetupTestDeals(3, false);
    ASSERT_EQ(Offers(), 3u);
    EXPECT_EQ(deals.GetSpecialOffers()[0].OfferType, DailyDealType::SMALL);
    EXPECT_EQ(deals.GetSpecialOffers()[1].OfferType, DailyDealType::BIG);
    EXPECT_EQ(deals.GetSpecialOffers()[1].items.size(), 2u);
    EXPECT_TRUE(deals.IsDealNew());

    deals.SetupTestDealsFromOption(2, 1, 1, 0, 0);
    ASSERT_EQ(Offers(), 2u);
    EXPECT_EQ(deals.GetSpecialOffers()[1].OfferType, DailyDealType::BIG);
    EXPECT_EQ(deals.GetSpecialOffers()[1].items.size(), 1u);
    deals.SetupTestDealsFromOption(3, 1, 1, 2, 6);
    EXPECT_EQ(Offers(), 2u) << "there is no sixth type";
    EXPECT_EQ(deals.GetSpecialOffers()[1].OfferType, DailyDealType::MEDIUM);
}

TEST_F(DailyDealsTest, EndOnce) {
    int told = 0;
    deals.OnDealsAreEnding.Do(&promotions, [&] { told++; });
    Receive(1);
    for (int i = 0; i < 3; i++) {
        world.clocks.Advance(498);
        world.RunFrame();
    }
    EXPECT_EQ(told, 1);
    EXPECT_TRUE(deals.GetThisDealIsEndingIn5Secs());
    Receive(2);
    world.RunFrame();
    EXPECT_EQ(told, 1);
}

/// The next set may come without a warning, when the phone has slept for a moment. Its deals have the same names.
TEST_F(DailyDealsTest, AnotherDealIsNotSoldInThePopupOfTheLastOne) {
    DealsManager& clubDeals = shop.Add<DealsManager>();
    const auto receive = [&](int club) {
        clubDeals.SetupDeals({.cards = {{.id = club, .prizes = {100}, .currencies = {"coin"}, .remaining = 1, .max_buyable = 1}},
                              .seconds_remaining = 1000});
        world.RunFor(1);
    };
    receive(500);
    UIShopDealDescriptionPopup::ShowClubDeal(0);
    world.RunFor(1);
    receive(500);
    EXPECT_TRUE(UIManager::Instance->IsActiveInScene<UIShopDealDescriptionPopup>());
    receive(501);
    EXPECT_FALSE(UIManager::Instance->IsActiveInScene<UIShopDealDescriptionPopup>());
}

}  // namespace
