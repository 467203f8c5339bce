// The shop as a player uses it: everything is bought with taps, and afterwards phone, server and a fresh login hold the same.
#include <set>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "customization/clubs/Club.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/device/Input.h"
#include "engine/device/ProductStore.h"
#include "engine/device/Screen.h"
#include "engine/storage/Files.h"
#include "journeys/AtHome.h"
#include "journeys/QuietHome.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "protocol/Settings.h"
#include "protocol/Shop.h"
#include "rewards/cards/UIOpenBoxPage.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"
#include "shop/dailydeals/UIDailyDealsOfferItem.h"
#include "shop/deals/DealsManager.h"
#include "shop/deals/UIShopDealDescriptionPopup.h"
#include "shop/deals/UIShopDealItem.h"
#include "shop/freerewards/FreeCoinsDataHandler.h"
#include "shop/freerewards/UIFreeCoinsPopup.h"
#include "shop/freerewards/UIShopFreeCoins.h"
#include "shop/screen/UIShopCurrencyItem.h"
#include "shop/screen/UIShopPopup.h"
#include "tiers/TierStarterKitsManager.h"
#include "tiers/UIStarterKitPopup.h"

namespace {

class ShopJourney : public AtHome {
protected:
    /// The same at a fresh start, too.
    void ExpectTheSameEverywhere() {
        journey.ExpectWhatTheServerKnows();
        StartAnew();
        journey.ExpectWhatTheServerKnows();
    }
    /// What the player has from the start of the next session on.
    void Become(int level, int coins, int gems) {
        ChangePlayer([&](Player& player) {
            player.state.user_level = level;
            player.state.user_coins = static_cast<std::uint64_t>(coins);
            player.state.user_bucks = static_cast<std::uint64_t>(gems);
            player.records.erase("deals day");
        });
        StartAnew();
    }

    static CurrenciesData& Balances() { return *PlayerData::Instance()->CurrenciesData; }
    bool ComesTo(std::uint64_t coins, std::uint64_t gems) {
        return journey.Play([&] { return Balances().SoftCurrency == coins && Balances().HardCurrency == gems; }, 20);
    }

