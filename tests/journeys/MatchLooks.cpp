// The pages of a match, before, during and after it: everything can be read, and the ball has room.
//
// Pictures for those who look after them: LOOK=1 journeys --gtest_filter=MatchLooks*
#include <gtest/gtest.h>

#include <cstdlib>

#include "config/ConfigurationHandlers.h"
#include "config/handlers/TiersConfigurationHandler.h"
#include "config/texts/LocalizationManager.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Text.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/objects/Fault.h"
#include "engine/picture/Picture.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "engine/time/Clocks.h"
#include "flow/start/DrivingRange.h"
#include "game/Game.h"
#include "gameplay/aim/AimedBall.h"
#include "gameplay/aim/InputsManager.h"
#include "gameplay/ball/BallRespawn.h"
#include "gameplay/match/Match.h"
#include "journeys/Journey.h"
#include "journeys/Phones.h"
#include "journeys/TextFaults.h"
#include "matchview/camera/CameraManager.h"
#include "matchview/matchmaking/UIMatchmaking.h"
#include "matchview/page/Flyers.h"
#include "matchview/page/UIIngame.h"
#include "net/GameStatus.h"
#include "protocol/Match.h"
#include "rewards/match/UIRewardPage.h"
#include "ui/screens/UIManager.h"

namespace {

const std::vector<std::string> names = {"Anna", "<size=400>BIG</size>", "Maximilian von und zu Hohenstein", "Дмитрий Александрович", "Joe"};

/// A classic match on one course, without a server.
class Looks {
public:
    Looks(int width, int height, const std::string& course, const std::string& language)
        : name(course + "_" + std::to_string(height) + "_") {
        Faults::Handle([](const std::string& fault) { ADD_FAILURE() << fault; });
        game = std::make_unique<Game>(Game::Options{.show = Game::Show::Nothing,
                                                    .width = width,
                                                    .height = height,
                                                    .assets = ASSETS,
                                                    .playerFolder = folder.Path(),
                                                    .course = course});
        LocalizationManager::Instance()->ChangeLanguage(language);
        Pass(2);
        for (std::uint32_t id = 2; id <= 6; id++) {
            golf::golf_player player;
            player.id = id;
            player.display_name = names[id - 2];
            player.start_position = static_cast<int>(id);
            Match::Instance()->AddPlayer(player);
        }
        GameStatus::Instance()->SelectedGameplayType = GameplayTypes::standard;
        GameStatus::Instance()->ChangeState(GameStateTypes::PlayingStandard);
        page = UIManager::Instance->Show<UIIngame>();
    }
    ~Looks() {
        game.reset();
        Picture::DrawNothing();
        Faults::Handle({});
    }

    void Pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += 1.0 / 30) {
            clocks.Advance(1.0 / 30);
            game->RunFrameNow();
        }
    }
    void Take(const std::string& what) {
        ExpectTextsFit(page->Object(), {names.begin(), names.end()});
        if (!std::getenv("LOOK") || !Picture::DrawOffscreen(Screen::Width(), Screen::Height())) return;
        Pass(0.1);
        Picture::Capture(PICTURES "/looks_" + name + what + ".png");
        Picture::Rest();
    }

    /// The ball is hit from here to there, and seen a moment later.
    void TakeShot(const std::string& what, Vector2 from, Vector2 to, float power, double later) {
        GolfPlayer& player = *Match::Instance()->ThePlayer;
        const float height = player.BallRigidbody().Position().y + 0.4f;
        player.MoveInstantly({from.x, height, from.y}, true, true);
        const Vector3 way = Vector3(to.x - from.x, 0, to.y - from.y).Normalized();
        CameraManager::Instance()->CameraContainer->SetForward(way);
        CameraManager::Instance()->SnapInstantly();
        Pass(1);
        player.OnShoot(power, way);
        Pass(later);
        Take(what);
        for (double waited = 0; player.IsMoving() && waited < 8; waited += 0.1) Pass(0.1);
    }
    /// The ball leaves the course: the view stays, and a word says it.
    void TakeLoss() {
        GolfPlayer& player = *Match::Instance()->ThePlayer;
        player.OnShoot(0.9f, CameraManager::Instance()->LookDirection());
        Pass(0.4);
        player.Respawn().RespawnToLastShootPointDelayed(0.6f);
        Pass(0.4);
        EXPECT_TRUE(UIManager::Instance->FindShown("UIFlyerLostBall"));
        Take("lost");
        Pass(0.6);
        Take("lost_back");
        Pass(1);
    }
    void TakeAim() {
        const Vector2 ball = AimedBall::OnScreen(*Match::Instance()->ThePlayer);
        const Vector2 way = Vector2(-0.25f, -0.9f) * InputsManager::Instance()->InputBall->FullPowerDistance();
        Input::FeedTouch(TouchPhase::Began, ball);
        Pass(0.1);
        for (int step = 1; step <= 8; step++) {
            Input::FeedTouch(TouchPhase::Moved, ball + way * (static_cast<float>(step) / 8));
            Pass(0.04);
        }
        Take("aim");
        Input::FeedTouch(TouchPhase::Moved, ball);
        Pass(0.1);
        Input::FeedTouch(TouchPhase::Ended, ball);
        Pass(0.1);
    }
    void TakeScreen(const char* screen) {
        UIObject* shown = UIManager::Instance->Show(screen);
        Pass(0.8);
        if (shown) ExpectTextsFit(shown->Object());
        Take(screen);
        if (shown) UIManager::Instance->Hide(*shown);
        Pass(0.6);
    }

    ManualClocks clocks;
    TemporaryPlayerFolder folder;
    std::string name;
    std::unique_ptr<Game> game;
    Ref<UIIngame> page;
};

