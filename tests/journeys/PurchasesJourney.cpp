// What coins, gems and real money buy, and what becomes of it when something breaks off.
#include <chrono>
#include <thread>

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"
#include "engine/device/ProductStore.h"
#include "journeys/Journey.h"
#include "menu/doors/Purchases.h"
#include "net/login/GolfLoginFlow.h"
#include "net/login/OnGetUserInfo.h"
#include "protocol/Message.h"
#include "protocol/Shop.h"
#include "server/Client.h"
#include "server/rewards/Purchases.h"
#include "ui/popups/UINativeDialog.h"
#include "ui/screens/UIManager.h"

namespace {

using Answer = ProductStoreStandIn::Answer;

class PurchasesJourney : public testing::Test {
protected:
    PurchasesJourney() { StartGame(); }
    void StartGame() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && UIManager::Instance->FindShown("UIMain"); }));
        journey.Pass(1);
    }
    static CurrenciesData& Balances() { return *PlayerData::Instance()->CurrenciesData; }
    std::pair<std::uint64_t, std::uint64_t> AtServer() {
        std::pair<std::uint64_t, std::uint64_t> balances;
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] {
            const golf::session_state& state = journey.Server().Find(id)->player.state;
            balances = {state.user_coins, state.user_bucks};
        });
        return balances;
    }
    void ExpectBalances(std::uint64_t coins, std::uint64_t gems) {
        EXPECT_EQ(Balances().SoftCurrency, coins);
        EXPECT_EQ(Balances().HardCurrency, gems);
        journey.ExpectWhatTheServerKnows();
    }
    static const char* TextOf(IPurchases::End end) {
        using enum IPurchases::End;
        return end == Bought ? "bought" : end == Pending ? "pending" : end == Cancelled ? "cancelled" : "failed";
    }
    void BuyCoins() {
        heard = "";
        RoomAbove<IPurchases>()->Buy("coins_1", [this](IPurchases::End end, Prizes&) { heard = TextOf(end); });
    }
    void BuyGems(Answer answer) {
        Services::Script<ProductStoreStandIn>().answer = answer;
        heard = "";
        RoomAbove<IPurchases>()->Buy("gems_1", [this](IPurchases::End end, Prizes&) { heard = TextOf(end); });
    }
    bool Hears(const std::string& what) {
        return journey.Play([&] { return heard == what; }, 40);
    }
    void Script(PracticeServer::AnswerFunction answer) { journey.Server().Script(golf::req::purchase_product_request, std::move(answer)); }

    Journey journey;
    std::string heard;
};

TEST_F(PurchasesJourney, ThePriceIsTakenOnceAndComesBack) {
    ExpectBalances(1000, 100);
    // A prize that flies in still, and one that was held back: the answer's totals know of both already.
    Earning open(ProductIdsMapper::SoftCurrency, 300);
    journey.Server().Run([&] { journey.Server().Find(PlayerData::Instance()->Id())->player.Give(Player::Coins, 300); });
    BuyCoins();
    EXPECT_EQ(Balances().HardCurrency, 60u) << "at the tap";
    ASSERT_TRUE(Hears("bought"));
    EXPECT_EQ(Balances().SoftCurrency, 2000u) << "without the prize";
    open.Credit();
    ExpectBalances(2300, 60);

    Script([](Client& client, const golf::req&) {
        client.Send(golf::Message<golf::req::purchase_product_response>(
            {.purchase_id = "coins_1", .result = golf::purchase_product_result::transient_error}));
    });
    BuyCoins();
    EXPECT_EQ(Balances().HardCurrency, 20u);
    ASSERT_TRUE(Hears("failed"));
    ExpectBalances(2300, 60);
}

/// The link is broken when the order is made, and nobody knows yet: the server hears of it with the next session.
TEST_F(PurchasesJourney, ABrokenLinkBuysNothingTwice) {
    const std::string id = PlayerData::Instance()->Id();
    bool isThere = true;
    journey.Server().Run([&] { journey.Server().CutAfter = [](auto, const golf::req&) { return true; }; });
    OnGetUserInfo::SendPlayerInfoRequest();
    for (int i = 0; i < 200 && isThere; i++) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        journey.Server().Run([&] { isThere = journey.Server().Find(id)->IsConnected(); });
    }
    ASSERT_FALSE(isThere);
    journey.Server().Run([&] { journey.Server().CutAfter = {}; });
    BuyCoins();
    EXPECT_EQ(Balances().HardCurrency, 60u);
    journey.Pass(0.5);
    EXPECT_EQ(heard, "failed") << "nobody knows";
    BuyCoins();  // the player is impatient
    EXPECT_EQ(Balances().HardCurrency, 60u) << "one price";
    ASSERT_TRUE(journey.Play([&] {
        if (journey.Sees("btRetry")) journey.Tap("btRetry");
        return AtServer().second != 100;
    }));
    journey.Play([] { return Balances().SoftCurrency != 1000; }, 10);
    journey.Pass(1);
    ExpectBalances(2000, 60);
}