    void OpenShop(const char* section = "") {
        WaitForQuietHome(journey);  // the piggy bank may remind of itself
        journey.Tap("Shop");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIShopPopup"); }, 5));
        GoTo(section);
    }
    void GoTo(const char* section) {
        journey.Pass(1);
        UIManager::Instance->Get<UIShopPopup>()->AnimateToSection(section);
        journey.Pass(1);
    }
    /// The player comes back shortly before midnight, and opens the shop.
    void SeeTheDayEnd(const char* section) {
        constexpr double early = 60;  // a busy machine needs some of it for the start
        const double untilEnd = DealsManager::Instance()->GetThisDealRemainingTime();
        journey.EndGame();
        journey.Server().Advance(untilEnd - early);
        StartGame();
        OpenShop(section);
        ASSERT_TRUE(journey.Play([] { return DealsManager::Instance()->GetThisDealIsEndingIn5Secs(); }, early));
    }
    /// For now only: the shop may make its items anew at any moment, as when an offer comes.
    template <typename Item>
    Ref<Item> Find(const std::function<bool(Item&)>& isMeant) const {
        for (Item* item : UIManager::Instance->Get<UIShopPopup>()->Object().template GetAllInChildren<Item>())
            if (isMeant(*item)) return Ref<Item>(item);
        return {};
    }
    void TapProduct(const std::string& id) {
        Ref<UIShopPurchaseItem> item;
        const auto isThere = [&] { return !!(item = Find<UIShopPurchaseItem>([&](auto& each) { return each.currentData.ID == id; })); };
        ASSERT_TRUE(journey.Play(isThere, 5)) << id;
        journey.Tap(item->Object());
        journey.Pass(0.6);
    }
};

TEST_F(ShopJourney, SellsAllThatIsInIt) {
    Become(1, 1000, 200);
    OpenShop("Boxes");
    TapProduct("bag_common");
    journey.Tap("btBuy");
    journey.OpenBoxes();
    ASSERT_TRUE(journey.Play([] { return IsUp("UIShopPopup"); }, 5)) << "back to where it was bought";
    EXPECT_EQ(Balances().HardCurrency, 140u);
    journey.ExpectWhatTheServerKnows();

    GoTo("SoftCurrency");
    const std::uint64_t coins = Balances().SoftCurrency;  // some were in the box
    TapProduct("coins_1");
    journey.TakePicture("shop_coins_fly");
    ASSERT_TRUE(ComesTo(coins + 1000, 100));
    GoTo("GoldenShots");
    TapProduct("golden_shot_3");
    ASSERT_TRUE(ComesTo(coins + 1000, 15));
    ASSERT_TRUE(journey.Play([] { return PlayerData::Instance()->UserProducts->GetLuckyShotsOwned() == 3; }, 5));

    // Too few gems: the shop shows where there are some.
    GoTo("Boxes");
    TapProduct("bag_vip");
    journey.Tap("btBuy");
    journey.Pass(1.5);
    EXPECT_FALSE(IsUp("UIOpenBoxPage"));
    Services::Script<ProductStoreStandIn>().answer = ProductStoreStandIn::Answer::Pay;
    TapProduct("gems_1");
    ASSERT_TRUE(ComesTo(coins + 1000, 95));
    ExpectTheSameEverywhere();
}

/// What breaks between the tap and the goods: the player pays once and gets once.
TEST_F(ShopJourney, APurchaseOutlivesWhateverBreaks) {
    struct Case {
        const char* name;
        bool isHeard;     // by the server, before the link breaks
        bool isGameOver;  // right after that
        bool isSold;
    };
    std::uint64_t gems = 1000, coins = 1000;
    Become(1, 1000, 1000);
    for (const auto& [name, isHeard, isGameOver, isSold] :
         {Case{"lost on the way there", false, false, true}, Case{"lost on the way back", true, false, true},
          Case{"ended, and nobody heard", false, true, false}, Case{"ended, and it was sold", true, true, true}}) {
        SCOPED_TRACE(name);
        OpenShop("SoftCurrency");
        journey.Server().Run([&] {
            journey.Server().isSilent = !isHeard;
            if (isHeard)
                journey.Server().CutAfter = [](auto, const golf::req& message) {
                    return message.type == golf::req::purchase_product_request;
                };
        });
        TapProduct("coins_1");
        journey.Pass(1);
        if (isGameOver)
            journey.EndGame();
        else
            ASSERT_TRUE(journey.Play([] { return !GolfNetworkManager::Instance()->IsConnected(); }, 60));
        journey.Server().Run([&] {
            journey.Server().CutAfter = {};
            journey.Server().isSilent = false;
        });
        if (isGameOver) StartGame();
        if (isSold) {
            coins += 1000;
            gems -= 40;
        }
        ASSERT_TRUE(journey.Play(
            [&] {
                if (journey.Sees("btRetry")) journey.Tap("btRetry");
                return Balances().SoftCurrency == coins && Balances().HardCurrency == gems && (isGameOver || IsUp("UIMain"));
            },
            60))
            << Balances().SoftCurrency << " coins, " << Balances().HardCurrency << " gems";
        journey.Pass(1);
        journey.ExpectWhatTheServerKnows();
        EXPECT_EQ(IsUp("UIMultiplePrizePopup"), !isHeard && !isGameOver) << "nobody waited for it any more: it's shown now";
        if (!IsUp("UIMultiplePrizePopup")) continue;
        journey.TakePicture("shop_late_goods");
        journey.Tap("collectBtn");
        journey.Pass(3);
    }
    ExpectTheSameEverywhere();
}

TEST_F(ShopJourney, ClubCardsGetDearerUntilNoneAreLeft) {
    Become(1, 2000, 100);
    OpenShop("Deals");
    const auto tile = [&] { return Find<UIShopDealItem>([](UIShopDealItem&) { return true; }); };
    ASSERT_TRUE(journey.Play([&] { return !!tile(); }, 5));
    journey.TakePicture("shop_club_deals");
    journey.Tap(tile()->Object());
    journey.Pass(0.6);
    const Club& club = *DealsManager::Instance()->GetThisDealCard(0)->GetClub();
    const int cards = std::max(club.Quantity, 0);
    int bought = 0, left = 2000;
    for (int price : {100, 150, 250, 400, 600}) {
        SCOPED_TRACE(price);
        EXPECT_EQ(UIManager::Instance->Get<UIShopDealDescriptionPopup>()->price->Price->GetText(), std::to_string(price));
        journey.Tap("btBuy");
        bought++;
        ASSERT_TRUE(journey.Play([&] { return club.Quantity == cards + bought; }, 5));
        EXPECT_EQ(Balances().SoftCurrency, static_cast<std::uint64_t>(left -= price));
        journey.Pass(1);
        journey.ExpectWhatTheServerKnows();
    }
    EXPECT_FALSE(journey.Sees("btBuy"));
    journey.TakePicture("shop_no_cards_left");
    journey.Tap("btOk");
    journey.Pass(0.5);
    EXPECT_TRUE(journey.Play([&] { return tile() && tile()->SoldOutPanel->IsActive(); }, 5));
    ExpectTheSameEverywhere();
    EXPECT_FALSE(DealsManager::Instance()->GetThisDealCard(0)->price.GetCanBeBought()) << "not today";
}

/// The server takes them at once.
TEST_F(ShopJourney, AnOpenShopShowsNewerPrices) {
    Become(1, 1000, 200);
    OpenShop("Boxes");
    constexpr int newer = 97, dearer = 70;
    std::string sheets = *Files::Read(ASSETS "/config/GameConfiguration.json");
    const size_t row = sheets.find("\"bag_common\"", sheets.find("\"purchasesList\""));
    sheets.replace(sheets.find("60", sheets.find("\"price\"", row)), 2, std::to_string(dearer));
    journey.Files().Publish(newer, ASSETS "/config");
    journey.Files().Write(std::to_string(newer) + "/GameConfiguration.json", sheets);
    ConfigurationManager::Instance()->CheckConfigurationFile();
    const auto isBox = [](const UIShopPurchaseItem& item) { return item.currentData.ID == "bag_common"; };
    const auto price = [] { return ConfigurationHandlers::Current().ProductsDataConfigs->GetProductData("bag_common")->PurchasePrice; };
    ASSERT_TRUE(journey.Until([&] { return price() == dearer; }));
    EXPECT_EQ(Find<UIShopPurchaseItem>(isBox)->currentData.PurchasePrice, dearer);
}

/// Whoever has just bought cards of a club can take it along at once.
TEST_F(ShopJourney, ATapOnTheBoughtClubTakesItAlong) {
    Become(1, 2000, 100);
    OpenShop("Deals");
    const auto isNew = [](const UIShopDealItem& tile) { return !ClubsManager::Instance()->IsEquipped(tile.clubItem->ClubId()); };
    const auto tile = [&] { return Find<UIShopDealItem>([&](UIShopDealItem& each) { return isNew(each); }); };
    ASSERT_TRUE(journey.Play([&] { return !!tile(); }, 5));
    const Club& club = *ClubsManager::Instance()->GetClub(tile()->clubItem->ClubId());
    journey.Tap(tile()->Object());
    journey.Pass(0.6);
    journey.Tap("btBuy");
    ASSERT_TRUE(journey.Play([&] { return club.IsOwned(); }, 5));
    journey.Pass(3);
    journey.Tap(UIManager::Instance->Get<UIShopDealDescriptionPopup>()->clubItem->Object());
    EXPECT_TRUE(ClubsManager::Instance()->IsEquipped(club.ID()));
    journey.Pass(1);
    journey.TakePicture("shop_club_equipped");
    const int id = club.ID();
    ExpectTheSameEverywhere();
    EXPECT_TRUE(ClubsManager::Instance()->IsEquipped(id)) << "after a fresh start, too";
}

/// The order waits for a link until another card stands in that place, for another price.
TEST_F(ShopJourney, ADealOfYesterdayIsNotBoughtToday) {
    Become(1, 2000, 1000);
    const auto order = [&] {
        OpenShop("Deals");
        journey.Tap(Find<UIShopDealItem>([](UIShopDealItem&) { return true; })->Object());
        journey.Pass(0.6);
        journey.Tap("btBuy");
    };
    journey.Server().Run([&] { journey.Server().isSilent = true; });
    order();
    ASSERT_TRUE(journey.Play([] { return !GolfNetworkManager::Instance()->IsConnected(); }, 60));
    journey.Server().Advance(24 * 60 * 60);
    journey.Server().Run([&] { journey.Server().isSilent = false; });
    ASSERT_TRUE(journey.Play(
        [&] {
            if (journey.Sees("btRetry")) journey.Tap("btRetry");
            return GolfNetworkManager::Instance()->IsConnected() && IsUp("UIMain");
        },
        60));
    journey.Play([] { return false; }, 3);
    EXPECT_EQ(Balances().SoftCurrency, 2000u);
    journey.ExpectWhatTheServerKnows();

    DealsManager* deals = DealsManager::Instance();
    order();
    ASSERT_TRUE(journey.Play([&] { return deals->GetThisDealCard(0)->price.boughtInThisSession == 1; }, 20)) << "one of today's";
    EXPECT_EQ(Balances().SoftCurrency, 1900u);
    journey.ExpectWhatTheServerKnows();

    // The next midnight comes with the shop open.
    SeeTheDayEnd("Deals");
    deals = DealsManager::Instance();
    journey.Pass(0.1);
    journey.TakePicture("shop_club_deals_go");
    journey.Pass(0.5);
    EXPECT_EQ(Find<UIShopDealItem>([](UIShopDealItem&) { return true; })->Get<CanvasGroup>()->Alpha(), 0);
    journey.TakePicture("shop_club_deals_gone");
    ASSERT_TRUE(journey.Play([&] { return deals->GetThisDealRemainingTime() > 1000; }, 60));
    journey.Pass(1);
    EXPECT_EQ(Find<UIShopDealItem>([](UIShopDealItem&) { return true; })->Get<CanvasGroup>()->Alpha(), 1);
    journey.TakePicture("shop_club_deals_new");
}

/// Three days, with the shop open: each ends under the player's eyes, and brings other offers.
TEST_F(ShopJourney, EachDayHasOffersOfItsOwn) {
    Become(5, 100'000, 10'000);
    OpenShop("DailyOffers");
    std::set<std::string> seen;
    for (int day = 0; day < 3; day++) {
        SCOPED_TRACE(day);
        GolfDailyDealsManager& deals = *GolfDailyDealsManager::Instance();
        ASSERT_TRUE(journey.Play([&] { return deals.GetSpecialOffers().size() > 1; }, 60)) << "they wait for the campaigns";
        journey.Pass(2);
        journey.TakePicture("shop_offers_" + std::to_string(day));
        for (const DailyOffer& offer : std::vector(deals.GetSpecialOffers())) {
            SCOPED_TRACE(offer.offerID);
            seen.insert(offer.offerID + (offer.OfferType == DailyDealType::BIG ? "_big" : ""));
            while (deals.GetCurrentOfferById(offer.offerID)->price.GetCanBeBought()) {
                const int left = deals.GetCurrentOfferById(offer.offerID)->price.GetRemaining();
                const auto card = Find<UIDailyDealsOfferItem>([&](UIDailyDealsOfferItem& each) { return each.DealId() == offer.offerID; });
                const auto tile = Find<UIShopDealItem>([](UIShopDealItem&) { return true; });
                journey.Tap(card ? card->Object() : tile->Object());
                journey.Pass(0.6);
                journey.Tap("btBuy");
                ASSERT_TRUE(journey.Play([&] { return deals.GetCurrentOfferById(offer.offerID)->price.GetRemaining() < left; }, 5));
                journey.Pass(2);
                if (IsUp("UIOpenBoxPage")) {
                    journey.OpenBoxes();
                    ASSERT_TRUE(journey.Play([] { return IsUp("UIShopPopup"); }, 5));
                    journey.Pass(1);
                }
                journey.ExpectWhatTheServerKnows();
                UIManager::Instance->Hide("UIShopDealDescriptionPopup");
                journey.Pass(0.5);
            }
        }
        SeeTheDayEnd("DailyOffers");
        const auto isClosed = [this] {
            const auto offer = Find<UIShopDealItem>([](UIShopDealItem&) { return true; });
            return offer && offer->SoldOutPanel->IsActive();
        };
        EXPECT_TRUE(journey.Play(isClosed, 3)) << "nobody buys in the last seconds";
        ASSERT_TRUE(journey.Play([] { return GolfDailyDealsManager::Instance()->GetThisDealRemainingTime() > 1000; }, 60))
            << "the next set";
    }
    EXPECT_GE(seen.size(), 5u);
    ExpectTheSameEverywhere();
}

TEST_F(ShopJourney, WhatIsFreeComesOnce) {
    // From the home page, in a popup; the box opens there, too.
    UIManager::Instance->Show("UIFreeCoinsPopup");
    journey.Pass(0.6);
    journey.Tap(*UIManager::Instance->Get<UIFreeCoinsPopup>()->coins->ready);
    ASSERT_TRUE(journey.Play([] { return IsUp("UIGenericPrizePopup"); }, 5));
    journey.Pass(0.6);
    journey.Tap("continueBtn");
    ASSERT_TRUE(ComesTo(1500, 100));
    ASSERT_TRUE(journey.Play([] { return IsUp("UIFreeCoinsPopup"); }, 5)) << "the box still waits there";
    journey.Pass(2);
    journey.Tap(*UIManager::Instance->Get<UIFreeCoinsPopup>()->chest->ready);
    journey.OpenBoxes();
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }, 5));
    journey.ExpectWhatTheServerKnows();

    // Later from the shop, where they fly in at once; two quick taps are one.
    Become(5, 1000, 100);
    EXPECT_FALSE(FreeCoinsDataHandler::Instance()->IsFreeCoinsBonusReady());
    constexpr double behind = 300;  // seconds: while a busy machine lets the game wait, its clock runs ahead of the server's
    const double wait = FreeCoinsDataHandler::Instance()->TimeToNextFreeCoinsBonus() + behind;
    journey.EndGame();
    journey.Server().Advance(wait);
    StartGame();
    OpenShop("DailyOffers");
    const auto tile = [&] { return Find<UIShopFreeCoins>([](UIShopFreeCoins&) { return true; }); };
    ASSERT_TRUE(journey.Play([&] { return !!tile(); }, 5));
    const std::uint64_t coins = Balances().SoftCurrency;  // what the first box held may have brought the prize of a collection
    tile()->Signal_OnClick();
    tile()->Signal_OnClick();
    ASSERT_TRUE(ComesTo(coins + 500, 100));
    journey.Pass(1);
    EXPECT_TRUE(tile()->waitingView->IsActive());
    ExpectTheSameEverywhere();
}

