// The lucky shot from the home page and back: the free shot, golden ones, a miss, a box, a new day, and a link or a game that ends.
#include "config/player/PlayerData.h"
#include "customization/clubs/ClubsManager.h"
#include "customization/equipment/CustomizationDataHolder.h"
#include "engine/canvas/RectPlace.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/GolfPlayer.h"
#include "gameplay/course/StageManager.h"
#include "gameplay/match/Match.h"
#include "journeys/Golfer.h"
#include "luckyshot/LuckyShotManager.h"
#include "net/GameStatus.h"
#include "protocol/Message.h"
#include "server/Client.h"
#include "shop/screen/UIShopBoxItem.h"
#include "shop/screen/UIShopCurrencyItem.h"
#include "ui/screens/UIManager.h"

namespace {

constexpr int goldenShots = 99990;

class LuckyShotJourney : public testing::Test {
protected:
    LuckyShotJourney() : journey(Game::Show::Nothing) { StartGame(); }

    void StartGame() {
        journey.StartGame();
        ASSERT_TRUE(journey.Until([&] { return IsHome(); }));
        journey.Pass(1);
    }

    static bool IsUp(const std::string& screen) { return UIManager::Instance->FindShown(screen) != nullptr; }
    bool IsHome() const { return journey.IsSignedIn() && IsUp("UIMain"); }
    /// One frame is drawn, all others only run.
    void TakePicture(const std::string& name) { journey.TakePicture("lucky_" + name); }
    void RunOnServer(const std::function<void(Player&)>& action) {
        const std::string id = PlayerData::Instance()->Id();
        journey.Server().Run([&] {
            Client* client = journey.Server().Find(id);
            ASSERT_TRUE(client != nullptr);
            action(client->player);
        });
    }
    /// Golden shots, here and at the server.
    void GiveShots(int count) {
        RunOnServer([&](Player& player) { player.Give(goldenShots, count - player.Owned(goldenShots)); });
        Products().SetLuckyShotOwned(count);
    }
    static bool IsInGame() { return GameStatus::Instance()->CurrentGameState() == GameStateTypes::PlayingLuckyShot; }
    static GolfPlayer& TheBall() { return *Match::Instance()->ThePlayer; }
    static UserProducts& Products() { return *PlayerData::Instance()->UserProducts; }
    static LuckyShotManager& Lucky() { return *LuckyShotManager::Instance(); }
    static LuckyShotGame& LuckyGame() { return Lucky().Game(); }

