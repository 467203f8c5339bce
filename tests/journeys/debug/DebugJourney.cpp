// The developers' pages: each is opened, used and left by the back key.
#include <algorithm>
#include <thread>

#include "config/ConfigurationHandlers.h"
#include "config/build/BuildConfigurationHandling.h"
#include "config/handlers/HoleConfigHandler.h"
#include "content/downloads/ZOAssetBundlesManager.h"
#include "content/older/AssetBundleDownloadsManager.h"
#include "debug/DebugDoor.h"
#include "debug/capture/UIDebugUAPage.h"
#include "debug/packs/UIAssetBundleStateDebug.h"
#include "debug/play/BallTrace.h"
#include "debug/play/UIDebug3DPlayer.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/TextField.h"
#include "engine/device/Input.h"
#include "engine/device/ProductStore.h"
#include "engine/device/Screen.h"
#include "engine/device/Services.h"
#include "engine/device/SocialNetwork.h"
#include "engine/objects/Fault.h"
#include "engine/picture/Camera.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/StageManager.h"
#include "journeys/Golfer.h"
#include "journeys/Journey.h"
#include "matchview/labels/BallLabels.h"
#include "menu/UIHeader.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "promotions/displays/PurchaseCompleteManager.h"
#include "promotions/displays/UIPromoConsecutivePurchase.h"
#include "promotions/displays/UIPromoGfx.h"
#include "promotions/offers/AutoRotatingDisplays.h"
#include "promotions/offers/CyclicTable.h"
#include "promotions/offers/PromoManager.h"
#include "services/ServicesEnvironments.h"
#include "services/social/GolfFacebook.h"
#include "shop/dailydeals/GolfDailyDealsManager.h"
#include "ui/screens/UIManager.h"
#include "ui/widgets/UIDropDown.h"

namespace {

// Shared by the tests that reach the pages from a running game with a server. Open goes from the
// menu to a page, Leave goes back to the menu with the back key, and between the two Tap, Choose
// and Enter use what is on the page. The helpers that contain ASSERT must return void, and a
// failed ASSERT leaves only the helper, not the test that called it.
class DebugJourney : public testing::Test {
protected:
    // The pages are built after the game has started and before anything asks for them. Tests in
    // which the main screen isn't the first thing to come start the journey themselves.
    void StartGame() {
        journey.StartGame();
        DebugDoor::Build();
        ASSERT_TRUE(journey.Until([&] { return IsHome(); }));
        journey.Pass(1);
    }
    // Both are needed: the screen alone says nothing about the connection.
    bool IsHome() const { return journey.IsSignedIn() && IsShown("UIMain"); }
    static bool IsShown(const char* screen) { return UIManager::Instance->FindShown(screen); }

    // The tenth of a second lets the game run and take notice of the key before the next step.
    void Press(Key key) {
        Input::Press(key);
        journey.Pass(0.1);
    }
    /// Scrolls to it first.
    void Tap(const std::string& name) {
        SceneObject* object = journey.Find(name);
        ASSERT_TRUE(object) << name;
        // Things outside a list are tapped where they are. The short pause after scrolling lets
        // the list move before the finger comes down.
        if (ScrollView* list = object->GetInParents<ScrollView>()) list->ScrollTo(RectPlace::Of(*object));
        journey.Pass(0.05);
        journey.Tap(name);
        journey.Pass(0.4);  // no button takes a second tap at once
    }
    void Open(const char* button, const char* page) {
        // Leave ends with the menu shown, so the key is needed just for the first page or after
        // the menu has been closed.
        if (!IsShown("UIDebugMenu")) Press(Key::F1);
        Tap(button);
        ASSERT_TRUE(IsShown(page));
        journey.Pass(0.5);
        journey.TakePicture(page);
    }
    // Also checks that one press goes back exactly one step, to the menu and not past it.
    void Leave(const char* page) {
        Press(Key::Back);
        EXPECT_FALSE(IsShown(page));
        EXPECT_TRUE(IsShown("UIDebugMenu"));
    }
    void Choose(const char* what, const std::string& value) {
        Tap(what);
        // Looks for items in the whole world, not under this one list, and compares the full text.
        // The items are gathered after the tap that opens the list.
        const auto items = journey.TheWorld().FindAll<UIDropDownItem>();
        const auto item = std::ranges::find_if(items, [&](const UIDropDownItem* one) { return one->GetText() == value; });
        ASSERT_NE(item, items.end()) << what << " has no " << value;
        journey.Tap((*item)->Object());
        journey.Pass(0.4);
    }
    void Enter(const char* field, const std::string& text) {
        Tap(field);
        Press(Key::End);
        // Sixty strokes from the end empty the field; of a longer text the beginning would remain.
        // No time passes between them, so they all come at once.
        for (int i = 0; i < 60; i++) Input::Press(Key::Backspace);
        Input::FeedText(text);
        Press(Key::Enter);
    }

