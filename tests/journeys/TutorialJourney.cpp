// The first five minutes of somebody who has never seen the game.
#include "config/player/PlayerData.h"
#include "engine/device/ProductStore.h"
#include "journeys/Newcomer.h"
#include "journeys/QuietHome.h"

namespace {

class TutorialJourney : public Newcomer {
protected:
    /// From the box back home, and on to a match of his own choice.
    void PlayOn() {
        for (int tap = 0; tap < 60 && !journey.Sees("btBack"); tap++) {
            TouchAnywhere();
            journey.Pass(1);
        }
        journey.Pass(2);
        journey.Tap("btBack");
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }, 10));
        WaitForQuietHome(journey);
        journey.Tap("btClassic");
        ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5));
        journey.Pass(1);
        journey.Tap("TierLogo");
        ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->IsPlayingMatches(); }, 60));
        ASSERT_TRUE(golfer.PlayUntil([] { return IsIn(GameStateTypes::Reward); }));
        ASSERT_TRUE(journey.Play([&] { return journey.Sees("BtBack"); }, 60));
        journey.Pass(1);
        journey.Tap("BtBack");
    }
};

/// No offer disturbs him on the way; the first one welcomes him at home, once he has played on by himself.
TEST_F(TutorialJourney, LeadsToTheFirstBoxAndTheFirstOffer) {
    journey.Server().Run([&] { journey.Server().givesDailyBonus = true; });
    bool wasOffered = false, wasGivenTooEarly = false;
    journey.EachFrame = [&] {
        wasOffered = wasOffered || IsUp("UIPromoPopup");
        wasGivenTooEarly = wasGivenTooEarly || (IsUp("UIGenericPrizePopup") && Tutorial().IsInTutorial());
    };
    journey.StartGame();
    PlayPracticeHole();
    PlayFirstMatch();
    GoHome();
    OpenFirstBox();
    EXPECT_FALSE(wasGivenTooEarly) << "the gift of the day";
    PlayOn();
    EXPECT_FALSE(wasOffered);
    ASSERT_TRUE(journey.Until([&] { return wasOffered; }, 20));
    journey.Pass(1);
    journey.TakePicture("tutorial_offer");
    const std::uint64_t gems = PlayerData::Instance()->CurrenciesData->HardCurrency;
    Services::Script<ProductStoreStandIn>().answer = ProductStoreStandIn::Answer::Pay;
    journey.Tap("buy");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMultiplePrizePopup"); }, 10));
    journey.Pass(2);
    journey.Tap("collectBtn");
    journey.Pass(5);
    EXPECT_EQ(PlayerData::Instance()->CurrenciesData->HardCurrency, gems + 100);
}

TEST_F(TutorialJourney, GoesOnWhereTheGameWasEnded) {
    journey.StartGame();
    ASSERT_TRUE(journey.Until([] { return IsIn(GameStateTypes::PlayingTutorial); }));
    journey.EndGame();

    journey.StartGame();
    PlayPracticeHole();
    journey.EndGame();

    journey.StartGame();  // the match is still to be played, from the home page
    ASSERT_TRUE(journey.Until([] { return IsUp("UIMain"); }));
    journey.Pass(1);
    journey.Tap("btClassic");
    journey.Pass(2);
    journey.Tap("TierLogo");
    PlayFirstMatch();
    journey.EndGame();

    journey.StartGame();
    ASSERT_TRUE(journey.Until([] { return IsUp("UIMain"); }));
    OpenFirstBox();
    journey.EndGame();

    journey.StartGame();
    ASSERT_TRUE(journey.Until([] { return IsUp("UIMain"); }));
    EXPECT_FALSE(Tutorial().IsInTutorial());
}

/// The match is over for the server, but the game never came to its results.
TEST_F(TutorialJourney, ShowsTheFirstBoxToWhoLeftBeforeTheResults) {
    journey.StartGame();
    PlayPracticeHole();
    ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->IsPlayingMatches(); }, 40));
    ASSERT_TRUE(golfer.PlayUntil([] { return BoxesManager::Instance()->GetTutorialTimedBox() != nullptr; }));
    ASSERT_FALSE(IsIn(GameStateTypes::Reward));
    journey.EndGame();

    journey.StartGame();
    ASSERT_TRUE(journey.Until([] { return IsUp("UIMain"); }));
    OpenFirstBox();
}

/// A lost link, the back key and a change of mind: the tutorial goes on, or the home page is open.
TEST_F(TutorialJourney, HoldsNobody) {
    journey.StartGame();
    ASSERT_TRUE(journey.Until([] { return IsIn(GameStateTypes::PlayingTutorial); }));
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("handAnimation"); }, 20));
    Input::Press(Key::Back);  // asks whether to leave the game
    journey.Pass(1);
    Input::Press(Key::Back);
    journey.Pass(1);
    ASSERT_TRUE(journey.Play([&] { return journey.Sees("handAnimation"); }, 5));

    journey.StopServer();
    ASSERT_TRUE(journey.Play([] { return IsUp("UINetworkPopup"); }, 30));
    journey.StartServer();
    journey.Pass(1);
    journey.Tap("btRetry");
    PlayPracticeHole();

    journey.Pass(1);
    journey.Tap("BackButton");  // no match now
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }, 10));
    journey.Pass(2);
    journey.Tap("btRush");
    journey.Pass(2);
    journey.Tap("TierLogo");
    PlayFirstMatch();
    GoHome();
    journey.EndGame();

    journey.StartGame();  // the box still waits for its first tap
    ASSERT_TRUE(journey.Until([] { return IsUp("UIMain"); }));
    journey.Pass(1);
    journey.Tap("slot0");
    journey.Pass(1);
    Input::Press(Key::Back);  // this popup stays until the box has been started
    journey.Pass(1);
    journey.Tap("btUnlock");
    journey.Pass(1);
    journey.EndGame();

    journey.StartGame();
    ASSERT_TRUE(journey.Until([] { return IsUp("UIMain"); }));
    ASSERT_TRUE(journey.Play([] { return Tutorial().IsInStep(TimedBoxTutorial::OnBoxReady); }, 30));
}

}  // namespace
