#include <algorithm>
#include <chrono>
#include <filesystem>

#include "Ratio.h"
#include "engine/time/Clocks.h"
#include "flow/start/DrivingRange.h"
#include "game/Game.h"
#include "gameplay/match/Match.h"
#include "matchview/page/UIIngame.h"
#include "net/GameStatus.h"
#include "protocol/Match.h"
#include "ui/screens/UIManager.h"

// All that is shown over a running match may cost a fifth of a frame. A hole that is named is measured instead of the usual one.
int main(int count, char** words) {
    const std::string folder = std::filesystem::temp_directory_path() / "golf_bench_match_page";
    ManualClocks clocks;
    Game game({.show = Game::Show::Offscreen,
               .width = 720,
               .height = 1280,
               .assets = ASSETS,
               .playerFolder = folder,
               .course = count > 1 ? words[1] : "forest_brook"});
    const auto frame = [&] {
        clocks.Advance(1.0 / 60);
        game.RunFrameNow();
    };
    for (int i = 0; i < 60; i++) frame();
    Match& match = *Match::Instance();
    for (std::uint32_t id = 2; id <= 6; id++) {
        golf::golf_player player;
        player.id = id;
        player.display_name = "Player " + std::to_string(id);
        player.start_position = static_cast<int>(id);
        match.AddPlayer(player);
    }
    GameStatus::Instance()->ChangeState(GameStateTypes::PlayingStandard);
    UIIngame& page = *UIManager::Instance->Show<UIIngame>();
    page.StartCountdown(100);
    match.SuddenDeath.Initialize(1e6f);
    for (int i = 0; i < 240; i++) frame();
    match.SuddenDeath.Start();
    page.IngameRank->Open(true);

    // In turns, and the quickest of many: the machine may have other work.
    Ratios ratios;
    double with = 1, without = 1;
    for (int turn = 0; turn < 160; turn++) {
        const bool isShown = turn % 2 == 0;
        page.Object().SetActive(isShown);
        for (int i = 0; i < 3; i++) frame();  // comes to rest
        using Clock = std::chrono::steady_clock;
        const Clock::time_point start = Clock::now();
        frame();
        double& least = isShown ? with : without;
        least = std::min(least, std::chrono::duration<double>(Clock::now() - start).count());
    }
    std::printf("A frame of a match: %.2f ms, without what stands over it %.2f ms\n", with * 1000, without * 1000);
    ratios.AtMost("What stands over a match, as a part of its frame", (with - without) / with, 0.2);
    std::filesystem::remove_all(folder);
    return ratios.Result();
}
