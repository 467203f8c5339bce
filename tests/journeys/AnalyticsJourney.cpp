// What the makers learn from a first evening: each thing that happened, once, and nothing that the player doesn't want to be told.
#include <gmock/gmock.h>

#include <algorithm>
#include <set>

#include "config/player/PlayerData.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/device/Measurement.h"
#include "engine/device/Screen.h"
#include "engine/device/SocialNetwork.h"
#include "flow/tutorial/TimedBoxTutorial.h"
#include "flow/tutorial/TutorialManager.h"
#include "gameplay/match/Match.h"
#include "journeys/Newcomer.h"
#include "journeys/QuietHome.h"
#include "net/GameStatus.h"
#include "rewards/boxes/BoxesManager.h"
#include "server/Client.h"
#include "services/consents/GolfConsents.h"
#include "services/options/UIOptionsPage.h"
#include "shop/freerewards/UIFreeCoinsPopup.h"
#include "shop/screen/UIShopPopup.h"
#include "ui/screens/UIManager.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;

namespace {

class AnalyticsJourney : public Newcomer {
protected:
    explicit AnalyticsJourney(Journey::Player player = Journey::Player::New) : Newcomer(player) { journey.isAskedForConsents = true; }
    ~AnalyticsJourney() override { Device::Reset(); }

    void AnswerConsents(const char* button) {
        ASSERT_TRUE(journey.Until([] { return IsUp("UIPrivacyPolicyPopup"); }));
        journey.Pass(12);
        EXPECT_THAT(Told(), IsEmpty()) << "nobody has agreed yet";
        journey.Tap(button);
    }
    void PlayMatch() {
        PlayFirstMatch();
        GoHome();
    }

    size_t Count(const std::string& type) { return Told({type}).size(); }
    /// Each event of these types in a line, in the order in which things happened: its type, and the values of these fields.
    std::vector<std::string> Told(const std::set<std::string>& types = {}, std::initializer_list<const char*> fields = {}) {
        std::vector<EventBook::Entry> events = journey.Files().Reported().Events();
        std::ranges::stable_sort(events, {}, &EventBook::Entry::timestamp);
        std::vector<std::string> lines;
        for (const EventBook::Entry& event : events) {
            EXPECT_THAT(event.faults, IsEmpty()) << event.type;
            if (!types.empty() && !types.contains(event.type)) continue;
            std::string& line = lines.emplace_back(event.type);
            for (const char* field : fields)
                if (const Json* value = event.fields.Find(field)) line += " " + (value->IsText() ? value->AsText() : value->Write());
        }
        return lines;
    }
};

/// Somebody who needn't go through the tutorial.
class KnownPlayersAnalytics : public AnalyticsJourney {
protected:
    KnownPlayersAnalytics() : AnalyticsJourney(Journey::Player::Known) {}

    void ComeHome() {
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsUp("UIMain"); }));
        WaitForQuietHome(journey);
    }
    /// The shop makes its sections while they come, and once more when offers arrive.
    void TapProduct(const char* section, const std::string& id) {
        UIShopPurchaseItem* wanted = nullptr;
        const auto find = [&] {
            UIShopPopup& shop = *UIManager::Instance->Get<UIShopPopup>();
            shop.AnimateToSection(section);
            journey.Pass(1);
            for (UIShopPurchaseItem* item : shop.Object().GetAllInChildren<UIShopPurchaseItem>())
                if (item->currentData.ID == id) wanted = item;
            return wanted != nullptr;
        };
        ASSERT_TRUE(journey.Until(find, 10)) << id;
        journey.Tap(wanted->Object());
        journey.Pass(0.6);
    }
    void Tap(const std::string& name, double seconds = 1.5) {
        journey.Tap(name);
        journey.Pass(seconds);
    }
};

TEST_F(AnalyticsJourney, TellsAFirstEveningOnce) {
    journey.StartGame();
    AnswerConsents("btAllow");
    PlayPracticeHole();
    journey.Files().Answer("/events", FileAnswer::CutOff);  // they arrive, and the game doesn't learn it
    PlayMatch();
    const std::string rank = Match::Instance()->LastMatchResults->PlayerRank == 1 ? "win" : "lost";
    journey.Leave(60);
    ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsUp("UIMain"); }));
    journey.Files().Answer("/events", FileAnswer::Never);  // nothing arrives any more
    OpenFirstBox();
    journey.Pass(12);
    journey.EndGame();
    journey.Files().AnswerRight();

    journey.StartGame();
    ASSERT_TRUE(journey.Play([&] { return Count("client_init") == 3 && Count("tutorial") == 3; }, 60));
    EXPECT_THAT(Told({"tutorial", "match_making_result", "client_match", "client_init", "privacy_policy_consent"},
                     {"tutorial_step", "result", "extra_data", "step", "click_result"}),
                ElementsAre("client_init", "privacy_policy_consent impression", "privacy_policy_consent click gave_ad_permission",
                            "tutorial FirstGameplayTutorial none 0", "match_making_result success", "client_match",
                            "tutorial MatchFirstGameplay " + rank, "client_init", "tutorial TimedBoxTutorial none waited", "client_init"));
    EXPECT_EQ(Count("facebook_details"), 0u) << "a guest has no list of friends";
}

