// Badges of offers, as a layout makes them.
#include <gtest/gtest.h>

#include "TestWorld.h"
#include "config/texts/LocalizationManager.h"
#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/RectPlace.h"
#include "engine/objects/Layout.h"
#include "engine/storage/TemporaryPlayerFolder.h"
#include "promotions/displays/KrPromoBtn.h"
#include "promotions/displays/UIPromoBadgeController.h"
#include "promotions/displays/UIPromoBadgeShop.h"

TEST(UIPromoBadgeShop, CountsDownAndThenSaysNothing) {
    TestWorld world;
    const Ref<SceneObject> layout = Layout::Parse(
        R"(<object><UIPromoBadgeShop/> <object name="tfTimer"><RectPlace/><Text/></object> <object name="tfTimerLabel"><RectPlace/><Text/></object>
        <object name="btBadge"><RectPlace/><Button/></object></object>)",
        "badge");
    SceneObject& object = SceneObject::Clone(*layout);
    layout->DestroyNow();
    auto& badge = *object.Get<UIPromoBadgeShop>();
    for (const double none : {0.0, -1.0, 2147483647.0}) {
        badge.SetupTimer(none);
        world.RunFor(0.1);
        EXPECT_FALSE(badge.tfTimer->Object().IsActive()) << none;
        EXPECT_FALSE(badge.tfTimerLabel->Object().IsActive()) << none;
    }
    badge.SetupTimer(3.5);
    world.RunFor(0.1);
    EXPECT_TRUE(badge.tfTimer->Object().IsActive());
    world.RunFor(3.2);
    EXPECT_NE(badge.tfTimer->GetText(), "");
    world.RunFor(0.5);
    EXPECT_EQ(badge.tfTimer->GetText(), "");
    EXPECT_EQ(badge.tfTimerLabel->GetText(), "");

    badge.TriggerExitAnimation(true);  // without an animator it stays, and can be used
    EXPECT_TRUE(badge.IsInIdleState());
    badge.SetButtonUnlockedState(false);
    EXPECT_FALSE(badge.btBadge->IsInteractable());
    badge.ForceIdleState();
    EXPECT_TRUE(badge.btBadge->IsInteractable());
}

TEST(KrPromoBtn, TellsWhichOfferOnceItMay) {
    const TemporaryPlayerFolder folder;
    TestWorld world;
    SceneObject::Create("Texts").Add<LocalizationManager>();
    const Ref<SceneObject> layout = Layout::Parse(R"(<object><RectPlace/>
        <KrPromoBtn offerId="deal" languageContents="en, de" tfLabel="label" tfTimer="timer" tfTimerLabel="timerLabel" fxParticles="fx" transformForSiblingIndex="order"/>
        <object name="en"/> <object name="de"/> <object name="fx"><UIDisableFxForPanelOrPopup/></object> <object name="order"/>
        <object name="label"><RectPlace at="5 30"/><Text/></object> <object name="timer"><RectPlace/><Text/></object>
        <object name="timerLabel"><RectPlace/><Text/></object></object>)",
                                                  "button");
    SceneObject& object = SceneObject::Clone(*layout);
    layout->DestroyNow();
    const auto isActive = [&](const char* part) { return object.Find(part)->IsActive(); };
    EXPECT_TRUE(isActive("en") && !isActive("de"));
    EXPECT_FALSE(isActive("timer") || isActive("timerLabel"));
    for (int i = 0; i < 2; i++) {  // also when it comes again
        EXPECT_EQ(RectPlace::Of(*object.Find("label")).AnchoredPosition(), Vector2(5, 20));
        object.SetActive(false);
        object.SetActive(true);
    }
    EXPECT_EQ(object.Find("fx")->Get<UIDisableFxForPanelOrPopup>()->siblingIdx, 3);

    KrPromoBtn& button = *object.Get<KrPromoBtn>();
    std::vector<std::string> heard;
    button.clickCallback.Do(&button, [&](const std::string& offer) { heard.push_back(offer); });
    button.OnClick();
    EXPECT_TRUE(heard.empty());
    button.isEnabled = true;
    button.OnClick();
    EXPECT_EQ(heard, std::vector<std::string>{"deal"});
}

TEST(UIPromoBadgeController, GoesOnWhereItWasCutOff) {
    TestWorld world;
    Assets::LoadText(R"(<clips>
        <AnimationClip name="enter"><tracks><track what="scale" keys="0 0, 2 1 Linear"/></tracks></AnimationClip>
        <AnimationClip name="exit"><tracks><track what="scale" keys="0 1, 1 0 Linear"/></tracks></AnimationClip></clips>)",
                     "clips");
    const Ref<SceneObject> layout = Layout::Parse(R"(<object><object name="btDefault"/> <object name="badge">
        <ClipPlayer clip="enter" clips="exit"/> <UIPromoBadgeController btDefault="btDefault" enterAnimName="enter" exitAnimName="exit"/>
        </object></object>)",
                                                  "badge");
    SceneObject& screen = SceneObject::Clone(*layout);
    layout->DestroyNow();
    SceneObject& object = *screen.Find("badge");
    auto& badge = *object.Get<UIPromoBadgeController>();
    EXPECT_FALSE(screen.Find("btDefault")->IsActive());

    badge.OnShow();
    world.RunFor(1);
    screen.SetActive(false);
    world.RunFor(5);
    screen.SetActive(true);
    world.RunFor(0.1);
    EXPECT_NEAR(object.LocalScale().x, 0.55f, 0.05f);

    badge.SetVisible(false);
    badge.OnShow();
    EXPECT_FALSE(object.IsActive()) << "whoever hid it must show it";
    badge.SetVisible(true);
    EXPECT_TRUE(object.IsActive());
    Assets::UnloadAll();
}
