#include <filesystem>

#include "CanvasWorld.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/RecyclingList.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Slider.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/TextField.h"
#include "engine/canvas/Toggle.h"
#include "engine/data/Numbers.h"
#include "engine/objects/TypeInfo.h"

namespace {

struct Player {
    std::string name;
    int coins;
};

struct PlayerRow : RowHolder {
    Text *rank, *name, *coins;
    ImageView* avatar;
    void CollectViews() override {
        rank = root->FindDeep("tfRank")->Get<Text>();
        name = root->FindDeep("tfName")->Get<Text>();
        coins = root->FindDeep("tfCoins")->Get<Text>();
        avatar = root->FindDeep("avatar")->Get<ImageView>();
    }
};

}  // namespace

class GalleryList : public RecyclingListOf<Player> {
public:
    std::unique_ptr<RowHolder> CreateViewsHolder(int index) override {
        created++;
        return NewHolder<PlayerRow>(index);
    }
    void UpdateViewsHolder(RowHolder& row) override {
        if (std::exchange(failsOnce, false)) throw std::runtime_error("no such player");
        auto& view = static_cast<PlayerRow&>(row);
        const Player& player = Data[row.itemIndex];
        view.rank->SetText(std::to_string(row.itemIndex + 1));
        view.name->SetText(player.name);
        view.coins->SetText(Numbers::Grouped(player.coins));
        view.avatar->SetSpriteNamed("avatar_" + std::to_string(row.itemIndex % 5 + 1));
    }
    int created = 0;
    bool failsOnce = false;
};
REGISTER(GalleryList, RecyclingList) {}

TEST(Gallery, EveryWidgetAnswersToTouches) {
    CanvasWorld world;
    SceneObject& gallery = *Layout::Create("gallery");
    auto find = [&](const char* name) -> SceneObject& { return *gallery.FindDeep(name); };

    auto& list = *find("list").Get<GalleryList>();
    std::vector<Player> players;
    for (int i = 0; i < 10'000; i++)
        players.push_back({i == 1   ? "<b>not bold</b>"
                           : i == 2 ? "A name that is far too long for its row"
                                    : "Player " + std::to_string(i + 1),
                           250'000 - i * 17});
    list.Data.ResetItems(players);
    world.RunFor(0.1);

    int taps = 0;
    find("btPlay").Get<Button>()->Clicked.Do(&list, [&] { taps++; });
    find("btOff").Get<Button>()->Clicked.Do(&list, [&] { taps += 100; });
    world.Tap(find("btPlay"));
    world.Tap(find("btOff"));
    EXPECT_EQ(taps, 1);

    world.Tap(find("tgMusic"));
    EXPECT_FALSE(find("tgMusic").Get<Toggle>()->IsOn());
    world.Tap(find("tgMusic"));

    find("slVolume").Get<Slider>()->Changed.Do(&list, [&](float value) {
        find("tfVolume").Get<Text>()->SetText(Numbers::Write(value, "0"));
    });
    world.Drag(find("slVolume"), {100, 0});
    world.Lift();
    EXPECT_GT(find("slVolume").Get<Slider>()->Value(), 60);

    auto& field = *find("ifName").Get<TextField>();
    world.Tap(field.Object());
    ASSERT_TRUE(field.HasFocus());
    Input::FeedText("Zoë <i>");
    world.RunFrame();
    world.RunFrame();
    EXPECT_EQ(field.GetText(), "Zoë <i>");

    auto& cards = *find("cards").Get<ScrollView>();
    world.Drag(cards.Object(), {-90, 4});
    world.Lift();
    EXPECT_FALSE(field.HasFocus()) << "a tap elsewhere ends the typing";
    world.RunFor(2);
    EXPECT_GT(cards.NormalizedPosition().x, 0.5f);

    // Pulled over its start the list follows less and less, and springs back; a throw runs on after the finger has gone.
    world.Drag(list.Object(), {0, -150});
    EXPECT_GT(list.VisibleHolder(0)->place->AnchoredPosition().y, -100);
    EXPECT_LT(list.VisibleHolder(0)->place->AnchoredPosition().y, -20);
    world.Lift();
    world.RunFor(1);
    EXPECT_EQ(list.Offset(), 0);
    world.Drag(list.Object(), {0, 100}, 4);
    double lifted = list.Offset();
    world.Lift();
    world.RunFor(2);
    EXPECT_GT(list.Offset(), lifted + 100);
    EXPECT_LE(list.created, 6) << "as many rows as fit into the window";
    list.SetOffset(0);
    world.RunFor(0.2);

    ASSERT_TRUE(Picture::DrawOffscreen(720, 1280));
    world.RunFrame();
    EXPECT_GT(gallery.Get<Canvas>()->DrawCalls(), 0);
    EXPECT_LE(gallery.Get<Canvas>()->DrawCalls(), 20);
    std::string path = (std::filesystem::temp_directory_path() / "gallery.png").string();
    EXPECT_TRUE(Picture::Current().Capture(path));
    Picture::DrawNothing();
}

TEST(Gallery, AListOutlivesARowThatFails) {
    CanvasWorld world;
    auto& list = *Layout::Create("gallery")->FindDeep("list")->Get<GalleryList>();
    list.failsOnce = true;
    EXPECT_THROW(list.Data.ResetItems(std::vector<Player>(100)), std::runtime_error);
    list.Refresh();
    EXPECT_GE(list.VisibleCount(), 3);
}
