#include <cstdio>
#include <string>

#include "Ratio.h"
#include "config/texts/LocalizationManager.h"
#include "engine/canvas/CanvasAssets.h"
#include "engine/device/Screen.h"
#include "engine/objects/Asset.h"
#include "engine/objects/Layout.h"
#include "engine/objects/World.h"
#include "engine/storage/Files.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "ui/screens/UIManager.h"

/// As large as the largest pages of the game: 100 cards with a picture, a name and a price to tap.
class LargePage final : public UIPage {};
REGISTER(LargePage, UIPage) {}

namespace {

std::string LargeLayout() {
    std::string text =
        R"(<place type="LargePage" anchor="Fill" show="pageShow" hide="pageHide"><CanvasGroup/><grid anchor="Fill" cell="150 160">)";
    for (int i = 0; i < 100; i++)
        text +=
            R"(<image sprite="card_blue"><image at="0 20" size="50 50" sprite="icon_trophy"/><text at="0 -14" fontSize="16" colour="ink" text="Player )" +
            std::to_string(i) + R"("/><smallButton anchor="Bottom" at="0 6" look="green" icon="icon_coin" text=")" +
            std::to_string(i * 37) + R"("/></image>)";
    return text + "</grid></place>";
}

constexpr double frame = 1.0 / 60;
using Clock = std::chrono::steady_clock;

double Since(Clock::time_point start) {
    return std::chrono::duration<double>(Clock::now() - start).count();
}

/// Seconds that the main thread works on a screen until it can be drawn: these screens fade in, so their first frame draws nothing yet.
double Open(World& world, const std::string& screen) {
    const Clock::time_point start = Clock::now();
    UIManager::Instance->Show(screen);
    world.RunFrame(static_cast<float>(frame));
    return Since(start);
}

void Close(World& world, const std::string& screen) {
    UIManager::Instance->Hide(screen);
    for (int i = 0; i < 30; i++) world.RunFrame(static_cast<float>(frame));
}

struct Opening {
    double first = 0, again = 0;
};

/// As the first screen of a game, which reads its templates too, and later. The best of several games: what else the machine does counts
/// little.
Opening Measure(const std::string& screen, const std::string& ownLayouts) {
    Opening best{1e9, 1e9};
    for (int round = 0; round < 5; round++) {
        World world;
        SceneObject::Create("Texts").Add<LocalizationManager>();
        for (const char* part : {"templates", "objects", "screens"}) Layout::AddFolder(std::string(ASSETS "/") + part);
        Layout::AddFolder(ownLayouts);
        Layout::Create("screens");
        world.RunFrame(static_cast<float>(frame));
        best.first = std::min(best.first, Open(world, screen));
        for (int i = 0; i < 5; i++) {
            Close(world, screen);
            best.again = std::min(best.again, Open(world, screen));
        }
        Layout::ForgetAll();
    }
    return best;
}

}  // namespace

int main() {
    Ratios ratios;
    TemporaryPlayerFolder folder;
    Files::SetGameFolder(ASSETS);
    Screen::SetSize(720, 1280);
    CanvasAssets::Load();
    Assets::LoadFolder(ASSETS "/clips");

    const std::string ownLayouts = folder.Path() + "/layouts";
    Files::Write(ownLayouts + "/LargePage.xml", LargeLayout());

    for (const char* screen : {"UIFeedbackButtonsPopup", "UIExtraPopup", "UIWaitingPopup", "LargePage"}) {
        const Opening opening = Measure(screen, ownLayouts);
        std::printf("%s: first %.2f ms, again %.3f ms\n", screen, opening.first * 1000, opening.again * 1000);
        ratios.AtMost("Opening it again, compared with the first time", opening.again / opening.first, 0.1);
        ratios.AtMost("Opening it for the first time, in frames", opening.first / frame, 1);
    }
    return ratios.Result();
}
