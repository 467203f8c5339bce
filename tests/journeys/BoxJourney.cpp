// A timed box from its slot to its cards, against the practice server. After each step the game shows what the server knows.
#include <cstdlib>
#include <random>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/ClubConfigurationHandler.h"
#include "config/player/PlayerData.h"
#include "customization/CharacterCustomizationManager.h"
#include "customization/clubs/ClubsManager.h"
#include "engine/data/Enumeration.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/time/Clocks.h"
#include "journeys/Journey.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Boxes.h"
#include "protocol/Message.h"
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
            golf::req message = golf::Message(golf::req::timed_bag_updated);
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
    void TapBesideEverything() {
        Input::Tap({static_cast<float>(Screen::Width()) * 0.02f, static_cast<float>(Screen::Height()) * 0.5f});
        journey.Pass(0.05);
    }
    UIOpenBoxPage& Page() const { return *UIManager::Instance->Get<UIOpenBoxPage>(); }
    Journey journey;
};

TEST_F(BoxJourney, WaitsForABoxAndOpensIt) {
    Win(3100);
    journey.Pass(0.5);
    journey.TakePicture("home_box_locked");
    journey.Tap("UIBoxItem");
    journey.Pass(0.5);
    journey.TakePicture("box_unlock");
    journey.Tap("btUnlock");
    ASSERT_TRUE(journey.Play([] { return BoxesManager::Instance()->IsThereTimedBoxOpening(); }));
    journey.Pass(0.5);
    journey.TakePicture("home_box_opening");
    ASSERT_TRUE(journey.Play([] { return BoxesManager::Instance()->IsThereTimedBoxReady(); }, 15));
    journey.Pass(0.3);
    journey.TakePicture("home_box_ready");

    journey.Tap("UIBoxItem");
    journey.Pass(1.5);
    TapBesideEverything();
    ASSERT_TRUE(journey.Play([&] { return !Page().AwaitsContents(); }));
    for (int tap = 0; tap < 20 && !journey.Sees("btBack"); tap++) {
        journey.Pass(1);
        TapBesideEverything();
    }
    journey.Pass(2);
    journey.ExpectWhatTheServerKnows();
    journey.Tap("btBack");
    ASSERT_TRUE(journey.Play([&] { return IsHome(); }));
    journey.ExpectWhatTheServerKnows();
    EXPECT_EQ(BoxesManager::Instance()->FullSlotsNumber(), 0);
}

TEST_F(BoxJourney, PaysForABoxThatTakesTooLong) {
    Win(3101, 2);
    journey.Pass(0.3);
    journey.Tap("UIBoxItem");
    journey.Pass(0.4);
    journey.Tap("btUnlock");
    ASSERT_TRUE(journey.Play([] { return BoxesManager::Instance()->IsThereTimedBoxOpening(); }));
    journey.Pass(0.4);
    journey.Tap("UIBoxItem");
    journey.Pass(0.4);
    journey.TakePicture("box_open_now");
    const float left = BoxesManager::Instance()->CurrentOpeningTimedBoxTimer();
    journey.Leave(25);  // too short for a new session
    EXPECT_NEAR(BoxesManager::Instance()->CurrentOpeningTimedBoxTimer(), left - 25, 1);
    journey.Tap("btOpenNow");
    ASSERT_TRUE(journey.Play([&] { return Page().IsShown(); }));
    journey.ExpectWhatTheServerKnows();
}

// Whatever ends the reveal, and whenever: nothing is lost, nothing counts twice.

enum class End { Home, LinkCut, GameEnds, BackKey, TwoTaps, CollectAll };
VALUE_NAMES(End, Home, LinkCut, GameEnds, BackKey, TwoTaps, CollectAll)

struct Reveal {
    End end;
    double moment;             // seconds after the box was tapped, in which the cards are tapped on
    double betweenTaps = 0.4;  // seconds; some fingers are faster
    bool isTimed = true;
};

class RevealJourney : public BoxJourney {
protected:
    void Play(const Reveal& reveal) {
        SCOPED_TRACE(std::string(Name(reveal.end)) + " after " + std::to_string(reveal.moment) + ", taps every " +
                     std::to_string(reveal.betweenTaps) + (reveal.isTimed ? "" : ", owned box"));
        if (reveal.isTimed)
            ShowTimedBox();
        else
            ShowOwnedBox();
        ASSERT_TRUE(journey.Play([&] { return Page().IsShown(); }));
        journey.Pass(0.8);
        TapBesideEverything();
        const auto isDue = [&, next = 0.0, start = FrameTime::Now()]() mutable {
            const double passed = FrameTime::Now() - start;
            if (passed > next) TapBesideEverything(), next = passed + reveal.betweenTaps;
            return passed >= reveal.moment;
        };
        if (reveal.moment > 0) journey.Play(isDue, 20);
        Leave(reveal.end);
        if (HasFatalFailure()) return;
        journey.Play([] { return false; }, 0.7);
        journey.ExpectWhatTheServerKnows();
    }

private:
    void ShowTimedBox() {
        Win(3101, 3);
        RunOnServer([](Client& client) { client.player.state.user_timed_bags[2].status = golf::user_timed_bag::ready; });
        golf::user_timed_bag ready;
        ready.slot = 3;
        ready.id = 3101;
        ready.status = golf::user_timed_bag::ready;
        BoxesManager::Instance()->AddTimedBoxInSlot(ready);
        BoxesManager::Instance()->currentSelectedSlot = 2;
        BoxesManager::Instance()->OpenTimedBox();
    }
    void ShowOwnedBox() {
        constexpr int common = 3000;
        RunOnServer([](Client& client) { client.player.Give(common, 1); });
        BoxesManager::Instance()->AddBoxes(common, 1);
        BoxesManager::Instance()->OpenBox(BoxCategory::common, BoxOpening::NONE, false);
    }