    void Open() {
        journey.Tap("btLuckyShot");
        ASSERT_TRUE(journey.Play([] { return IsInGame(); }, 40));
        journey.Pass(0.7);
        TakePicture("rings_grow");
        ASSERT_TRUE(UntilPage());
    }
    bool UntilPage(double seconds = 40) {
        const bool isUp = journey.Play([] { return IsUp("UILuckyShotInGamePage"); }, seconds);
        journey.Pass(1);
        return isUp;
    }
    /// The ball is struck, and comes to rest so far from the cup.
    void ShootTo(float distance) {
        if (IsUp("UILuckyShotInGamePage")) journey.Tap("btShot");
        ASSERT_TRUE(journey.Play([] { return TheBall().CanShoot() && InputsManager::Instance()->IsInputEnable(); }, 5));
        journey.Pass(0.5);
        TakePicture("tee");
        Strike(distance);
        journey.Pass(0.8);
        TakePicture("result" + std::to_string(static_cast<int>(distance)));
    }
    /// Below 0 it just rolls.
    void Strike(float distance) {
        const Vector3 tee = TheBall().BallRigidbody().Position();
        TheBall().OnShoot(0.3f, Vector3::forward);
        journey.Pass(0.3);
        if (distance < 0) return;
        const Vector3 cup = TheBall().CurrentHole()->GetHolePos();
        const Vector3 back = Vector3(tee.x - cup.x, 0, tee.z - cup.z).Normalized();
        TheBall().BallRigidbody().SetVelocity({});
        TheBall().MoveInstantly(cup + back * distance + Vector3::up * 0.6f, false, false);
        if (distance > 0) TheBall().StopMoving(true, true, true);  // else it falls into the cup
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
    EXPECT_TRUE(Lucky().IsFreeShotAvailable());
    TakePicture("free");
    const std::uint64_t coins = PlayerData::Instance()->CurrenciesData->SoftCurrency;
    ASSERT_NO_FATAL_FAILURE(ShootTo(1.2f));
    ASSERT_TRUE(journey.Play([] { return IsUp("UIGenericPrizePopup"); }, 15));
    journey.Pass(0.6);
    TakePicture("prize");
    journey.Tap("continueBtn");
    ASSERT_TRUE(UntilPage());
    EXPECT_GT(PlayerData::Instance()->CurrenciesData->SoftCurrency, coins);
    EXPECT_FALSE(Lucky().IsFreeShotAvailable());
    journey.Pass(1);  // the card turns
    TakePicture("golden");
    journey.ExpectWhatTheServerKnows();

    // Golden shots cost gems for those who have none
    const std::uint64_t gems = PlayerData::Instance()->CurrenciesData->HardCurrency;
    journey.Tap("btShot");
    ASSERT_TRUE(journey.Play([] { return LuckyGame().MayShoot(); }, 10));
    EXPECT_EQ(PlayerData::Instance()->CurrenciesData->HardCurrency, gems - 30);
    journey.ExpectWhatTheServerKnows();
    ASSERT_NO_FATAL_FAILURE(ShootTo(0.5f));
    ASSERT_TRUE(journey.Play([] { return IsUp("UIGenericPrizePopup"); }, 15));
    journey.Pass(0.5);
    journey.Tap("continueBtn");
    ASSERT_TRUE(UntilPage());
    EXPECT_TRUE(Lucky().IsWon(1));
    journey.ExpectWhatTheServerKnows();
    journey.Tap("btBack");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }, 10));
}

TEST_F(LuckyShotJourney, OtherPagesStayClosedWhileItBegins) {
    const RectPlace& shop = RectPlace::Of(*journey.Find("Shop"));
    const Vector2 middle = shop.ToScreen(shop.Area().Center());
    journey.Tap("btLuckyShot");
    ASSERT_TRUE(journey.Play(
        [&] {
            if (!IsUp("UILuckyShotInGamePage")) Input::Tap(middle);
            EXPECT_FALSE(IsUp("UIShopPage"));
            return IsUp("UILuckyShotInGamePage") || HasFailure();
        },
        40));
    journey.Pass(1);
    EXPECT_FALSE(IsUp("UIFooter") || IsUp("UIShopPage"));
}

TEST_F(LuckyShotJourney, AGoldenMissAndABoxInTheCup) {
    ASSERT_NO_FATAL_FAILURE(Open());
    ASSERT_NO_FATAL_FAILURE(ShootTo(5));
    ASSERT_TRUE(journey.Play([] { return IsUp("UILuckyShotInGamePage") && !Lucky().IsFreeShotAvailable(); }, 20));
    journey.Pass(2);
    GiveShots(2);  // who waits for one plays at once
    ASSERT_NO_FATAL_FAILURE(ShootTo(0));
    ASSERT_TRUE(journey.Play([] { return IsUp("UIBoxPrizePopup"); }, 20));
    journey.Pass(0.7);
    TakePicture("box");
    journey.Tap("btOpenPrize");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIOpenBoxPage"); }, 10));
    ASSERT_TRUE(OpenAllCards());
    ASSERT_TRUE(UntilPage());
    EXPECT_TRUE(Lucky().IsWon(0));
    journey.ExpectWhatTheServerKnows();
    TakePicture("box_won");
}

