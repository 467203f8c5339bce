/*
 * Builds small canvases from markup, feeds them touches and wheel turns, and compares which object
 * gets which event and where the content ends up. A recording button gathers its steps in one
 * string, so their order is tested along with their presence. Nested scroll views must share out
 * drags by direction, and a recycling list must keep its rows matched to data that changes under
 * them. Fed input is acted on when a frame runs, so a frame has to pass before results are
 * compared.
 */
#include "CanvasWorld.h"
#include "engine/canvas/Button.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Pointer.h"
#include "engine/canvas/RecyclingList.h"
#include "engine/canvas/ScrollView.h"
#include "engine/objects/TypeInfo.h"

/// Writes down every step that it gets; `sticky` ones keep the click for themselves, `last` ones end all touches.
class Recorder final : public Button, public DragHandler {
public:
    bool sticky = false, last = false;
    std::string steps;
    void OnPointerDown(PointerEvent& event) override {
        // The step is noted before Button handles it, since Button may call OnTap from within:
        // that is why "click " stands before "tap ".
        steps += "down ", Button::OnPointerDown(event);
        if (last) Pointer::SetEnabled(false);
    }
    void OnPointerUp(PointerEvent& event) override { steps += "up ", Button::OnPointerUp(event); }
    void OnPointerEnter(PointerEvent& event) override { steps += "enter ", Button::OnPointerEnter(event); }
    void OnPointerExit(PointerEvent& event) override { steps += "exit ", Button::OnPointerExit(event); }
    void OnPointerClick(PointerEvent& event) override {
        steps += "click ";
        if (!sticky) Button::OnPointerClick(event);
    }
    void OnBeginDrag(PointerEvent&) override { steps += "begin "; }
    void OnEndDrag(PointerEvent&) override { steps += "end "; }
    void OnTap() { steps += "tap "; }
};
// The markup reaches these by name, as in sticky="true" and tap="OnTap", so renaming a member here
// means changing the test texts too.
REGISTER(Recorder, Button) {
    FIELDS(sticky, last);
    METHODS(OnTap);
}

TEST(CanvasPointer, StepsComeInOrderAndCanBeIntercepted) {
    CanvasWorld world;
    SceneObject& canvas = world.Show(R"(
        <image name="a" at="0 200" size="100 100"><Recorder tap="OnTap"/></image>
        <image name="b" size="100 100"><Recorder tap="OnTap" sticky="true"/></image>
        <image name="c" at="0 -200" size="100 100"><Recorder tap="OnTap" interactable="false"/></image>)");
    // Reading a button's steps also empties them, so each comparison sees only what came since the
    // last one.
    auto steps = [&](const char* name) { return std::exchange(canvas.Find(name)->Get<Recorder>()->steps, {}); };
    world.Tap(*canvas.Find("a"));
    EXPECT_EQ(steps("a"), "enter down up click tap exit ");
    world.Tap(*canvas.Find("b"));
    EXPECT_EQ(steps("b"), "enter down up click exit ");
    world.Tap(*canvas.Find("c"));
    EXPECT_EQ(steps("c"), "enter down up click exit ") << "it can't be used: no tap";

    // Starting at 200 and moving 200 down, the finger ends on the middle of b. The drag stays with
    // a, which still gets "up " and "end " there.
    world.Drag(*canvas.Find("a"), {0, -200});
    world.Lift();
    EXPECT_EQ(steps("a"), "enter down begin exit up end ") << "lifted over another one: no click";
    canvas.Find("a")->Get<Button>()->Click();
    EXPECT_EQ(steps("a"), "tap ");

    // Two units are too few to begin a drag, so switching the pointer off ends a plain press: "up
    // " and "exit " come, but no click.
    world.Drag(*canvas.Find("a"), {2, 0});
    Pointer::SetEnabled(false);
    EXPECT_EQ(steps("a"), "enter down up exit ");
    world.Lift();
    world.Tap(*canvas.Find("a"));
    EXPECT_EQ(steps("a"), "");
}

TEST(CanvasPointer, ATouchMayEndAllOthersOfItsFrame) {
    CanvasWorld world;
    SceneObject& canvas = world.Show(R"(
        <image name="a" at="0 200" size="100 100"><Recorder last="true"/></image>
        <image name="b" size="100 100"><Recorder/></image>)");
    // Both touches wait for the same frame. The one on a ends them all from inside its down step,
    // so b must not even be entered.
    Input::FeedTouch(TouchPhase::Began, world.MiddleOf(*canvas.Find("a")), 0);
    Input::FeedTouch(TouchPhase::Began, world.MiddleOf(*canvas.Find("b")), 1);
    world.RunFrame();
    EXPECT_EQ(canvas.Find("a")->Get<Recorder>()->steps, "enter down up exit ");
    EXPECT_EQ(canvas.Find("b")->Get<Recorder>()->steps, "");
    Pointer::SetEnabled(true);
}