TEST_F(PurchasesJourney, RealMoneyBuysOnceWhateverBreaks) {
    struct Case {
        Answer answer;
        const char* heard;
        std::uint64_t gems;
    };
    for (const auto& [answer, end, gems] :
         {Case{Answer::Cancel, "cancelled", 100}, Case{Answer::Fail, "failed", 100}, Case{Answer::Pay, "bought", 180}}) {
        BuyGems(answer);
        ASSERT_TRUE(Hears(end));
        ExpectBalances(1000, gems);
    }
    BuyGems(Answer::Wait);
    ASSERT_TRUE(Hears("pending"));
    BuyGems(Answer::Pay);
    ASSERT_TRUE(Hears("pending")) << "it is on its way: nothing more is paid";
    ExpectBalances(1000, 180);
    ASSERT_TRUE(journey.Play([] { return Balances().HardCurrency == 260; }, 30)) << "paid later";

    // The game ends before the server hears of it, then before the store does.
    for (bool isHeard : {false, true}) {
        SCOPED_TRACE(isHeard);
        const std::uint64_t before = Balances().HardCurrency;
        Script([&, isHeard](Client& client, const golf::req& request) {
            if (isHeard) Purchases::Buy(client.player, *request.purchase_product_request_data, journey.Server().sheets);
        });
        journey.Server().Run([&] {
            journey.Server().CutAfter = [](auto, const golf::req& message) { return message.type == golf::req::purchase_product_request; };
        });
        BuyGems(Answer::Pay);
        if (isHeard) {
            ASSERT_TRUE(journey.Play([&] { return AtServer().second == before + 80; }, 5));
        } else {
            journey.Pass(1);
        }
        EXPECT_EQ(Balances().HardCurrency, before);
        ASSERT_TRUE(Hears("pending"));
        BuyGems(Answer::Pay);  // once more, over the dead link
        ASSERT_TRUE(Hears("pending"));
        journey.EndGame();
        Services::Reset();
        journey.Server().Run([&] { journey.Server().CutAfter = {}; });
        Script({});
        for (int start = 0; start < 2; start++) {
            StartGame();
            ASSERT_TRUE(journey.Play([&] { return Services::Get<ProductStore>().Unfinished().empty(); }, 20));
            ExpectBalances(1000, before + 160);
            if (start == 0) journey.EndGame();
        }
    }
}

/// Two people share the device: what one of them has paid for waits until he is back.
TEST_F(PurchasesJourney, TheGoodsComeToWhoeverPaid) {
    const auto tapWhenThere = [&](const char* button) {
        ASSERT_TRUE(journey.Until([&] { return journey.Sees(button); })) << button;
        journey.Pass(1);
        journey.Tap(button);
    };
    const auto isHome = [&] { return journey.IsSignedIn() && UIManager::Instance->FindShown("UIMain"); };
    GolfLoginFlow::Instance()->LoginWithFacebook();
    tapWhenThere("continueBtn");  // a prize for that
    journey.Pass(2);
    const std::string buyer = PlayerData::Instance()->Id();
    const std::uint64_t gems = Balances().HardCurrency;
    Script([](Client&, const golf::req&) {});
    BuyGems(Answer::Pay);
    ASSERT_TRUE(Hears("pending"));
    Script({});

    GolfLoginFlow::Instance()->LogOut();
    ASSERT_TRUE(journey.Until([&] { return !journey.Sees("UIWaitConnectPopup"); }));
    tapWhenThere("PlayAsGuestButton");
    ASSERT_TRUE(journey.Until(isHome));
    journey.Pass(2);
    EXPECT_NE(PlayerData::Instance()->Id(), buyer);
    ExpectBalances(1000, 100);
    EXPECT_EQ(Services::Get<ProductStore>().Unfinished().size(), 1u);

    GolfLoginFlow::Instance()->LoginWithFacebook();
    tapWhenThere("btYes");
    tapWhenThere("btContinue");
    ASSERT_TRUE(journey.Until([&] { return isHome() && PlayerData::Instance()->Id() == buyer; }));
    ASSERT_TRUE(journey.Play([&] { return Balances().HardCurrency == gems + 80; }, 20));
    EXPECT_TRUE(Services::Get<ProductStore>().Unfinished().empty());
    journey.ExpectWhatTheServerKnows();
}

/// The coins, gems and box of a pack, and the pack itself, by which others know that it was bought.
TEST_F(PurchasesJourney, APackBringsAllThatIsInIt) {
    Services::Script<ProductStoreStandIn>().answer = Answer::Pay;
    RoomAbove<IPurchases>()->Buy("promo_welcome", [this](IPurchases::End end, Prizes&) { heard = TextOf(end); });
    ASSERT_TRUE(Hears("bought"));
    ExpectBalances(6000, 200);
    EXPECT_TRUE(PlayerData::Instance()->UserProducts->IsProductOwned(60001));
}

/// Whoever pays later finds it on the home page.
TEST_F(PurchasesJourney, ASeasonPassThatComesLateIsShown) {
    Services::Script<ProductStoreStandIn>().answer = Answer::Wait;
    RoomAbove<IPurchases>()->Buy("season_pass", {});
    ASSERT_TRUE(journey.Play([] { return UIManager::Instance->FindShown("UIMultiplePrizePopup"); }, 40));
    EXPECT_EQ(journey.Read("tfDescr"), "Season pass");
    journey.Pass(1);
    journey.TakePicture("late_season_pass");
}

/// The practice store's dialogue.
TEST_F(PurchasesJourney, WhoPlaysChoosesHowItEnds) {
    const auto answer = [&](const std::string& text) {
        ASSERT_TRUE(journey.Play([] { return UIManager::Instance->FindShown("UINativeDialog"); }, 5));
        journey.Pass(0.5);
        journey.TakePicture("practice_store");
        for (Button* button : UIManager::Instance->Get<UINativeDialog>()->Object().GetAllInChildren<Button>())
            if (const SceneObject* label = button->Object().FindDeep("label"); label && label->Get<Text>()->GetText() == text)
                return journey.Tap(button->Object());
        FAIL() << text;
    };
    NativeDialog::SetPresenter(UINativeDialog::Present);
    BuyGems(Answer::Ask);
    answer("Buy");
    ASSERT_TRUE(Hears("bought"));
    BuyGems(Answer::Ask);
    answer("Refuse");
    ASSERT_TRUE(Hears("failed"));
    ExpectBalances(1000, 180);
}

}  // namespace
