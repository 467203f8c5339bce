// What a player gets holds nothing that is meant for developers.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

#include "engine/device/Input.h"
#include "engine/objects/Layout.h"
#include "engine/objects/TypeInfo.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "game/Game.h"
#include "ui/screens/UIManager.h"

TEST(PlayersGame, HasNoPagesForDevelopers) {
    const TemporaryPlayerFolder folder;
    Game game({.show = Game::Show::Nothing, .assets = ASSETS, .playerFolder = folder.Path(), .course = "forest_practice"});
    const std::vector<std::string> layouts = Layout::Names(), forDevelopers = Files::List(ASSETS "/../debug");
    ASSERT_FALSE(forDevelopers.empty());
    for (const std::string& file : forDevelopers) {
        const std::string name = std::filesystem::path(file).stem();
        EXPECT_FALSE(std::ranges::binary_search(layouts, name)) << name;
        EXPECT_FALSE(Types::Find(name)) << name;
    }
    for (int frame = 0; frame < 60; frame++) game.RunFrameNow();
    Input::Press(Key::F1);
    for (int frame = 0; frame < 10; frame++) game.RunFrameNow();
    EXPECT_FALSE(UIManager::Instance->Popups().CurrentPopup());
}
