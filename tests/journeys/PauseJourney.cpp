// The pause of a match, opened at awkward moments: nothing hangs, the ball can be played afterwards, and there is always a way home.
#include "config/player/PlayerData.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "net/GameStatus.h"
#include "protocol/Message.h"
#include "server/Profile.h"
#include "ui/screens/UIManager.h"

namespace {

class PauseJourney : public testing::Test {
protected:
    PauseJourney() {
        journey.StartGame();
        EXPECT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsUp("UIMain"); }));
        journey.Pass(1);
    }

    static bool IsUp(const std::string& screen) { return UIManager::Instance->FindShown(screen) != nullptr; }
    static const GolfPlayer& Player() { return *Match::Instance()->ThePlayer; }

    void EnterMatch() {
        journey.Tap("btClassic");
        ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5));
        journey.Pass(1);
        journey.Tap("TierLogo");
        ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->CurrentGameState() == GameStateTypes::PlayingStandard; }, 40));
    }
    /// Once no change of holes covers it.
    void Tap(const char* name) {
        journey.Play([&] { return !journey.Sees("FadeGo"); }, 10);
        journey.Tap(name);
        journey.Pass(0.6);
    }
    void OpenPause() {
        UIManager::Instance->HandleBackButton();
        ASSERT_TRUE(journey.Play([] { return IsUp("UIPausePopup"); }, 2));
        journey.Pass(0.5);
    }

    void SwitchSound() {
        OpenPause();
        Tap("btOptions");
        Tap("audioToggle");
        UIManager::Instance->HandleBackButton();
        journey.Pass(0.6);
        EXPECT_FALSE(Match::Instance()->IsInPauseMenu);
        EXPECT_FALSE(IsUp("UIOptionsInGamePopup"));
    }
    void Leave() {
        OpenPause();
        Tap("btQuitMatch");
        Tap("btQuit");
    }

    Journey journey;
    Golfer golfer{journey};
};

TEST_F(PauseJourney, LeadsHomeFromAnyMoment) {
    struct Moment {
        const char* name;
        bool (*isNow)();
        bool plays = true;
    };
    const Moment moments[] = {
        {"countdown", [] { return Match::Instance()->IsInCountDown; }},
        {"before the shot", [] { return Player().CanShoot(); }},
        {"the ball rolls", [] { return Player().ShotsCount() > 0 && Player().IsMoving(); }},
        {"in the cup", [] { return Player().IsInHole; }},
        {"the next hole opens", [] { return Player().HoleCounter == 1 && Match::Instance()->IsInCountDown; }},
        {"sudden death", [] { return Match::Instance()->SuddenDeath.IsActiveAndVisible(); }, false},
    };
    for (const Moment& moment : moments) {
        SCOPED_TRACE(moment.name);
        ASSERT_NO_FATAL_FAILURE(EnterMatch());
        ASSERT_TRUE(moment.plays ? golfer.PlayUntil(moment.isNow, 150) : journey.Play(moment.isNow, 150));
        SwitchSound();
        Leave();
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }, 15));
        journey.Pass(2);
        EXPECT_FALSE(Match::Instance()->IsInPauseMenu || Match::Instance()->IsInCountDown);
    }
    ASSERT_NO_FATAL_FAILURE(EnterMatch());
    EXPECT_TRUE(golfer.PlayUntil([] { return Player().IsInHole; }, 150)) << "the next match can be played";
}

/// Who has shot in a shootout stays for the result, and the back key leads home from there.
TEST_F(PauseJourney, AShootoutIsPlayedToItsEnd) {
    journey.Server().Run([&] {
        Profile::CountMatch(journey.Server().Find(PlayerData::Instance()->Id())->player, {});  // first matches are never played off
    });
    journey.Server().Script(golf::req::shot_taken, [](Client&, const golf::req&) {});  // nobody's strokes count: all are equal
    const auto isInShootout = [] { return Match::Instance()->IsInShootoutHole() && Match::Instance()->ShootoutData; };
    const auto isOver = [] { return GameStatus::Instance()->CurrentGameState() == GameStateTypes::Reward; };
    const auto goHome = [&] {
        ASSERT_TRUE(journey.Play([&] { return journey.Sees("BtBack"); }, 60));
        journey.Pass(1);
        UIManager::Instance->HandleBackButton();
        ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }, 15));
        journey.Pass(2);
    };
    for (int match = 0; match < 5 && !isInShootout(); match++) {
        if (match > 0) goHome();
        ASSERT_NO_FATAL_FAILURE(EnterMatch());
        ASSERT_TRUE(golfer.PlayUntil([&] { return isInShootout() || isOver(); }, 600));
    }
    ASSERT_TRUE(isInShootout());
    SwitchSound();
    ASSERT_TRUE(golfer.PlayUntil([] { return Player().ShotsCount() > 0; }, 25));
    Leave();
    EXPECT_TRUE(isInShootout() || isOver());
    EXPECT_FALSE(Match::Instance()->IsInPauseMenu);
    ASSERT_TRUE(journey.Play(isOver, 60));
    goHome();
}

TEST_F(PauseJourney, TheQueueCanBeLeftAndEnteredAgain) {
    const auto coins = [] { return PlayerData::Instance()->CurrenciesData->SoftCurrency; };
    const std::uint64_t before = coins();
    journey.Tap("btClassic");
    for (int times = 0; times < 3; times++) {
        ASSERT_TRUE(journey.Play([] { return IsUp("UITiersPage") && !IsUp("UIMatchmaking"); }, 10)) << times;
        journey.Pass(1);
        journey.Tap("TierLogo");
        ASSERT_TRUE(journey.Play([&] { return journey.Sees("BackButton"); }, 5));
        journey.Pass(0.5);
        journey.Tap("BackButton");
    }
    ASSERT_TRUE(journey.Play([] { return !IsUp("UIMatchmaking"); }, 10));
    journey.Play([] { return false; }, 25);
    EXPECT_TRUE(IsUp("UITiersPage")) << "no match begins behind the player's back";
    EXPECT_EQ(coins(), before);
}

}  // namespace
