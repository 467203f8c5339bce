// A timed box from its slot to its cards, against the practice server. After each step the game shows what the server knows.
#include "config/ConfigurationHandlers.h"
#include "config/handlers/ClubConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/picture/Picture.h"
#include "journeys/Journey.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Boxes.h"
#include "rewards/boxes/BoxesManager.h"
#include "rewards/cards/UIOpenBoxPage.h"
#include "ui/screens/UIManager.h"

namespace {

class BoxJourney : public testing::Test {
protected:
    BoxJourney() {
        journey.StartGame();
        EXPECT_TRUE(journey.Until([&] { return IsHome(); }));
        journey.Pass(1);
    }

    bool IsHome() const { return journey.IsSignedIn() && UIManager::Instance->FindShown("UIMain"); }
    void RunOnServer(const std::function<void(Client&)>& action) {
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] {
            Client* client = journey.Server().Find(id);
            ASSERT_TRUE(client != nullptr);
            action(*client);
        });
    }
    /// As after a match.
    void Win(unsigned box, int slot = 1) {
        RunOnServer([&](Client& client) {
            golf::req message;
            message.type = golf::req::timed_bag_updated;
            for (golf::user_timed_bag& bag : client.player.state.user_timed_bags)
                if (bag.slot == slot) {
                    bag.status = golf::user_timed_bag::collected;
                    bag.id = box;
                }
            message.timed_bag_updated_data.Make().user_timed_bags = client.player.state.user_timed_bags;
            client.Send(message);
        });
        ASSERT_TRUE(journey.Until([&] { return BoxesManager::Instance()->InSlot(slot - 1) != nullptr; }));
    }
    void ExpectWhatTheServerKnows() {
        const CurrenciesData& balances = *PlayerData::Instance()->CurrenciesData;
        RunOnServer([&](Client& client) {
            const Player& known = client.player;
            EXPECT_EQ(balances.SoftCurrency, known.state.user_coins);
            EXPECT_EQ(balances.HardCurrency, known.state.user_bucks);
            for (const Club& club : ClubsManager::Instance()->GetClubList()) {
                if (club.Level < 1) continue;
                EXPECT_EQ(club.Quantity, std::max(known.Owned(club.Config->QuantityId), 1)) << club.Config->Tag;
                EXPECT_EQ(club.Level, known.Owned(club.ID())) << club.Config->Tag;
            }
        });
    }
    void TapBesideEverything() {
        Input::Tap({static_cast<float>(Screen::Width()) * 0.02f, static_cast<float>(Screen::Height()) * 0.5f});
        journey.Pass(0.05);
    }
    UIOpenBoxPage& Page() const { return *UIManager::Instance->Get<UIOpenBoxPage>(); }
    void Photograph(const std::string& name) {
        if (!Picture::DrawOffscreen(Picture::Width(), Picture::Height())) return;
        journey.Pass(0.01);
        journey.TakePicture(name);
        Picture::DrawNothing();
    }

    Journey journey;
};

TEST_F(BoxJourney, WaitsForABoxAndOpensIt) {
    Win(3100);
    journey.Pass(0.5);
    Photograph("home_box_locked");
    journey.Tap("UIBoxItem");
    journey.Pass(0.5);
    Photograph("box_unlock");
    journey.Tap("btUnlock");
    ASSERT_TRUE(journey.Until([] { return BoxesManager::Instance()->IsThereTimedBoxOpening(); }));
    journey.Pass(0.5);
    Photograph("home_box_opening");
    ASSERT_TRUE(journey.Until([] { return BoxesManager::Instance()->IsThereTimedBoxReady(); }, 15));
    journey.Pass(0.3);
    Photograph("home_box_ready");

    journey.Tap("UIBoxItem");
    journey.Pass(1.5);
    TapBesideEverything();
    ASSERT_TRUE(journey.Until([&] { return !Page().AwaitsContents(); }));
    for (int tap = 0; tap < 20 && !journey.Sees("btBack"); tap++) {
        journey.Pass(1);
        TapBesideEverything();
    }
    journey.Pass(2);
    ExpectWhatTheServerKnows();
    journey.Tap("btBack");
    ASSERT_TRUE(journey.Until([&] { return IsHome(); }));
    ExpectWhatTheServerKnows();
    EXPECT_EQ(BoxesManager::Instance()->FullSlotsNumber(), 0);
}

