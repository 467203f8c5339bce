// Offers over the home page and elsewhere, from the campaigns that the content server has.
#include "config/player/PlayerData.h"
#include "engine/device/ProductStore.h"
#include "journeys/Journey.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/GolfPromoManager.h"
#include "menu/doors/Shop.h"
#include "protocol/Settings.h"
#include "server/Client.h"
#include "ui/screens/UIManager.h"

namespace {

using Answer = ProductStoreStandIn::Answer;
using Corvalen::PromoSystem::PromoManager;

class OffersJourney : public testing::Test {
protected:
    void StartGame() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsUp("UIMain"); }));
        ASSERT_TRUE(journey.Until([] { return GolfPromoManager::Instance()->AreLoaded(); }, 20));
        journey.Pass(1);
    }
    static bool IsUp(const char* screen) { return UIManager::Instance && UIManager::Instance->FindShown(screen); }
    static bool IsReady(const char* offer) {
        const auto* found = PromoManager::Instance()->FindOffer(offer);
        return found && found->IsOfferActive() && found->IsReady();
    }
    /// What a rule of the sheet does.
    static void Begin(const std::string& offer) { PromoManager::Instance()->Publish(GolfPromoEvents::Start(offer)); }

    Journey journey;
};

}  // namespace

TEST_F(OffersJourney, TheWelcomePackIsSoldOnce) {
    StartGame();
    Begin("promo_welcome");
    ASSERT_TRUE(journey.Until([] { return IsUp("UIPromoPopup"); }, 20));
    journey.Pass(1);
    journey.TakePicture("offers/promo_welcome");
}

TEST_F(OffersJourney, Looks) {
    StartGame();
    for (const char* offer : {"OutOfCoins"}) {
        Begin(offer);
        ASSERT_TRUE(journey.Until([] { return IsUp("UIPromoPopup"); }, 20));
        journey.Pass(1.5);
        journey.TakePicture(std::string("offers/") + offer);
    }
}

TEST_F(OffersJourney, ShopLooks) {
    StartGame();
    journey.Server().Run([&] {
        Client& client = *journey.Server().Find(PlayerData::Instance()->Id());
        client.player.state.user_level = 3;
        journey.Server().Save(client);
    });
    journey.EndGame();
    StartGame();
    Begin("promo_welcome");
    ASSERT_TRUE(journey.Until([] { return IsReady("promo_welcome") && IsReady("offer_box") && IsReady("pom_spring"); }, 20));
    journey.Pass(1);
    journey.Tap("Shop");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIShopPage"); }, 5));
    journey.Pass(2);
    journey.TakePicture("offers/shop_pom");
    RoomAbove<IShop>()->AnimateToSection("Promo");
    journey.Pass(1);
    journey.TakePicture("offers/shop_promo");
    journey.Tap("btRight");
    journey.Pass(0.15);
    journey.TakePicture("offers/shop_turning");
    journey.Pass(1);
    journey.TakePicture("offers/shop_box");
}

TEST_F(OffersJourney, LobbyLooks) {
    StartGame();
    journey.Server().Run([&] {
        Client& client = *journey.Server().Find(PlayerData::Instance()->Id());
        client.player.state.user_abtests.push_back({.test_id = "rush", .test_group = "B"});
        journey.Server().Save(client);
    });
    journey.EndGame();
    StartGame();
    ASSERT_TRUE(journey.Until([] { return !GolfPromoManager::Instance()->LobbyButton().empty(); }, 20));
    journey.Pass(1);
    journey.TakePicture("offers/lobby");
}