    void TryServers() {
        const auto& server = BuildConfigurationHandling::ServerData;
        const std::string inUse = server->GetCurrentValue();
        // Cuts out what stands between the first two colons: in "host:7001:7002" they are at 4 and
        // 9, which gives the 4 characters from 5 on, "7001". Without a second colon, substr simply
        // takes the rest.
        const size_t colon = inUse.find(':'), next = inUse.find(':', colon + 1);
        Enter("CustomIpFirstPort", "door");
        Tap("Save the server");
        EXPECT_EQ(server->GetCurrentValue(), inUse) << "that is no port";
        // Puts the valid port back before saving, so that the game keeps a server it can reach in
        // the steps that follow.
        Enter("CustomIpFirstPort", inUse.substr(colon + 1, next - colon - 1));
        Tap("Save the server");
        // Another choice hides the port field, and going back to the custom one must bring the
        // saved value with it.
        Choose("serversDropDown", "Local");
        EXPECT_FALSE(journey.Sees("CustomIpFirstPort"));
        Choose("serversDropDown", "Custom");
        EXPECT_EQ(server->GetCurrentValue(), inUse) << "as it was saved";
    }
    void TryClock() {
        const auto& clock = BuildConfigurationHandling::TimestampData;
        Tap("TIMESTAMP");
        const std::pair<const char*, const char*> parts[] = {
            {"yearIF", "2030"}, {"monthIF", "1"}, {"dayIF", "2"}, {"hourIF", "3"}, {"minuteIF", "4"}};
        for (const auto& [name, text] : parts) Enter(name, text);
        journey.TakePicture("UIDebugConfigurationPage_clock");
        Tap("Save the time");
        // The parts are taken as UTC with no seconds: 1893456000 for the start of 2030, plus 86400
        // for the second day, 10800 for three hours and 240 for four minutes.
        EXPECT_EQ(clock->GetCustomValue(), "1893553440");
        Tap("TIMESTAMP");
        // Undoes the change, so that the rest of the test doesn't run in 2030.
        Tap("Use the device's");
        EXPECT_FALSE(clock->IsUsingCustomData());
    }

    /// The game keeps its own servers and files after it.
    void TryPresets() {
        using Builds = BuildConfigurationHandling;
        // The values are kept as text, since the presets replace them. The name of the latest file
        // isn't among them: the live preset sets it to LATEST, which the caller had chosen before
        // anyway.
        std::vector<std::pair<BuildConfigurationData*, std::string>> before;
        for (const Builds::Value* value : {&Builds::ServerData, &Builds::ConfigurationData, &Builds::AssetBundlePathData})
            before.emplace_back(value->get(), (*value)->GetCurrentValue());
        Tap("Test configuration");
        EXPECT_EQ(Builds::LatestFileNameData->GetCurrentKey(), "LATEST_LIVE_TEST");
        Tap("Live");
        EXPECT_EQ(Builds::LatestFileNameData->GetCurrentKey(), "LATEST");
        EXPECT_EQ(Builds::ConfigurationData->GetCurrentKey(), "LIVE");
        // They come back as custom data with the same text, so their keys may differ from before
        // while the values don't.
        for (const auto& [value, text] : before) value->SetCustomData(text);
    }

