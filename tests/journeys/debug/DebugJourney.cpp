// The developers' pages: each is opened, used and left by the back key.
#include <thread>

#include "config/build/BuildConfigurationHandling.h"
#include "content/downloads/ZOAssetBundlesManager.h"
#include "content/older/AssetBundleDownloadsManager.h"
#include "debug/DebugDoor.h"
#include "debug/packs/OperatorInitializer.h"
#include "debug/play/BallTrace.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/ScrollView.h"
#include "engine/device/Input.h"
#include "engine/device/ProductStore.h"
#include "engine/device/Screen.h"
#include "engine/device/Services.h"
#include "engine/device/SocialNetwork.h"
#include "engine/objects/Fault.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "gameplay/ball/GolfPlayer.h"
#include "journeys/Journey.h"
#include "menu/UIHeader.h"
#include "net/GolfNetworkManager.h"
#include "promotions/displays/PurchaseCompleteManager.h"
#include "promotions/displays/UIPromoConsecutivePurchase.h"
#include "promotions/displays/UIPromoGfx.h"
#include "promotions/offers/AutoRotatingDisplays.h"
#include "promotions/offers/PromoManager.h"
#include "services/ServicesEnvironments.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"
#include "ui/screens/UIManager.h"

namespace {

class DebugJourney : public testing::Test {
protected:
    void StartGame() {
        journey.StartGame();
        DebugDoor::Build();
        ASSERT_TRUE(journey.Until([&] { return IsHome(); }));
        journey.Pass(1);
    }
    bool IsHome() const { return journey.IsSignedIn() && IsShown("UIMain"); }
    static bool IsShown(const char* screen) { return UIManager::Instance->FindShown(screen); }

    void Press(Key key) {
        Input::Press(key);
        journey.Pass(0.1);
    }
    void Tap(const std::string& name) {
        journey.Tap(name);
        journey.Pass(0.4);  // no button takes a second tap at once
    }
    void Open(const char* button, const char* page) {
        if (!IsShown("UIDebugMenu")) Press(Key::F1);
        Tap(button);
        ASSERT_TRUE(IsShown(page));
        journey.Pass(0.5);
        journey.TakePicture(page);
    }
    void Leave(const char* page) {
        Press(Key::Back);
        EXPECT_FALSE(IsShown(page));
        EXPECT_TRUE(IsShown("UIDebugMenu"));
    }
    void Choose(const char* what, const std::string& value) {
        Tap(what);
        Tap(value);
    }
    void Enter(const char* field, const std::string& text) {
        Tap(field);
        Press(Key::End);
        for (int i = 0; i < 60; i++) Input::Press(Key::Backspace);
        Input::FeedText(text);
        Press(Key::Enter);
    }

    /// The game keeps its own servers and files after it.
    void TryPresets() {
        using Builds = BuildConfigurationHandling;
        std::vector<std::pair<BuildConfigurationData*, std::string>> before;
        for (const Builds::Value* value : {&Builds::ServerData, &Builds::ConfigurationData, &Builds::AssetBundlePathData})
            before.emplace_back(value->get(), (*value)->GetCurrentValue());
        Tap("Test configuration");
        EXPECT_EQ(Builds::LatestFileNameData->GetCurrentKey(), "LATEST_LIVE_TEST");
        Tap("Live");
        EXPECT_EQ(Builds::LatestFileNameData->GetCurrentKey(), "LATEST");
        EXPECT_EQ(Builds::ConfigurationData->GetCurrentKey(), "LIVE");
        for (const auto& [value, text] : before) value->SetCustomData(text);
    }

