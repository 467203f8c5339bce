#include "config/player/PlayerData.h"
#include "core/visual/UIParticlesManager.h"
#include "ui/UiWorld.h"
#include "ui/widgets/ButtonStateSwapper.h"
#include "ui/widgets/FloatingArea.h"
#include "ui/widgets/LayoutAdapters.h"
#include "ui/widgets/TextLocalizationSetter.h"
#include "ui/widgets/UIAccordion.h"
#include "ui/widgets/UIDropDown.h"
#include "ui/widgets/UIToggleObjectSwapper.h"
#include "ui/widgets/UiElementsDisableCondition.h"

/// Opens what its name says when it is tapped, as a screen would.
class DrawerOwner final : public Component {
public:
    Ref<UIAccordion> drawer;
    void Signal_OnHeader() {
        if (!drawer->Shrinked()) return drawer->StartShrink();
        drawer->Object().SetActive(true);
        drawer->StartEnlarge(&RectPlace::Of(Object()), 200);
    }
};
REGISTER(DrawerOwner) {
    FIELDS(drawer);
    METHODS(Signal_OnHeader);
}

/// Closes a drop-down after a choice.
class ChoiceOwner final : public Component {
public:
    Ref<UIDropDown> choice;
    int chosen = -1;
    void Signal_OnChosen(int index) {
        chosen = index;
        choice->Close();
    }
};
REGISTER(ChoiceOwner) {
    FIELDS(choice);
    METHODS(Signal_OnChosen);
}

TEST(Widgets, AnAccordionMovesWhatStandsBelowIt) {
    UiWorld world;
    SceneObject& canvas = world.Show(R"(
        <column anchor="FillTop" align="Top" spacing="10">
          <image name="row" size="600 80" type="DrawerOwner"> <touchArea name="header" anchor="Top" size="600 80"><Button tap="Signal_OnHeader"/></touchArea>
            <accordion name="drawer"> <text name="inside" anchor="Top" size="500 180"/> </accordion> </image>
          <image name="next" size="600 80"/> </column>)");
    auto& drawer = *canvas.FindDeep("drawer")->Get<UIAccordion>();
    std::string heard;
    drawer.OnAccordionOpen.Do(&drawer, [&](UIAccordion*) { heard += "open "; });
    drawer.OnAccordionClose.Do(&drawer, [&](UIAccordion*) { heard += "close "; });
    const SceneObject& header = *canvas.FindDeep("header");
    auto nextStands = [&] { return -RectPlace::Find(*canvas.FindDeep("next"))->OffsetMax().y; };

    EXPECT_NEAR(nextStands(), 90, 0.1f);
    world.Tap(header);
    world.RunFor(0.13);
    EXPECT_GT(nextStands(), 120);
    EXPECT_LT(nextStands(), 260);
    world.RunFor(0.3);
    EXPECT_NEAR(nextStands(), 290, 0.1f);
    EXPECT_EQ(heard, "open open ");

    world.Tap(header);
    world.RunFor(0.5);
    EXPECT_NEAR(nextStands(), 90, 0.1f);
    EXPECT_FALSE(drawer.Object().IsActive());
    EXPECT_EQ(heard, "open open close ");

    world.Tap(header);
    world.RunFor(0.2);
    world.Tap(header);  // closed again before it was open
    world.RunFor(0.5);
    EXPECT_NEAR(nextStands(), 90, 0.1f);
}

TEST(Widgets, ADropDownChooses) {
    UiWorld world;
    SceneObject& canvas = world.Show(R"(
        <place name="owner" type="ChoiceOwner" size="600 600"> <dropDown name="choice" size="360 64" onActualItemIdxChanged="Signal_OnChosen"/> </place>)");
    auto& owner = *canvas.FindDeep("owner")->Get<ChoiceOwner>();
    UIDropDown& choice = *owner.choice;
    for (const char* text : {"Forest", "Desert", "Glacier"}) choice.AddItem(text, std::string("id_") + text);
    choice.SetValue(0);
    EXPECT_EQ(choice.tfLabel->GetText(), "Forest");

    world.Tap(choice.Object());
    ASSERT_TRUE(choice.IsOpen());
    EXPECT_TRUE(choice.GetItem(0)->checkGo->IsActive());
    const SceneObject& desert = choice.GetItem(choice.GetItemIdxByText("Desert"))->Object();
    EXPECT_NEAR(RectPlace::Find(desert)->Width(), 360, 0.1f);
    world.RunFor(0.3);
    world.Tap(desert);
    EXPECT_EQ(owner.chosen, 1);
    EXPECT_EQ(choice.tfLabel->GetText(), "Desert");
    EXPECT_EQ(choice.GetItem(1)->GetValueStr(), "id_Desert");
    EXPECT_FALSE(choice.IsOpen());

    choice.Signal_OnItemClick(2);
    EXPECT_EQ(choice.GetValue(), 1) << "nothing can be chosen from a closed list";
    choice.ClearItems();
    choice.SetValue(0);
    EXPECT_EQ(choice.tfLabel->GetText(), "");
}

