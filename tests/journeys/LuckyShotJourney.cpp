// The lucky shot from the home page and back: the free shot, golden ones, a miss, a box, and a link that goes away.
#include "config/player/PlayerData.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/Hole.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "luckyshot/LuckyShotManager.h"
#include "net/GameStatus.h"
#include "server/Client.h"
#include "ui/screens/UIManager.h"

namespace {

class LuckyShotJourney : public testing::Test {
protected:
    LuckyShotJourney() : journey(Game::Show::Offscreen) {
        journey.StartGame();
        EXPECT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsUp("UIMain"); }));
        journey.Pass(1);
    }

    static bool IsUp(const std::string& screen) { return UIManager::Instance->FindShown(screen) != nullptr; }
    /// Golden shots, here and at the server.
    void GiveShots(int count) {
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] {
            if (Client* client = journey.Server().Find(id)) client->player.Give(99990, count);
        });
        Products().SetLuckyShotOwned(count);
    }
    static GolfPlayer& Player() { return *Match::Instance()->ThePlayer; }
    static UserProducts& Products() { return *PlayerData::Instance()->UserProducts; }

    void Open() {
        journey.Tap("btLuckyShot");
        ASSERT_TRUE(journey.Play([] { return IsUp("UILuckyShotInGamePage"); }, 40));
        journey.Pass(1);
    }
    /// The ball is struck, and comes to rest so far from the cup.
    void ShootTo(float distance) {
        journey.Tap("btShot");
        ASSERT_TRUE(journey.Play([] { return Player().CanShoot() && InputsManager::Instance()->IsInputEnabled(); }, 5));
        Player().OnShoot(0.3f, Vector3::forward);
        journey.Pass(0.3);
        const Vector3 cup = Player().CurrentHole()->GetHolePos();
        Player().MoveInstantly(cup + Vector3(distance, 1, 0), true, false);
        Player().StopMoving(true, true, true);
    }

    bool OpenAllCards() {
        for (int taps = 0; taps < 60 && IsUp("UIOpenBoxPage"); ++taps) {
            journey.Pass(0.4);
            if (journey.Sees("btBack")) journey.Tap("btBack");
            else Input::Tap({10, static_cast<float>(Screen::Height()) / 2});
        }
        return !IsUp("UIOpenBoxPage");
    }

    Journey journey;
};

}  // namespace

TEST_F(LuckyShotJourney, FreeShotThenGoldenOnesAndHome) {
    ASSERT_NO_FATAL_FAILURE(Open());
    EXPECT_TRUE(LuckyShotManager::Instance()->IsFreeShotAvailable());
    journey.TakePicture("lucky_free");
    const std::uint64_t coins = PlayerData::Instance()->CurrenciesData->SoftCurrency;
    ASSERT_NO_FATAL_FAILURE(ShootTo(1.2f));
    ASSERT_TRUE(journey.Play([] { return IsUp("UIGenericPrizePopup"); }, 15));
    journey.Pass(0.6);
    journey.TakePicture("lucky_prize");
    journey.Tap("continueBtn");
    ASSERT_TRUE(journey.Play([] { return IsUp("UILuckyShotInGamePage"); }, 15));
    EXPECT_GT(PlayerData::Instance()->CurrenciesData->SoftCurrency, coins);
    EXPECT_FALSE(LuckyShotManager::Instance()->IsFreeShotAvailable());
    journey.Pass(1);
    journey.TakePicture("lucky_golden");
    journey.Tap("btBack");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }, 10));
}

TEST_F(LuckyShotJourney, AGoldenMissAndABoxInTheCup) {
    ASSERT_NO_FATAL_FAILURE(Open());
    ASSERT_NO_FATAL_FAILURE(ShootTo(8));
    ASSERT_TRUE(journey.Play([] { return IsUp("UILuckyShotInGamePage") && !LuckyShotManager::Instance()->IsFreeShotAvailable(); }, 20));
    GiveShots(2);
    journey.Pass(1);
    ASSERT_NO_FATAL_FAILURE(ShootTo(0));
    ASSERT_TRUE(journey.Play([] { return IsUp("UIBoxPrizePopup"); }, 20));
    journey.Pass(0.7);
    journey.TakePicture("lucky_box");
    journey.Tap("btOpenPrize");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIOpenBoxPage"); }, 10));
    ASSERT_TRUE(OpenAllCards());
    ASSERT_TRUE(journey.Play([] { return IsUp("UILuckyShotInGamePage"); }, 20));
    EXPECT_TRUE(LuckyShotManager::Instance()->IsWon(0));
    EXPECT_EQ(Products().GetLuckyShotsOwned(), 1);
    journey.Pass(1);
    journey.TakePicture("lucky_box_won");
}

TEST_F(LuckyShotJourney, ALostLinkEndsItWhereverItIs) {
    struct Moment {
        const char* name;
        bool (*isNow)();
    };
    const Moment moments[] = {
        {"the hole comes", [] { return LuckyShotManager::Instance()->IsRunning(); }},
        {"the rings grow", [] { return GameStatus::Instance()->CurrentGameState() == GameStateTypes::PlayingLuckyShot; }},
        {"on the page", [] { return IsUp("UILuckyShotInGamePage"); }},
    };
    for (const Moment& moment : moments) {
        SCOPED_TRACE(moment.name);
        journey.Tap("btLuckyShot");
        ASSERT_TRUE(journey.Play(moment.isNow, 40));
        journey.StopServer();
        ASSERT_TRUE(journey.Play([&] { return journey.Sees("UINetworkPopup"); }, 60));
        EXPECT_FALSE(LuckyShotManager::Instance()->IsRunning());
        EXPECT_FALSE(IsUp("UIInputBlockingPopup"));
        journey.StartServer();
        journey.Tap("btRetry");
        ASSERT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsUp("UIMain") && !journey.Sees("UINetworkPopup"); }));
        journey.Pass(2);
    }
}