    Journey journey;
};

TEST_F(DebugJourney, OpensByThreeQuickTaps) {
    StartGame();
    const Vector2 edge{5, static_cast<float>(Screen::Height()) / 2};
    for (const double pause : {0.6, 0.1}) {
        EXPECT_FALSE(IsShown("UIDebugMenu"));
        for (int tap = 0; tap < 3; tap++) {
            Input::Tap(edge);
            journey.Pass(pause);
        }
    }
    EXPECT_TRUE(IsShown("UIDebugMenu"));
    journey.TakePicture("UIDebugMenu");
    for (int time = 0; time < 2; time++) {
        Tap("Network numbers");
        EXPECT_TRUE(journey.Sees("TcpTotal"));
        Press(Key::Back);
        EXPECT_FALSE(journey.Sees("TcpTotal"));
    }
    Tap("Game states");
    EXPECT_TRUE(IsShown("UIAppStateShower"));
    EXPECT_FALSE(IsShown("UIDebugMenu"));
    Press(Key::F1);
    Press(Key::Back);
    EXPECT_FALSE(IsShown("UIDebugMenu"));
}

TEST_F(DebugJourney, EveryPageWorks) {
    StartGame();
    Open("Daily offers", "UIDebugDailyOffersPage");
    Choose("First offer", "Ball");
    Tap("With both");
    EXPECT_EQ(GolfDailyDealsManager::Instance()->GetOffers().size(), 3u);
    Leave("UIDebugDailyOffersPage");

    Open("Outside services", "UIDebugConfigurationServicesPage");
    Choose("ADS", "Live");
    EXPECT_TRUE(ServicesEnvironments::IsLive(ServicesEnvironments::Service::ADS));
    EXPECT_FALSE(ServicesEnvironments::IsLive(ServicesEnvironments::Service::GDPR));
    Choose("Payments", "Fail");
    EXPECT_EQ(Services::Script<ProductStoreStandIn>().answer, ProductStoreStandIn::Answer::Fail);
    UIManager::Instance->FindShown("UIDebugConfigurationServicesPage")
        ->Object()
        .GetInChildren<ScrollView>()
        ->SetNormalizedPosition({0, 0.5f});
    journey.Pass(0.2);
    auto& network = Services::Script<SocialNetworkStandIn>();
    for (const char* button : {"Somebody is signed in", "Ask for friends", "Post"}) Tap(button);
    EXPECT_EQ(network.posts.size(), 1u);
    EXPECT_EQ(network.graphCalls.back(), "GET /me/friends");
    journey.TakePicture("UIDebugConfigurationServicesPage_people");
    Leave("UIDebugConfigurationServicesPage");

    Open("Content packs", "UIZOAssetBundleDebugPage");
    ZOAssetBundlesManager& packs = *ZOAssetBundlesControl::GetAllManagers().front();
    ASSERT_TRUE(journey.Until([&] { return !packs.GetCachedBundles().empty(); }));
    Tap("Throw away");
    EXPECT_TRUE(journey.Until([&] { return packs.GetCachedBundles().empty(); }));
    Tap("Load anew");
    EXPECT_TRUE(journey.Until([&] { return !packs.GetCachedBundles().empty(); }));
    Tap("Grid");
    journey.TakePicture("UIZOAssetBundleDebugPage_grid");
    Tap(packs.GetDeclaredBundles().front());
    Tap("Ask, too");
    EXPECT_TRUE(journey.Sees("Withdraw FakeRequestor")) << "the pack's details name who asks for it";
    journey.TakePicture("UIZOAssetBundleDebugPage_pack");
    Tap("Withdraw FakeRequestor");
    EXPECT_FALSE(journey.Sees("Withdraw FakeRequestor"));
    Tap("See through");
    journey.TakePicture("UIZOAssetBundleDebugPage_through");
    const SceneObject* touched = Pointer::ObjectAt({static_cast<float>(Screen::Width()) / 2, static_cast<float>(Screen::Height()) / 4});
    EXPECT_TRUE(touched && touched->IsChildOf(UIManager::Instance->FindShown("UIMain")->Object())) << "the game can be used";
    Tap("See through");
    Tap("Next");
    Leave("UIZOAssetBundleDebugPage");

    Open("Other pack loaders", "UIDebugOlderPacksPage");
    Tap("Look");
    Tap("Fetch all");
    auto* older = journey.TheWorld().FindFirst<AssetBundleDownloadsManager>();
    const std::string pack = packs.GetDeclaredBundles().front();
    EXPECT_TRUE(journey.Until([&] { return older->GetIsRequestInCache(pack); }));
    journey.TakePicture("UIDebugOlderPacksPage");
    journey.Find("Try " + pack)->Get<Button>()->Click();  // further down
    const auto* trial = journey.TheWorld().FindFirst<OperatorInitializer>();
    EXPECT_TRUE(journey.Until([&] { return trial->steps.size() >= 4; })) << "cleared, fetched, opened, let go";
    journey.TakePicture("UIDebugOlderPacksPage_trial");
    Leave("UIDebugOlderPacksPage");

    Open("Clubs and looks", "TESTClubSelection");
    Leave("TESTClubSelection");

    Open("Offers in time", "DebugNodeView");
    const auto* offers = Corvalen::PromoSystem::PromoManager::Instance();
    ASSERT_TRUE(journey.Until([&] { return !offers->AllOffers().empty(); }));
    Tap("+1 hour");
    Tap("Post");
    Tap("+1 day");
    journey.TakePicture("DebugNodeView_later");
    Leave("DebugNodeView");
    EXPECT_TRUE(journey.Until([&] { return !Corvalen::PromoSystem::PromoManager::Instance()->AllOffers().empty(); }));

    Open("Other places of offers", "UIDebugOfferPlacesPage");
    const auto offersShown = [&] { return journey.TheWorld().FindAll<UIPromoGfx>().size(); };
    EXPECT_TRUE(journey.Until([&] { return offersShown() >= 2; })) << "once in turn, once among all";
    EXPECT_TRUE(journey.Until([&] { return journey.Sees("imgTicket") && journey.Sees("IcoImage"); })) << "the cards of a ticket and a club";
    Tap("startWelcome");
    EXPECT_TRUE(journey.Until([] { return Corvalen::PromoSystem::PromoManager::Instance()->FindOffer("promo_welcome")->IsOfferActive(); }));
    const auto* inTurn = journey.TheWorld().FindFirst<Corvalen::PromoSystem::AutoRotatingDisplaysComponent>();
    const auto shownInTurn = [&] { return inTurn->IsShowingDisplay() ? inTurn->CurrentOffer()->Name() : ""; };
    const std::string first = shownInTurn();
    EXPECT_TRUE(journey.Until([&] { return !shownInTurn().empty() && shownInTurn() != first; })) << "the next one comes";
    journey.TakePicture("UIDebugOfferPlacesPage");
    Leave("UIDebugOfferPlacesPage");

    Open("Parts of offers", "UIDebugOfferPartsPage");
    const auto& inARow = *journey.TheWorld().FindFirst<UIPromoConsecutivePurchase>();
    EXPECT_TRUE(inARow.spritesList.back().img->GetSprite());
    const auto widthOf = [](const TextToResize& one) { return RectPlace::Of(one.text->Object()).Width(); };
    EXPECT_LT(widthOf(inARow.textList.front()), 160) << "as wide as what it says";
    EXPECT_EQ(widthOf(inARow.textList.back()), 160);
    Tap("buy");
    const auto products = [&] { return journey.TheWorld().FindFirst<PurchaseCompleteManager>()->productLayoutsParent->ChildCount(); };
    EXPECT_EQ(products(), 4) << "the template, and what the pack brings";
    journey.TakePicture("PurchaseComplete");
    Tap("leaveList");
    Tap("A shop");
    EXPECT_TRUE(journey.Until([&] { return offersShown() >= 2; })) << "one on the page, the others in the shop";
    journey.TakePicture("SampleShop");
    Tap("leaveShop");
    Leave("UIDebugOfferPartsPage");

    Open("Pictures and films", "UIDebugUAPage");
    Enter("Coins", "12,345");
    EXPECT_EQ(UIManager::Instance->Get<UIHeader>()->SoftCurrencyText->GetText(), "12,345");
    Leave("UIDebugUAPage");

    Open("Servers and files", "UIDebugConfigurationPage");
    const std::string address = BuildConfigurationHandling::ServerData->GetCurrentValue();
    Choose("LATEST FILE NAME", "LATEST_LOCAL");
    Choose("LATEST FILE NAME", "LATEST");
    Enter("own SERVER", "localhost:door");
    EXPECT_EQ(BuildConfigurationHandling::ServerData->GetCurrentValue(), address) << "that is no port";
    Choose("SERVER", "Local");
    Choose("SERVER", "<custom>");
    Enter("own SERVER", address);
    TryPresets();
    Enter("TIMESTAMP", "2030-01-02 03:04:05");
    EXPECT_EQ(BuildConfigurationHandling::TimestampData->GetCustomValue(), "1893553445");
    Enter("TIMESTAMP", "DEVICE");
    EXPECT_FALSE(BuildConfigurationHandling::TimestampData->IsUsingCustomData());
    Tap("Clear settings");
    Tap("Clear content packs");
    EXPECT_TRUE(Settings::Player().Has(DebugDoor::clearsCacheAtStart)) << "they are in use: the next start clears them";
    const auto hasLeft = std::make_shared<bool>(false);  // the connection ends once more with the game
    GolfNetworkManager::Instance()->OnConnectionEnded.Do(UIManager::Instance.Get(), [hasLeft] { *hasLeft = true; });
    Press(Key::Back);
    EXPECT_TRUE(journey.Until([&] { return *hasLeft; }));
    EXPECT_TRUE(journey.Until([&] { return IsHome(); }));
}

/// On a hole alone, without a server.
class Range {
public:
    Range() {
        Faults::Handle([](const std::string& fault) { ADD_FAILURE() << fault; });
        game = std::make_unique<Game>(
            Game::Options{.show = Game::Show::Nothing, .assets = ASSETS, .playerFolder = folder.Path(), .course = "forest_practice"});
        DebugDoor::Build();
    }
    ~Range() {
        game.reset();
        Faults::Handle({});
    }
    bool Until(const std::function<bool()>& condition, double seconds = 60) {
        for (double passed = 0; !condition() && passed < seconds; passed += 1.0 / 60) {
            clocks.Advance(1.0 / 60);
            game->RunFrameNow();
        }
        return condition();
    }
    void Pass(double seconds) {
        Until([] { return false; }, seconds);
    }
    void Press(Key key) {
        Input::Press(key);
        Pass(0.1);
    }
    /// A button of the uppermost page.
    void Click(const char* name) {
        SceneObject* button = UIManager::Instance->Popups().CurrentPopup()->Object().FindDeep(name);
        ASSERT_TRUE(button) << name;
        button->Get<Button>()->Click();
        Pass(0.4);
    }

private:
    TemporaryPlayerFolder folder;
    ManualClocks clocks;
    std::unique_ptr<Game> game;
};

TEST(DebugPages, ABallIsShotAndFilmed) {
    Range range;
    const auto player = [] { return World::Current().FindFirst<GolfPlayer>(); };
    ASSERT_TRUE(range.Until([&] { return player() && player()->CanShoot(); }));
    range.Press(Key::F1);
    range.Click("Ball physics");
    range.Click("Hit");
    EXPECT_TRUE(player()->IsMoving());
    EXPECT_TRUE(range.Until([&] { return !player()->IsMoving(); }));
    EXPECT_GT(World::Current().FindFirst<BallTrace>()->GetInChildren<LineRenderer>()->points.size(), 20u);
    range.Press(Key::Back);

    range.Click("Pictures and films");
    range.Click("With the players' names");
    range.Click("With the aim");
    range.Click("Picture");
    range.Click("Largest mesh");
    EXPECT_TRUE(range.Until([] {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return Files::List(Files::PlayerFolder() + "/screenshots").size() == 2;
    }));
    range.Press(Key::Back);
    range.Press(Key::Back);
    EXPECT_FALSE(UIManager::Instance->Popups().CurrentPopup());
}

}  // namespace