TEST(Widgets, AFloatingAreaIsDraggedAndSettles) {
    UiWorld world;
    SceneObject& canvas = world.Show(R"(
        <place name="room" size="600 800"> <image name="bubble"> <FloatingArea desiredSquareSize="100" startPositionAnchor="MiddleLeft" stickToSide="true"
            sideOffset="0.2" percentageSideOffset="true" enableThrowAway="true" hideWhenThrownAway="true"/>
          <touchArea name="button" anchor="Fill"><Button/></touchArea> </image> </place>
        <image name="cover" size="600 800" active="false"/>)");
    auto& bubble = *canvas.FindDeep("bubble")->Get<FloatingArea>();
    int taps = 0;
    canvas.FindDeep("button")->Get<Button>()->Clicked.Do(&bubble, [&] { taps++; });
    auto stands = [&] { return bubble.GetCurrentPosition(); };
    auto dragBy = [&](Vector2 way, int frames) {
        world.Drag(bubble.Object(), way, frames);
        const Vector2 lifted = stands();
        world.RunFor(frames > 10 ? 0.3 : 0);  // a slow hand also stops before it lets go
        world.Lift();
        return lifted;
    };
    EXPECT_EQ(stands(), (Vector2{0, 350}));

    world.Tap(bubble.Object());
    world.RunFor(0.5);
    EXPECT_EQ(stands(), (Vector2{0, 350}));
    EXPECT_EQ(taps, 1);

    const Vector2 lifted = dragBy({300, 100}, 20);
    EXPECT_NEAR(lifted.x, 300, 1);
    world.RunFor(0.5);
    EXPECT_NEAR(stands().x, 520, 0.1f) << "at the right side, a fifth of it outside";
    EXPECT_NEAR(stands().y, 450, 1);
    EXPECT_EQ(taps, 1) << "a drag is no tap";

    canvas.FindDeep("cover")->SetActive(true);
    dragBy({-200, 0}, 20);
    EXPECT_NEAR(stands().x, 520, 0.1f) << "something lies over it";
    canvas.FindDeep("cover")->SetActive(false);

    world.Drag(bubble.Object(), {-450, 0}, 3);
    bubble.Object().SetActive(false);
    world.Lift();
    bubble.Object().SetActive(true);
    world.RunFor(1);
    EXPECT_TRUE(bubble.Object().IsActive()) << "its screen closed under the finger";
    EXPECT_NEAR(stands().x, -20, 0.1f);

    int thrown = 0;
    bubble.OnThrownAway.Do(&bubble, [&](FloatingArea*) { thrown++; });
    dragBy({450, 0}, 3);
    world.RunFor(1);
    EXPECT_EQ(thrown, 1);
    EXPECT_FALSE(bubble.Object().IsActive());
}

TEST(Widgets, ButtonsTakeOneTapInAMoment) {
    UiWorld world;
    Assets::LoadText(R"(<assets><UIEnhancedButtonConfig name="soft" ResizeRate="0.8">
        <AnimationDataOnPress Curve="0,0 1,1" Speed="10"/> <AnimationDataOnRelease Curve="0,1 1,0" Speed="10"/> </UIEnhancedButtonConfig></assets>)",
                     "test");
    SceneObject& canvas = world.Show(R"(
        <image name="a" at="0 200" size="200 80"><Button Config="soft" ContentRT="face"/><place name="face" anchor="Fill"/></image>
        <image name="b" at="0 0" size="200 80"><Button/></image>)");
    std::string tapped;
    for (const char* name : {"a", "b"}) canvas.Find(name)->Get<Button>()->Clicked.Do(&world, [&, name] { tapped += name; });
    const SceneObject &a = *canvas.Find("a"), &b = *canvas.Find("b"), &face = *canvas.FindDeep("face");

    world.RunFor(0.3);
    world.Tap(a);
    world.RunFor(0.1);
    world.Tap(b);
    EXPECT_EQ(tapped, "a");
    world.RunFor(0.2);
    world.Tap(b);
    EXPECT_EQ(tapped, "ab");
    EXPECT_EQ(world.heard, "click click");

    world.RunFor(0.3);
    Input::FeedTouch(TouchPhase::Began, world.MiddleOf(a));
    world.RunFor(0.3);
    EXPECT_NEAR(face.LocalScale().x, 0.8f, 0.001f);
    Input::FeedTouch(TouchPhase::Ended, world.MiddleOf(a));
    world.RunFor(0.3);
    EXPECT_NEAR(face.LocalScale().x, 1, 0.001f);
    canvas.Find("a")->Get<Button>()->SetInteractable(false);
    world.Tap(a);
    EXPECT_EQ(tapped, "aba");
}