TEST(CanvasPointer, TapsHitWhatIsOnTop) {
    CanvasWorld world;
    SceneObject& canvas = world.Show(R"(
        <image name="below" size="300 300"/>
        <mask name="window" size="100 100"><image name="inside" at="40 0" size="100 100"/></mask>
        <group name="ghost" size="300 300" blocksTouches="false"><image name="veil" size="300 300"/></group>
        <text name="label" text="a text lets taps through" size="300 300"/>)");
    // Sizes in the markup are canvas units but ObjectAt takes screen positions, hence the scale
    // factor on each offset.
    Vector2 middle = world.MiddleOf(canvas);
    float unit = Canvas::ScaleFactor();
    struct Case {
        Vector2 at;
        const char* hit;
    };
    // The window reaches from -50 to 50, the image in it from -10 to 90. At 20 both cover the
    // point; at 70 the mask cuts the image off; at -20 only the bare mask is there, which is not
    // hit itself; 200 lies beyond the 150 that the widest images reach.
    for (auto [at, hit] : {Case{{20, 0}, "inside"}, Case{{70, 0}, "below"}, Case{{-20, 0}, "below"}, Case{{200, 0}, ""}}) {
        SceneObject* found = Pointer::ObjectAt(middle + at * unit);
        EXPECT_EQ(found ? found->name : "", hit) << at.x;
    }
    canvas.Find("ghost")->Get<CanvasGroup>()->blocksTouches = true;
    EXPECT_EQ(Pointer::ObjectAt(middle)->name, "veil");
    canvas.Find("ghost")->SetLocalScale({0, 0, 1});
    EXPECT_EQ(Pointer::ObjectAt(middle)->name, "inside") << "what has shrunk to nothing is nowhere";
}

TEST(CanvasPointer, DragsGoToTheListThatRunsTheirWay) {
    CanvasWorld world;
    std::string cards = R"(<scrollAcross name="cards" height="150">)";
    for (int i = 0; i < 10; i++) cards += R"(<image name="card" size="140 140"><Button/></image>)";
    cards += "</scrollAcross>";
    SceneObject& canvas = world.Show(R"(<scroll name="page" size="600 400">)" + cards + cards + cards + cards + "</scroll>");
    auto &page = *canvas.Find("page")->Get<ScrollView>(), &row = *canvas.FindDeep("cards")->Get<ScrollView>();
    SceneObject& card = *canvas.FindDeep("card");
    int clicks = 0;
    card.Get<Button>()->Clicked.Do(&page, [&] { clicks++; });

    // A drag straight down passes the row by and pulls the page, which is already at its start,
    // beyond its edge. Once let go it springs back to position 1, the top.
    world.Drag(card, {0, -100});
    EXPECT_EQ(row.NormalizedPosition().x, 0);
    EXPECT_LT(page.content->Object().LocalPosition().y, 200) << "pulled down over its start";
    world.Lift();
    world.RunFor(1);
    EXPECT_NEAR(page.NormalizedPosition().y, 1, 1e-3f);
    // This drag runs mostly sideways, so the row takes it and the 5 units upwards must not move
    // the page.
    world.Drag(card, {-200, 5});
    world.Lift();
    EXPECT_GT(row.NormalizedPosition().x, 0.1f);
    EXPECT_NEAR(page.NormalizedPosition().y, 1, 1e-3f);
    EXPECT_EQ(clicks, 0);

    Input::FeedHover(world.MiddleOf(row.Object()));
    Input::FeedWheel(-1);
    world.RunFor(2);
    EXPECT_NEAR(page.content->AnchoredPosition().y, 110, 15) << "the wheel over a row turns the page";
    page.ScrollToTop();
    world.Drag(row.Object(), {0, 60});
    world.RunFor(1);  // the finger rests before it lets go
    // After the pause the drag has no speed left, so the page must stay within 5 units of this
    // place when the finger lifts.
    const float rests = page.content->AnchoredPosition().y;
    world.Lift();
    world.RunFor(1);
    EXPECT_NEAR(page.content->AnchoredPosition().y, rests, 5);
    page.ScrollToBottom();
    EXPECT_NEAR(page.NormalizedPosition().y, 0, 1e-3f);
    page.SetVelocity({0, -300});
    world.RunFor(0.5);
    EXPECT_GT(page.NormalizedPosition().y, 0.2f);
}

