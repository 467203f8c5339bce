#include "engine/canvas/ImageView.h"
#include "engine/data/Numbers.h"
#include "ui/UiWorld.h"
#include "ui/scrolling/ListAdapter.h"
#include "ui/scrolling/UISectionScroller.h"
#include "ui/widgets/UIAccordion.h"
#include "ui/widgets/UIDropDown.h"

/// Players by their coins.
class GalleryPlayers final : public ListAdapter<int> {
public:
    std::unique_ptr<RowHolder> CreateViewsHolder(int index) override { return NewHolder<RowHolder>(index); }
    void UpdateViewsHolder(RowHolder& row) override {
        auto write = [&](const char* name, const std::string& text) { row.root->FindDeep(name)->Get<Text>()->SetText(text); };
        write("tfRank", std::to_string(row.itemIndex + 1));
        write("tfName", "Player " + std::to_string(row.itemIndex + 1));
        write("tfCoins", Numbers::Grouped(Data[row.itemIndex]));
        row.root->FindDeep("avatar")->Get<ImageView>()->SetSpriteNamed("avatar_" + std::to_string(row.itemIndex % 5 + 1));
    }
};
REGISTER(GalleryPlayers, RecyclingList) {}

/// Cards that come one after the other.
class GallerySection final : public UIScrollableArea {
public:
    void OnCreate(const std::any& data, UISectionScroller&) override {
        title = std::any_cast<std::string>(data);
        Object().FindDeep("tfTitle")->Get<Text>()->SetText(title);
    }
    bool OnInstantiate(int phase) override {
        SceneObject& card = SceneObject::Clone(*Object().FindDeep("card"), Object().FindDeep("cards"));
        card.SetActive(true);
        card.FindDeep("label")->Get<Text>()->SetText(Numbers::Grouped((phase + 1) * 250));
        return phase == 5;
    }

private:
    std::string title;
};
REGISTER(GallerySection, UIScrollableArea) {}

namespace {

constexpr const char* widgets = R"(
  <image anchor="Fill" sprite="background_menu"/>
  <pages name="pages" anchor="FillTop" at="0 -104" size="0 236" itemSize="400" itemsSpace="6" itemsScaleOut="0.82" changeLastSiblingEnabled="true">
    <image sprite="card_green" size="400 220"><image at="0 24" size="110 110" sprite="icon_trophy"/><text at="0 -68" font="title" fontSize="34" colour="ink" text="Forest Cup"/></image>
    <image sprite="card_yellow" size="400 220"><image at="0 24" size="110 110" sprite="icon_target"/><text at="0 -68" font="title" fontSize="34" colour="ink" text="Desert Cup"/></image>
    <image sprite="card_blue" size="400 220"><image at="0 24" size="110 110" sprite="icon_season"/><text at="0 -68" font="title" fontSize="34" colour="ink" text="Glacier Cup"/></image>
  </pages>
  <panel anchor="Fill" margin="16 356 16 16">
    <list name="players" type="GalleryPlayers" anchor="Fill" spacing="8"> <RecyclingListSnap/>
      <image name="line" sprite="panel_inset" size="540 72">
        <text name="tfRank" anchor="Left" at="16 0" size="64 40" font="title" fontSize="28" colour="blue-dark" smallestSize="14" wraps="false"/>
        <image name="avatar" anchor="Left" at="86 0" size="52 52" rounding="26"/>
        <text name="tfName" anchor="Left" at="152 0" size="230 40" fontSize="26" colour="ink" align="Left" wraps="false" cutsOff="true"/>
        <row anchor="Right" at="-18 0" spacing="6" align="Right"><text name="tfCoins" font="title" fontSize="26" colour="ink"/><image sprite="icon_coin" size="34 34"/></row>
      </image>
    </list>
  </panel>
  <dropDown name="arena" anchor="Top" at="0 -24" size="360 64"/>
)";

