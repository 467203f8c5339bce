#include "engine/canvas/Canvas.h"

#include <cstdio>
#include <string>

#include "Ratio.h"
#include "engine/canvas/CanvasAssets.h"
#include "engine/canvas/CanvasPainter.h"
#include "engine/canvas/RectPlace.h"
#include "engine/canvas/Text.h"
#include "engine/device/Screen.h"
#include "engine/objects/Layout.h"
#include "engine/objects/World.h"
#include "engine/storage/Files.h"

/// A full menu screen of 500 widgets: cards with a picture, a name, a number and a button.
int main() {
    Ratios ratios;
    Files::SetGameFolder(ASSETS);
    Screen::SetSize(720, 1280);
    CanvasAssets::Load();
    CanvasPainter::alwaysPaints = true;
    World world;

    std::string cards;
    for (int i = 0; i < 84; i++)  // 6 widgets each
        cards +=
            R"(<image sprite="card_blue" size="96 110"><image at="0 20" size="50 50" sprite="icon_trophy"/><text at="0 -14" fontSize="16" colour="ink" text="Player )" +
            std::to_string(i) +
            R"("/><image anchor="Bottom" at="0 6" size="84 30" sprite="button_small_green"><Button/><text font="title" fontSize="16" text=")" +
            std::to_string(i * 37) +
            R"("><Outline colour="green-deep" width="1.5"/></text><image anchor="Right" at="-8 0" size="16 16" sprite="icon_coin"/></image></image>)";
    Ref<SceneObject> layout =
        Layout::Parse(R"(<canvas><grid name="grid" anchor="Fill" cell="76 90" gaps="2 2">)" + cards + "</grid></canvas>", "bench");

    double first = 1e9, unchanged = 0, oneText = 0;
    int drawCalls = 0;
    for (int i = 0; i < 5; i++) {
        SceneObject& screen = SceneObject::Clone(*layout);
        auto start = std::chrono::steady_clock::now();
        world.RunFrame(1.0f / 60);
        first = std::min(first, std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count());
        unchanged = ratios.Time([&] { world.RunFrame(1.0f / 60); });
        Text& text = *screen.FindDeep("text")->Get<Text>();
        int count = 0;
        oneText = ratios.Time([&] {
            text.SetText(std::to_string(count++ % 100));
            world.RunFrame(1.0f / 60);
        });
        drawCalls = screen.Get<Canvas>()->DrawCalls();
        screen.DestroyNow();
    }
    std::printf("first frame %.2f ms, one without a change %.3f ms, one with a new text %.3f ms\n", first * 1000, unchanged * 1000,
                oneText * 1000);
    ratios.AtMost("Draw calls of a menu screen of 500 widgets", drawCalls, 40);
    ratios.AtMost("A frame in which nothing changed, compared with the first one of the screen", unchanged / first, 0.05);
    return ratios.Result();
}
