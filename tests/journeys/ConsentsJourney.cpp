// The questions about privacy and ads: asked once, in the way of nobody, and open to a change of mind.
#include "config/player/PlayerData.h"
#include "engine/device/ConsentService.h"
#include "engine/device/MobileAds.h"
#include "engine/device/TrackingPermission.h"
#include "engine/storage/Settings.h"
#include "journeys/Journey.h"
#include "menu/Menu.h"
#include "net/GolfNetworkManager.h"
#include "server/Client.h"
#include "services/consents/GolfConsents.h"
#include "ui/screens/UIManager.h"

namespace {

using Ads = GolfConsents::TargetedAds;

/// Somebody who starts the game for the first time.
class NewPlayer : public Journey {
public:
    NewPlayer() { isAskedForConsents = true; }

    static const GolfConsents& Consents() { return *GolfConsents::Instance(); }
    static bool IsHome() { return UIManager::Instance && UIManager::Instance->FindShown("UIMain"); }
    static bool IsAsked() { return UIManager::Instance && UIManager::Instance->FindShown("UIPrivacyPolicyPopup"); }

    void ExpectQuestion() {
        ASSERT_TRUE(Until([] { return IsAsked() || IsHome(); }));
        ASSERT_TRUE(IsAsked());
        Pass(0.6);
        EXPECT_FALSE(Consents().MayReport()) << "nothing leaves this machine before the answer";
        EXPECT_FALSE(IsHome());
    }
    void ExpectHome() {
        ASSERT_TRUE(Until([&] { return IsAsked() || (IsHome() && IsSignedIn()); }, 60));
        ASSERT_FALSE(IsAsked());
        Pass(0.5);
    }
    void StartAgain() {
        EndGame();
        StartGame();
    }
    void PressBack() {
        UIManager::Instance->HandleBackButton();
        Pass(0.5);
    }
};

TEST(ConsentsJourney, AsksOnceWhateverTheAnswer) {
    const struct {
        const char* name;
        void (*answer)(NewPlayer& player);
        Ads ads;
    } cases[] = {{"allow", [](NewPlayer& player) { player.Tap("btAllow"); }, Ads::Allowed},
                 {"refuse", [](NewPlayer& player) { player.Tap("btNegative"); }, Ads::Refused},
                 {"back key", [](NewPlayer& player) { player.PressBack(); }, Ads::Refused}};
    for (const auto& [name, answer, ads] : cases) {
        SCOPED_TRACE(name);
        NewPlayer player;
        player.StartGame();
        player.ExpectQuestion();
        player.TakePicture("consents_first_start");
        answer(player);
        player.ExpectHome();
        EXPECT_EQ(player.Consents().Ads(), ads);
        EXPECT_TRUE(player.Consents().MayReport());
        player.StartAgain();
        player.ExpectHome();
        EXPECT_EQ(player.Consents().Ads(), ads);
        EXPECT_TRUE(player.Consents().MayReport());
    }
}

/// Going away is no answer.
TEST(ConsentsJourney, AsksAgainWhoHasNotAnswered) {
    NewPlayer player;
    player.StartGame();
    player.ExpectQuestion();
    player.Leave(20);
    player.Pass(1);
    ASSERT_TRUE(player.IsAsked()) << "it waits for who comes back";
    player.StartAgain();
    player.ExpectQuestion();

    GolfNetworkManager& link = *GolfNetworkManager::Instance();
    link.DisconnectFromServer(false);
    link.TryToLoginToServer(true);
    ASSERT_TRUE(player.Until([] { return !GolfNetworkManager::Instance()->IsConnected() || !NewPlayer::IsAsked(); }));
    player.ExpectQuestion();
    player.Tap("btAllow");
    player.ExpectHome();
    EXPECT_EQ(player.Consents().Ads(), Ads::Allowed);
}

TEST(ConsentsJourney, StartsWhateverTheServiceDoes) {
    const struct {
        const char* name;
        void (*script)(ConsentServiceStandIn& service);
        Ads ads;
        bool mayReport;
    } cases[] = {
        {"silent", [](ConsentServiceStandIn& service) { service.keepsSilent = true; }, Ads::Unknown, false},
        {"refuses the player", [](ConsentServiceStandIn& service) { service.setUpSucceeds = false; }, Ads::Unknown, false},
        {"fails", [](ConsentServiceStandIn& service) { service.result = ConsentService::FetchConsentResult::UnknownError; }, Ads::Unknown,
         false},
        {"slow", [](ConsentServiceStandIn& service) { service.delay = 9; }, Ads::Unknown, false},
        {"knows nothing", [](ConsentServiceStandIn& service) { service.records.clear(); }, Ads::Refused, false},
    };
    NewPlayer player;
    for (const auto& [name, script, ads, mayReport] : cases) {
        SCOPED_TRACE(name);
        player.StartGame();
        script(Services::Script<ConsentServiceStandIn>());
        player.ExpectHome();
        EXPECT_EQ(player.Consents().Ads(), ads);
        EXPECT_EQ(player.Consents().MayReport(), mayReport);
        player.EndGame();
    }
    // Who has answered is remembered through such a time.
    player.StartGame();
    player.ExpectQuestion();
    player.Tap("btAllow");
    player.ExpectHome();
    player.StartAgain();
    Services::Script<ConsentServiceStandIn>().keepsSilent = true;
    player.ExpectHome();
    EXPECT_TRUE(player.Consents().MayReport());
}

TEST(ConsentsJourney, AsksNobodyWhereNoLawAsksForIt) {
    NewPlayer player;
    player.StartGame();
    player.ExpectQuestion();
    const std::string id = PlayerData::Instance()->Id();
    player.EndGame();
    player.Server().Run([&] { player.Server().Find(id)->player.state.country_code = "US"; });
    player.StartGame();
    player.ExpectHome();
    EXPECT_EQ(player.Consents().Ads(), Ads::NotRelevant);
    EXPECT_TRUE(player.Consents().MayReport());
    UIManager::Instance->Show("UIOptionsPage");
    player.Pass(0.5);
    EXPECT_FALSE(player.Sees("targetAdsRow"));
}

TEST(ConsentsJourney, TheOptionsChangeTheAnswer) {
    NewPlayer player;
    player.StartGame();
    player.ExpectQuestion();
    player.Tap("btAllow");
    player.ExpectHome();
    UIManager::Instance->Show("UIOptionsPage");
    player.Pass(0.5);

    const auto refuse = [&](void (*answer)(NewPlayer & player), Ads ads) {
        player.Tap("btTargetAdsDontAllow");
        player.Pass(0.5);
        player.TakePicture("consents_revoke");
        answer(player);
        player.Pass(0.5);
        EXPECT_FALSE(UIManager::Instance->FindShown("UITargetAdsPopup"));
        EXPECT_EQ(player.Consents().Ads(), ads);
    };
    refuse([](NewPlayer& player) { player.Tap("btKeep"); }, Ads::Allowed);
    refuse([](NewPlayer& player) { player.PressBack(); }, Ads::Allowed);
    refuse([](NewPlayer& player) { player.Tap("btNegative"); }, Ads::Refused);
    player.Tap("btTargetAdsAllow");
    player.Pass(0.5);
    EXPECT_EQ(player.Consents().Ads(), Ads::Allowed);
    Settings::Player().SetInt("ppk_pppsessionssincelast_" + PlayerData::Instance()->Id(), 9);  // he has been playing for long
    refuse([](NewPlayer& player) { player.Tap("btNegative"); }, Ads::Refused);
    player.StartAgain();
    player.ExpectHome();
    EXPECT_EQ(player.Consents().Ads(), Ads::Refused);
}

/// Before a video the question may come again. Whatever the answer, the player can go on.
TEST(ConsentsJourney, AVideoAsksWhoHasRefused) {
    const struct {
        const char* name;
        void (*answer)(NewPlayer& player);
        bool isWatched;
        const char* notPersonal;
    } cases[] = {{"back key", [](NewPlayer& player) { player.PressBack(); }, false, "1"},
                 {"refuse", [](NewPlayer& player) { player.Tap("btNegative"); }, true, "1"},
                 {"agree", [](NewPlayer& player) { player.Tap("btKeep"); }, true, "0"}};
    for (const auto& [name, answer, isWatched, notPersonal] : cases) {
        SCOPED_TRACE(name);
        NewPlayer player;
        player.StartGame();
        player.ExpectQuestion();
        player.Tap("btNegative");
        player.ExpectHome();
        Menu::Open("UIFreeCoinsPopup");
        player.Pass(0.7);
        player.Tap("collectButton");
        player.Pass(0.7);
        ASSERT_TRUE(UIManager::Instance->FindShown("UITargetAdsPopup"));
        answer(player);
        player.Play([] { return false; }, 5);
        const MobileAdsStandIn& ads = Services::Script<MobileAdsStandIn>();
        EXPECT_EQ(ads.shown.size(), isWatched);
        EXPECT_EQ(ads.requests.back().at("npa"), notPersonal);
        player.Tap("collectButton");  // the next one runs
        player.Play([] { return false; }, 5);
        EXPECT_EQ(ads.shown.size(), isWatched + 1u);
        player.ExpectWhatTheServerKnows();
    }
}

/// Where the system itself asks about tracking, the game says why before.
TEST(ConsentsJourney, TheSystemsQuestionFollowsTheGamesOwn) {
    NewPlayer player;
    player.StartGame();
    auto& system = Services::Script<TrackingPermissionStandIn>();
    system.needed = true;
    system.status = IdfaAuthorizationStatus::NotDetermined;
    Services::Script<ConsentServiceStandIn>().records = {{0, 3, false, true}, {1, 3, false, true}};
    ASSERT_TRUE(player.Until([] { return GolfConsents::Instance(); }));
    GolfConsents::Instance()->idfa = {
        .PopupAtLaunchIsEnabled_GdprCountries = true, .NumSessionsToWaitBeforeShowingAtLaunch = 0, .PreIdfaPopupAtLaunchIsEnabled = true};
    ASSERT_TRUE(player.Until([] { return UIManager::Instance && UIManager::Instance->FindShown("UIConsentsIdfaPopup"); }));
    player.Pass(0.6);
    EXPECT_EQ(system.asked, 0);
    player.Tap("btAllow");
    player.ExpectHome();
    EXPECT_EQ(system.asked, 1);
}

}  // namespace
