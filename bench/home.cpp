#include <functional>

#include "Ratio.h"
#include "config/player/PlayerData.h"
#include "config/texts/LocalizationManager.h"
#include "engine/canvas/CanvasAssets.h"
#include "engine/device/Screen.h"
#include "engine/objects/Asset.h"
#include "engine/objects/Layout.h"
#include "engine/storage/Files.h"
#include "flow/home/UIMain.h"
#include "ui/screens/UIManager.h"

namespace {

constexpr double frame = 1.0 / 60;

double Seconds(const std::function<void()>& work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

/// The longest time that the main thread is busy at a stretch until the page has come in, without drawing.
double LongestStretch(World& world) {
    double longest = Seconds([&] {
        UIManager::Instance->Show<UIMain>();
        world.RunFrame(frame);
    });
    for (int i = 0; i < 60; i++) longest = std::max(longest, Seconds([&] { world.RunFrame(frame); }));
    return longest;
}

}  // namespace

int main() {
    Files::SetGameFolder(ASSETS);
    Screen::SetSize(720, 1280);
    CanvasAssets::Load();
    Assets::LoadFolder(ASSETS "/clips");

    double first = 1, again = 1;  // the best of several worlds, so that whatever else the machine does counts little
    for (int round = 0; round < 7; round++) {
        World world;
        for (const char* part : {"templates", "objects", "screens"}) Layout::AddFolder(std::string(ASSETS "/") + part);
        SceneObject::Create("Texts").Add<LocalizationManager>();
        SceneObject::Create("Player").Add<PlayerData>();
        Layout::Create("screens");
        world.RunFrame(frame);
        first = std::min(first, LongestStretch(world));
        UIManager::Instance->HideAll<UIPage>();
        for (int i = 0; i < 30; i++) world.RunFrame(frame);
        again = std::min(again, LongestStretch(world));
        Layout::ForgetAll();  // the next round reads its files anew
    }
    std::printf("Home page: first %.2f ms, again %.2f ms\n", first * 1000, again * 1000);
    Ratios ratios;
    ratios.AtMost("Opening the home page for the first time, in frames", first / frame, 1);
    ratios.AtMost("Opening the home page again, in frames", again / frame, 1);
    return ratios.Result();
}
