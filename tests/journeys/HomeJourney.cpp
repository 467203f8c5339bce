// The home page in a player's hands, and pictures of the screens around it.
#include "config/player/PlayerData.h"
#include "config/texts/LocalizationManager.h"
#include "core/text/StringUtils.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/device/OutsideApps.h"
#include "flow/home/UIMain.h"
#include "journeys/AtHome.h"
#include "journeys/QuietHome.h"
#include "net/GolfNetworkManager.h"
#include "net/screens/UIWaitConnectPopup.h"
#include "ui/popups/UIExtraPopup.h"
#include "ui/popups/UIFeedbackButtonsPopup.h"
#include "ui/popups/UILoadingScreen.h"
#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"

using KDT::Core::StringUtils::FormatGroupSeparator;

namespace {

class HomeJourney : public testing::Test {
protected:
    HomeJourney() {
        journey.StartGame();
        EXPECT_TRUE(journey.Until([&] { return journey.IsSignedIn() && Screens().FindShown("UIMain"); }));
        journey.Pass(1);
    }
    static UIManager& Screens() { return *UIManager::Instance; }

    /// Draws only now: all other frames cost next to nothing.
    void Photograph(const std::string& name) {
        journey.Pass(0.5);
        journey.TakePicture(name);
    }

    Journey journey;
};

TEST_F(HomeJourney, ShowsThePlayer) {
    const PlayerData& player = *PlayerData::Instance();
    EXPECT_FALSE(player.CoreDetails->DisplayName.empty());
    EXPECT_EQ(journey.Read("TfPlayerName"), player.CoreDetails->DisplayName);
    EXPECT_EQ(journey.Read("TfPlayerLevel"), std::to_string(player.ActivityDetails->Level()));
    EXPECT_GT(player.CurrenciesData->SoftCurrency, 0u);
    EXPECT_EQ(journey.Read("amount"), FormatGroupSeparator(player.CurrenciesData->SoftCurrency));
    Photograph("home");
}

TEST_F(HomeJourney, LeadsToScreensOfOneStyle) {
    journey.Tap("btClassic");
    Photograph("coming_soon");
    Screens().HideAll<UIPopup>();
    Screens().Show<UIExtraPopup>();
    Photograph("extra");
    Screens().HideAll<UIPopup>();
    UIFeedbackButtonsPopup::SetupAndShow("feedback_error", "menu_yes", "menu_no", {});
    Photograph("question");
    Screens().HideAll<UIPopup>();
    Screens().Show("UIUpgradeGamePopup")->Call("SetupPopup", true);
    Photograph("update");
    Screens().HideAll<UIPopup>();
    RoomAbove<IWaitingPopup>()->Show(LocalizationManager::GetLocaleString("waiting_connecting"));
    Photograph("waiting");
    Screens().HideAll<UIPopup>();
    Screens().Show<UILoadingScreen>()->LoadingUpdate(0.4f);
    Photograph("loading");
    Screens().Hide<UILoadingScreen>();
    UIWaitConnectPopup::ShowConnectingMessage(ConnectionSituation::Facebook);
    Photograph("signing_in");
    UIWaitConnectPopup::ShowCustomMessageToBeClosedAfterDelay("fb_login_failed", 10);
    Photograph("sign_in_failed");
    GolfNetworkManager::Instance()->ShowUiConnectingPopupError();
    Photograph("network_error");
    Screens().HideAll<UIPopup>();
    for (const char* bar : {"UIHeader", "UIFooter"}) Screens().Hide(bar);
    Screens().Show("UIConnectingPage");
    Photograph("connecting");
    Screens().Show("UILoginPage");
    Photograph("login");
}

TEST_F(HomeJourney, TheViewStandsStillBehindPopups) {
    const SceneObject& cloud = *journey.Find("backdrop")->FindDeep("high");
    const auto moves = [&] {
        const Vector3 before = cloud.Position();
        journey.Pass(0.5);
        return cloud.Position() != before;
    };
    WaitForQuietHome(journey);
    EXPECT_TRUE(moves());
    const Vector3 place = cloud.Position();
    Screens().Show<UIExtraPopup>();
    journey.Pass(0.1);
    EXPECT_FALSE(moves()) << "or the whole picture is drawn anew in each frame";
    Screens().HideAll<UIPopup>();
    journey.Pass(1);
    EXPECT_TRUE(moves());
    EXPECT_LT((cloud.Position() - place).Length(), 20) << "it goes on where it was";
}

TEST_F(HomeJourney, TheBackKeyAsksBeforeItLeaves) {
    std::function<void(std::string)> answer;
    std::vector<std::string> buttons;
    NativeDialog::SetPresenter([&](const NativeDialog::Question& question, std::function<void(std::string)> given) {
        buttons = question.buttons;
        answer = std::move(given);
    });
    const auto answerWith = [&](size_t button) {
        Input::Press(Key::Back);
        journey.Pass(0.1);
        ASSERT_EQ(buttons.size(), 2u);
        answer(buttons[button]);
        journey.Pass(0.1);
    };
    answerWith(0);
    EXPECT_FALSE(journey.TheWorld().IsQuitting());
    answerWith(1);
    EXPECT_TRUE(journey.TheWorld().IsQuitting());
    NativeDialog::SetPresenter({});
}

using UpdateJourney = AtHome;
TEST_F(UpdateJourney, NewVersionsAreWorthInstalling) {
    journey.Server().Run([&] { journey.Server().newestVersion++; });  // others have it already
    StartAnew();
    ASSERT_TRUE(Shows("UIUpgradeGamePopup"));
    journey.Tap("btUpdate");
    EXPECT_EQ(journey.pagesOpened.size(), 1u);

    const std::uint64_t gems = PlayerData::Instance()->CurrenciesData->HardCurrency;
    DeviceFacts device = Device::Facts();
    device.versionCode++;
    Device::SetFacts(device);
    StartAnew();
    ASSERT_TRUE(Shows("UIGenericPrizePopup"));
    EXPECT_EQ(PlayerData::Instance()->CurrenciesData->HardCurrency, gems) << "they come with the popup";
    WaitForQuietHome(journey);
    EXPECT_EQ(PlayerData::Instance()->CurrenciesData->HardCurrency, gems + 20);
    StartAnew();
    WaitForQuietHome(journey);
    EXPECT_EQ(PlayerData::Instance()->CurrenciesData->HardCurrency, gems + 20) << "once";
    Device::Reset();
}

}  // namespace