    // Made anew for each test, so no test sees what another has left behind.
    Journey journey;
};

// Stands apart from the fixture because it needs a new player, whose game begins in the tutorial
// and not on the main screen.
TEST(DebugTutorial, CanBeSkipped) {
    Journey journey(Game::Show::Nothing, Journey::Player::New);
    journey.StartGame();
    DebugDoor::Build();
    // The status may not exist yet in the first moments after the start, hence the check before it
    // is used.
    ASSERT_TRUE(journey.Until(
        [] { return GameStatus::Instance() && GameStatus::Instance()->CurrentGameState() == GameStateTypes::PlayingTutorial; }));
    // Waits until the tutorial shows its hand, so that it is skipped while it is under way and not
    // before it has begun.
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("handAnimation"); }, 20));
    Input::Press(Key::F1);
    journey.Pass(0.5);
    journey.Tap("Skip the tutorial");
    EXPECT_TRUE(journey.Until([] { return UIManager::Instance->FindShown("UIMain"); }));
    journey.Pass(1);
    journey.Tap("Shop");
    EXPECT_TRUE(journey.Play([] { return UIManager::Instance->FindShown("UIShopPage"); }, 5)) << "everything is open";
}

TEST_F(DebugJourney, OpensByThreeQuickTaps) {
    StartGame();
    const Vector2 edge{5, static_cast<float>(Screen::Height()) / 2};
    // Three taps at the edge, first slowly and then quickly. With 0.6 s after each tap the third
    // comes 1.2 s after the first and must not count; with 0.1 s it comes after 0.2 s and opens
    // the menu. The check at the start of the second round is the one that proves the slow taps
    // did nothing.
    for (const double pause : {0.6, 0.1}) {
        EXPECT_FALSE(IsShown("UIDebugMenu"));
        for (int tap = 0; tap < 3; tap++) {
            Input::Tap(edge);
            journey.Pass(pause);
        }
    }
    EXPECT_TRUE(IsShown("UIDebugMenu"));
    journey.Pass(0.2);
    journey.TakePicture("UIDebugMenu");
    // Twice, to show that the numbers can be opened again after the back key has closed them.
    for (int time = 0; time < 2; time++) {
        Tap("Network numbers");
        EXPECT_TRUE(journey.Sees("TcpTotal"));
        Press(Key::Back);
        EXPECT_FALSE(journey.Sees("TcpTotal"));
        Press(Key::F1);
    }
    Tap("Frame rate");
    Tap("Connection");
    EXPECT_EQ(journey.Read("tfState"), "Connected");
    journey.TakePicture("UIDebugMenu_readouts");
    // The same button switches the readout off again.
    Tap("Connection");
    EXPECT_FALSE(journey.Sees("tfState"));
    // This one takes the place of the menu instead of staying beside it, so the menu has to be
    // called again before it can be closed.
    Tap("Game states");
    EXPECT_TRUE(IsShown("UIAppStateShower"));
    EXPECT_FALSE(IsShown("UIDebugMenu"));
    Press(Key::F1);
    Press(Key::Back);
    EXPECT_FALSE(IsShown("UIDebugMenu"));
}

TEST_F(DebugJourney, AQuickRestartLeadsBackToThePage) {
    StartGame();
    journey.Tap("Shop");
    ASSERT_TRUE(journey.Until([] { return IsShown("UIShopPage"); }, 5));
    journey.Pass(1);
    journey.EndGame();
    // Started through the journey and not through the fixture's StartGame, which would wait for
    // the main screen, while here the shop is expected to come back. No time is let pass between
    // end and start, which is what makes the restart a quick one.
    journey.StartGame();
    DebugDoor::Build();
    EXPECT_TRUE(journey.Until([] { return IsShown("UIShopPage"); }));
}

TEST_F(DebugJourney, AnotherServerCanBeChosenWhileNoneAnswers) {
    // The server must be gone before the game starts. The fixture's StartGame can't be used
    // either, since it asks for a signed-in player.
    journey.StopServer();
    journey.StartGame();
    DebugDoor::Build();
    journey.Pass(3);
    Open("Servers and files", "UIDebugConfigurationPage");
    journey.TakePicture("UIDebugConfigurationPage_offline");
    // The server is back before its choice is saved, so the game finds something to connect to
    // when the page is left.
    journey.StartServer();
    Tap("Save the server");
    Press(Key::Back);
    EXPECT_TRUE(journey.Until([&] { return IsHome(); }));
}

