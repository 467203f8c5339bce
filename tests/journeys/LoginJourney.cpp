// Signing in, in every way that the game offers, and everything that can go wrong there.
#include <filesystem>
#include <future>

#include "config/ConfigurationManager.h"
#include "config/player/PlayerData.h"
#include "config/texts/LocalizationManager.h"
#include "engine/data/Log.h"
#include "engine/device/Device.h"
#include "engine/device/IdentityProvider.h"
#include "engine/device/Input.h"
#include "engine/device/OutsideApps.h"
#include "engine/device/SocialNetwork.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "flow/game/GameManager.h"
#include "journeys/Journey.h"
#include "net/GolfNetworkManager.h"
#include "net/login/GolfLoginFlow.h"
#include "protocol/Message.h"
#include "protocol/Settings.h"
#include "ui/screens/UIManager.h"

using golf::create_session;
using golf::disconnect;

namespace {

constexpr double longerThanAnyTimeLimit = 20;  // seconds

std::string TextOf(const std::string& key) {
    return LocalizationManager::GetLocaleString(key);
}

class LoginJourney : public testing::Test {
protected:
    void Start() {
        journey.StartGame();
        ExpectSignedIn();
    }
    /// Without anything between the player and the menus.
    void ExpectSignedIn() {
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && journey.Sees("UIMain"); }));
        EXPECT_FALSE(journey.Sees("UILoginPage") || journey.Sees("UINetworkPopup") || journey.Sees("UIConnectingPage"));
    }
    void ExpectChoiceOfLogin() {
        ASSERT_TRUE(journey.Until([&] { return journey.Sees("PlayAsGuestButton") && !journey.Sees("UIWaitConnectPopup"); }));
        journey.Pass(1);
    }
    void Restart() {
        journey.EndGame();
        Start();
    }
    /// A message that begins with this text, and its button.
    void Answer(const std::string& popup, const std::string& title, const std::string& button) {
        ASSERT_TRUE(journey.Until([&] { return journey.Sees(popup) && journey.Read("tfTitle") == TextOf(title); })) << title;
        journey.Pass(1);
        journey.Tap(button);
    }
    /// What greets whoever signs in for the first time.
    void CollectSignInPrize() {
        Answer("UIGenericPrizePopup", "gift_facebook_login_title", "continueBtn");
        ASSERT_TRUE(journey.Until([&] { return !journey.Sees("UIGenericPrizePopup"); }));
    }

    static GolfLoginFlow& Login() { return *GolfLoginFlow::Instance(); }
    static std::string Account() { return PlayerData::Instance()->Id(); }
    static create_session::realm_enum Realm() { return PlayerData::Instance()->LoginData.realm; }

    Journey journey;
};

/// What the files in the player's folder hold, the device's own key aside.
std::string EverythingStored() {
    std::string all;
    for (const auto& file : std::filesystem::recursive_directory_iterator(Files::PlayerFolder()))
        if (file.is_regular_file() && file.path().filename() != "device.key") all += Files::Read(file.path()).value_or("");
    return all;
}

}  // namespace

TEST_F(LoginJourney, AGuestIsKnownAgainAndNobodyCanReadTheToken) {
    LogCapture log;
    Start();
    const std::string account = Account(), token = PlayerData::Instance()->LoginData.authentication_token;
    ASSERT_GE(token.size(), 16u);
    Restart();
    EXPECT_EQ(Account(), account);
    EXPECT_EQ(PlayerData::Instance()->LoginData.authentication_token, token);

    const std::string stored = EverythingStored();
    EXPECT_NE(stored.find("token_guest_id"), std::string::npos);
    EXPECT_EQ(stored.find(token), std::string::npos);
    EXPECT_FALSE(log.Contains(token));
}

TEST_F(LoginJourney, ALogOutLeadsToTheChoiceOfLogin) {
    Start();
    const std::string account = Account();
    Login().LogOut();
    ExpectChoiceOfLogin();
    journey.Pass(longerThanAnyTimeLimit);
    EXPECT_TRUE(journey.Sees("PlayAsGuestButton")) << "the game logged in by itself";

    journey.EndGame();
    journey.StartGame();
    ExpectChoiceOfLogin();
    journey.Tap("PlayAsGuestButton");
    ExpectSignedIn();
    EXPECT_EQ(Account(), account);
    Restart();
}

