#include <sstream>

#include "CanvasWorld.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasPainter.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/canvas/LayoutPass.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/TextBlock.h"
#include "engine/data/Text.h"
#include "engine/picture/Image.h"

namespace {

/// Where a rectangle lies in its canvas: left, bottom, width, height.
Rect In(const SceneObject& canvas, const RectPlace& place) {
    auto corners = place.WorldCorners();
    Rect area = RectPlace::Find(canvas)->Area();
    Vector2 low = canvas.ToLocalPoint(corners[0]), high = canvas.ToLocalPoint(corners[2]);
    return {low.x - area.x, low.y - area.y, high.x - low.x, high.y - low.y};
}

void ExpectRect(const Rect& is, const Rect& wanted) {
    for (auto part : {&Rect::x, &Rect::y, &Rect::width, &Rect::height}) EXPECT_NEAR(is.*part, wanted.*part, 0.02f);
}

/// Asks for 70 units, but fails at its first answer.
class Shaky : public Component, public SizeSource {
public:
    SizeWish WishedSize(int /*axis*/) const override {
        if (std::exchange(failsOnce, false)) throw std::runtime_error("it doesn't know");
        return {.preferred = 70};
    }
    mutable bool failsOnce = true;
};

}  // namespace

TEST(CanvasLayout, RectanglesFollowTheirAnchors) {
    CanvasWorld world(640, 1280);
    struct Case {
        const char* attributes;
        Rect place;
    };
    for (auto [attributes, place] : {
             Case{R"(size="100 40")", {270, 620, 100, 40}},
             Case{R"(anchor="TopRight" at="-10 -20" size="100 40")", {530, 1220, 100, 40}},
             Case{R"(anchor="FillTop" at="0 -20" size="-40 60")", {20, 1200, 600, 60}},
             Case{R"(margin="10 20 30 40")", {10, 40, 600, 1220}},
             Case{R"(anchor="FillLeft" size="50 0" margin="0 5 0 5")", {0, 5, 50, 1270}},
             Case{R"(anchor="Bottom" pivot="0.5 0.5" size="20 20")", {310, -10, 20, 20}},
             Case{R"(anchorMin="0.25 0" anchorMax="0.75 0.5" size="0 0")", {160, 0, 320, 640}},
         }) {
        SCOPED_TRACE(attributes);
        SceneObject& canvas = world.Show("<place name='x' " + std::string(attributes) + "/>");
        ExpectRect(In(canvas, *RectPlace::Find(*canvas.Find("x"))), place);
        canvas.DestroyNow();
    }
}

TEST(CanvasLayout, ChangesByOthersCount) {
    CanvasWorld world(640, 1280);
    SceneObject& canvas = world.Show(
        R"(<place name="left" anchor="Left" size="100 100"/><place name="box" size="300 200"><place name="x" at="10 0" size="50 50"/></place>)");
    SceneObject &box = *canvas.Find("box"), &x = *box.Find("x");
    RectPlace& place = *RectPlace::Find(x);

    place.MovePivot({0, 1});
    ExpectRect(In(canvas, place), {305, 615, 50, 50});
    x.SetLocalPosition({0, 0, 0});
    EXPECT_EQ(place.AnchoredPosition(), Vector2(0, 0));

    Vector3 before = x.Position();
    x.SetParent(canvas.Find("left"));
    world.RunFrame();
    EXPECT_NEAR(Vector3::Distance(x.Position(), before), 0, 1e-4f) << "it keeps its place in the world";
    x.SetParent(&box, Keep::Local);
    RectPlace::Find(box)->SetWidth(400);
    place.SetAnchor(Anchor::TopRight);
    place.SetAnchoredPosition({});
    ExpectRect(In(canvas, place), {470, 690, 50, 50});
    EXPECT_FLOAT_EQ(canvas.Position().x, 3.2f) << "the canvas lies with its lower left corner in the origin";
}