TEST_F(KnownPlayersAnalytics, TellWhatIsWornAndBought) {
    journey.isAskedForConsents = false;
    journey.StartGame();
    ComeHome();
    journey.Server().Run([&] { journey.Server().Find(PlayerData::Instance()->Id())->player.Give(Player::Cash, 500); });
    journey.EndGame();
    journey.StartGame();
    ComeHome();

    Tap("Customize", 4);
    Tap("effects", 2);
    Tap("Home");
    Tap("Shop", 3);
    const std::uint64_t coins = PlayerData::Instance()->CurrenciesData->SoftCurrency;
    TapProduct("SoftCurrency", "coins_1");
    ASSERT_TRUE(journey.Play([&] { return PlayerData::Instance()->CurrenciesData->SoftCurrency > coins; }, 20));
    journey.Pass(2);
    TapProduct("Boxes", "bag_common");
    journey.Tap("btBuy");
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("tapToOpen"); }, 10));
    TouchAnywhere();
    ASSERT_TRUE(journey.Play([&] { return Count("chest") == 1; }, 30));

    UIManager::Instance->Show("UIMain");
    WaitForQuietHome(journey);
    UIManager::Instance->Show("UIFreeCoinsPopup");
    journey.Pass(1);
    journey.Tap(*UIManager::Instance->Get<UIFreeCoinsPopup>()->coins->ready);
    WaitForQuietHome(journey);
    ASSERT_TRUE(journey.Play([&] { return Count("free_items") > 0 && Count("free_coins_collected") == 1; }, 30));
    EXPECT_THAT(Told({"free_coins_collected"}, {"coins"}), ElementsAre("free_coins_collected 500"));
    EXPECT_THAT(Told({"character_customisation", "shop_visit", "chest"},
                     {"category", "placement", "shop_button_placement", "virtual_purchase_event_ids", "chest_type"}),
                ElementsAre("character_customisation Clubs Main", "character_customisation Skins CustomizationTabsPage",
                            "shop_visit Main footer [[1,2]]", "chest ShopPopup standard"));
    // The popup comes back for the box that waits there, and is told once more.
    EXPECT_EQ(Told({"free_items"}, {"placement", "free_coins_status", "free_coins_amount"}).at(0), "free_items Main clicked 500");

    Tap("Shop", 3);
    UIManager::Instance->Show("UIFreeCoinsPopup");
    journey.Pass(1);
    UIManager::Instance->Get<UIFreeCoinsPopup>()->OnBackButton();
    ASSERT_TRUE(journey.Play([&] { return Count("video_ads") == 1; }, 30)) << "a video was left, over the shop too";
    EXPECT_THAT(Told({"video_ads"}, {"placement", "popup_action", "progressive_reward", "result"}),
                ElementsAre("video_ads progressiveReward skip 1"));
}

/// Until he changes his mind.
TEST_F(KnownPlayersAnalytics, TellNothingPersonalOfWhoRefuses) {
    DeviceFacts device = Device::Facts();
    device.advertisingId = "7f3a";
    Device::SetFacts(device);
    const auto signIn = [] {
        auto& network = Services::Script<SocialNetworkStandIn>();
        network.userId = "1000001";
        network.loggedIn = true;
    };
    const auto personal = [&] { return Told({"client_init"}, {"device_id", "email", "facebook_id"}).back(); };
    journey.StartGame();
    signIn();
    AnswerConsents("btNegative");
    ComeHome();
    ASSERT_TRUE(journey.Play([&] { return Count("privacy_policy_consent") == 2; }, 60));
    EXPECT_EQ(personal(), "client_init ");
    EXPECT_FALSE(Services::Script<AttributionServiceStandIn>().started);
    EXPECT_THAT(Services::Script<PlatformAnalyticsStandIn>().events, IsEmpty());

    GolfConsents::Instance()->OptionsTargetedAdsToggle(true);
    UIManager::Instance->Get<UIOptionsPage>()->Signal_OnPrivacy();
    journey.Pass(1);
    EXPECT_TRUE(Services::Script<AttributionServiceStandIn>().started);
    EXPECT_THAT(Services::Script<PlatformAnalyticsStandIn>().events, ElementsAre("app_open", "game_server_connection"));
    Services::Script<AttributionServiceStandIn>().attribution.Campaign = "spring";
    Services::Script<AttributionServiceStandIn>().Report();
    journey.Pass(1);
    journey.EndGame();
    journey.StartGame();
    signIn();
    ComeHome();
    ASSERT_TRUE(journey.Play([&] { return Count("client_init") == 2 && Count("ua_tracker") == 1; }, 60));
    EXPECT_EQ(personal(), "client_init 7f3a robin@example.com 1000001");
    EXPECT_THAT(Told({"ua_tracker"}, {"campaign", "device_id"}), ElementsAre("ua_tracker spring 7f3a"));
    EXPECT_THAT(Told({"privacy_policy_consent"}, {"step", "context", "click_result"}),
                ElementsAre("privacy_policy_consent impression privacy_policy_with_ad_consent",
                            "privacy_policy_consent click privacy_policy_with_ad_consent denied_ad_permission",
                            "privacy_policy_consent click settings gave_ad_permission",
                            "privacy_policy_consent impression privacy_policy_with_ad_consent"));
}

}  // namespace