TEST_F(LoginJourney, AGuestKeepsTheAccountWithFacebook) {
    Start();
    const std::string account = Account();
    Login().LoginWithFacebook();
    CollectSignInPrize();
    ExpectSignedIn();
    EXPECT_EQ(Account(), account);
    Restart();
    EXPECT_EQ(Realm(), create_session::facebook);
    EXPECT_EQ(Account(), account);
    EXPECT_EQ(Settings::Player().GetInt("GuestSessionCounter"), 1) << "the others were no guest's";
}

TEST_F(LoginJourney, AnIdentityWithAnotherAccountIsAQuestion) {
    Start();
    const std::string linked = Account();
    Login().LoginWithFacebook();
    CollectSignInPrize();
    Login().LogOut();
    ExpectChoiceOfLogin();
    journey.Tap("PlayAsGuestButton");
    ExpectSignedIn();
    const std::string guest = Account();
    EXPECT_NE(guest, linked);

    Login().LoginWithFacebook();
    Answer("UIFeedbackButtonsPopup", "confirm_identity_change_popup_title_facebook", "btNo");
    ASSERT_TRUE(journey.Until([&] { return !journey.Sees("UIWaitConnectPopup"); }));
    EXPECT_TRUE(journey.Sees("UIMain"));
    EXPECT_EQ(Account(), guest);

    Login().LoginWithFacebook();
    Answer("UIFeedbackButtonsPopup", "confirm_identity_change_popup_title_facebook", "btYes");
    Answer("UIFeedbackPopup", "account_restored_title", "btContinue");
    ExpectSignedIn();
    EXPECT_EQ(Account(), linked);
}

TEST_F(LoginJourney, AFailedSignInLeavesTheChoice) {
    Start();
    Login().LogOut();
    ExpectChoiceOfLogin();
    SocialNetworkStandIn& facebook = Services::Script<SocialNetworkStandIn>();
    struct Case {
        const char *what, *error;
        bool isCancelled;
        float delay;
        Reachability network = Reachability::LocalNetwork;
    };
    for (const auto& [what, error, isCancelled, delay, network] :
         {Case{"refused", "no", false, 0}, Case{"cancelled", "", true, 0}, Case{"no network", "", false, 0, Reachability::None},
          Case{"silent", "", false, 100'000}, Case{"late", "", false, 8}}) {
        SCOPED_TRACE(what);
        Device::PretendNetwork(network);
        facebook.loginError = error;
        facebook.loginCancelled = isCancelled;
        facebook.delay = delay;
        journey.Tap("btFacebook");
        for (int frames = 0; frames < 600 && journey.Read("TfConnectingLabel") != TextOf("fb_login_failed"); frames++) journey.Pass(0.01);
        EXPECT_EQ(journey.Read("TfConnectingLabel"), TextOf("fb_login_failed"));
        ExpectChoiceOfLogin();
    }
    journey.Pass(5);
    EXPECT_TRUE(facebook.IsLoggedIn());
    EXPECT_TRUE(journey.Sees("PlayAsGuestButton")) << "an answer that comes too late starts nothing";
    journey.Tap("btFacebook");
    ExpectSignedIn();
    EXPECT_EQ(Realm(), create_session::facebook);
}

/// The game has given up, and the network signs the player in after all: the next tap does the rest.
TEST_F(LoginJourney, ASlowNetworkCanBeAskedAgain) {
    Start();
    auto& network = Services::Script<SocialNetworkStandIn>();
    network.delay = 7;
    Login().LoginWithFacebook();
    ASSERT_TRUE(journey.Play([&] { return network.loggedIn; }, 15));
    journey.Play([] { return false; }, 5);
    EXPECT_EQ(Realm(), create_session::guest);
    network.delay = 0;
    UIManager::Instance->Show("UIOptionsPage");
    journey.Pass(1);
    journey.Tap("btFacebook");
    EXPECT_TRUE(journey.Until([] { return Realm() == create_session::facebook; }));
}

TEST_F(LoginJourney, AppleIsOfferedWhereTheDeviceHasIt) {
    Start();
    const std::string account = Account();
    EXPECT_FALSE(Login().CanSeeAppleLogin());
    Login().LoginWithApple();
    ASSERT_TRUE(journey.Until([&] { return journey.Read("TfConnectingLabel") == TextOf("login_apple_failed"); }));
    ASSERT_TRUE(journey.Until([&] { return !journey.Sees("UIWaitConnectPopup"); }));
    EXPECT_TRUE(journey.Sees("UIMain"));

    const auto startWithApple = [&] {
        journey.EndGame();
        journey.StartGame();
        Services::Script<IdentityProviderStandIn>().supported = true;
        ExpectSignedIn();
    };
    startWithApple();
    Login().LoginWithApple();
    Answer("UIFeedbackPopup", "account_linked_title", "btContinue");
    EXPECT_EQ(Account(), account);
    startWithApple();
    EXPECT_EQ(Realm(), create_session::apple);
    EXPECT_EQ(Account(), account);

    Login().LogOut();
    ExpectChoiceOfLogin();
    journey.Tap("btApple");
    ExpectSignedIn();
    EXPECT_EQ(Account(), account);
}

TEST_F(LoginJourney, ASignInThatMeetsANewConnectionWaitsForIt) {
    Start();
    const std::string account = Account();
    for (const std::string outcome : {"refused", "linked", "linked already"}) {
        SCOPED_TRACE(outcome);
        if (outcome == "refused")
            journey.Server().Script(golf::req::upgrade_guest_request, [](Client& client, const golf::req&) {
                golf::req answer = golf::Message(golf::req::upgrade_guest_response);
                answer.upgrade_guest_response_data.Make().result = golf::upgrade_guest_result::not_eligible;
                client.Send(answer);
            });
        journey.Server().Run([&] { journey.Server().faults = {{.kind = Fault::Delay, .seconds = 1}}; });
        GolfNetworkManager& connection = *GolfNetworkManager::Instance();
        connection.RebootConnectionFromServer();
        ASSERT_TRUE(journey.Until([&] {
            return connection.GetNetworkManager().GetConnectionStatus(NetworkManager::ConnectionType::Tcp) == NetStatus::Connecting;
        }));
        Login().LoginWithFacebook();
        journey.Server().Run([&] { journey.Server().faults.clear(); });
        if (outcome == "linked") CollectSignInPrize();
        if (outcome == "refused") {
            EXPECT_TRUE(journey.Until([&] { return journey.Read("TfConnectingLabel") == TextOf("fb_login_failed"); }));
        }
        ExpectSignedIn();
        EXPECT_EQ(Account(), account);
        EXPECT_EQ(Realm(), outcome == "refused" ? create_session::guest : create_session::facebook);
        journey.Server().Script(golf::req::upgrade_guest_request, {});
    }
}

TEST_F(LoginJourney, ASignInThatWaitedForAFailedConnectionHoldsNobodyUp) {
    Start();
    const std::string account = Account();
    GolfNetworkManager& connection = *GolfNetworkManager::Instance();
    connection.RebootConnectionFromServer();
    ASSERT_TRUE(journey.Until(
        [&] { return connection.GetNetworkManager().GetConnectionStatus(NetworkManager::ConnectionType::Tcp) == NetStatus::Connecting; }));
    Login().LoginWithFacebook();
    journey.StopServer();
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("btRetry"); }, 20));
    journey.StartServer();
    journey.ComeBack();
    EXPECT_EQ(Account(), account);
}

