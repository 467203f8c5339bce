// How the player sees the connection come, go and come back.
#include "config/ConfigurationManager.h"
#include "config/player/PlayerData.h"
#include "config/texts/LocalizationManager.h"
#include "flow/game/GameManager.h"
#include "gameplay/match/Match.h"
#include "journeys/Journey.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "server/Client.h"
#include "server/rewards/Progress.h"
#include "ui/screens/UIManager.h"

namespace {

class ConnectionJourney : public testing::Test {
protected:
    void SignIn() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn(); }));
    }

    /// The popup about the lost link is up, and its button leads back into the menus.
    void ExpectErrorWithWayOn(const std::function<void()>& mendWhatIsBroken = [] {}) {
        ASSERT_TRUE(journey.Until([&] { return journey.Sees("UINetworkPopup"); }));
        EXPECT_EQ(journey.Read("tfTitle"), LocalizationManager::GetLocaleString("network_error_title"));
        EXPECT_EQ(journey.Read("message"), LocalizationManager::GetLocaleString("network_error_descr"));
        mendWhatIsBroken();
        journey.Tap("btRetry");
        EXPECT_TRUE(journey.Until([&] { return journey.IsSignedIn() && !journey.Sees("UINetworkPopup"); }));
    }

    /// Breaks the link at the next ping, once.
    void BreakLink() {
        journey.Server().Run([this] {
            journey.Server().CutAfter = [isBroken = false](Fault::Direction, const golf::req& message) mutable {
                return message.type == golf::req::ping && !std::exchange(isBroken, true);
            };
        });
        ExpectLossNoticed();
    }

    /// The game finds out when its pings can't be sent any more.
    void ExpectLossNoticed() {
        states.clear();
        Connection().OnConnectionStateChange.Do(&Connection(), [this](ConnectionEvaluatorState state) { states.push_back(state); });
        for (int ping = 0; ping < 4 && states.empty(); ping++) {
            journey.Pass(0.9);
            journey.Until([this] { return !states.empty(); }, 0.1);
        }
        ASSERT_TRUE(journey.Until([this] { return !states.empty(); }));
    }

    static GolfNetworkManager& Connection() { return *GolfNetworkManager::Instance(); }
    static GameManager& Status() { return *GameManager::Instance(); }

    std::vector<ConnectionEvaluatorState> states;  // since the link broke
    Journey journey;
};

}  // namespace

TEST_F(ConnectionJourney, AFirstStartMakesAGuestWhoIsKnownNextTime) {
    journey.StartGame();
    EXPECT_TRUE(journey.Until([&] { return journey.Sees("UIConnectingPage"); }));
    ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn(); }));
    const std::string player = PlayerData::Instance()->Id();
    EXPECT_NE(player, "");

    journey.EndGame();
    SignIn();
    EXPECT_EQ(PlayerData::Instance()->Id(), player);
}

TEST_F(ConnectionJourney, AServerThatIsAwayAtTheStartIsFoundLater) {
    journey.StopServer();
    journey.StartGame();
    ExpectErrorWithWayOn([&] { journey.StartServer(); });
}

TEST_F(ConnectionJourney, AServerThatNeverAnswersIsGivenUp) {
    journey.Server().Run([&] { journey.Server().faults = {{.kind = Fault::Delay, .seconds = 1000}}; });
    journey.StartGame();
    ASSERT_TRUE(journey.Until([&] { return GolfNetworkManager::Instance() && Connection().IsConnected(); }));
    journey.Pass(10);
    EXPECT_FALSE(journey.Sees("UINetworkPopup"));
    journey.Pass(6);
    ExpectErrorWithWayOn([&] { journey.Server().Run([&] { journey.Server().faults.clear(); }); });
}

TEST_F(ConnectionJourney, AServerThatRefusesEveryLoginIsGivenUp) {
    journey.Server().Run([&] { journey.Server().refusal = golf::disconnect::game_crashed; });
    journey.StartGame();
    ExpectErrorWithWayOn([&] { journey.Server().Run([&] { journey.Server().refusal.reset(); }); });
}

TEST_F(ConnectionJourney, AMatchGoesOnOverABrokenLink) {
    SignIn();
    Status().ChangeState(GameStateTypes::PlayingStandard);
    BreakLink();
    ASSERT_TRUE(journey.Until([&] {
        EXPECT_FALSE(journey.Sees("UIConnectingPage") || journey.Sees("UINetworkPopup"));
        return Connection().ConnectionState() == ConnectionEvaluatorState::Connected;
    }));
    EXPECT_EQ(Status().CurrentGameState(), GameStateTypes::PlayingStandard);
    EXPECT_TRUE(Status().SessionStateArrived && Status().UserInfoArrived);
}