// Goes through the pages in one game, because starting it for each would take long. Every block
// opens its page from the menu and leaves it there for the next. The page with servers and files
// has to be last, as leaving it ends the connection and sends the game through its start again.
TEST_F(DebugJourney, EveryPageWorks) {
    StartGame();
    Open("Daily offers", "UIDebugDailyOffersPage");
    Choose("First offer", "Ball");
    Tap("With both");
    EXPECT_EQ(GolfDailyDealsManager::Instance()->GetSpecialOffers().size(), 3u);
    Leave("UIDebugDailyOffersPage");

    Open("Outside services", "UIDebugConfigurationServicesPage");
    Tap("Payments");
    const UIDropDown* payments = journey.Find("Payments")->Get<UIDropDown>();
    journey.TakePicture("UIDebugPage_list");
    // With a list open, the back key closes the list and nothing else. A second press would be
    // needed to leave the page.
    Press(Key::Back);
    EXPECT_FALSE(payments->IsOpen()) << "the page stays";
    Choose("ADS", "Live");
    EXPECT_TRUE(ServicesEnvironments::IsLive(ServicesEnvironments::Service::ADS));
    // A choice for one service must leave the others alone.
    EXPECT_FALSE(ServicesEnvironments::IsLive(ServicesEnvironments::Service::GDPR));
    Choose("Payments", "Fail");
    EXPECT_EQ(Services::Script<ProductStoreStandIn>().answer, ProductStoreStandIn::Answer::Fail);
    auto& network = Services::Script<SocialNetworkStandIn>();
    for (const char* button : {"Somebody is signed in", "Read all of him", "Post"}) Tap(button);
    EXPECT_EQ(network.posts.size(), 1u);
    EXPECT_EQ(GolfFacebook::Instance()->InvitableFriendsById().size(), 2u);
    // Set before the request is made, as the answer is read from here. The id 5 then names both
    // the button that deletes it and the call that must go out exactly once.
    network.appRequests = R"([{"id":"5","data":"gift","from":{"id":"7","name":"Kim"},"to":{"id":"8","name":"Jo"}}])";
    Tap("Ask for requests");
    Tap("Delete 5");
    EXPECT_EQ(std::ranges::count(network.graphCalls, "DELETE /5"), 1);
    journey.TakePicture("UIDebugConfigurationServicesPage_people");
    Leave("UIDebugConfigurationServicesPage");

    Open("Content packs", "UIZOAssetBundleDebugPage");
    ZOAssetBundlesManager& packs = *ZOAssetBundlesControl::GetAllManagers().front();
    ASSERT_TRUE(journey.Until([&] { return !packs.GetCachedBundles().empty(); }));
    Tap("Throw away");
    // Waits for the cache to be truly empty. Otherwise the wait after loading anew could be
    // satisfied by packs that were there all along.
    EXPECT_TRUE(journey.Until([&] { return packs.GetCachedBundles().empty(); }));
    Tap("Load anew");
    EXPECT_TRUE(journey.Until([&] { return !packs.GetCachedBundles().empty(); }));
    Tap("GridViewButton");
    // A copy of the name, which is used further down on the page of the older loader too. Objects
    // in the grid and in the list are both called by it.
    const std::string pack = packs.GetDeclaredBundles().front();
    Tap(pack);
    journey.TakePicture("UIZOAssetBundleDebugPage_grid");
    // The first tap on a pack in the grid selects it, the second goes to its row in the list. Only
    // there does the object of this name have the component asked for below.
    Tap(pack);
    journey.Pass(0.6);
    const auto* row = journey.Find(pack)->Get<UIAssetBundleStateDebug>();
    ASSERT_TRUE(row) << "a second tap leads to the list";
    // Opens the part of the row about loading; the buttons for asking and withdrawing are in it.
    journey.Tap(row->loading->Object());
    journey.Pass(0.4);
    Tap("askToo");
    ASSERT_TRUE(journey.Until([&] { return row->loading->title->GetText() == "InRam"; }));
    journey.TakePicture("UIZOAssetBundleDebugPage_pack");
    Tap("withdraw");
    EXPECT_FALSE(journey.Sees("withdraw"));
    Tap("keepInMemory");
    EXPECT_TRUE(row->State()->usage.GetShouldBeInRamByDefault());
    // Switched back, so that this pack is wanted by nobody when the part about storing is looked
    // at.
    Tap("keepInMemory");
    journey.Tap(row->storing->Object());
    journey.Pass(0.4);
    EXPECT_NE(row->cacheCriteria->GetText(), "Add") << "it isn't wanted any more";
    Tap("TransparentModeButton");
    journey.TakePicture("UIZOAssetBundleDebugPage_through");
    // A point in the middle of the width and a quarter of the height. What lies under it must
    // belong to the main screen, which shows that touches go through the page.
    const SceneObject* touched = Pointer::ObjectAt({static_cast<float>(Screen::Width()) / 2, static_cast<float>(Screen::Height()) / 4});
    EXPECT_TRUE(touched && touched->IsChildOf(UIManager::Instance->FindShown("UIMain")->Object())) << "the game can be used";
    Tap("TransparentModeButton");
    Tap("NextButton");
    Leave("UIZOAssetBundleDebugPage");

    Open("Older pack loader", "UIDebugOlderPacksPage");
    Tap("Look");
    Tap("Fetch all");
    auto* older = journey.TheWorld().FindFirst<AssetBundleDownloadsManager>();
    // Asks for the same pack as on the page before, now in the cache of the older loader.
    EXPECT_TRUE(journey.Until([&] { return older->GetIsRequestInCache(pack); }));
    journey.TakePicture("UIDebugOlderPacksPage");
    Leave("UIDebugOlderPacksPage");

    Open("Trial of packs", "UIDebugPackTrialPage");
    // Checks both the object and the scene against the same answer. This is stricter than a plain
    // negation: while the thing has gone but the scene is still loaded, neither hasCome(true) nor
    // hasCome(false) holds.
    const auto hasCome = [&](bool come) { return journey.Sees("trialthing") == come && Scenes::IsLoaded("cube") == come; };
    EXPECT_TRUE(journey.Until([&] { return hasCome(true); }));
    journey.TakePicture("UIDebugPackTrialPage_loaded");
    Tap("Let go");
    EXPECT_TRUE(journey.Until([&] { return hasCome(false); }));
    Leave("UIDebugPackTrialPage");

    Open("Clubs and looks", "TESTClubSelection");
    Leave("TESTClubSelection");

    Open("Offers in time", "DebugNodeView");
    const auto* offers = Corvalen::PromoSystem::PromoManager::Instance();
    ASSERT_TRUE(journey.Until([&] { return !offers->AllOffers().empty(); }));
    Tap("+1 hour");
    Tap("Post");
    Tap("+1 day");
    journey.TakePicture("DebugNodeView_later");
    // No date at all, which the page has to bear. The valid one entered after it is what counts.
    Enter("startDate", "someday");
    Enter("startDate", "2030-01-02 03:04:05");
    Enter("endDate", "2030-02-02");
    // Takes the current date back to the start date, as the next check shows.
    Tap("Reset");
    const auto date = [&] { return journey.Find("currentDate")->Get<TextField>()->GetText(); };
    EXPECT_EQ(date(), "2030-01-02 03:04:05");
    Enter("currentDate", "2030-01-05 03:04:05");
    // One day earlier than the date just entered, so it is refused and the field shows the fifth
    // again.
    Enter("currentDate", "2030-01-04 03:04:05");
    EXPECT_EQ(date(), "2030-01-05 03:04:05") << "offers only go forward";
    journey.TakePicture("DebugNodeView_dates");
    Leave("DebugNodeView");
    // Asks the manager that is there now, not the pointer taken when the page was opened. After
    // the dates were moved about, leaving must bring the game's offers back.
    EXPECT_TRUE(journey.Until([&] { return !Corvalen::PromoSystem::PromoManager::Instance()->AllOffers().empty(); }));

    Open("Other places of offers", "UIDebugOfferPlacesPage");
    const auto offersShown = [&] { return journey.TheWorld().FindAll<UIPromoGfx>().size(); };
    EXPECT_TRUE(journey.Until([&] { return offersShown() >= 2; })) << "once in turn, once among all";
    EXPECT_TRUE(journey.Until([&] { return journey.Sees("imgTicket") && journey.Sees("IcoImage"); })) << "the cards of a ticket and a club";
    Tap("startWelcome");
    EXPECT_TRUE(journey.Until([] { return Corvalen::PromoSystem::PromoManager::Instance()->GetOffer("promo_welcome")->IsOfferActive(); }));
    const auto* inTurn = journey.TheWorld().FindFirst<Corvalen::PromoSystem::AutoRotatingDisplaysComponent>();
    // An empty name stands for a moment in which nothing is shown. The wait below therefore asks
    // for a name that isn't empty as well as different, or the gap between two offers would count
    // as the next one.
    const auto shownInTurn = [&] { return inTurn->IsShowingDisplay() ? inTurn->CurrentOffer()->Name() : ""; };
    const std::string first = shownInTurn();
    EXPECT_TRUE(journey.Until([&] { return !shownInTurn().empty() && shownInTurn() != first; })) << "the next one comes";
    journey.TakePicture("UIDebugOfferPlacesPage_turns");
    const auto& table =
        *journey.TheWorld().FindFirst<Corvalen::PromoSystem::DefaultCyclicTableManager>()->Get<Corvalen::PromoSystem::CyclicTable>();
    const int page = table.GetCurrentOfferIndex();
    Tap("btNext");
    EXPECT_NE(table.GetCurrentOfferIndex(), page);
    journey.Pass(0.5);
    journey.TakePicture("UIDebugOfferPlacesPage_table");
    Tap("close");
    EXPECT_FALSE(table.IsShowingDisplay());
    // The offer can be missing for a while, when it is being renewed, so null means not yet and
    // not a fault.
    const auto isWelcome = [](Corvalen::PromoSystem::OfferState state) {
        const auto* offer = Corvalen::PromoSystem::PromoManager::Instance()->GetOffer("promo_welcome");
        return offer && offer->State() == state;
    };
    Tap("end_promo_welcome");
    EXPECT_TRUE(journey.Until([&] { return isWelcome(Corvalen::PromoSystem::OfferState::Killed); }));
    // Renewing puts it back before its start: it waits for its trigger again, although it was
    // started and ended above.
    Tap("renew_promo_welcome");
    EXPECT_TRUE(journey.Until([&] { return isWelcome(Corvalen::PromoSystem::OfferState::WaitStartTrigger); })) << "as if nothing had been";
    Leave("UIDebugOfferPlacesPage");

    Open("Parts of offers", "UIDebugOfferPartsPage");
    const auto& inARow = *journey.TheWorld().FindFirst<UIPromoConsecutivePurchase>();
    EXPECT_TRUE(inARow.spritesList.back().img->GetSprite());
    const auto widthOf = [](const TextToResize& one) { return RectPlace::Of(one.text->Object()).Width(); };
    EXPECT_LT(widthOf(inARow.textList.front()), 160) << "as wide as what it says";
    EXPECT_EQ(widthOf(inARow.textList.back()), 160);
    const SceneObject& byLevel = *journey.Find("byLevel");
    // The picture arrives some time after the page, so it is waited for.
    EXPECT_TRUE(journey.Until([&] { return byLevel.Get<ImageView>()->GetSprite(); })) << "both ways to write what depends on the player";
    Tap("buy");
    const auto products = [&] { return journey.TheWorld().FindFirst<PurchaseCompleteManager>()->productLayoutsParent->ChildCount(); };
    // One template and three products.
    EXPECT_EQ(products(), 4) << "the template, and what the pack brings";
    journey.TakePicture("PurchaseComplete");
    Tap("leaveList");
    Tap("A shop");
    EXPECT_TRUE(journey.Until([&] { return offersShown() >= 2; })) << "one on the page, the others in the shop";
    journey.TakePicture("SampleShop");
    Tap("leaveShop");
    Leave("UIDebugOfferPartsPage");

    Open("Pictures and films", "UIDebugUAPage");
    Enter("txtCoins", "12,345");
    // The text appears in the header just as it was typed, comma included.
    EXPECT_EQ(UIManager::Instance->Get<UIHeader>()->SoftCurrencyText->GetText(), "12,345");
    Leave("UIDebugUAPage");

    Open("Servers and files", "UIDebugConfigurationPage");
    Choose("latestFileNamesDropDown", "LATEST_LOCAL");
    Choose("latestFileNamesDropDown", "<custom>");
    Enter("customInputField", "mine.txt");
    // Cancelling must bring back the choice made before the custom one, and not keep the text.
    Tap("Cancel");
    EXPECT_EQ(BuildConfigurationHandling::LatestFileNameData->GetCurrentKey(), "LATEST_LOCAL");
    Choose("latestFileNamesDropDown", "<custom>");
    // The blanks around the name are there on purpose: the saved value must come without them.
    Enter("customInputField", " latest.txt ");
    Tap("Save");
    EXPECT_EQ(BuildConfigurationHandling::LatestFileNameData->GetCurrentValue(), "latest.txt");
    // Back to the usual file before the servers are tried, since the game will start with these
    // choices when the page is left.
    Choose("latestFileNamesDropDown", "LATEST");
    TryServers();
    TryPresets();
    TryClock();
    Tap("Clear settings");
    Tap("Clear content packs");
    EXPECT_TRUE(Settings::Player().Has(DebugDoor::clearsCacheAtStart)) << "they are in use: the next start clears them";
    // Shared with the handler, which outlives this test body: the journey belongs to the fixture
    // and ends the game later. A plain local caught by reference would be gone by then.
    const auto hasLeft = std::make_shared<bool>(false);  // the connection ends once more with the game
    GolfNetworkManager::Instance()->OnConnectionEnded.Do(UIManager::Instance.Get(), [hasLeft] { *hasLeft = true; });
    Press(Key::Back);
    // First the old connection must end, then the main screen may come. Without this wait the next
    // one could be satisfied by the session that is about to be left.
    EXPECT_TRUE(journey.Until([&] { return *hasLeft; }));
    EXPECT_TRUE(journey.Until([&] { return IsHome(); }));
}