/// Signing in takes a while, and the link may be gone by then: nobody gets a new account instead of his own.
TEST_F(LoginJourney, ALinkThatIsLostMeanwhileCostsNoAccount) {
    Start();
    const std::string account = Account();
    Services::Script<SocialNetworkStandIn>().delay = 2;
    Login().LoginWithFacebook();
    journey.StopServer();
    journey.Play([] { return false; }, 6);
    journey.StartServer();
    journey.ComeBack();
    ExpectSignedIn();
    EXPECT_EQ(Account(), account);
}

/// The account is linked after the game has stopped waiting for it: the player goes on as a guest, and gets his prize when he signs in.
TEST_F(LoginJourney, ALinkThatComesLateCostsNoPrize) {
    Start();
    const std::string account = Account();
    PracticeServer& server = journey.Server();
    server.Script(golf::req::upgrade_guest_request, [&server](Client& client, const golf::req& request) {
        constexpr double afterItsTimeLimit = 9;  // seconds
        server.Later(afterItsTimeLimit, [&server, &client, request] { server.AnswerAsUsual(client, request); });
    });
    Login().LoginWithFacebook();
    journey.Pass(longerThanAnyTimeLimit);
    server.Script(golf::req::upgrade_guest_request, {});
    ExpectSignedIn();
    EXPECT_EQ(Realm(), create_session::guest);
    journey.ExpectWhatTheServerKnows();
    Login().LoginWithFacebook();
    CollectSignInPrize();
    ExpectSignedIn();
    EXPECT_EQ(Account(), account);
    journey.ExpectWhatTheServerKnows();
}

