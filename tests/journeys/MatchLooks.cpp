// A match's page over real courses: pictures for those who look after it, and room for the ball below it.
#include <gtest/gtest.h>

#include <cstdlib>

#include "config/texts/LocalizationManager.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Text.h"
#include "engine/device/Screen.h"
#include "engine/objects/Fault.h"
#include "engine/picture/Picture.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "engine/time/Clocks.h"
#include "flow/start/DrivingRange.h"
#include "game/Game.h"
#include "gameplay/match/Match.h"
#include "matchview/page/Flyers.h"
#include "matchview/page/UIIngame.h"
#include "net/GameStatus.h"
#include "protocol/Match.h"
#include "ui/screens/UIManager.h"

namespace {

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
        Match& match = *Match::Instance();
        const char* names[] = {"Anna", "<size=400>BIG</size>", "Maximilian von und zu Hohenstein", "Дмитрий Александрович", "Joe"};
        for (std::uint32_t id = 2; id <= 6; id++) {
            golf::golf_player player;
            player.id = id;
            player.display_name = names[id - 2];
            player.start_position = static_cast<int>(id);
            match.AddPlayer(player);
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
    /// Only for those who look: LOOK=1 journeys --gtest_filter=MatchLooks*
    void Take(const std::string& what) {
        if (!std::getenv("LOOK") || !Picture::DrawOffscreen(Screen::Width(), Screen::Height())) return;
        Pass(0.1);
        Picture::Capture(PICTURES "/looks_" + name + what + ".png");
        Picture::DrawNothing();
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
    };
    for (const auto& [width, height, course, language] :
         {Case{640, 960, "snow_frozen_lake", "ru"}, Case{720, 1280, "forest_brook", "en"}, Case{1080, 2340, "desert_oasis", "de"}}) {
        SCOPED_TRACE(course);
        Looks looks(width, height, course, language);
        Match& match = *Match::Instance();
        looks.page->StartCountdown(2500);
        looks.Pass(1);
        looks.Take("ready");
        looks.Pass(3.5);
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

}  // namespace