TEST_F(ShopJourney, AStarterKitIsBoughtWhereItIsOffered) {
    TierStarterKitsManager& kits = *TierStarterKitsManager::Instance();
    kits.OnTierVisit(1);
    ASSERT_TRUE(kits.IsStarterKitActive(88101));
    UIManager::Instance->Get<UIStarterKitPopup>()->SetupPopup(1);
    UIManager::Instance->Show<UIStarterKitPopup>();
    journey.Pass(0.6);
    journey.TakePicture("starter_kit");
    Services::Script<ProductStoreStandIn>().answer = ProductStoreStandIn::Answer::Pay;
    journey.Tap("btBuy");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMultiplePrizePopup"); }, 10));
    journey.Pass(0.8);
    EXPECT_FALSE(IsUp("UIStarterKitPopup")) << "it's his now";
    journey.TakePicture("starter_kit_bought");
    journey.Tap("collectBtn");
    journey.Pass(2);
    ExpectTheSameEverywhere();
    EXPECT_FALSE(TierStarterKitsManager::Instance()->IsStarterKitActive(88101));
}

/// The card below the offer doesn't wait until the player comes again.
TEST_F(ShopJourney, TicketsOfAStarterKitAreOnTheTierAtOnce) {
    journey.Tap("btClassic");
    ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5));
    journey.Pass(1);
    UIManager::Instance->Get<UIStarterKitPopup>()->SetupPopup(1);
    UIManager::Instance->Show<UIStarterKitPopup>();
    journey.Pass(0.6);
    ASSERT_FALSE(journey.Sees("GOTicket"));
    Services::Script<ProductStoreStandIn>().answer = ProductStoreStandIn::Answer::Pay;
    journey.Tap("btBuy");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMultiplePrizePopup"); }, 10));
    journey.Pass(0.8);
    journey.Tap("collectBtn");
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIMultiplePrizePopup"); }, 10));
    journey.Pass(1);
    journey.TakePicture("starter_kit_tickets");
    EXPECT_TRUE(journey.Sees("GOTicket"));
}

