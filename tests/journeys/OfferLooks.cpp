// Every campaign in all places where it shows, as players of three languages see it on short and long phones. Texts must fit.
// `LOOK=1 journeys --gtest_filter=OfferLooks*` makes pictures.
#include <cstdlib>

#include "config/player/PlayerData.h"
#include "engine/device/Screen.h"
#include "engine/picture/Picture.h"
#include "journeys/Journey.h"
#include "journeys/Phones.h"
#include "journeys/TextFaults.h"
#include "menu/Menu.h"
#include "menu/doors/Shop.h"
#include "promotions/GolfPromoEvents.h"
#include "promotions/GolfPromoManager.h"
#include "promotions/displays/CustomCyclicTable.h"
#include "promotions/displays/UIPromoPopup.h"
#include "protocol/Player.h"
#include "protocol/Settings.h"
#include "server/Client.h"
#include "ui/screens/UIManager.h"

namespace {

using namespace Corvalen::PromoSystem;

class OfferLooks : public testing::Test {
protected:
    /// Level 3, without rush matches: all offers are there, also the button at home.
    OfferLooks() {
        StartGame();
        const std::string id = PlayerData::Instance()->Id();
        journey.EndGame();
        journey.Server().Run([&] {
            Client& client = *journey.Server().Find(id);
            client.player.state.user_level = 3;
            client.player.state.user_abtests.push_back({.test_id = "rush", .test_group = "B"});
            journey.Server().Save(client);
        });
        StartGame();
        GolfPromoEvents::TriggerStartEvent("promo_welcome");
        PromoManager& engine = *PromoManager::Instance();
        engine.delegates.delivery->RequestVisualAssets(*engine.GetOffer("promo_weekend")->Config);  // it begins on another day
        for (const char* offer : {"promo_welcome", "promo_weekend", "offer_box", "pom_spring"})
            EXPECT_TRUE(journey.Until([&] { return PromoManager::Instance()->GetOffer(offer)->IsReady(); }, 20)) << offer;
        const Offer& weekend = *PromoManager::Instance()->GetOffer("promo_weekend");
        weekendsLook = engine.delegates.delivery->HoldLayout(weekend.Config->displayConfigs.front());
        EXPECT_TRUE(journey.Play([] { return Screens().FindShown("UIPromoPopup") != nullptr; }, 5)) << "it comes up by itself";
    }
    ~OfferLooks() override { Picture::DrawNothing(); }

    void StartGame() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && Screens().FindShown("UIMain"); }));
        ASSERT_TRUE(journey.Until([] { return GolfPromoManager::Instance()->AreLoaded(); }, 20));
        journey.Pass(1);
    }
    static UIManager& Screens() { return *UIManager::Instance; }

    void GoHome() {
        Screens().HideAll<UIPopup>();
        Screens().Show("UIMain");
        journey.Pass(1);
    }
    void Look(const std::string& name) {
        SCOPED_TRACE(name + phone.Name());
        journey.Pass(1.2);
        ExpectTextsFit(Screens().CanvasForeground->Object());
        if (std::getenv("LOOK")) journey.TakePicture("offers/" + name + phone.Name());
    }
    void LookAtPopup(const char* name) {
        Offer& offer = *PromoManager::Instance()->GetOffer(name);
        const PromotionDisplay* display = offer.GetDisplay(DisplayType::StartPagePopup);
        SceneObject& card = SceneObject::Clone(*PromoManager::Instance()->delegates.delivery->LoadLayoutForOffer(display->Config));
        PromotionComponent::Connect(card, offer, *PromoManager::DisplayComponents().front());
        UIPromoPopup& popup = *Screens().Get<UIPromoPopup>();
        popup.SetVisualComponentObject(card);
        Screens().Show(popup);
        Look(name);
    }
    void LookAtShop() {
        Menu::Open("UIShopPage");
        journey.Pass(1);
        RoomAbove<IShop>()->AnimateToSection("Promo");
        for (int page = 0; page < CustomCyclicTable::Instance()->GetNumOffers(); page++) {
            Look("shop_" + CustomCyclicTable::Instance()->CurrentOffer()->Name());
            CustomCyclicTable::Instance()->ShowNextOffer();
        }
    }
    void LookAtPrize(int owned) {
        GoHome();
        Menu::Open("UIShopPage");
        journey.Pass(1);
        RoomAbove<IShop>()->AnimateToSection("Pom");
        Look("prize_" + std::to_string(owned));
    }

    Journey journey;
    Phone phone = phones[0];
    std::shared_ptr<const void> weekendsLook;  // would leave memory, since the offer doesn't run
};

}  // namespace

TEST_F(OfferLooks, EverythingCanBeRead) {
    for (const Phone& each : phones) {
        phone = each;
        phone.Use();
        GoHome();
        Look("home");
        for (const char* offer : {"promo_welcome", "promo_weekend", "OutOfCoins"}) {
            LookAtPopup(offer);
            GoHome();
        }
        LookAtShop();
    }
    for (int owned = 1; owned <= 4; owned++) {  // of the three packs; the fourth is the prize
        PlayerData::Instance()->UserProducts->UpdateProduct(40000 + owned, golf::user_info_update::product, 1, false);
        for (const Phone& each : phones) {
            phone = each;
            phone.Use();
            LookAtPrize(owned);
        }
    }
    Screen::SetSize(720, 1280);
}