TEST(Widgets, SwappersShowTheState) {
    UiWorld world;
    SceneObject& canvas = world.Show(R"(
        <image name="tab" at="0 200" size="200 80" > <Button/> <ButtonStateSwapper labelNormalColor="white" labelSelectedColor="yellow" labelDisabledColor="grey"/>
          <place name="normalObject"/> <place name="disabledObject"/> <place name="selectedObject"/> <text name="tfLabel"/> </image>
        <image name="switch" size="200 80" type="UIToggleObjectSwapper"> <Button tap="OnToggleClick"/> <place name="OnGo"/> <place name="OffGo" active="false"/> </image>)");
    auto& tab = *canvas.Find("tab")->Get<ButtonStateSwapper>();
    auto shown = [&] {
        std::string all;
        for (const Ref<SceneObject>& object : {tab.normalObject, tab.disabledObject, tab.selectedObject})
            if (object->IsActive()) all += object->name;
        return all;
    };
    EXPECT_EQ(shown(), "normalObject");
    canvas.Find("tab")->Get<Button>()->SetInteractable(false);
    world.RunFrame();
    EXPECT_EQ(shown(), "disabledObject");
    EXPECT_EQ(tab.tfLabel->GetColor(), *Color::Parse("grey"));
    canvas.Find("tab")->Get<Button>()->SetInteractable(true);
    world.RunFrame();
    tab.SetSelected(true);
    EXPECT_EQ(shown(), "selectedObject");
    EXPECT_EQ(tab.tfLabel->GetColor(), *Color::Parse("yellow"));

    world.Tap(*canvas.Find("switch"));
    EXPECT_FALSE(canvas.FindDeep("OnGo")->IsActive());
    EXPECT_TRUE(canvas.FindDeep("OffGo")->IsActive());
}

TEST(Widgets, ElementsFollowWhatThePlayerOwns) {
    UiWorld world;
    PlayerData& player = SceneObject::Create("player").Add<PlayerData>();
    player.UserProducts->UpdateProduct(7, golf::user_info_update::product, 1, false);
    struct Case {
        const char* condition;
        const char* items;
        bool ready, on;
    };
    for (auto [condition, items, ready, on] :
         {Case{"SingleItemOwned", "5, 7", true, false}, Case{"AllItemsOwned", "5, 7", true, true}, Case{"AllItemsOwned", "5", true, false},
          Case{"SingleItemOwned", "5, 7", false, true}, Case{"SingleItemOwned", "", true, true}, Case{"AllItemsOwned", "", true, false}}) {
        SCOPED_TRACE(std::string(condition) + " " + items);
        player.DataAreReady = ready;
        SceneObject& canvas = world.Show(Format(
            R"(<place> <UiElementsDisableCondition condition="{}" itemsId="{}" displayObjects="offer" buttons="buy"/> <place name="offer"/> <place name="buy"><Button/></place> </place>)",
            condition, items));
        EXPECT_EQ(canvas.FindDeep("offer")->IsActive(), on);
        EXPECT_EQ(canvas.FindDeep("buy")->Get<Button>()->IsInteractable(), on);
        canvas.DestroyNow();
    }
}

TEST(Widgets, ElementsFitTheirTextAndTheScreen) {
    struct Case {
        int height;
        float moved;
    };
    for (auto [height, moved] : {Case{2159, 0}, Case{2160, 50}}) {
        UiWorld world(1080, height);
        SceneObject& canvas = world.Show(R"(
            <place name="long" anchor="Center"><UIElementRatioAdapter offset="0 0.5 0"/></place>
            <place name="fit"><UITextAutoFit fixMaxSize="300" targetTransform="panel"/> <image name="panel" size="10 40"/> <text name="tfLabel" size="200 40" fontSize="30" wraps="false"/></place>
            <text name="link" size="400 40" fontSize="30" wraps="false" text="Terms"/> <image name="line" size="400 2"><UIUnderline tfText="link"/></image>)");
        EXPECT_NEAR(RectPlace::Find(*canvas.Find("long"))->AnchoredPosition().y, moved, 0.1f) << height;

        auto& fit = *canvas.Find("fit")->Get<UITextAutoFit>();
        fit.Setup("Golf");
        EXPECT_NEAR(fit.targetTransform->Width(), 25 + fit.tfLabel->PreferredWidth(), 0.1f);
        fit.Setup("A text that is much longer than three hundred units");
        EXPECT_NEAR(fit.targetTransform->Width(), 325, 0.1f);

        const Text& link = *canvas.Find("link")->Get<Text>();
        EXPECT_NEAR(RectPlace::Find(*canvas.Find("line"))->Width(), link.PreferredWidth(), 0.1f);
    }
}