/// What is read or touched, and how low it reaches: a part of the screen's height.
void ExpectRoomForTheBall(const SceneObject& object, float height) {
    if (!object.IsActive()) return;
    const Text* text = object.Get<Text>();
    if ((text && !text->GetText().empty()) || object.Get<Button>()) {
        const RectPlace& place = RectPlace::Of(const_cast<SceneObject&>(object));
        const float bottom = place.ToScreen({0, place.Area().YMin()}).y / height;
        EXPECT_GT(bottom, 1.0f / 3) << object.name;
    }
    for (const SceneObject* child : object.Children())
        if (child->name != "BallPowerMeter") ExpectRoomForTheBall(*child, height);
}

TEST(MatchLooks, LeaveRoomForTheBall) {
    struct Case {
        int width, height;
        const char *course, *language;
        Vector2 beforeWater, water, beforeSand, sand, beforeCup, cup;  // or ice
    };
    for (const auto& [width, height, course, language, beforeWater, water, beforeSand, sand, beforeCup, cup] :
         {Case{640, 960, "snow_frozen_lake", "ru", {0, 7}, {0, 15}, {1.5f, 27}, {1.2f, 33}, {4.3f, 35.5f}, {4.6f, 38}},
          Case{720, 1280, "forest_brook", "en", {0, 9}, {-3, 16}, {2, 25}, {4.2f, 31.6f}, {8.6f, 32.5f}, {9.5f, 35}},
          Case{1080, 2340, "desert_oasis", "de", {0, 11}, {0.4f, 19}, {7.4f, 20}, {6.8f, 26}, {0, 33}, {0, 35.5f}}}) {
        SCOPED_TRACE(course);
        Looks looks(width, height, course, language);
        Match& match = *Match::Instance();
        looks.page->StartCountdown(2500);
        looks.Pass(1);
        looks.Take("ready");
        looks.Pass(3.5);
        looks.TakeAim();
        looks.TakeLoss();
        looks.TakeShot("flight", {0, 0}, {0, 10}, 0.9f, 0.35);
        looks.TakeShot("water", beforeWater, water, 0.7f, 0.45);
        looks.TakeShot("sand", beforeSand, sand, 0.4f, 0.7);
        looks.TakeShot("cup", beforeCup, cup, 0.15f, 1.4);
        for (const char* popup : {"UIPausePopup", "UIOptionsInGamePopup", "UIQuitPopupInGame"}) looks.TakeScreen(popup);
        match.MovePlayersToStartPositionInCurrentHole();
        looks.Pass(3);
        looks.page->IngameRank->Open(true);
        match.GetPlayers()[2]->SetTotalScore(3);
        match.PlayerScored.Raise();
        looks.Pass(0.12);
        looks.Take("ranking_glides");
        match.SuddenDeath.Initialize(14);
        match.SuddenDeath.Start();
        looks.page->ConnectionObject->SetActive(true);
        looks.Pass(6);
        ExpectRoomForTheBall(looks.page->Object(), static_cast<float>(height));
        looks.Take("sudden_death");

        match.ShootoutData = ShootoutInfo{.stakes = {2, 3}, .rankInfo = {{.PlayerId = 2, .flagDistance = 1.5}, {.PlayerId = 3}}};
        match.COUNTDOWN_SHOOTOUT_DURATION_MS = 3000;
        looks.page->StartShootoutCountdown();
        looks.Pass(2.4);
        looks.Take("shootout");
        looks.Pass(2);
        looks.page->IngameRank->InitializeLeaderboardShootout();
        looks.page->IngameRank->Open(true);
        match.ThePlayer->SetShotsCount(3);
        UIManager::Instance->Show<UIFlyerScoreClassic>();
        looks.Pass(0.6);
        looks.Take("scored");
    }
}