TEST_F(ShopJourney, EachDayBringsAGift) {
    Become(2, 1000, 100);
    journey.Server().Run([&] { journey.Server().givesDailyBonus = true; });
    for (std::uint64_t coins : {1500, 2000}) {
        SCOPED_TRACE(coins);
        ASSERT_TRUE(journey.Play([] { return IsUp("UIGenericPrizePopup"); }, 60));
        journey.Pass(0.6);
        journey.Tap("continueBtn");
        ASSERT_TRUE(ComesTo(coins, 100));
        journey.Pass(2);
        ExpectTheSameEverywhere();
        journey.Pass(40);
        EXPECT_FALSE(IsUp("UIGenericPrizePopup")) << "one a day";
        journey.EndGame();
        journey.Server().Advance(24 * 60 * 60);
        StartGame();
    }
}

/// The gift of the day waits for the home page, and the link breaks meanwhile: the next session's balance has it already.
TEST_F(ShopJourney, AGiftThatWaitsIsCountedOnce) {
    Become(2, 1000, 100);
    OpenShop("Boxes");
    journey.Server().Run([&] { journey.Server().givesDailyBonus = true; });
    std::uint64_t atServer = 0;
    ASSERT_TRUE(journey.Play(
        [&] {
            ChangePlayer([&](const Player& player) { atServer = player.state.user_coins; });
            return atServer == 1500;
        },
        60));
    journey.CutBehind(golf::req::ping);
    journey.ComeBack();
    ASSERT_TRUE(journey.Play([] { return IsUp("UIGenericPrizePopup"); }, 5));
    journey.Pass(0.6);
    journey.Tap("continueBtn");
    journey.Pass(3);
    journey.ExpectWhatTheServerKnows();
}

