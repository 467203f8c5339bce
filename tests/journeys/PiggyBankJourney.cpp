// The piggy bank from its first coin to the opened bank, against the practice server.
#include <cstdlib>

#include "engine/device/Input.h"
#include "engine/device/ProductStore.h"
#include "engine/device/Screen.h"
#include "journeys/AtHome.h"
#include "journeys/QuietHome.h"
#include "menu/UIHeader.h"
#include "protocol/Message.h"
#include "rewards/boxes/BoxesManager.h"
#include "server/rewards/PiggyBanks.h"
#include "shop/piggybank/GolfPiggyBankManager.h"
#include "shop/piggybank/UIOpenPiggyBankPage.h"

namespace {

class PiggyBankJourney : public AtHome {
protected:
    PiggyBankJourney() {
        EXPECT_FALSE(Bank().IsPiggyBankVisible()) << "not at the first level";
        ChangePlayer([](Player& player) {
            player.state.user_level = 3;
            player.Give(3000, 8);
        });
        StartAnew();
        EXPECT_TRUE(journey.Play([] { return Bank().IsPiggyBankVisible(); }, 10));
    }
    static GolfPiggyBankManager& Bank() { return *GolfPiggyBankManager::Instance(); }
    static int Points() { return Bank().GetStatus()->current_progression; }

    static void Tap() { Input::Tap({static_cast<float>(Screen::Width()) * 0.02f, static_cast<float>(Screen::Height()) * 0.5f}); }
    /// As boxes do.
    void Fill() {
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] {
            for (int box = 0; box < 2; box++) PiggyBanks::OnBoxOpened(*journey.Server().Find(id), 3002);
        });
        EXPECT_TRUE(journey.Play([] { return Bank().IsPiggyBankCompleted(); }, 5));
    }

    /// Taps until it gives its last card and lets the player go.
    void OpenBank() {
        const auto mayLeave = [] { return UIManager::Instance->Get<UIOpenPiggyBankPage>()->btBack->IsActive(); };
        for (int tap = 0; tap < 60 && !mayLeave(); tap++) {
            Tap();
            journey.Pass(0.4);
        }
        ASSERT_TRUE(mayLeave());
        journey.Pass(1);
    }
};

TEST_F(PiggyBankJourney, BoxesFillItAndItGivesAllThatItHolds) {
    EXPECT_EQ(Points(), 0);
    BoxesManager::Instance()->OpenBox(BoxCategory::common, BoxOpening::NONE, false);
    ASSERT_TRUE(Shows("UIOpenBoxPage"));
    journey.Pass(1);
    Tap();
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("PiggyBankProgress"); }, 10)) << "over the open box";
    journey.Pass(1.3);
    journey.TakePicture("piggy_notice");
    journey.OpenBoxes();
    EXPECT_TRUE(Bank().IsPiggyBankCompleted()) << "the first one is small";
    ASSERT_TRUE(Shows("UIPiggyBankPopup")) << "it reminds of itself";
    journey.Pass(1);
    journey.TakePicture("piggy_full");
    const auto gems = PlayerData::Instance()->CurrenciesData->HardCurrency;
    journey.Tap("imgBtn");
    ASSERT_TRUE(Shows("UIOpenPiggyBankPage"));
    journey.Pass(1);
    journey.TakePicture("piggy_stands");
    OpenBank();
    journey.TakePicture("piggy_cards");
    EXPECT_EQ(UIManager::Instance->Get<UIHeader>()->tfGemsSlidingAnim->GetText(), "+25");
    EXPECT_EQ(PlayerData::Instance()->CurrenciesData->HardCurrency, gems + 25);
    journey.Tap("btBack");
    ASSERT_TRUE(Shows("UIMain"));
    journey.ExpectWhatTheServerKnows();
    EXPECT_EQ(Bank().GetStatus()->id, "2");
    EXPECT_EQ(Bank().GetStatus()->max_progression, 150) << "the next one is bigger";

    // The link breaks between the purchase and what was in it.
    Fill();
    EXPECT_TRUE(Bank().IsPiggyBankCompleted());
    journey.Server().Run([&] {
        journey.Server().CutAfter = [](auto, const golf::req& message) { return message.type == golf::req::purchase_product_response; };
    });
    Bank().TryBuyPiggyBankRequest();
    journey.Pass(1);
    EXPECT_FALSE(IsUp("UIOpenPiggyBankPage"));
    journey.Server().Run([&] { journey.Server().CutAfter = {}; });
    ASSERT_TRUE(journey.Play(
        [&] {
            if (journey.Sees("btRetry")) journey.Tap("btRetry");
            return IsUp("UIOpenPiggyBankPage");
        },
        60));
    journey.Pass(1);
    OpenBank();
    journey.Tap("btBack");
    ASSERT_TRUE(Shows("UIMain"));
    journey.ExpectWhatTheServerKnows();

    // The third one costs money.
    EXPECT_TRUE(Bank().IsPiggyBankInAppPurchase());
    Fill();
    Services::Script<ProductStoreStandIn>().answer = ProductStoreStandIn::Answer::Cancel;
    Bank().TryBuyPiggyBankRequest();
    journey.Pass(1);
    EXPECT_FALSE(IsUp("UIOpenPiggyBankPage"));
    Services::Script<ProductStoreStandIn>().answer = ProductStoreStandIn::Answer::Pay;
    Bank().TryBuyPiggyBankRequest();
    ASSERT_TRUE(Shows("UIOpenPiggyBankPage"));
    journey.Pass(1);
    OpenBank();
    journey.TakePicture("piggy_large");
    journey.Tap("btBack");
    ASSERT_TRUE(Shows("UIMain"));
    EXPECT_EQ(Bank().GetStatus()->id, "4");
    journey.ExpectWhatTheServerKnows();
}

