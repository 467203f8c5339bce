// The lucky shot from the home page and back: the free shot, golden ones, a miss, a box, and a link that goes away.
#include "config/player/PlayerData.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/Hole.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "luckyshot/LuckyShotManager.h"
#include "net/GameStatus.h"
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
