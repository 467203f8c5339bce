// A device on which the game can't keep anything.
#include <gtest/gtest.h>

#include <filesystem>

#include "engine/canvas/Button.h"
#include "engine/canvas/RectPlace.h"
#include "engine/device/Input.h"
#include "engine/picture/Picture.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "game/Game.h"

namespace {

constexpr const char* nowhere = "/dev/null/player";

void RunFrames(Game& game, int count) {
    for (int i = 0; i < count; i++) game.RunFrameNow();
}

}  // namespace

TEST(FullDevice, IsToldToThePlayerWhoCanOnlyLeave) {
    TemporaryPlayerFolder folder;  // brings the usual one back
    Game game({.show = Game::Show::Offscreen, .assets = ASSETS, .playerFolder = nowhere});
    if (!Picture::IsDrawing()) GTEST_SKIP() << "no renderer here";
    RunFrames(game, 40);
    std::filesystem::create_directories(PICTURES);
    EXPECT_TRUE(Picture::Capture(PICTURES "/full_device.png"));

    const std::vector<Button*> answers = game.TheWorld().FindAll<Button>();
    ASSERT_EQ(answers.size(), 1u);
    const RectPlace& place = RectPlace::Of(answers.front()->Object());
    Input::Tap(place.ToScreen(place.Area().Center()));
    RunFrames(game, 3);
    EXPECT_TRUE(game.TheWorld().IsQuitting());
}

TEST(FullDevice, StopsAGameThatNobodySees) {
    TemporaryPlayerFolder folder;
    EXPECT_THROW(Game({.show = Game::Show::Nothing, .assets = ASSETS, .playerFolder = nowhere}), std::runtime_error);
}