/// The server says no, the player taps twice, or buys two things at once.
TEST_F(ShopJourney, HastyAndUnluckyBuyersPayForWhatTheyGet) {
    Become(1, 1000, 1000);
    OpenShop("SoftCurrency");
    const auto refuse = [&](bool on) {
        PracticeServer::AnswerFunction answer = [](Client& client, const golf::req& request) {
            client.Send(
                golf::Message<golf::req::purchase_product_response>({.purchase_id = request.purchase_product_request_data->purchase_id,
                                                                     .result = golf::purchase_product_result::transient_error}));
        };
        journey.Server().Script(golf::req::purchase_product_request, on ? answer : PracticeServer::AnswerFunction());
    };
    refuse(true);
    TapProduct("coins_1");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIFeedbackMessage"); }, 5));
    ASSERT_TRUE(ComesTo(1000, 1000));
    UIManager::Instance->HandleBackButton();
    journey.Pass(0.5);
    refuse(false);

    const auto pack = [&](const char* id) {
        return Find<UIShopCurrencyItem>([&](UIShopCurrencyItem& each) { return each.currentData.ID == id; });
    };
    pack("coins_1")->Signal_OnClick();
    pack("coins_1")->Signal_OnClick();
    ASSERT_TRUE(ComesTo(2000, 960));
    pack("coins_1")->Signal_OnClick();
    pack("coins_2")->Signal_OnClick();
    ASSERT_TRUE(ComesTo(5750, 820));
    journey.Pass(1);
    EXPECT_FALSE(IsUp("UIWaitingPopup") || IsUp("UIInputBlockingPopup"));
    ExpectTheSameEverywhere();
}

