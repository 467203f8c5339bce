#include "engine/canvas/CanvasWorld.h"
#include "engine/canvas/LayoutPass.h"
#include "engine/canvas/Text.h"
#include "ui/scrolling/ListAdapter.h"
#include "ui/scrolling/ScrollerContent.h"
#include "ui/scrolling/UISectionScroller.h"

namespace {

std::vector<int> Numbers(int count) {
    std::vector<int> numbers(static_cast<size_t>(count));
    for (int i = 0; i < count; i++) numbers[static_cast<size_t>(i)] = i;
    return numbers;
}

}  // namespace

// Recycling lists

class NumbersList final : public ListAdapter<int> {
public:
    std::unique_ptr<RowHolder> CreateViewsHolder(int index) override { return made++, NewHolder<RowHolder>(index); }
    void UpdateViewsHolder(RowHolder& row) override {
        filled++;
        row.root->FindDeep("tfNumber")->Get<Text>()->SetText(std::to_string(Data[row.itemIndex]));
    }
    void ISetLastScrollIndex(int index) override { settledOn = index; }
    int made = 0, filled = 0, settledOn = -1;
};
REGISTER(NumbersList, RecyclingList) {}

TEST(Scrolling, AListOfAnyLengthHasAFewRowsAndSettlesOnOne) {
    CanvasWorld world;
    SceneObject& canvas = world.Show(R"(
        <list name="list" type="NumbersList" size="600 1000" spacing="6"> <RecyclingListSnap/>
          <row name="line" size="0 54" spacing="8"> <image size="40 40"/> <text name="tfNumber" fontSize="24"/> </row> </list>)");
    auto& list = *canvas.Find("list")->Get<NumbersList>();
    list.Data.ResetItems(Numbers(10'000));
    world.RunFrame();

    const uint64_t settledBefore = LayoutPass::SettledCount();
    const int filledBefore = list.filled;
    for (int throws = 0; throws < 12; throws++) {
        world.Drag(list.Object(), {0, 400}, 3);
        world.Lift();
        world.RunFor(0.3);
    }
    const int filled = list.filled - filledBefore;
    EXPECT_GT(filled, 100);
    EXPECT_LE(list.made, 20);
    EXPECT_LE(LayoutPass::SettledCount() - settledBefore, 4u * static_cast<unsigned>(filled))
        << "only rows that got another text are laid out";

    world.RunFor(3);
    EXPECT_NEAR(std::remainder(list.Offset(), 60), 0, 0.01) << "a row stands at the start of the window";
    EXPECT_EQ(list.settledOn, list.VisibleHolder(0)->itemIndex);

    const uint64_t atRest = LayoutPass::SettledCount();
    world.RunFor(0.5);
    EXPECT_EQ(LayoutPass::SettledCount(), atRest);
}

// Pages

TEST(Scrolling, PagesSettleOnOneAndAFlickGoesToTheNext) {
    CanvasWorld world;
    SceneObject& canvas = world.Show(R"(
        <pages name="pages" anchor="Top" at="0 -100" size="600 400" itemSize="500" itemsSpace="20" itemsScaleOut="0.8">
          <image name="a" size="500 300"/> <image name="b" size="500 300"/> <image name="c" size="500 300"/> <image name="d" size="500 300"/> </pages>)");
    auto& pages = *canvas.Find("pages")->Get<ScrollerController>();
    auto inTheMiddle = [&](const char* name) {
        const SceneObject& page = *canvas.FindDeep(name);
        const float away = world.MiddleOf(page).x - world.MiddleOf(pages.Object()).x;
        return page.IsActive() && std::abs(away) < 2 && std::abs(page.LocalScale().x - 1) < 0.01f;
    };
    EXPECT_TRUE(inTheMiddle("a"));
    EXPECT_FALSE(canvas.FindDeep("d")->IsActive()) << "out of view";

    struct Case {
        const char* what;
        float by;
        int frames;
        bool rests;  // before the finger is lifted
        int page;
    };
    for (auto [what, by, frames, rests, page] : {Case{"a flick", -120, 5, false, 1}, Case{"a short way, held", -120, 30, true, 1},
                                                 Case{"more than half, held", -320, 30, true, 2}, Case{"a flick back", 120, 5, false, 1}}) {
        SCOPED_TRACE(what);
        world.Drag(pages.Object(), {by, 0}, frames);
        if (rests) world.RunFor(1);
        world.Lift();
        world.RunFor(2);
        EXPECT_EQ(pages.GetActualItemIdx(), page);
        EXPECT_TRUE(inTheMiddle(std::string(1, static_cast<char>('a' + page)).c_str()));
        EXPECT_FALSE(pages.IsMoving());
    }

    pages.SetupMinMaxDragIdx(0, 1.5f);
    world.Drag(pages.Object(), {-500, 0}, 5);
    world.Lift();
    world.RunFor(2);
    EXPECT_EQ(pages.GetActualItemIdx(), 1) << "the player may not go further";
    pages.GoToPrevious();
    world.RunFor(2);
    EXPECT_TRUE(inTheMiddle("a"));

    pages.SetupMinMaxDragIdx(0.5f, 3);
    world.Drag(pages.Object(), {300, 0}, 5);
    world.Lift();
    world.RunFor(2);
    EXPECT_EQ(pages.GetActualItemIdx(), 1);
    EXPECT_FALSE(pages.IsMoving()) << "it doesn't strive for a page that it can't reach";
}

class NumbersContent final : public ScrollerContent<int> {};
REGISTER(NumbersContent, ScrollerContentBase) {}

TEST(Scrolling, AScrollersContentIsFilledWithFewObjects) {
    CanvasWorld world;
    SceneObject& canvas = world.Show(R"(
        <pages name="scroller" type="NumbersContent" size="600 500" horizontal="false" itemSize="80" itemsSpace="20"> <text name="line" size="500 80"/> </pages>)");
    auto& scroller = *canvas.Find("scroller")->Get<ScrollerController>();
    auto& content = *canvas.Find("scroller")->Get<NumbersContent>();
    *content.OnSetupItem = [&](SceneObject& item, int index) {
        item.Get<Text>()->SetText(std::to_string(content.Entries()[static_cast<size_t>(index)]));
    };

    /// The texts in the window, from the top.
    auto shown = [&] {
        std::map<float, std::string, std::greater<>> lines;
        for (const Ref<SceneObject>& item : scroller.ItemsPool()) {
            const float y = world.MiddleOf(*item).y - world.MiddleOf(scroller.Object()).y;
            if (item->IsActive() && std::abs(y) < 250 * 720 / 640.0f) lines[y] = item->Get<Text>()->GetText();
        }
        std::string all;
        for (const auto& [y, text] : lines) all += text + " ";
        return all;
    };

    content.FillScroller(Numbers(1000), 500);
    EXPECT_TRUE(content.FillingScroller());
    world.RunFor(0.2);
    EXPECT_EQ(shown(), "500 501 502 503 504 ");
    EXPECT_EQ(scroller.ItemsPoolSize(), 5 + 2 * 4);

    world.Drag(scroller.Object(), {0, 310}, 30);
    world.RunFor(1);
    world.Lift();
    world.RunFor(2);
    EXPECT_EQ(shown(), "503 504 505 506 507 ");
    EXPECT_EQ(scroller.ItemsPoolSize(), 13);

    content.FillScroller(Numbers(2));
    world.RunFor(0.2);
    EXPECT_EQ(shown(), "0 1 ");
    content.FillScroller({});
    world.RunFor(0.2);
    EXPECT_EQ(shown(), "");
}

// Sections

/// Grows by a line of 100 units with each phase.
class GrowingSection final : public UIScrollableArea {
public:
    bool ShouldExist() override { return exists; }
    void OnCreate(const std::any& data, UISectionScroller&) override { lines = std::any_cast<int>(data); }
    bool OnInstantiate(int phase) override {
        RectPlace::Of(Object()).SetHeight(100 * static_cast<float>(phase + 1));
        return phase + 1 >= lines;
    }
    bool OnShow(int, bool) override { return isSeen = true; }
    void OnHide() override { isSeen = false; }

    bool exists = true, isSeen = false;
    int lines = 1;
};
REGISTER(GrowingSection, UIScrollableArea) {
    FIELDS(exists);
}

namespace {

struct Sections : CanvasWorld {
    explicit Sections(const std::string& startAt = {}) {
        canvas = &Show(R"(
            <sections name="scroller" size="600 600"> <image name="section" type="GrowingSection" height="40" active="false"/>
              <image name="none" type="GrowingSection" exists="false" active="false"/> </sections>)");
        scroller = canvas->Find("scroller")->Get<UISectionScroller>();
        Ref<UIScrollableArea> section = canvas->FindDeep("section")->Get<UIScrollableArea>();
        for (const char* name : {"a", "b", "c", "d", "e", "f", "g", "h"}) all.push_back({name, section, 3, 20});
        all.insert(all.begin() + 1, {"missing", canvas->FindDeep("none")->Get<UIScrollableArea>(), 3, 20});
        scroller->Configure(all, startAt);
    }
    GrowingSection& Get(const char* name) { return *dynamic_cast<GrowingSection*>(scroller->GetArea(name)); }
    /// Units from the top of the window.
    float TopOf(const char* name) {
        const RectPlace& place = *RectPlace::Find(Get(name).Object());
        const RectPlace& window = *RectPlace::Find(scroller->Object());
        return (window.WorldCorners()[1].y - place.WorldCorners()[1].y) / canvas->LocalScale().y;
    }
    /// As when an offer comes or ends.
    void Renew(bool hasMissing) {
        dynamic_cast<GrowingSection&>(*all[1].Template).exists = hasMissing;
        if (scroller->GetArea("missing")) Get("missing").exists = hasMissing;
        scroller->Renew(all);
    }
    Ref<SceneObject> canvas;
    Ref<UISectionScroller> scroller;
    std::vector<ScrollableAreaConfiguration> all;
};

}  // namespace

TEST(Scrolling, SectionsAreBuiltAroundTheOneToStartAt) {
    Sections world("f");
    world.RunFrame();
    EXPECT_EQ(world.scroller->IndexOf("missing"), -1);
    EXPECT_TRUE(world.Get("f").isSeen);
    EXPECT_FALSE(world.Get("a").isSeen);
    const float top = world.TopOf("f");
    EXPECT_GT(top, 0);

    // The sections above grow meanwhile, from 40 units to 300.
    for (int i = 0; i < 40; i++) {
        world.RunFrame();
        ASSERT_NEAR(world.TopOf("f"), top, 0.5f) << "frame " << i;
    }
    EXPECT_EQ(world.scroller->GetState(), UISectionScroller::GenerationState::Idle);
    EXPECT_FALSE(world.Get("a").Object().IsActive()) << "far out of sight";
    EXPECT_NEAR(world.scroller->MyScrollerContent->Height(), 8 * 320, 0.5f) << "its room is kept";
}

TEST(Scrolling, SectionsThatComeAndGoDisturbNobody) {
    constexpr float anchored = 300 - 300 * 0.58f;
    Sections world("d");
    world.Renew(true);
    world.RunFor(1);
    EXPECT_NEAR(world.TopOf("d"), anchored, 1) << "it still starts there";

    world.scroller->AnimateTo("g", 0.5f, 40);
    world.RunFor(0.2);
    world.Renew(false);
    world.RunFor(1);
    EXPECT_NEAR(world.TopOf("g"), anchored - 40, 1) << "it still gets there";

    world.Drag(world.scroller->Object(), {0, 20});
    world.Renew(true);
    world.RunFor(0.2);
    EXPECT_EQ(world.scroller->IndexOf("missing"), -1) << "what the finger touches stays";
    world.Lift();
    world.RunFor(0.2);
    EXPECT_NE(world.scroller->IndexOf("missing"), -1);
}

TEST(Scrolling, SectionsFollowTheFingerAndCalls) {
    Sections world;
    world.scroller->AnimateTo("d", 0.3f, 25, true);  // remembered until the sections stand
    world.RunFor(1);
    EXPECT_NEAR(world.TopOf("d"), -25, 1);

    world.Drag(world.scroller->Object(), {0, -400});
    world.Lift();
    world.RunFor(3);
    EXPECT_TRUE(world.Get("a").isSeen);
    EXPECT_FALSE(world.Get("h").Object().IsActive());

    world.scroller->AnimateTo("h", 1, 0, true);
    world.RunFor(0.3);
    world.Drag(world.scroller->Object(), {0, -60});
    const float held = world.scroller->ScrollPosition();
    world.RunFor(0.5);
    EXPECT_NEAR(world.scroller->ScrollPosition(), held, 1) << "the finger ends the ride";
    world.Lift();
    world.RunFor(2);

    world.scroller->SetCanScroll(false);
    const float fixed = world.scroller->ScrollPosition();
    world.Drag(world.scroller->Object(), {0, 200});
    world.Lift();
    world.RunFor(0.5);
    EXPECT_NEAR(world.scroller->ScrollPosition(), fixed, 0.5f);

    world.scroller->AnimateTo("a", 0);
    world.RunFor(0.1);
    world.scroller->SetAsFirstSibling("h");
    world.RunFor(0.1);
    EXPECT_NEAR(world.TopOf("h"), 0, 0.5f);
    EXPECT_NEAR(world.TopOf("a"), 320, 0.5f);
    EXPECT_TRUE(world.Get("h").isSeen);

    world.scroller->DeleteAll();
    EXPECT_EQ(world.scroller->MyScrollerContent->Height(), 0);
}