TEST_F(DebugJourney, AMatchIsFilmedOnAChosenCourse) {
    StartGame();
    Open("Pictures and films", "UIDebugUAPage");
    // The choices are made before the match, for the holes are settled when it begins.
    Tap("toggleOverrideHoles");
    Choose("hole1", "forest_stream");
    Tap("toggleInputUI");
    Tap("toggleName");
    Tap("tuneValuesCamera");
    Leave("UIDebugUAPage");
    // Closes the menu as well, so that the taps below reach the game.
    Press(Key::Back);

    journey.Tap("btClassic");
    journey.Pass(1);
    journey.Tap("TierLogo");
    ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->CurrentGameState() == GameStateTypes::PlayingStandard; }, 60));
    // The match knows its hole by id, while the page offers templates by name, so the hole's
    // configuration is looked up to compare the two.
    const HoleConfig* hole = ConfigurationHandlers::Current().HolesConfigs->GetHoleConfig(StageManager::Instance()->CurrentHoleId());
    EXPECT_EQ(hole->HoleTemplateName, "forest_stream");
    // The labels are hidden by their layer: the camera leaves it out. The layer is read anew each
    // time from the labels that exist then.
    const auto label = [&] { return journey.TheWorld().FindFirst<LabelSpace>()->group->Object().layer; };
    // The switch was set on the main screen and must still hold in the match.
    EXPECT_FALSE(Camera::Main()->Sees(label()));
    journey.Pass(3);
    Open("Pictures and films", "UIDebugUAPage");
    Tap("toggleName");
    EXPECT_TRUE(Camera::Main()->Sees(label()));
    Tap("toggleUI");
    EXPECT_EQ(UIManager::Instance->CanvasForeground->Object().Get<CanvasGroup>()->Alpha(), 0);
    journey.TakePicture("DebugMatch_plain");
    // The interface is switched on again after the picture; until then its alpha is 0.
    Tap("toggleUI");
    Tap("tuneValuesCamera");
    Leave("UIDebugUAPage");
    Open("Ball physics", "UIPhysicsDiagnosticsTool");
    Tap("Numbers above the balls");
    Tap("Hit");
    journey.Pass(1);
    journey.TakePicture("DebugMatch_physics");
    Tap("Numbers above the balls");
    Leave("UIPhysicsDiagnosticsTool");
    Press(Key::Back);

    Golfer golfer(journey);
    // Plays the first hole to its end to see that the second is also the one that the page has in
    // its list.
    EXPECT_TRUE(golfer.PlayUntil([] { return StageManager::Instance()->CurrentHoleId() == UIDebugUAPage::levelIDs[1]; }));
}