/// Over a page without the footer the shop comes as a popup, and leaves that page as it was.
TEST_F(ShopJourney, ComesToWhereTheCoinsAreMissing) {
    Become(1, 10, 100);
    journey.Tap("btClassic");
    ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5));
    journey.Pass(1);
    const std::string title = journey.Read("PageDescriptionText");
    journey.Tap("play");  // costs 50 coins
    ASSERT_TRUE(journey.Play([] { return IsUp("UIShopPopup"); }, 5));
    journey.Pass(1.2);
    journey.TakePicture("shop_over_tiers");
    TapProduct("coins_1");
    ASSERT_TRUE(ComesTo(1010, 60));
    journey.Pass(0.5);
    journey.Tap(*UIManager::Instance->Get<UIShopPopup>()->AddedFooter->FindDeep("btBack"));
    journey.Pass(0.6);
    EXPECT_FALSE(IsUp("UIShopPopup"));
    EXPECT_TRUE(IsUp("UITiersPage"));
    EXPECT_EQ(journey.Read("PageDescriptionText"), title);
}

TEST_F(ShopJourney, FreeThingsOutliveALostLink) {
    for (bool isBox : {false, true}) {
        SCOPED_TRACE(isBox);
        UIManager::Instance->Show("UIFreeCoinsPopup");
        journey.Pass(0.6);
        journey.Server().Run([&] {
            journey.Server().CutAfter = [](auto, const golf::req& message) {
                return message.type == golf::req::collect_free_bonus_request;
            };
        });
        auto& popup = *UIManager::Instance->Get<UIFreeCoinsPopup>();
        journey.Tap(*(isBox ? popup.chest : popup.coins)->ready);
        if (isBox) {  // it opens, and then nobody says what's in it
            ASSERT_TRUE(journey.Play([] { return IsUp("UIOpenBoxPage"); }, 5));
            journey.Pass(1);
            Input::Tap({static_cast<float>(Screen::Width()) * 0.02f, static_cast<float>(Screen::Height()) * 0.5f});
        }
        ASSERT_TRUE(journey.Play([] { return !GolfNetworkManager::Instance()->IsConnected(); }, 10));
        journey.Server().Run([&] { journey.Server().CutAfter = {}; });
        ASSERT_TRUE(journey.Play(
            [&] {
                if (journey.Sees("btRetry")) journey.Tap("btRetry");
                return GolfNetworkManager::Instance()->IsConnected() && IsUp("UIMain");
            },
            60));
        journey.Pass(2);
        EXPECT_GE(Balances().SoftCurrency, 1500u) << "there may be some in the box";
        const FreeCoinsDataHandler& bonus = *FreeCoinsDataHandler::Instance();
        EXPECT_FALSE(isBox ? bonus.IsFreeChestBonusReady() : bonus.IsFreeCoinsBonusReady());
        journey.ExpectWhatTheServerKnows();
    }
}