TEST_F(LoginJourney, TheServersFarewellIsToldWithAWayOn) {
    const auto retry = [&] { journey.Tap("btRetry"); };
    const auto chooseGuest = [&] {
        ExpectChoiceOfLogin();
        journey.Tap("PlayAsGuestButton");
    };
    struct Case {
        disconnect::reason_enum reason;
        const char *title, *message;  // none: the game comes back by itself
        std::function<void()> wayOn;
        bool isOtherAccount = false;
    };
    const std::vector<Case> cases = {
        {disconnect::banned, "banned_title", "banned_text_with_id", [&] { retry(), chooseGuest(); }},
        {disconnect::login_elsewhere, "feedback_relogin_title", "feedback_relogin_descr",
         [&] { journey.Tap("btContinue"), chooseGuest(); }},
        {disconnect::not_authorized, "network_error_title", "network_error_descr", retry},
        {disconnect::reset_user, "network_error_title", "network_error_descr", retry},
        {disconnect::game_crashed, nullptr, nullptr, [] {}},
        {disconnect::incorrect_login, nullptr, nullptr, [] {}, true},
    };
    Start();
    for (const Case& each : cases) {
        SCOPED_TRACE(Name(each.reason));
        const std::string account = Account();
        const std::uint64_t session = PlayerData::Instance()->SessionId;
        journey.Server().Run([&] {
            golf::req farewell = golf::Message<golf::req::disconnect>({.reason = each.reason, .display_name = "Robin $"});
            journey.Server().Find(account)->Send(farewell);
        });
        if (each.title) {
            ASSERT_TRUE(journey.Until([&] { return journey.Read("tfTitle") == TextOf(each.title); }));
            journey.Pass(longerThanAnyTimeLimit);
            EXPECT_EQ(journey.Read("tfTitle"), TextOf(each.title)) << "it stays until the player has read it";
            std::string text = TextOf(each.message);
            if (const size_t name = text.find('$'); name != std::string::npos) text.replace(name, 1, "Robin $");
            EXPECT_EQ(each.reason == disconnect::login_elsewhere ? journey.Read("tfDescription") : journey.Read("message"), text);
        }
        each.wayOn();
        ASSERT_TRUE(journey.Until([&] { return PlayerData::Instance()->SessionId != session; }));
        ExpectSignedIn();
        EXPECT_EQ(Account() != account, each.isOtherAccount);
    }
}

TEST_F(LoginJourney, AVersionThatIsTooOldLeadsToTheStore) {
    std::vector<std::string> opened;
    Browser::Redirect([&](const std::string& address) { opened.push_back(address); });
    Start();
    journey.Server().Run([&] {
        golf::req farewell = golf::Message<golf::req::disconnect>({.reason = disconnect::incompatible_client});
        journey.Server().Find(Account())->Send(farewell);
    });
    ASSERT_TRUE(journey.Until([&] { return journey.Read("tfDescr") == TextOf("upgrade_hard_update_descr"); }));
    journey.Pass(longerThanAnyTimeLimit);
    EXPECT_FALSE(journey.Sees("btClose"));
    Input::Press(Key::Back);
    journey.Pass(1);
    journey.Tap("btUpdate");
    ASSERT_EQ(opened.size(), 1u);
    EXPECT_TRUE(opened[0].ends_with("/store/apps/details?id=" + Device::Facts().packageId)) << opened[0];
    EXPECT_TRUE(journey.Sees("UIUpgradeGamePopup")) << "there is nothing else to do in this version";
    Browser::Redirect({});
}

TEST_F(LoginJourney, ServerAndGameTellEachOtherWhatChanges) {
    Start();
    std::promise<std::string> language;
    journey.Server().Script(golf::req::change_locale_request, [&](Client&, const golf::req& request) {
        language.set_value(request.change_locale_request_data.OrDefault().language_code);
    });
    LocalizationManager::Instance()->ChangeLanguage("de");
    std::future<std::string> told = language.get_future();
    ASSERT_TRUE(journey.Until([&] { return told.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }));
    EXPECT_EQ(told.get(), "de");

    constexpr int newer = 96;
    journey.Files().Publish(newer, ASSETS "/config");
    journey.Server().Run([&] {
        golf::req news = golf::Message<golf::req::configuration_changed>({.new_configuration_version = newer});
        journey.Server().Find(Account())->Send(news);
    });
    EXPECT_TRUE(journey.Until([] { return ConfigurationManager::Instance()->GetUsedConfigurationVersion() == newer; }));
}