/// Rows of two kinds: the first is a headline.
class TwoKinds final : public RecyclingListOf<int> {
public:
    Ref<SceneObject> headline;
    std::unique_ptr<RowHolder> CreateViewsHolder(int index) override {
        return NewHolder<RowHolder>(index, index == 0 ? headline.Get() : nullptr);
    }
    void UpdateViewsHolder(RowHolder& row) override {
        // The headline's model is 60 tall. Growing it to 120 here makes the list move the rows
        // below it in the middle of its own layout.
        if (row.itemIndex == 0) ResizeItem(0, 120);  // while the list fills its window
        row.root->tag = std::to_string(Data[row.itemIndex]);
    }
    // Both sides must agree: a headline row serves index 0 only, and an ordinary row serves the
    // other indexes only.
    bool IsRecyclable(const RowHolder& row, int index) const override { return (row.root->name == "headline") == (index == 0); }
};
REGISTER(TwoKinds, RecyclingList) {
    FIELDS(headline);
}

TEST(RecyclingList, KeepsRowsAndItemsTogether) {
    CanvasWorld world;
    SceneObject& canvas = world.Show(R"(
        <list name="list" type="TwoKinds" size="400 500" spacing="10"> <image name="row" size="0 90"/> <image name="headline" size="0 60"/> </list>)");
    auto& list = *canvas.Find("list")->Get<TwoKinds>();
    // A tag keeps what was written when its row was last filled, so comparing it with Data at the
    // row's present index shows whether row and item moved together. The minus turns y into a
    // distance down from the window's top.
    auto shown = [&] {
        std::string all;
        for (int i = 0; i < list.VisibleCount(); i++) {
            const RowHolder& row = *list.VisibleHolder(i);
            EXPECT_EQ(row.root->tag, std::to_string(list.Data[row.itemIndex]));
            EXPECT_TRUE(row.root->IsActive());
            all += row.root->tag + "@" + std::to_string(static_cast<int>(std::lround(-row.place->AnchoredPosition().y))) + " ";
        }
        return all;
    };
    std::vector<int> items(10'000);
    for (size_t i = 0; i < items.size(); i++) items[i] = static_cast<int>(i);
    list.Data.ResetItems(items);
    // The headline takes 120 and a gap of 10, so item 1 starts at 130; later rows take 90 and 10.
    // Item 5 would start at 530, below the window of 500.
    EXPECT_EQ(shown(), "0@0 1@130 2@230 3@330 4@430 ");

    list.ScrollTo(5000);
    EXPECT_EQ(shown(), "5000@0 5001@100 5002@200 5003@300 5004@400 ");
    // Two new items at index 10 push the item 5001 on to index 5003.
    list.Data.InsertItemsAt(10, {-1, -2});
    list.Data.RemoveItemsFrom(5003, 1);  // the item 5001
    EXPECT_EQ(shown(), "5000@0 5002@100 5003@200 5004@300 5005@400 ") << "what happens above leaves the window in peace";
    // 5002 is an index, which now holds the item 5000. It shrinks from 90 to 40, so the next row
    // rises from 100 to 50 and a sixth one comes into view at 450.
    list.ResizeItem(5002, 40);
    EXPECT_EQ(shown(), "5000@0 5002@50 5003@150 5004@250 5005@350 5006@450 ");

    bool arrived = false;
    // The list now has 10,001 items, so index 20,000 is refused. Just one item follows index
    // 9,999, so the ride ends at the list's end, position 0.
    EXPECT_FALSE(list.SmoothScrollTo(20'000, 1));
    EXPECT_TRUE(list.SmoothScrollTo(9'999, 0.4f, 0.5f, 0, [&] { arrived = true; }));
    world.RunFor(0.5);
    EXPECT_TRUE(arrived);
    EXPECT_NEAR(list.NormalizedPosition(), 0, 1e-9);
    list.SetNormalizedPosition(1);
    EXPECT_EQ(shown().substr(0, 10), "0@0 1@130 ");
    EXPECT_LE(RectPlace::Find(*canvas.FindDeep("content"))->Object().ChildCount(), 12);
    list.Data.ResetItems({});
    EXPECT_EQ(list.VisibleCount(), 0);
}