/// A box opens on a stage of the menus, and there would be no way back.
TEST_F(LuckyShotJourney, TheShopSellsGemsThereAndNoBoxes) {
    ASSERT_NO_FATAL_FAILURE(Open());
    ASSERT_NO_FATAL_FAILURE(ShootTo(5));
    ASSERT_TRUE(journey.Play([] { return IsUp("UILuckyShotInGamePage") && !Lucky().IsFreeShotAvailable(); }, 20));
    journey.Pass(2);
    CurrenciesData& balances = *PlayerData::Instance()->CurrenciesData;
    balances.SpendHardCurrency(static_cast<int>(balances.HardCurrency), false);
    journey.Tap("btShot");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIShopPopup"); }, 5));
    journey.Pass(1);
    const SceneObject& shop = UIManager::Instance->FindShown("UIShopPopup")->Object();
    EXPECT_FALSE(shop.GetAllInChildren<UIShopCurrencyItem>(true).empty());
    EXPECT_TRUE(shop.GetAllInChildren<UIShopBoxItem>(true).empty());
}

TEST_F(LuckyShotJourney, AFingerPlaysIt) {
    ASSERT_NO_FATAL_FAILURE(Open());
    journey.Tap("btShot");
    ASSERT_TRUE(Golfer(journey).PlayUntil([] { return IsUp("UIFlyerLuckyShot") || IsUp("UIFlyerHoleInOne"); }, 60));
    journey.Pass(0.5);
    TakePicture("played");
    ASSERT_TRUE(journey.Play(
        [&] {
            if (journey.Sees("continueBtn")) journey.Tap("continueBtn");
            return IsUp("UILuckyShotInGamePage");
        },
        40));
    EXPECT_FALSE(Lucky().IsFreeShotAvailable());
}

TEST_F(LuckyShotJourney, ThePlayerMayChangeHisMindUntilHeStrikes) {
    ASSERT_NO_FATAL_FAILURE(Open());
    for (bool byKey : {true, false}) {
        journey.Tap("btShot");
        ASSERT_TRUE(journey.Play([] { return IsUp("UILuckyShotAimPage") && LuckyGame().MayShoot(); }, 5));
        journey.Pass(0.5);
        if (byKey)
            Input::Press(Key::Back);
        else
            journey.Tap("btBackToPage");
        ASSERT_TRUE(UntilPage(5));
        EXPECT_FALSE(InputsManager::Instance()->IsInputEnable());
        EXPECT_TRUE(Lucky().IsFreeShotAvailable());
    }
    Input::Press(Key::Back);
    ASSERT_TRUE(journey.Play([] { return IsUp("UIMain"); }, 10));
}

/// The server's day ends while the ball rolls: the shot still counts, and the next one is played elsewhere.
TEST_F(LuckyShotJourney, ANewDayBringsItsHole) {
    ASSERT_NO_FATAL_FAILURE(Open());
    const int hole = StageManager::Instance()->CurrentHoleId();
    const std::uint64_t coins = PlayerData::Instance()->CurrenciesData->SoftCurrency;
    journey.Tap("btShot");
    ASSERT_TRUE(journey.Play([] { return LuckyGame().MayShoot() && TheBall().CanShoot(); }, 5));
    TheBall().OnShoot(0.1f, Vector3::forward);
    journey.Server().Advance(24 * 60 * 60);
    Strike(1.2f);
    ASSERT_TRUE(journey.Play([] { return IsUp("UIGenericPrizePopup"); }, 15));
    journey.Pass(0.5);
    journey.Tap("continueBtn");
    ASSERT_TRUE(UntilPage());
    EXPECT_GT(PlayerData::Instance()->CurrenciesData->SoftCurrency, coins);
    EXPECT_NE(StageManager::Instance()->CurrentHoleId(), hole);
    TakePicture("desert");
    journey.ExpectWhatTheServerKnows();
}

TEST_F(LuckyShotJourney, SaysThatItsHoleCannotBeHad) {
    journey.EndGame();
    journey.LoseDownloads();
    journey.Files().Answer("Android_tiers_holes", FileAnswer::Busy);
    journey.Server().Advance(24 * 60 * 60);  // to one in the desert
    ASSERT_NO_FATAL_FAILURE(StartGame());
    journey.Tap("btLuckyShot");
    ASSERT_TRUE(journey.Play([] { return IsUp("UIFeedbackMessage"); }, 120));
    journey.Pass(1);
    TakePicture("no_hole");
    journey.Tap("btClose");
    journey.Pass(0.5);
    journey.Tap("btClassic");
    EXPECT_TRUE(journey.Play([] { return IsUp("UITiersPage"); }, 5)) << "nothing stays dark or deaf";
}