/// For some players free coins are a reason to sign in.
TEST_F(ShopJourney, FreeCoinsCanWaitForASignIn) {
    ChangePlayer([](Player& player) { player.state.user_abtests.emplace_back() = {.test_id = "limited_free_coins", .test_group = "A"}; });
    StartAnew();
    UIManager::Instance->Show("UIFreeCoinsPopup");
    journey.Pass(0.6);
    journey.Tap(*UIManager::Instance->Get<UIFreeCoinsPopup>()->coins->ready);
    ASSERT_TRUE(journey.Play([] { return IsUp("UIFacebookInviteLoginPopup"); }, 5));
    journey.Pass(0.6);
    journey.TakePicture("shop_sign_in_first");
    EXPECT_EQ(Balances().SoftCurrency, 1000u);
    UIManager::Instance->FindShown("UIFacebookInviteLoginPopup")->Call("Signal_OnLoginWithFacebookRelease");
    for (std::uint64_t coins : {2000, 2500}) {  // for the sign-in, and the free ones
        ASSERT_TRUE(journey.Until([&] { return IsUp("UIGenericPrizePopup"); })) << coins;
        journey.Pass(0.6);
        journey.Tap("continueBtn");
        ASSERT_TRUE(ComesTo(coins, 100));
        journey.Pass(2);
    }
    journey.ExpectWhatTheServerKnows();
}

/// Too late for the player, but not for the purchase.
TEST_F(ShopJourney, ALateAnswerStillBringsTheGoods) {
    OpenShop("SoftCurrency");
    journey.Server().Script(golf::req::purchase_product_request, [&](Client& client, const golf::req& request) {
        journey.Server().Later(12, [&, request] { journey.Server().AnswerAsUsual(client, request); });
    });
    TapProduct("coins_1");
    journey.Pass(1);
    EXPECT_TRUE(IsUp("UIWaitingPopup"));
    journey.TakePicture("shop_waiting");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIFeedbackMessage"); }, 12));
    EXPECT_FALSE(IsUp("UIWaitingPopup"));
    journey.Pass(0.6);
    EXPECT_EQ(Balances().HardCurrency, 100u) << "nobody knows";
    UIManager::Instance->HandleBackButton();
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMultiplePrizePopup"); }, 60)) << "whoever waits in the shop sees them there";
    journey.Pass(0.6);
    journey.Tap("collectBtn");
    ASSERT_TRUE(ComesTo(2000, 60));
    ExpectTheSameEverywhere();
}

}  // namespace