    void Leave(End end) {
        switch (end) {
            case End::Home: return GoHome();
            case End::LinkCut: return LoseTheLink();
            case End::GameEnds:
                journey.EndGame();
                journey.StartGame();
                break;
            case End::BackKey:
                journey.Play([&, next = 0.0]() mutable {
                    if (FrameTime::Now() > next) UIManager::Instance->HandleBackButton(), next = FrameTime::Now() + 0.3;
                    return !Page().IsShown();
                });
                break;
            case End::CollectAll:
                ASSERT_TRUE(journey.Play([&] {
                    if (journey.Sees("collectAll")) Page().OnCollectAllRelease();
                    return journey.Sees("btBack");
                }));
                Page().OnBtBackRelease();
                break;
            case End::TwoTaps:
                journey.Play([&] {
                    TapBesideEverything();
                    return journey.Sees("btBack");
                });
                Page().OnBtBackRelease();
                Page().OnBtBackRelease();
                break;
        }
        ASSERT_TRUE(journey.Until([&] { return IsHome(); }));
    }
    void GoHome() {
        UIManager::Instance->HideAll<UIPage>();
        UIManager::Instance->Show("UIMain");
    }
    void LoseTheLink() {
        journey.Server().Run([&] { journey.Server().CutAfter = [](auto, const golf::req&) { return true; }; });
        journey.Play([] { return !GolfNetworkManager::Instance()->IsConnected(); }, 8);
        journey.Server().Run([&] { journey.Server().CutAfter = {}; });
        const auto isBack = [&] { return GolfNetworkManager::Instance()->IsConnected() && journey.IsSignedIn(); };
        ASSERT_TRUE(journey.Play([&] { return isBack() || journey.Sees("btRetry"); }));
        if (journey.Sees("btRetry")) {
            journey.Pass(0.5);
            journey.Tap("btRetry");
        }
        ASSERT_TRUE(journey.Play(isBack));
        journey.Play([] { return false; }, 1);
        GoHome();
    }
};

TEST_F(RevealJourney, LosesNothingAtAnyMoment) {
    for (const Reveal& reveal : {
             Reveal{End::Home, 0},
             Reveal{End::Home, 2.5},
             Reveal{End::Home, 1.2, 0.1, false},
             Reveal{End::LinkCut, 0},
             Reveal{End::LinkCut, 1.2},
             Reveal{End::LinkCut, 3},
             Reveal{End::LinkCut, 5, 0.4, false},
             Reveal{End::GameEnds, 0.1},
             Reveal{End::GameEnds, 3.2, 0.4, false},
             Reveal{End::BackKey, 0},
             Reveal{End::BackKey, 2, 0.1},
             Reveal{End::TwoTaps, 0.5, 0.1},
             Reveal{End::CollectAll, 0, 0.4, false},
         })
        Play(reveal);
}

/// More of them by hand: REVEALS=100,50 journeys --gtest_filter=*Reveal*Chance takes the seeds 100 to 149.
TEST_F(RevealJourney, LosesNothingByChance) {
    unsigned first = 1, count = 2;
    if (const char* wish = std::getenv("REVEALS")) std::sscanf(wish, "%u,%u", &first, &count);
    for (unsigned seed = first; seed < first + count && !HasFatalFailure(); seed++) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        std::mt19937 chance(seed);
        const auto between = [&](double least, double most) { return std::uniform_real_distribution(least, most)(chance); };
        const End end = AllValues<End>()[chance() % AllValues<End>().size()];
        const double moment = between(0, 7), betweenTaps = between(0.03, 0.9);
        Play({end, moment, betweenTaps, chance() % 3 > 0});
    }
}

// The link has gone when the player taps: the server hears of it in the next session.
TEST_F(BoxJourney, StartsABoxInTheNextSession) {
    Win(3100);
    GolfNetworkManager& link = *GolfNetworkManager::Instance();
    link.DisconnectFromServer(false);
    BoxesManager::Instance()->SendStartTimedBoxRequest(0);
    link.TryToLoginToServer(true);
    ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn(); }));
    EXPECT_TRUE(journey.Play([] { return BoxesManager::Instance()->IsThereTimedBoxReady(); }, 15));
}

}  // namespace