TEST_F(ConnectionJourney, AMatchThatTheServerForgotEndsWithAWordToThePlayer) {
    SignIn();
    Status().ChangeState(GameStateTypes::PlayingStandard);
    const std::string id = PlayerData::Instance()->Id();
    const auto coins = [&] {
        int owned = 0;
        journey.Server().Run([&] { owned = journey.Server().Find(id)->player.Owned(Player::Coins); });
        return owned;
    };
    const int before = coins();
    journey.Server().Run([&] {
        Client& client = *journey.Server().Find(id);
        Progress::Charge(client.player, *Tier::Find(journey.Server().sheets, 1));
        journey.Server().Save(client);
    });
    EXPECT_LT(coins(), before);
    journey.StopServer();
    journey.StartServer();
    ExpectLossNoticed();
    ExpectErrorWithWayOn();
    EXPECT_EQ(Status().CurrentGameState(), GameStateTypes::Menu);
    EXPECT_EQ(coins(), before) << "it costs nothing";
}

TEST_F(ConnectionJourney, InTheMenusABrokenLinkIsTold) {
    SignIn();
    BreakLink();
    ExpectErrorWithWayOn();
}

/// The menus were about to open. Their header would lead past the popup, and the player would be offline for good.
TEST_F(ConnectionJourney, ALinkThatBreaksOnTheWayInIsTold) {
    SignIn();
    BreakLink();
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("btRetry"); }));
    journey.CutBehind(golf::req::user_info_response);
    journey.Tap("btRetry");
    ASSERT_TRUE(journey.Until([&] { return Status().UserInfoArrived; }));
    journey.Pass(2);
    EXPECT_FALSE(journey.Sees("UIHeader") || journey.Sees("UIMain"));
    ExpectErrorWithWayOn();
}

TEST_F(ConnectionJourney, WhoLeavesTheResultsThroughTheFooterIsInTheMenus) {
    SignIn();
    Match::Instance()->LastMatchResults.emplace();
    Status().ChangeState(GameStateTypes::Reward);
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("UIRewardPage"); }));
    UIManager::Instance->Show("UICustomizationTabsPage");  // as from somebody's profile
    ASSERT_TRUE(journey.Until([&] { return journey.Sees("UICustomizationTabsPage") && journey.Sees("UIFooter"); }));
    EXPECT_EQ(Status().CurrentGameState(), GameStateTypes::Reward) << "there is a way back";
    journey.Pass(1);
    journey.Tap("Home");
    EXPECT_TRUE(journey.Until([&] { return journey.Sees("UIMain"); }));
    EXPECT_EQ(Status().CurrentGameState(), GameStateTypes::Menu);
    BreakLink();
    ExpectErrorWithWayOn();
}

TEST_F(ConnectionJourney, OnlyALongAbsenceConnectsAnew) {
    SignIn();
    journey.Leave(20);
    EXPECT_EQ(Connection().ConnectionState(), ConnectionEvaluatorState::Connected);
    EXPECT_FALSE(journey.Sees("UIConnectingPage"));

    journey.Leave(40);
    EXPECT_TRUE(journey.Sees("UIConnectingPage"));
    EXPECT_FALSE(journey.IsSignedIn());
    ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn(); }));
    EXPECT_FALSE(journey.Sees("UINetworkPopup"));
}

TEST_F(ConnectionJourney, ANewerConfigurationIsLoadedWhenALoginNamesIt) {
    constexpr int newer = 96;
    SignIn();
    const std::string player = PlayerData::Instance()->Id();
    EXPECT_LT(ConfigurationManager::Instance()->GetUsedConfigurationVersion(), newer);

    journey.Files().Publish(newer, ASSETS "/config");
    journey.Server().Run([&] { journey.Server().Find(player)->player.state.latest_configuration = newer; });
    journey.Leave(40);
    EXPECT_TRUE(journey.Until([] {
        return ConfigurationManager::Instance()->DataReady && ConfigurationManager::Instance()->GetUsedConfigurationVersion() == newer;
    }));
    EXPECT_TRUE(journey.Until([&] { return journey.IsSignedIn(); }));
}
