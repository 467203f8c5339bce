// Every screen of the menus as players of three languages see it, with long names and large numbers.
//
// Texts must fit everywhere. Who looks after the screens gets pictures of them, all or those of one name:
//     LOOK=1 journeys --gtest_filter=ScreenPictures*
//     LOOK=UITiersPage journeys --gtest_filter=ScreenPictures*
#include <cstdlib>

#include "config/player/PlayerData.h"
#include "engine/device/NewsBoard.h"
#include "engine/device/Screen.h"
#include "engine/device/Services.h"
#include "engine/picture/Picture.h"
#include "journeys/Journey.h"
#include "journeys/Phones.h"
#include "journeys/TextFaults.h"
#include "journeys/screens/MenuScreens.h"
#include "protocol/Boxes.h"
#include "server/Client.h"
#include "ui/popups/UINativeDialog.h"
#include "ui/screens/UIManager.h"

namespace {

UIManager& Screens() {
    return *UIManager::Instance;
}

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
                                             {1505, 1},
                                             {88001, 3}})
                client.player.Give(product, quantity);
            client.player.state.user_level = 12;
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
        Services::Script<NewsBoardStandIn>().SetUnread(2, 0);
        journey.Pass(2);
    }
    ~ScreenPictures() override { Picture::DrawNothing(); }

    static bool IsWanted(const std::string& screen) {
        const char* look = std::getenv("LOOK");
        return !look || std::string(look) == "1" || screen.starts_with(look);
    }
    /// A screen may close itself as soon as it is opened, and the picture would show another one.
    static void ExpectShown(const std::string& screen) {
        const bool isNamedAfterClass = screen.starts_with("UI");
        EXPECT_TRUE(!isNamedAfterClass || Screens().FindShown(screen.substr(0, screen.find('_'))));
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
        for (const MenuScreens::Screen& screen : MenuScreens::All()) {
            if (!IsWanted(screen.name)) continue;
            SCOPED_TRACE(screen.name + each.Name());
            CloseAll();
            screen.open();
            journey.Pass(1.2);
            ExpectShown(screen.name);
            ExpectTextsFit(Screens().CanvasForeground->Object());
            ExpectNothingCovered(Screens().CanvasForeground->Object());
            TakePicture(std::string("screens/") + screen.name + each.Name());
        }
    }
    Screen::SetSize(720, 1280);
}
