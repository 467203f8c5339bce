#include <algorithm>
#include <ctime>
#include <filesystem>

#include "Ratio.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/time/Clocks.h"
#include "flow/FlowSession.h"
#include "game/Game.h"
#include "gameplay/GameplaySession.h"
#include "matchview/camera/CameraManager.h"
#include "net/GameStatus.h"
#include "presentation/stage/Elements3D.h"
#include "ui/screens/UIManager.h"

// The golf bag before the home page's view is there for its looks alone. A phone's graphics chip doesn't notice it; here, where processors
// draw, it may cost an eighth of the frame.
int main() {
    const std::string folder = std::filesystem::temp_directory_path() / "golf_bench_home_stage";
    ManualClocks clocks;
    Game game({.show = Game::Show::Offscreen,
               .width = 720,
               .height = 1280,
               .assets = ASSETS,
               .playerFolder = folder,
               .course = "forest_practice"});
    const auto frame = [&] {
        clocks.Advance(1.0 / 60);
        game.RunFrameNow();
    };
    for (int i = 0; i < 60; i++) frame();
    GameplaySession::LeaveCourse();
    FlowSession::UnloadCourse();
    CameraManager::Instance()->SetGameplayCameraEnabled(false);
    GameStatus::Instance()->ChangeState(GameStateTypes::Menu);
    UIManager::Instance->Show("UIMain");
    for (int i = 0; i < 120; i++) frame();
    SceneObject& bag = Elements3D::Instance()->Menu->GetInChildren<ClipPlayer>(true)->Object();

    // In turns, and the cheapest of many: the machine may have other work. The threads that draw count, too.
    constexpr int frames = 20;  // every second one is drawn: 30 pictures a second are enough for clouds
    double with = 1, without = 1;
    for (int turn = 0; turn < 60; turn++) {
        const bool isShown = turn % 2 == 0;
        bag.SetActive(isShown);
        for (int i = 0; i < 3; i++) frame();  // comes to rest
        const std::clock_t start = std::clock();
        for (int i = 0; i < frames; i++) frame();
        double& least = isShown ? with : without;
        least = std::min(least, static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC / frames);
    }
    std::printf("A frame of the home page: %.2f ms of all processors, without its golf bag %.2f ms\n", with * 1000, without * 1000);
    Ratios ratios;
    ratios.AtMost("The golf bag on the home page, as a part of its frame", (with - without) / with, 0.125);
    std::filesystem::remove_all(folder);
    return ratios.Result();
}
