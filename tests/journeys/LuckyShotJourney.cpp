// The lucky shot from the home page and back: the free shot, golden ones, a miss, a box, and a link that goes away.
#include "config/player/PlayerData.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/CustomizationDataHolder.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/picture/Picture.h"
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
    LuckyShotJourney() : journey(Game::Show::Nothing) {
        journey.StartGame();
        EXPECT_TRUE(journey.Until([&] { return journey.IsSignedIn() && IsUp("UIMain"); }));
        journey.Pass(1);
    }

    static bool IsUp(const std::string& screen) { return UIManager::Instance->FindShown(screen) != nullptr; }
    /// One frame is drawn, all others only run.
    void TakePicture(const std::string& name) {
        if (!Picture::DrawOffscreen(720, 1280)) return;
        journey.Pass(0.05);
        journey.TakePicture("lucky_" + name);
        Picture::DrawNothing();
    }
    /// Golden shots, here and at the server.
    void GiveShots(int count) {
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] {
            if (Client* client = journey.Server().Find(id)) client->player.Give(99990, count);
        });
        Products().SetLuckyShotOwned(count);
    }
    static bool IsInGame() { return GameStatus::Instance()->CurrentGameState() == GameStateTypes::PlayingLuckyShot; }
    static GolfPlayer& Player() { return *Match::Instance()->ThePlayer; }
    static UserProducts& Products() { return *PlayerData::Instance()->UserProducts; }

    void Open() {
        journey.Tap("btLuckyShot");
        ASSERT_TRUE(journey.Play([] { return GameStatus::Instance()->CurrentGameState() == GameStateTypes::PlayingLuckyShot; }, 40));
        journey.Pass(0.7);
        TakePicture("rings_grow");
        ASSERT_TRUE(journey.Play([] { return IsUp("UILuckyShotInGamePage"); }, 40));
        journey.Pass(1);
    }
    /// The ball is struck, and comes to rest so far from the cup.
    void ShootTo(float distance) {
        if (IsUp("UILuckyShotInGamePage")) journey.Tap("btShot");
        ASSERT_TRUE(journey.Play([] { return Player().CanShoot() && InputsManager::Instance()->IsInputEnabled(); }, 5));
        journey.Pass(0.5);
        TakePicture("tee");
        Strike(distance);
        journey.Pass(0.8);
        TakePicture("result" + std::to_string(static_cast<int>(distance)));
    }
    /// Below 0 it just rolls.
    void Strike(float distance) {
        Player().OnShoot(0.3f, Vector3::forward);
        journey.Pass(0.3);
        if (distance < 0) return;
        const Vector3 cup = Player().CurrentHole()->GetHolePos();
        Player().BallRigidbody().SetVelocity({});
        Player().MoveInstantly(cup + Vector3(distance, 0.6f, 0), false, false);
        if (distance > 0) Player().StopMoving(true, true, true);  // else it falls into the cup
    }

    bool OpenAllCards() {
        for (int taps = 0; taps < 60 && IsUp("UIOpenBoxPage"); ++taps) {
            journey.Pass(0.4);
            if (journey.Sees("btBack"))
                journey.Tap("btBack");
            else
                Input::Tap({10, static_cast<float>(Screen::Height()) / 2});
        }
        return !IsUp("UIOpenBoxPage");
    }

    Journey journey;
};

}  // namespace

TEST_F(LuckyShotJourney, FreeShotThenGoldenOnesAndHome) {
    ASSERT_NO_FATAL_FAILURE(Open());
    EXPECT_TRUE(LuckyShotManager::Instance()->IsFreeShotAvailable());
    TakePicture("free");
    const std::uint64_t coins = PlayerData::Instance()->CurrenciesData->SoftCurrency;
    ASSERT_NO_FATAL_FAILURE(ShootTo(1.2f));
    ASSERT_TRUE(journey.Play([] { return IsUp("UIGenericPrizePopup"); }, 15));
    journey.Pass(0.6);
    TakePicture("prize");
    journey.Tap("continueBtn");
    ASSERT_TRUE(journey.Play([] { return IsUp("UILuckyShotInGamePage"); }, 15));
    EXPECT_GT(PlayerData::Instance()->CurrenciesData->SoftCurrency, coins);
    EXPECT_FALSE(LuckyShotManager::Instance()->IsFreeShotAvailable());
    journey.Pass(2);  // the card turns
    TakePicture("golden");
    journey.Tap("btBack");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }, 10));
}