TEST_F(PiggyBankJourney, ComesWithItsLevel) {
    ChangePlayer([](Player& player) { player.state.user_level = 2; });
    StartAnew();
    EXPECT_FALSE(Bank().IsPiggyBankVisible());
    ChangePlayer([](Player& player) { player.state.user_level = 3; });
    PlayerData::Instance()->ActivityDetails->SetLevel(3);
    ASSERT_TRUE(Shows("UIPiggyBankEarnedPopup"));
    journey.Tap("btClose");
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIPiggyBankEarnedPopup"); }, 5));
    journey.Pass(1);
    EXPECT_FALSE(IsUp("UIPiggyBankEarnedPopup")) << "once";
}

/// The answer comes when the player has given up waiting, and looks at a clear home page.
TEST_F(PiggyBankJourney, ShowsWhatWasInItHoweverLate) {
    Fill();
    journey.Server().Script(golf::req::purchase_product_request, [&](Client& client, const golf::req& request) {
        journey.Server().Later(20, [&, request] { journey.Server().AnswerAsUsual(client, request); });
    });
    Bank().TryBuyPiggyBankRequest();
    ASSERT_TRUE(Shows("UIFeedbackMessage", 20));
    WaitForQuietHome(journey);
    ASSERT_TRUE(Shows("UIOpenPiggyBankPage"));
    journey.Pass(1);
    for (int tap = 0; tap < 2; tap++, journey.Pass(1)) Tap();
    EXPECT_TRUE(journey.Sees("collectAll")) << "there are cards";
}

/// For those who animate it: FILM=1 journeys --gtest_filter=PiggyBankJourney.Film
TEST_F(PiggyBankJourney, Film) {
    if (!std::getenv("FILM")) GTEST_SKIP() << "only for those who want to see it";
    BoxesManager::Instance()->OpenBox(BoxCategory::common, BoxOpening::NONE, false);
    journey.OpenBoxes();
    Bank().TryBuyPiggyBankRequest();
    ASSERT_TRUE(journey.Play([] { return IsUp("UIOpenPiggyBankPage"); }, 10));
    for (int picture = 0; picture < 60; picture++) {
        if (picture == 18) Tap();
        journey.Pass(picture < 18 ? 0.07 : 0.05);
        journey.TakePicture("film_" + std::to_string(100 + picture));
    }
}

}  // namespace