TEST(CanvasLayout, SizesAreRightInTheSameFrame) {
    CanvasWorld world(640, 1280);
    SceneObject& canvas = world.Show(R"(
        <column name="list" anchor="Top" width="300" spacing="10" padding="5 10 5 20" fill="true">
          <text name="a" text="one"/>
          <row name="b" spacing="4"> <image sprite="icon_coin"/> <image size="30 90"/> </row>
          <image name="c" size="10 50"/>
        </column>)");
    SceneObject& list = *canvas.Find("list");
    auto place = [&](const char* name) -> RectPlace& { return *RectPlace::Find(*list.FindDeep(name)); };
    RectPlace& whole = *RectPlace::Find(list);
    float line = place("a").Height();
    EXPECT_FLOAT_EQ(whole.Height(), 10 + line + 10 + 90 + 10 + 50 + 20);
    EXPECT_FLOAT_EQ(place("c").Width(), 290);
    EXPECT_FLOAT_EQ(place("c").AnchoredPosition().y, -(10 + line + 10 + 90 + 10 + 25)) << "counted from the upper edge";

    list.Find("a")->Get<Text>()->SetText("a text that is too long for one line");
    EXPECT_NEAR(place("a").Height(), 2 * line, line * 0.1f);
    EXPECT_GT(whole.Height(), 190 + 1.9f * line);
    list.Find("a")->SetActive(false);
    EXPECT_FLOAT_EQ(whole.Height(), 10 + 90 + 10 + 50 + 20);
    list.Find("c")->SetAsFirstSibling();
    EXPECT_FLOAT_EQ(place("c").AnchoredPosition().y, -35);
    list.Find("c")->Add<LayoutElement>().SetPreferredHeight(70);
    EXPECT_FLOAT_EQ(whole.Height(), 10 + 90 + 10 + 70 + 20);
    SceneObject::Clone(*list.Find("c"), &list);
    EXPECT_FLOAT_EQ(whole.Height(), 10 + 90 + 10 + 70 + 10 + 70 + 20);
}

TEST(CanvasLayout, OutlivesAnElementThatFails) {
    CanvasWorld world;
    SceneObject& list = *world.Show("<column width='300' fill='true'><place size='10 50'/><place/></column>").Child(0);
    int faults = 0;
    Faults::Handle([&](const std::string&) { faults++; });
    list.Child(1)->Add<Shaky>();
    for (int time = 0; time < 2; time++) {
        SceneObject::Clone(*list.Child(0), &list);
        world.RunFrame();
        EXPECT_EQ(faults, 1);
    }
    EXPECT_FLOAT_EQ(RectPlace::Find(list)->Height(), 50 + 70 + 50 + 50);
}

TEST(CanvasLayout, WhatDoesNotChangeCostsNothing) {
    CanvasPainter::alwaysPaints = true;
    CanvasWorld world;
    std::string rows;
    for (int i = 0; i < 125; i++)
        rows +=
            R"(<image sprite="panel_inset" size="280 40"><text name="t" anchor="Left" text="row"/><image anchor="Right" sprite="icon_coin" size="30 30"/><image sprite="circle" size="9 9"/></image>)";
    SceneObject& canvas = world.Show(R"(<grid anchor="Fill" cell="150 30" gaps="4 4">)" + rows + "</grid>");
    world.RunFrame();
    EXPECT_GT(canvas.Get<Canvas>()->DrawCalls(), 0);
    EXPECT_LE(canvas.Get<Canvas>()->DrawCalls(), 40);

    uint64_t settled = LayoutPass::SettledCount(), painted = CanvasPainter::PaintedCount();
    world.RunFrame();
    EXPECT_EQ(LayoutPass::SettledCount(), settled);
    EXPECT_EQ(CanvasPainter::PaintedCount(), painted);

    SceneObject& text = *canvas.FindDeep("t");
    int changes = 0;
    auto expectPaint = [&](const char* what) {
        world.RunFrame();
        EXPECT_EQ(CanvasPainter::PaintedCount(), painted + static_cast<uint64_t>(++changes)) << what;
    };
    text.Get<Text>()->SetColor(Color::black), expectPaint("colour");
    text.SetLocalEulerAngles({0, 0, 10}), expectPaint("turned");
    text.Parent()->SetAsLastSibling(), expectPaint("order");
    text.SetActive(false), expectPaint("hidden");
    text.Parent()->Add<CanvasGroup>().SetAlpha(0.5f), expectPaint("opacity");
}