TEST_F(LuckyShotJourney, AGoldenMissAndABoxInTheCup) {
    ASSERT_NO_FATAL_FAILURE(Open());
    ASSERT_NO_FATAL_FAILURE(ShootTo(8));
    ASSERT_TRUE(journey.Play([] { return IsUp("UILuckyShotInGamePage") && !LuckyShotManager::Instance()->IsFreeShotAvailable(); }, 20));
    journey.Pass(2);
    GiveShots(2);  // who waits for one plays at once
    ASSERT_NO_FATAL_FAILURE(ShootTo(0));
    ASSERT_TRUE(journey.Play([] { return IsUp("UIBoxPrizePopup"); }, 20));
    journey.Pass(0.7);
    TakePicture("box");
    journey.Tap("btOpenPrize");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIOpenBoxPage"); }, 10));
    ASSERT_TRUE(OpenAllCards());
    ASSERT_TRUE(journey.Play([] { return IsUp("UILuckyShotInGamePage"); }, 20));
    EXPECT_TRUE(LuckyShotManager::Instance()->IsWon(0));
    EXPECT_EQ(Products().GetLuckyShotsOwned(), 1);
    journey.Pass(1);
    TakePicture("box_won");
}

TEST_F(LuckyShotJourney, AFingerPlaysIt) {
    ASSERT_NO_FATAL_FAILURE(Open());
    journey.Tap("btShot");
    ASSERT_TRUE(Golfer(journey).PlayUntil([] { return IsUp("UIFlyerLuckyShot"); }, 60));
    journey.Pass(0.5);
    TakePicture("played");
    ASSERT_TRUE(journey.Play(
        [&] {
            if (journey.Sees("continueBtn")) journey.Tap("continueBtn");
            return IsUp("UILuckyShotInGamePage");
        },
        40));
    EXPECT_FALSE(LuckyShotManager::Instance()->IsFreeShotAvailable());
}

TEST_F(LuckyShotJourney, ALostLinkEndsItWhereverItIs) {
    struct Moment {
        const char* name;
        bool (*isNow)();
        float distance = 8;  // where the shot ends
    };
    const Moment moments[] = {
        {"the hole comes", [] { return LuckyShotManager::Instance()->IsRunning(); }},
        {"the rings grow", [] { return GameStatus::Instance()->CurrentGameState() == GameStateTypes::PlayingLuckyShot; }},
        {"on the page", [] { return IsUp("UILuckyShotInGamePage"); }},
        {"the player aims", [] { return LuckyShotManager::Instance()->MayShoot(); }},
        {"the ball rolls", [] { return IsInGame() && Player().ShotsCount() > 0 && Player().IsMoving(); }, -1},
        {"the result shows", [] { return IsUp("UIFlyerLuckyShot"); }},
        {"the prize shows", [] { return IsUp("UIGenericPrizePopup"); }, 1.2f},
        {"the ball comes back", [] { return !LuckyShotManager::Instance()->IsFreeShotAvailable() && IsInGame(); }},
        {"a box opens", [] { return IsUp("UIOpenBoxPage"); }, 0},
    };
    const auto worn = [] {
        return std::pair(*CustomizationDataHolder::GetDataList(CustomizationSlotId::BallItems),
                         ClubsManager::Instance()->getEquippedClubs());
    };
    const auto before = worn();
    for (const Moment& moment : moments) {
        SCOPED_TRACE(moment.name);
        GiveShots(1);
        journey.Tap("btLuckyShot");
        ASSERT_TRUE(journey.Play(
            [&] {
                if (moment.isNow()) return true;
                if (IsUp("UILuckyShotInGamePage")) LuckyShotManager::Instance()->RestartGoldenShot();
                if (journey.Sees("btOpenPrize")) journey.Tap("btOpenPrize");
                if (LuckyShotManager::Instance()->MayShoot() && Player().CanShoot()) Strike(moment.distance);
                return moment.isNow();
            },
            60));
        journey.Server().Run([&] { journey.Server().CutAfter = [](auto, const golf::req&) { return true; }; });
        ASSERT_TRUE(journey.Until([] { return !LuckyShotManager::Instance()->IsRunning(); }, 40));
        EXPECT_FALSE(IsUp("UIInputBlockingPopup"));
        EXPECT_EQ(worn(), before) << "lent things were kept";
        journey.Server().Run([&] { journey.Server().CutAfter = {}; });
        ASSERT_TRUE(journey.Until([&] {
            if (journey.Sees("btRetry") && !journey.Sees("FadeGo")) journey.Tap("btRetry");
            return journey.IsSignedIn() && IsUp("UIMain") && !journey.Sees("UINetworkPopup");
        }));
        journey.Pass(2);
        EXPECT_EQ(worn(), before);
    }
}