/// On a hole alone, without a server.
class Range {
public:
    Range() {
        // Set before the game is made, so that faults during its start fail the test as well.
        Faults::Handle([](const std::string& fault) { ADD_FAILURE() << fault; });
        game = std::make_unique<Game>(
            Game::Options{.show = Game::Show::Nothing, .assets = ASSETS, .playerFolder = folder.Path(), .course = "forest_practice"});
        DebugDoor::Build();
    }
    ~Range() {
        // The game ends while the handler is still in place, so faults in ending are told too.
        // Only then is the handler taken away.
        game.reset();
        Faults::Handle({});
    }
    bool Until(const std::function<bool()>& condition, double seconds = 60) {
        // Time moves by hand, a sixtieth of a second and one frame at a time, so a minute means
        // about 3600 frames, however long they really take. The condition is asked before each
        // frame and once more at the end, so something that becomes true in the last frame still
        // counts.
        for (double passed = 0; !condition() && passed < seconds; passed += 1.0 / 60) {
            clocks.Advance(1.0 / 60);
            game->RunFrameNow();
        }
        return condition();
    }
    void Pass(double seconds) {
        // A condition that is never true makes this a plain wait: 0.1 s is about six frames.
        Until([] { return false; }, seconds);
    }
    void Press(Key key) {
        Input::Press(key);
        Pass(0.1);
    }
    /// A button of the uppermost page.
    void Click(const char* name) {
        // There has to be a page open, as the uppermost one is used unchecked. The button is
        // pressed by a call and not by a finger, so its place on the screen doesn't matter.
        SceneObject* button = UIManager::Instance->Popups().CurrentPopup()->Object().FindDeep(name);
        ASSERT_TRUE(button) << name;
        button->Get<Button>()->Click();
        Pass(0.4);
    }

private:
    TemporaryPlayerFolder folder;
    ManualClocks clocks;
    // Declared last and so destroyed first: the folder and the clocks must outlive the game that
    // uses them.
    std::unique_ptr<Game> game;
};