TEST_F(BoxJourney, PaysForABoxThatTakesTooLong) {
    Win(3101, 2);
    journey.Pass(0.3);
    journey.Tap("UIBoxItem");
    journey.Pass(0.4);
    journey.Tap("btUnlock");
    ASSERT_TRUE(journey.Until([] { return BoxesManager::Instance()->IsThereTimedBoxOpening(); }));
    journey.Pass(0.4);
    journey.Tap("UIBoxItem");
    journey.Pass(0.4);
    Photograph("box_open_now");
    journey.Tap("btOpenNow");
    ASSERT_TRUE(journey.Until([&] { return Page().IsShown(); }));
    ExpectWhatTheServerKnows();
}

/// Whatever ends the reveal, and whenever: nothing is lost, nothing counts twice.
TEST_F(BoxJourney, LosesNothingWhenTheRevealIsLeft) {
    enum End { Home, LinkCut, GameEnds };
    struct Case {
        End end;
        double moment;  // seconds after the box was tapped, in which the cards are tapped on
    };
    for (auto [end, moment] : {Case{Home, 0}, Case{Home, 2.5}, Case{LinkCut, 0}, Case{LinkCut, 1.2}, Case{LinkCut, 3}, Case{LinkCut, 5},
                               Case{GameEnds, 0.1}, Case{GameEnds, 3.2}}) {
        SCOPED_TRACE(std::to_string(end) + " after " + std::to_string(moment));
        Win(3101, 3);
        RunOnServer([](Client& client) { client.player.state.user_timed_bags[2].status = golf::user_timed_bag::ready; });
        BoxesManager& boxes = *BoxesManager::Instance();
        golf::user_timed_bag ready;
        ready.slot = 3;
        ready.id = 3101;
        ready.status = golf::user_timed_bag::ready;
        boxes.AddTimedBoxInSlot(ready);
        boxes.currentSelectedSlot = 2;
        boxes.OpenTimedBox();
        ASSERT_TRUE(journey.Until([&] { return Page().IsShown(); }));
        journey.Pass(1.5);
        TapBesideEverything();
        const auto tapCards = [&, next = 0.0, passed = 0.0]() mutable {
            passed += 0.005;
            if (passed > next) TapBesideEverything(), next += 0.4;
            return passed >= moment;
        };
        if (moment > 0) journey.Until(tapCards, 20);

        if (end == Home) {
            UIManager::Instance->HideAll<UIPage>();
            UIManager::Instance->Show("UIMain");
            journey.Until([] { return false; }, 0.5);
        } else if (end == LinkCut) {
            journey.Server().Run([&] { journey.Server().CutAfter = [](auto, const golf::req&) { return true; }; });
            journey.Until([] { return !GolfNetworkManager::Instance()->IsConnected(); }, 8);
            journey.Server().Run([&] { journey.Server().CutAfter = {}; });
            const auto isBack = [&] { return GolfNetworkManager::Instance()->IsConnected() && journey.IsSignedIn(); };
            ASSERT_TRUE(journey.Until([&] { return isBack() || journey.Sees("btRetry"); }));
            if (journey.Sees("btRetry")) {
                journey.Pass(0.5);
                journey.Tap("btRetry");
            }
            ASSERT_TRUE(journey.Until(isBack));
            journey.Until([] { return false; }, 1);
            UIManager::Instance->HideAll<UIPage>();
            UIManager::Instance->Show("UIMain");
        } else {
            journey.EndGame();
            journey.StartGame();
            ASSERT_TRUE(journey.Until([&] { return IsHome(); }));
        }
        journey.Pass(1);
        ExpectWhatTheServerKnows();
    }
}

}  // namespace