TEST(CanvasLayout, WhatAFullScreenHidesIsNotDrawn) {
    CanvasPainter::alwaysPaints = true;
    CanvasWorld world;
    const auto drawCalls = [&](const std::string& cover) {
        SceneObject& canvas = world.Show("<image sprite='icon_coin'/><text text='one'/>" + cover + "<image sprite='icon_coin'/>");
        const int calls = canvas.Get<Canvas>()->DrawCalls();
        canvas.DestroyNow();
        return calls;
    };
    EXPECT_EQ(drawCalls("<image colour='black' anchor='Fill'/>"), 1);
    EXPECT_EQ(drawCalls("<image sprite='background_menu' anchor='Fill'/>"), 2);
    for (const char* window : {"<image colour='black' anchor='Fill' opacity='0.9'/>",
                               "<image colour='black' anchor='Fill' margin='9 9 9 9'/>", "<image sprite='rays' anchor='Fill'/>"})
        EXPECT_GT(drawCalls(window), 2) << window;
}

/// Through a gap in one the player would see black.
TEST(Sprites, HaveNoGapsWhenTheySaySo) {
    std::istringstream atlas(Files::Read(ASSETS "/sprites/atlas.txt").value());
    int opaque = 0;
    for (std::string line; std::getline(atlas, line);) {
        if (!line.ends_with(" opaque")) continue;
        std::istringstream fields(line);
        std::string kind, name, page;
        int x = 0, y = 0, width = 0, height = 0;
        fields >> kind >> name >> page >> x >> y >> width >> height;
        const Image image = Image::FromPng(Files::Read(ASSETS "/sprites/atlas" + page + ".png").value()).value();
        uint8_t thinnest = 255;
        for (int row = y; row < y + height; row++)
            for (int column = x; column < x + width; column++) thinnest = std::min(thinnest, image.At(column, row).a);
        EXPECT_EQ(thinnest, 255) << name;
        opaque++;
    }
    EXPECT_GT(opaque, 0);
}

TEST(CanvasLayout, OnlyButtonsThatCanNotBeUsedAreGrey) {
    CanvasPainter::alwaysPaints = true;
    for (const char* own : {"", R"(<CanvasGroup ignoresParents="true"/>)"}) {
        CanvasWorld world;
        const std::string button = std::string(R"(<image size="90 40"><Button/>)") + own + "</image>";
        SceneObject& canvas =
            world.Show(R"(<image size="9 9"/><place size="99 99"><CanvasGroup interactable="false"/>)" + button + "</place>");
        const bool isGrey = canvas.Get<Canvas>()->DrawCalls() > 1;  // greys are drawn by themselves
        EXPECT_EQ(isGrey, !*own) << own;
    }
}