// Before and after it

MatchResultsData Results(int place, GameplayTypes mode, bool withShootout) {
    using enum GolfPlayer::ShootoutStatus;
    MatchResultsData results;
    results.GamePlayType = mode;
    results.TierCfg = ConfigurationHandlers::Current().TiersConfigs->GetTierConfig(1);
    results.PlayerRank = place;
    results.WonGame = place <= 3;
    results.Winnings = place <= 3 ? 125'000 : 0;
    results.XpEarned = 120;
    results.BoxEarned = place <= 3 ? 3101 : -2;
    for (int i = 0; i < 6; i++) {
        const bool isPlayer = i + 1 == place, isTied = withShootout && i < 3;
        PlayerInRankData row;
        row.PlayerID = isPlayer ? Match::Instance()->ThePlayer->ID() : static_cast<std::uint32_t>(i + 10);
        row.PlayerNickName = names[static_cast<size_t>(i % 5)];
        row.PlayerLongUserId = "Guest_" + std::to_string(i);
        row.rank = i + 1;
        row.score = isTied ? 8 : 10 + i / 2 * 3;
        row.time = 141'200 + i * 3'450;
        if (isTied)
            row.shootoutStatus = shootout_done, row.shootoutPosition = i + 1, row.shootoutFlagDist = 1.5f * static_cast<float>(i + 1);
        results.Ranks.push_back(row);
    }
    return results;
}

TEST(MatchLooks, CanBeReadBeforeAndAfterIt) {
    Journey journey;
    journey.StartGame();
    UIManager* screens = nullptr;
    ASSERT_TRUE(
        journey.Until([&] { return journey.IsSignedIn() && (screens = UIManager::Instance.Get()) && screens->FindShown("UIMain"); }));
    Match& match = *Match::Instance();
    match.CurrentSelectedTierId = 1;
    match.ThePlayer->InitializeThePlayer(1, names[2]);

    std::string phone;
    const auto look = [&](const std::string& what, UIObject& screen) {
        SCOPED_TRACE(what + phone);
        ExpectTextsFit(screen.Object(), {names.begin(), names.end()});
        if (!std::getenv("LOOK")) return;
        journey.TakePicture("looks_" + what + phone);
    };
    const auto seeQueue = [&](GameplayTypes mode, const std::string& what) {
        GameStatus::Instance()->SelectedGameplayType = mode;
        screens->Show("UITiersPage");
        journey.Pass(1);
        UIMatchmaking& popup = *screens->Show<UIMatchmaking>();
        journey.Pass(1);
        look(what + "_searching", popup);
        std::vector<golf::golf_player> players;
        for (std::uint32_t id = 0; id < 5; id++) {
            golf::golf_player player;
            player.id = id + 2;
            player.user_id = "Guest_" + std::to_string(id);
            player.display_name = names[id];
            players.push_back(player);
        }
        popup.OnPlayersReceived(players);
        journey.Pass(1);
        look(what + "_found", popup);
        popup.GiveEntryBack();
        screens->Hide(popup);
        journey.Pass(1);
    };
    const auto seeResult = [&](const MatchResultsData& results, const std::string& what) {
        match.LastMatchResults = results;
        UIRewardPage& page = *screens->Show<UIRewardPage>();
        for (const auto& [moment, seconds] : {std::pair("_rows", 2.3), {"_prizes", 1.7}, {"_box", 2.2}, {"_end", 4.0}}) {
            journey.Pass(seconds);
            look(what + moment, page);
        }
        screens->Show("UIMain");
        journey.Pass(1);
    };

    for (const Phone& each : phones) {
        each.Use();
        phone = each.Name();
        journey.Pass(0.2);
        seeQueue(GameplayTypes::standard, "queue");
        seeQueue(GameplayTypes::rush, "queue_rush");
        seeResult(Results(1, GameplayTypes::standard, false), "won");
        seeResult(Results(5, GameplayTypes::rush, false), "lost_rush");
        match.ShootoutHoleId = 1005;
        seeResult(Results(2, GameplayTypes::standard, true), "shootout_won");
        match.ShootoutHoleId = 0;
    }
    Screen::SetSize(720, 1280);
}

}  // namespace
