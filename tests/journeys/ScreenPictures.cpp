// Every screen of the menus as players of three languages see it, with long names and large numbers.
//
// Texts must fit everywhere. Who looks after the screens gets pictures of them, all or those of one name:
//     LOOK=1 journeys --gtest_filter=ScreenPictures*
//     LOOK=UITiersPage journeys --gtest_filter=ScreenPictures*
#include <cstdlib>

#include "config/player/Earning.h"
#include "config/player/PlayerData.h"
#include "config/texts/LocalizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/screens/UICustomizationTabsPage.h"
#include "customization/screens/UIPopupInfoStats.h"
#include "engine/canvas/CanvasSystem.h"
#include "engine/device/OutsideApps.h"
#include "engine/device/Screen.h"
#include "engine/picture/Picture.h"
#include "gameplay/match/Match.h"
#include "journeys/Journey.h"
#include "journeys/Phones.h"
#include "journeys/TextFaults.h"
#include "luckyshot/UIBoxPrizePopup.h"
#include "menu/Menu.h"
#include "menu/RoomsAbove.h"
#include "net/GameStatus.h"
#include "net/screens/UIConnectingPage.h"
#include "net/screens/UINetworkPopup.h"
#include "net/screens/UIWaitConnectPopup.h"
#include "rewards/boxes/BoxInfo.h"
#include "rewards/boxes/UIUnlockBoxPopup.h"
#include "rewards/match/UILevelUpPopup.h"
#include "rewards/prizes/UIGenericPrizePopup.h"
#include "rewards/prizes/UIMultiplePrizePopup.h"
#include "seasons/tiers/UIStarterKitPopup.h"
#include "server/Client.h"
#include "services/UIUpgradeGamePopup.h"
#include "ui/popups/UIBalloon.h"
#include "ui/popups/UIFeedbackButtonsPopup.h"
#include "ui/popups/UIFeedbackMessage.h"
#include "ui/popups/UIFeedbackPopup.h"
#include "ui/popups/UILoadingScreen.h"
#include "ui/popups/UINativeDialog.h"
#include "ui/popups/UIWaitingPopup.h"
#include "ui/screens/UIManager.h"

