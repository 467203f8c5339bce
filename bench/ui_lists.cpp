/*
 * Measures what a frame of scrolling costs in a list that reuses its rows, and whether that
 * depends on the length of the list. Measure builds a world with one list from the layout text,
 * then moves on by a row and runs a frame in each sample. The list counts the rows it makes and
 * fills, and those counters are set against the layouts settled meanwhile. The game folder, the
 * screen size and the canvas assets have to be set before the first measurement.
 */
#include <cstdio>
#include <string>

#include "Ratio.h"
#include "engine/canvas/CanvasAssets.h"
#include "engine/canvas/LayoutPass.h"
#include "engine/canvas/Text.h"
#include "engine/device/Screen.h"
#include "engine/objects/Layout.h"
#include "engine/objects/World.h"
#include "engine/storage/Files.h"
#include "ui/scrolling/ListAdapter.h"

/// Rows as friends and leaderboards have them: a rank, a picture, a name, a number.
class PlayersList final : public ListAdapter<int> {
public:
    // The comma counts the new row and then returns its holder.
    std::unique_ptr<RowHolder> CreateViewsHolder(int index) override { return made++, NewHolder<RowHolder>(index); }
    void UpdateViewsHolder(RowHolder& row) override {
        filled++;
        // A reused row still shows its former item, so all three texts are set each time. The
        // names must match those in the layout below.
        for (const char* name : {"tfRank", "tfName", "tfCoins"})
            row.root->FindDeep(name)->Get<Text>()->SetText(std::to_string(Data[row.itemIndex]));
    }
    int made = 0, filled = 0;
};
REGISTER(PlayersList, RecyclingList) {}

namespace {

// A row is 64 high with a spacing of 8, so rows repeat every 72 and about 14 fit into the list's
// height of 1000.
constexpr const char* layout = R"(<canvas>
    <list name="list" type="PlayersList" size="600 1000" spacing="8"> <image sprite="panel_inset" size="0 64">
      <text name="tfRank" anchor="Left" size="60 40"/> <image anchor="Left" at="70 0" size="48 48" sprite="avatar_1"/>
      <text name="tfName" anchor="Left" at="130 0" size="200 40"/>
      <row anchor="Right" spacing="6" align="Right"><text name="tfCoins"/><image size="34 34" sprite="icon_coin"/></row> </image> </list></canvas>)";

struct Scrolling {
    double frame = 0;  // seconds, while one more row comes into sight in each
    double layoutsPerRow = 0;
    int rows = 0;
};

Scrolling Measure(const Ratios& ratios, int items) {
    World world;
    Ref<SceneObject> source = Layout::Parse(layout, "bench");
    SceneObject& canvas = SceneObject::Clone(*source);
    auto& list = *canvas.Find("list")->Get<PlayersList>();
    std::vector<int> numbers(static_cast<size_t>(items));
    for (int i = 0; i < items; i++) numbers[static_cast<size_t>(i)] = i;
    list.Data.ResetItems(numbers);
    world.RunFrame(1.0f / 60);

    Scrolling result;
    // Read after the first frame, so that filling the list initially doesn't count as scrolling.
    const uint64_t settled = LayoutPass::SettledCount();
    const int filled = list.filled;
    result.frame = ratios.Time([&] {
        // 72 is one row with its spacing. Near the end the list jumps back to the start, so any
        // number of samples can be taken; with 200 rows that happens after roughly 185 steps.
        const double next = list.Offset() + 72;
        list.SetOffset(next < list.ContentSize() - 1000 ? next : 0);
        world.RunFrame(1.0f / 60);
    });
    // Divided by filled rows and not by frames, because a jump to the start fills many rows at
    // once.
    result.layoutsPerRow = static_cast<double>(LayoutPass::SettledCount() - settled) / (list.filled - filled);
    result.rows = list.made;
    source->DestroyNow();
    return result;
}

}  // namespace

int main() {
    Ratios ratios;
    Files::SetGameFolder(ASSETS);
    Screen::SetSize(720, 1280);
    CanvasAssets::Load();

    const Scrolling few = Measure(ratios, 200), many = Measure(ratios, 10'000);
    std::printf("a frame with one new row: %.3f ms of 10,000, %.3f ms of 200\n", many.frame * 1000, few.frame * 1000);
    ratios.AtMost("Row objects of a list of 10,000", many.rows, 20);
    ratios.AtMost("Layouts for each row that comes into sight", many.layoutsPerRow, 4);
    ratios.AtMost("Scrolling through 10,000 rows, compared with 200", many.frame / few.frame, 1.5);
    // Times 60 turns seconds into a share of a frame; the limit of 0.1 is about 1.7 ms.
    ratios.AtMost("A frame of scrolling, in frames of 1/60 s", many.frame * 60, 0.1);
    return ratios.Result();
}