TEST(DebugPages, ABallIsShotAndFilmed) {
    Range range;
    // Looked up at each call, because there is no player until the course has been loaded.
    const auto player = [] { return World::Current().FindFirst<GolfPlayer>(); };
    ASSERT_TRUE(range.Until([&] { return player() && player()->CanShoot(); }));
    range.Press(Key::F1);
    range.Click("Ball physics");
    range.Click("Numbers above the balls");
    range.Click("Hit");
    EXPECT_TRUE(player()->IsMoving());
    EXPECT_TRUE(range.Until([&] { return !player()->IsMoving(); }));
    EXPECT_TRUE(World::Current().FindFirst<UIDebug3DPlayer>());
    // The trace is read after the ball has come to rest, when the whole flight has been drawn.
    EXPECT_GT(World::Current().FindFirst<BallTrace>()->GetInChildren<LineRenderer>()->points.size(), 20u);
    range.Press(Key::Back);

    range.Click("Pictures and films");
    range.Click("toggleUI");
    range.Click("Picture");
    range.Click("Largest mesh");
    EXPECT_TRUE(range.Until([] {
        // Until moves only the game's clock and could run through its minute before the files are
        // on the disk. A millisecond of real time at each check gives the writing at least 3.6 s
        // over 3600 checks.
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return Files::List(Files::PlayerFolder() + "/screenshots").size() == 2;
    }));
    range.Press(Key::Back);
    // The first press leaves the page, the second the menu, after which no popup may remain.
    range.Press(Key::Back);
    EXPECT_FALSE(UIManager::Instance->Popups().CurrentPopup());
}

}  // namespace