constexpr const char* sections = R"(
  <image anchor="Fill" sprite="background_menu"/>
  <sections name="shop" anchor="Fill" margin="16 20 16 0">
    <column name="section" type="GallerySection" align="Top" fill="true" spacing="8" active="false">
      <image sprite="ribbon_blue" height="62"><text name="tfTitle" anchor="Fill" margin="0 0 0 8" align="Center" font="title" fontSize="30" colour="white"/></image>
      <grid name="cards" cell="192 190" gaps="8 8" columns="3" align="Top"/>
      <image name="card" active="false" sprite="card_blue"><image at="0 30" size="84 84" sprite="icon_coin"/><smallButton anchor="Bottom" at="0 12" look="green" width="150"/></image>
    </column>
    <image name="help" sprite="panel_white" type="GalleryHelp" height="84" active="false">
      <text anchor="Top" at="0 -18" font="title" fontSize="28" colour="ink" text="How do I win more?"/>
      <accordion name="drawer"><text anchor="FillTop" margin="28 0 28 0" size="0 110" fontSize="24" colour="ink-soft" align="Top" text="Play every day, open your boxes and keep your clubs up to date. Wind and slope count more than power."/></accordion>
    </image>
  </sections>
  <image name="bubble" sprite="icon_gift"><FloatingArea desiredSquareSize="96" startPositionAnchor="MiddleRight" stickToSide="true" sideOffset="-8"/></image>
)";

SceneObject& ShowLists(UiWorld& world) {
    SceneObject& lists = world.Show(widgets);
    std::vector<int> coins;
    for (int i = 0; i < 10'000; i++) coins.push_back(250'000 - i * 17);
    lists.FindDeep("players")->Get<GalleryPlayers>()->Data.ResetItems(coins);
    auto& arena = *lists.Find("arena")->Get<UIDropDown>();
    for (const char* name : {"Forest", "Desert", "Glacier", "Cliffs"}) arena.AddItem(name, name);
    arena.SetValue(1);
    world.Drag(*lists.Find("pages"), {-120, 0}, 5);
    world.Lift();
    world.RunFor(1.5);
    return lists;
}

}  // namespace

/// A question whose answer unfolds.
class GalleryHelp final : public UIScrollableArea {
public:
    void OnCreate(const std::any&, UISectionScroller&) override {}
    bool OnInstantiate(int) override { return true; }
    void Open() {
        UIAccordion& drawer = *Object().FindDeep("drawer")->Get<UIAccordion>();
        drawer.Object().SetActive(true);
        drawer.StartEnlarge(&RectPlace::Of(Object()), 100);
    }
};
REGISTER(GalleryHelp, UIScrollableArea) {}

namespace {

SceneObject& ShowSections(UiWorld& world) {
    SceneObject& shop = world.Show(sections);
    auto& scroller = *shop.Find("shop")->Get<UISectionScroller>();
    Ref<UIScrollableArea> section = shop.FindDeep("section")->Get<UIScrollableArea>(),
                          help = shop.FindDeep("help")->Get<UIScrollableArea>();
    scroller.Configure({{"Coins", section, std::string("Coins"), 24}, {"Help", help, {}, 24}, {"Gems", section, std::string("Gems"), 24}});
    world.RunFor(1);
    dynamic_cast<GalleryHelp*>(scroller.GetArea("Help"))->Open();
    world.RunFor(0.5);
    return shop;
}

}  // namespace

/// On a short, a usual and a long phone.
TEST(WidgetsGallery, IsDrawnForEveryPhone) {
    for (auto [width, height] : {std::pair(640, 960), std::pair(720, 1280), std::pair(1080, 2340)}) {
        UiWorld world(width, height);
        SceneObject& lists = ShowLists(world);
        lists.SetActive(false);
        SceneObject& shop = ShowSections(world);

        auto capture = [&](const char* name) { world.Capture(Format("widgets/{}-{}x{}", name, width, height)); };
        capture("sections");
        shop.SetActive(false);
        lists.SetActive(true);
        capture("lists");
        world.Tap(*lists.Find("arena"));
        capture("dropdown");
    }
}