TEST(CanvasLayout, WhatIgnoresItsParentsIsSeenInInvisibleOnes) {
    CanvasPainter::alwaysPaints = true;
    for (const char* ignores : {"false", "true"}) {
        CanvasWorld world;
        const std::string inside = std::string(R"(<place><CanvasGroup ignoresParents=")") + ignores + R"("/><image size="9 9"/></place>)";
        SceneObject& canvas = world.Show(R"(<place><CanvasGroup alpha="0"/><image size="9 9"/>)" + inside + "</place>");
        EXPECT_EQ(canvas.Get<Canvas>()->DrawCalls() > 0, ignores == std::string("true"));
    }
}

TEST(CanvasText, ReadsItsMarkup) {
    CanvasWorld world;
    SceneObject& canvas = world.Show(R"(<text name="t" fontSize="40"/>)");
    Text& text = *canvas.Find("t")->Get<Text>();
    auto width = [&](const std::string& value, bool rich) {
        rich ? text.SetRichText(value) : text.SetText(value);
        return text.PreferredWidth();
    };
    float plain = width("Hole", false);
    struct Case {
        const char* markup;
        const char* looksLike;
        float scale;
    };
    for (auto [markup, looksLike, scale] : {
             Case{"<b>Ho</b>l<i>e</i>", "Hole", 1},
             Case{"<color=#FF0000AA>Ho</color><color='red'>le</color>", "Hole", 1},
             Case{"<size=20>Hole</size>", "Hole", 0.5f},
             Case{"<size=150%>Hole", "Hole", 1.5f},
             Case{"<SIZE=50%><size=100%>Hole</size></SIZE>", "Hole", 1},
             Case{"<voffset=-0.1em>Hole</voffset>", "Hole", 1},
             Case{"<sup>Hole</sup>", "Hole", 0.6f},
             Case{"<material=\"gold\">Hole</material>", "Hole", 1},
             Case{"<unknown>Hole", "<unknown>Hole", 1},
             Case{"Hole < 3 > 2", "Hole < 3 > 2", 1},
         }) {
        SCOPED_TRACE(markup);
        EXPECT_NEAR(width(markup, true), width(looksLike, false) * scale, plain * 0.03f);
    }
    std::string name = "<b>Bob</b><size=200>";
    EXPECT_FLOAT_EQ(width("<i>" + Text::Literal(name) + "</i>", true), width(name, false)) << "a name stays what the player typed";
}

TEST(CanvasText, TakesMoreMarkupThanItKeeps) {
    std::string colours, openings, closings;
    for (int i = 0; i < 70'000; i++) colours += Format("<color=#{:06X}>a</color>", i);
    for (int i = 0; i < 50'000; i++) openings += "<b>", closings += "</i>";
    for (const std::string& text : {colours, openings + closings + "a"}) {
        const MarkedText marked = MarkedText::Read(text, true, {}, {}, false);
        EXPECT_LT(*std::ranges::max_element(marked.lookOf), marked.looks.size());
        EXPECT_EQ(marked.characters.back(), U'a');
    }
}

TEST(CanvasText, LeavesNoWordAloneOnTheLastLine) {
    CanvasWorld world;
    const MarkedText text = MarkedText::Read("Oops, that didn't work. Please try again.", false, {}, {}, false);
    const float whole = TextBlock(text, {}).Width();
    for (auto [room, lines] : {std::pair{0.95f, 2u}, {0.6f, 2u}, {0.47f, 3u}}) {
        const TextBlock block(text, {.width = whole * room});
        ASSERT_EQ(block.Lines().size(), lines) << room;
        EXPECT_GT(std::ranges::min(block.Lines(), {}, &TextBlock::Line::width).width, block.Width() * 0.6f) << room;
    }
}

TEST(CanvasText, EndsOnTheRightWhateverNameItBeginsWith) {
    CanvasWorld world;
    const MarkedText text = MarkedText::Read("רנה has joined", false, {}, {}, false);
    const TextBlock block(text, {});
    EXPECT_NEAR(block.CaretAt(text.characters.size()).x, block.Width(), 1);
}

TEST(CanvasText, FitsItsRectangle) {
    CanvasWorld world;
    SceneObject& canvas = world.Show(R"(<text name="t" size="200 50" fontSize="40" wraps="false" text="Far too long for it"/>)");
    Text& text = *canvas.Find("t")->Get<Text>();
    text.SetSmallestSize(10);
    EXPECT_LT(text.DrawnSize(), 40);
    float shrunk = text.DrawnSize();
    text.SetText("Short");
    EXPECT_FLOAT_EQ(text.DrawnSize(), 40);
    text.Place().SetWidth(30);
    EXPECT_LT(text.DrawnSize(), shrunk);

    // Right to left: the first letter stands on the right, and numbers inside keep their direction.
    text.Place().SetSize({600, 50});
    text.SetText("שלום 12");
    EXPECT_GT(text.CaretAt(0).x, text.CaretAt(3).x);
    EXPECT_LT(text.CaretAt(6).x, text.CaretAt(7).x);
    EXPECT_GT(text.CaretAt(4).x, text.CaretAt(7).x);
}