namespace {

UIManager& Screens() {
    return *UIManager::Instance;
}

/// A screen as it is opened in the game.
struct Opened {
    const char* name;
    std::function<void()> open;
};

void ShowTiers(GameplayTypes type) {
    GameStatus::Instance()->SelectedGameplayType = type;
    Screens().Show("UITiersPage");
}
void ShowCustomize(UICustomizationTabsPage::CustomizationTabs tab, const std::string& section = {}) {
    UICustomizationTabsPage::AreaToBeShownAtStartUp = section;
    Screens().Get<UICustomizationTabsPage>()->openingTab = tab;
    Screens().Show<UICustomizationTabsPage>();
}
golf::user_info_update Got(golf::user_info_update::type_enum type, int id, int quantity) {
    golf::user_info_update update;
    update.type = type;
    update.product_id = id;
    update.delta_amount = quantity;
    return update;
}

const Opened screens[] = {
    {"UIMain", [] { Screens().Show("UIMain"); }},
    {"UITiersPage", [] { ShowTiers(GameplayTypes::standard); }},
    {"UITiersPage_rush", [] { ShowTiers(GameplayTypes::rush); }},
    {"UICustomizationTabsPage", [] { ShowCustomize(UICustomizationTabsPage::CustomizationTabs::Clubs); }},
    {"UICustomizationTabsPage_ice", [] { ShowCustomize(UICustomizationTabsPage::CustomizationTabs::Clubs, "Ice"); }},
    {"UICustomizationTabsPage_balls", [] { ShowCustomize(UICustomizationTabsPage::CustomizationTabs::Effects); }},
    {"UICustomizationTabsPage_trails", [] { ShowCustomize(UICustomizationTabsPage::CustomizationTabs::Effects, "ballTrail"); }},
    {"UIPopupInfoStats", [] { Screens().Show<UIPopupInfoStats>(); }},
    {"UIOptionsPage", [] { Screens().Show("UIOptionsPage"); }},
    {"UILanguagePanel", [] { Screens().Show("UILanguagePanel"); }},
    {"UICredits", [] { Screens().Show("UICredits"); }},
    {"UIExtraPopup", [] { Screens().Show("UIExtraPopup"); }},
    {"UIComingSoonPopup", [] { Menu::Open("UIShopPage"); }},
    {"UIComingSoonPopup_friends", [] { Menu::Open("UISocialPage"); }},
    {"UIFeedbackMessage",
     [] {
         Screens().Get<UIFeedbackMessage>()->Setup("feedback_error", true);
         Screens().Show<UIFeedbackMessage>();
     }},
    {"UIFeedbackButtonsPopup",
     [] { UIFeedbackButtonsPopup::SetupAndShow("feedback_backbutton_quit_confirm", "pausepopup_quit", "menu_cancel", {}); }},
    {"UIFeedbackPopup",
     [] { Screens().Show<UIFeedbackPopup>()->Setup("coming_soon_title", "coming_soon_description", "menu_continue", {}, true); }},
    {"UINativeDialog",
     [] {
         UINativeDialog::Present(
             {"Golf", LocalizationManager::GetLocaleString("feedback_backbutton_quit_confirm"), {"OK", "Cancel"}, false}, [](auto) {});
     }},
    {"UIWaitingPopup", [] { Screens().Show<UIWaitingPopup>()->Setup(LocalizationManager::GetLocaleString("menu_updating")); }},
    {"UIBalloon",
     [] {
         Screens().Get<UIBalloon>()->Setup("free_rewards_baloon", {0.5f, 5}, 30);
         Screens().Show<UIBalloon>();
     }},
    {"UILoadingScreen", [] { Screens().Show<UILoadingScreen>()->LoadingUpdate(0.4f); }},
    {"UIWaitConnectPopup", [] { UIWaitConnectPopup::ShowConnectingMessage(UIWaitConnectPopup::ConnectionSituation::Guest); }},
    {"UINetworkPopup",
     [] {
         UINetworkPopup::mex = LocalizationManager::GetLocaleString("network_error_descr");
         Screens().Show<UINetworkPopup>();
     }},
    {"UIWhatsNewPopup", [] { Screens().Show("UIWhatsNewPopup"); }},
    {"UIUpgradeGamePopup", [] { Screens().Show<UIUpgradeGamePopup>()->SetupPopup(true); }},
    {"UIStarterKitPopup",
     [] {
         Screens().Get<UIStarterKitPopup>()->SetupPopup(1);
         Screens().Show<UIStarterKitPopup>();
     }},
    {"UIUnlockBoxPopup",
     [] {
         Screens().Get<UIUnlockBoxPopup>()->Setup(1);
         Screens().Show<UIUnlockBoxPopup>();
     }},
    {"UIOddsInfoPopup", [] { Screens().Show<UIOddsInfoPopup>()->Setup("shop_boxes", "options_odds", "options_odds_descr"); }},
    {"UILevelUpPopup",
     [] {
         Screens().Get<UILevelUpPopup>()->SetupReward(5, std::make_shared<Earning>(8000, 250));
         Screens().Show<UILevelUpPopup>();
     }},
    {"UIGenericPrizePopup",
     [] {
         Screens().Get<UIGenericPrizePopup>()->Setup({"promo_acquisition_title", 1'250'000, false, 8000});
         Screens().Show<UIGenericPrizePopup>();
     }},
    {"UIMultiplePrizePopup",
     [] {
         using Update = golf::user_info_update;
         Screens().Show<UIMultiplePrizePopup>()->Setup(
             {Got(Update::coins, 0, 1'250'000), Got(Update::cash, 0, 300), Got(Update::product, 6, 1), Got(Update::product, 502, 1)}, {},
             true);
     }},
    {"UIBoxPrizePopup",
     [] {
         Screens().Get<UIBoxPrizePopup>()->SetupPopup(3002, false);
         Screens().Show<UIBoxPrizePopup>();
     }},
    {"UILoginPage", [] { Screens().Show("UILoginPage"); }},
    {"UIConnectingPage", [] { UIConnectingPage::ShowConnectingMessage(); }},
};

class ScreenPictures : public testing::Test {
protected:
    /// Somebody who has come far: a long name, much money, boxes and clubs.
    ScreenPictures() {
        journey.StartGame();
        EXPECT_TRUE(journey.Until([&] { return journey.IsSignedIn() && Screens().FindShown("UIMain"); }));
        const std::string id = PlayerData::Instance()->Id();
        journey.EndGame();
        journey.Server().Run([&] {
            Client& client = *journey.Server().Find(id);
            for (auto [product, quantity] : {std::pair{8000, 1'234'567},
                                             {8001, 12'345},
                                             {500, 3},
                                             {6000, 70},
                                             {501, 1},
                                             {6001, 2},
                                             {502, 2},
                                             {6002, 30},
                                             {600, 1},
                                             {6010, 9},
                                             {6, 1},
                                             {11, 1},
                                             {13, 1},
                                             {21, 1},
                                             {1004, 1},
                                             {1007, 1},
                                             {1505, 1}})
                client.player.Give(product, quantity);
            int slot = 0;
            for (golf::user_timed_bag& bag : client.player.state.user_timed_bags) {
                if (++slot > 3) break;
                bag.id = 3099 + static_cast<unsigned>(slot);
                bag.status = golf::user_timed_bag::collected;
            }
            journey.Server().Save(client);
        });
        journey.StartGame();
        EXPECT_TRUE(journey.Until([&] { return journey.IsSignedIn() && Screens().FindShown("UIMain"); }));
        journey.Pass(2);
    }
    ~ScreenPictures() override { Picture::DrawNothing(); }

    static bool IsWanted(const std::string& screen) {
        const char* look = std::getenv("LOOK");
        return !look || std::string(look) == "1" || screen.starts_with(look);
    }
    void TakePicture(const std::string& name) {
        if (!std::getenv("LOOK")) return;
        journey.TakePicture(name);
    }
    void CloseAll() {
        if (Screens().FindShown("UINativeDialog")) Screens().HandleBackButton();
        Screens().HideAll<UIPopup>();
        Screens().HideAll<UISharedObject>();
        Screens().Show("UIMain");
        journey.Pass(0.6);
    }

    Journey journey;
};

}  // namespace

TEST_F(ScreenPictures, EverythingCanBeRead) {
    for (const Phone& each : phones) {
        each.Use();
        for (const Opened& screen : screens) {
            if (!IsWanted(screen.name)) continue;
            SCOPED_TRACE(screen.name + each.Name());
            CloseAll();
            screen.open();
            journey.Pass(1.2);
            ExpectTextsFit(Screens().CanvasForeground->Object());
            TakePicture(std::string("screens/") + screen.name + each.Name());
        }
    }
    Screen::SetSize(720, 1280);
}