TEST_F(LuckyShotJourney, SaysThatNoAnswerComes) {
    journey.Server().Run([&] {
        journey.Server().Spoil = [](const golf::req& message, std::string& frame) {
            constexpr size_t lengthBytes = 4;
            if (message.type == golf::req::lucky_shot_update_response) frame[lengthBytes] = '\xff';
        };
    });
    journey.Tap("btLuckyShot");
    EXPECT_TRUE(journey.Play([] { return IsUp("UIFeedbackMessage"); }, 15));
    EXPECT_FALSE(LuckyGame().IsRunning());
}

/// Whatever ends it, and whenever: nothing stays dark or deaf, nothing lent is kept, and what was won is there once.
TEST_F(LuckyShotJourney, EndsWhereverItIs) {
    struct Moment {
        const char* name;
        bool (*isNow)();
        float distance = 5;  // where the shot ends
    };
    const Moment moments[] = {
        {"the hole comes", [] { return LuckyGame().IsRunning(); }},
        {"the rings grow", [] { return IsInGame(); }},
        {"on the page", [] { return IsUp("UILuckyShotInGamePage"); }},
        {"the player aims", [] { return LuckyGame().MayShoot(); }},
        {"the ball rolls", [] { return IsInGame() && TheBall().ShotsCount() > 0 && TheBall().IsMoving(); }, -1},
        {"the result shows", [] { return IsUp("UIFlyerLuckyShot"); }},
        {"the prize shows", [] { return IsUp("UIGenericPrizePopup"); }, 1.2f},
        {"the ball comes back", [] { return !Lucky().IsFreeShotAvailable() && IsInGame(); }},
        {"a box opens", [] { return IsUp("UIOpenBoxPage"); }, 0},
    };
    const auto worn = [] {
        return std::pair(*CustomizationDataHolder::GetDataList(CustomizationSlotId::BallItems),
                         ClubsManager::Instance()->getEquippedClubs());
    };
    const auto before = worn();
    for (const Moment& moment : moments) {
        for (bool isLinkLost : {true, false}) {
            SCOPED_TRACE(std::string(moment.name) + (isLinkLost ? ", the link breaks" : ", the game is closed"));
            GiveShots(1);
            RunOnServer([](Player& player) { player.state.lucky_shot_status.Make().already_won.clear(); });  // every prize is open
            journey.Tap("btLuckyShot");
            ASSERT_TRUE(journey.Play(
                [&] {
                    if (moment.isNow()) return true;
                    if (IsUp("UILuckyShotInGamePage")) LuckyGame().RestartGoldenShot();
                    if (journey.Sees("btOpenPrize")) journey.Tap("btOpenPrize");
                    if (LuckyGame().MayShoot() && TheBall().CanShoot()) Strike(moment.distance);
                    return moment.isNow();
                },
                60));
            if (isLinkLost) {
                journey.Server().Run([&] { journey.Server().CutAfter = [](auto, const golf::req&) { return true; }; });
                ASSERT_TRUE(journey.Play([] { return !LuckyGame().IsRunning(); }, 40));
                EXPECT_FALSE(IsUp("UIInputBlockingPopup"));
                EXPECT_EQ(worn(), before) << "lent things were kept";
                EXPECT_FALSE(Match::Instance()->IsStartCameraAnimationActive) << "the camera can't be turned in the next game";
                journey.Server().Run([&] { journey.Server().CutAfter = {}; });
                ASSERT_TRUE(journey.Play([&] {
                    if (journey.Sees("btRetry") && !journey.Sees("FadeGo")) journey.Tap("btRetry");
                    return IsHome() && !journey.Sees("UINetworkPopup");
                }));
                journey.Pass(2);
            } else {
                journey.EndGame();
                ASSERT_NO_FATAL_FAILURE(StartGame());
            }
            EXPECT_EQ(worn(), before);
            journey.ExpectWhatTheServerKnows();
        }
    }
}
