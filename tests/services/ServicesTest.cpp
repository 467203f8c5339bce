/*
 * Checks small services at the points where they meet the player: the back key, the popup for
 * upgrading, the question for a rating and the choice of back ends. The first two run in a UI
 * world, where time has to pass before a key or a popup takes effect. The other two need only a
 * temporary player folder, since they work on state that is kept there. Browser and back ends are
 * shared by the whole program, so the tests put them back when they are done.
 */
#include "Feature.h"
#include "config/Sheets.h"
#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/device/OutsideApps.h"
#include "engine/storage/Settings.h"
#include "menu/doors/Newsfeed.h"
#include "services/GolfBackButton.h"
#include "services/ServicesEnvironments.h"
#include "services/UIUpgradeGamePopup.h"
#include "services/rating/InAppReviewFlow.h"
#include "ui/UiWorld.h"
#include "ui/popups/UIExtraPopup.h"

namespace {

TEST(GolfBackButton, ClosesTheNewsBeforeAnyScreen) {
    struct News : Feature<INewsfeed> {
        bool isUp = true;
        bool ShowBoard() override { return isUp; }
        // Tells whether there was a board to close and lowers it in one step. The first press gets
        // true and ends there; the second gets false, and so reaches the popup.
        bool DismissBoard() override { return std::exchange(isUp, false); }
    };
    UiWorld world;
    SceneObject::Create("Keys").Add<GolfBackButton>();
    News news;
    const UIExtraPopup& popup = *world.Screens().Show<UIExtraPopup>();
    world.RunFor(1);
    const auto pressBack = [&] {
        Input::Press(Key::Back);
        world.RunFor(1);
    };
    pressBack();
    EXPECT_TRUE(popup.IsShown() && !news.isUp);
    pressBack();
    EXPECT_FALSE(popup.IsShown());
}

class UpgradeTest : public testing::Test {
protected:
    UpgradeTest() {
        // The redirect holds this fixture, so the destructor has to remove it before opened is
        // gone.
        Browser::Redirect([this](const std::string& address) { opened = address; });
    }
    ~UpgradeTest() override { Browser::Redirect(nullptr); }

    UIUpgradeGamePopup& Ask(bool isSkippable) {
        UIUpgradeGamePopup& popup = *world.Screens().Show<UIUpgradeGamePopup>();
        // The popup is set up after it is shown, and then gets a second to settle before a test
        // looks at it.
        popup.SetupPopup(isSkippable);
        world.RunFor(1);
        return popup;
    }

    HandlersFor configuration{R"({"generalList": [{"upgradeCashReward": 25000, "upgradeCashRewardIsHardCurrency": false}]})"};
    UiWorld world;
    std::string opened;
};

TEST_F(UpgradeTest, AnOfferHasAGiftAndCanBeClosed) {
    UIUpgradeGamePopup& popup = Ask(true);
    // The reward of 25000 isn't hard currency, so it appears with a thousands separator and the
    // name of the soft one.
    EXPECT_EQ(popup.tfPrize->GetText(), "25,000 " + LocalizationManager::GetLocaleString("shop_softcurrency") + "!");
    popup.Signal_OnContinueRelease();
    world.RunFor(1);
    EXPECT_TRUE(opened.ends_with("/store/apps/details?id=" + Device::Facts().packageId)) << opened;
    EXPECT_FALSE(popup.IsShown());
}

TEST_F(UpgradeTest, ADemandStays) {
    UIUpgradeGamePopup& popup = Ask(false);
    // A demand offers neither a way out nor a gift. The back button has no effect, and even after
    // going to the store the popup stays.
    EXPECT_FALSE(popup.closeBtn->IsActive() || popup.tfPrize->Object().IsActive());
    popup.OnBackButton();
    popup.Signal_OnContinueRelease();
    world.RunFor(1);
    EXPECT_NE(opened, "");
    EXPECT_TRUE(popup.IsShown());
}

TEST(InAppReviewFlow, MayWaitForSomethingGood) {
    const TemporaryPlayerFolder folder;
    // The limit of 9 is far above the two questions asked here, so only the good experiences
    // decide.
    const InAppReviewFlow::Thresholds twoThings{.MinimumPositiveExperiences = 2, .QuestionLimitPerVersion = 9};
    InAppReviewFlow flow;
    for (const int wanted : {2, 1}) {  // the second time one will do
        flow.IncreaseSessionStarts();
        // In the first round the answer is no at 0 and 1 experiences and yes at 2; after the
        // rating it is no at 0 and yes at 1.
        for (int happened = 0; happened < wanted; happened++) {
            EXPECT_FALSE(flow.CanShowRatePopup(twoThings));
            flow.ExperienceCompleted();
        }
        EXPECT_TRUE(flow.CanShowRatePopup(twoThings));
        flow.OnRated();
    }
}

TEST(ServicesEnvironments, OnlyDevelopersMeetOtherBackEnds) {
    using Environments = ServicesEnvironments;
    const TemporaryPlayerFolder folder;
    const auto ads = Environments::Service::ADS, consents = Environments::Service::GDPR;
    // The stored choice alone changes nothing; it counts only once developers are let choose.
    Settings::Player().SetText("ads_ppk_env", "Development");
    EXPECT_TRUE(Environments::IsLive(ads)) << "a player's game doesn't look";
    Environments::LetDevelopersChoose();
    EXPECT_FALSE(Environments::IsLive(ads) || Environments::IsLive(consents));
    Environments::SetEnvironmentForService(ads, Environments::ServiceEnvironment::Live);
    // Called a second time to show that the choice just made is kept and not overwritten, while
    // the consents stay as they were.
    Environments::LetDevelopersChoose();
    EXPECT_TRUE(Environments::IsLive(ads));
    EXPECT_FALSE(Environments::IsLive(consents));
    // The environments outlive this test, so each service goes back to live for those that follow.
    for (const auto service : AllValues<Environments::Service>())
        Environments::SetEnvironmentForService(service, Environments::ServiceEnvironment::Live);
}

}  // namespace
