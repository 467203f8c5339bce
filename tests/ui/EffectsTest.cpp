#include "engine/animation/ClipPlayer.h"
#include "engine/canvas/ImageView.h"
#include "engine/picture/Texture.h"
#include "ui/UiWorld.h"
#include "ui/effects/MultiGradient.h"
#include "ui/effects/UIAnimateFloating.h"
#include "ui/effects/UIElasticInAndOut.h"
#include "ui/effects/UIFloatingImageController.h"
#include "ui/effects/UIPlayAnimWithFrequence.h"
#include "ui/effects/UIPulseEffect.h"
#include "ui/screens/UITransitionManager.h"

namespace {

class EffectsTest : public testing::Test, public Tracked {
protected:
    /// The component on an object called "it".
    template <typename T>
    T& Show(const std::string& elements) {
        shown = &world.Show(elements);
        return *shown->FindDeep("it")->Get<T>();
    }
    UiWorld world;
    SceneObject* shown = nullptr;
};

TEST_F(EffectsTest, Pulse) {
    auto& pulse =
        Show<UIPulseEffect>(R"(<image name="it"><UIPulseEffect thisRectTransform="." scaleOffset="1 1 0" beatCount="2" easingType="Linear"
        timeToMaxSize="0.2" timeToReturnToInitialSize="0.2" timeToWaitBetweenBeats="0.1" timeToWait="1"/></image>)");
    auto scale = [&] { return pulse.Object().LocalScale().x; };
    world.RunFor(0.3);
    EXPECT_EQ(scale(), 1) << "nobody started it";
    pulse.StartAnimation();
    world.RunFor(0.1);
    EXPECT_NEAR(scale(), 1.5f, 0.15f);
    world.RunFor(0.1);
    EXPECT_NEAR(scale(), 2, 0.15f);
    world.RunFor(1.1);
    EXPECT_EQ(scale(), 1) << "rests after the second beat";
    world.RunFor(0.95);
    EXPECT_GT(scale(), 1);
    pulse.StopAnimation();
    EXPECT_EQ(scale(), 1);
    EXPECT_EQ(pulse.EvaluateNewScale(1, {}, {8, 8, 8}, 2).x, 4);
    pulse.easingType = PulseEffectEasingTypes::Cubic;
    EXPECT_EQ(pulse.EvaluateNewScale(1, {}, {8, 8, 8}, 2).x, 1);
    pulse.easingType = static_cast<PulseEffectEasingTypes>(7);
    EXPECT_EQ(pulse.EvaluateNewScale(1, {}, {8, 8, 8}, 2).x, 4);
}

TEST_F(EffectsTest, FloatingGoesOnWhenItsObjectIsBack) {
    auto& floating = Show<UIAnimateFloating>(
        R"(<image name="it"><UIAnimateFloating target="." upperPosition="0 10" lowerPosition="0 -10" timeFromUpperToLower="0.5"/></image>)");
    auto height = [&] { return floating.target->AnchoredPosition().y; };
    world.RunFor(0.25);
    EXPECT_NEAR(height(), 0, 3);
    world.RunFor(0.25);
    EXPECT_NEAR(height(), -10, 1);
    floating.Object().SetActive(false);
    world.RunFor(0.2);
    floating.Object().SetActive(true);
    world.RunFor(0.5);
    EXPECT_NEAR(height(), -10, 1) << "from the top again";
    floating.StopAnimation();
    world.RunFor(0.5);
    EXPECT_NEAR(height(), -10, 1);
}

TEST_F(EffectsTest, ElasticGoesOutAndComesBack) {
    auto& elastic = Show<UIElasticInAndOut>(R"(<image name="it"><UIElasticInAndOut transformToMove="." movementOut="true" outThenIn="true"
        outPosition="100 0" startPosition="20 0" elasticAnimationTime="0.4"/></image>)");
    auto place = [&] { return elastic.transformToMove->AnchoredPosition().x; };
    int arrived = 0;
    elastic.OnOutAnimationEndListeners.Do(this, [&] { arrived++; });
    elastic.StartAnimation();
    world.RunFor(0.2);
    EXPECT_NEAR(place(), 60, 5);
    elastic.StartAnimation();
    world.RunFor(0.25);
    EXPECT_EQ(place(), 100);
    EXPECT_EQ(arrived, 1);
    world.RunFor(0.7);
    EXPECT_EQ(place(), 20);
    EXPECT_FALSE(elastic.IsAnimating());
}

TEST_F(EffectsTest, AClipNowAndThen) {
    Assets::LoadText(
        R"(<clips><AnimationClip name="hop"><tracks><track what="scale" keys="0 1, 0.5 2 Linear"/></tracks></AnimationClip></clips>)",
        "test");
    auto& replay = Show<UIPlayAnimWithFrequence>(R"(<image name="it"><ClipPlayer clip="hop"/>
        <UIPlayAnimWithFrequence firstTimeFreqMin="1" firstTimeFreqMax="1" timeFreqMin="2" timeFreqMax="2"/></image>)");
    std::string times;
    for (int tenth = 0; tenth < 60; tenth++) {
        world.RunFor(0.1);
        times += replay.Get<ClipPlayer>()->IsPlaying() ? "x" : ".";
    }
    EXPECT_NEAR(static_cast<double>(times.find('x')), 10, 1) << times;
    EXPECT_NEAR(static_cast<double>(times.find('x', 20)), 35, 2) << times;
}

TEST_F(EffectsTest, ImagesFloatFromAPool) {
    auto& images =
        Show<UIFloatingImageController>(R"(<place name="it"><UIFloatingImageController itemTemplate="drop" poolSize="3" startPos="0 0 0"
        endPos="0 10 0" floatingDurationMin="2" floatingDurationMax="2" spawnFrequencyMin="0.4" spawnFrequencyMax="0.4" endAlpha="0" sinCoeff="1"/>
        <image name="drop" sprite="icon_star"><UIFloatingImage/></image></place>)");
    auto flying = [&] {
        return std::ranges::count_if(images.Object().Children(), [](const SceneObject* child) { return child->IsActive(); });
    };
    world.RunFor(1);
    EXPECT_EQ(flying(), 0);
    images.StartSpawn();
    world.RunFor(0.5);
    EXPECT_EQ(flying(), 1);
    world.RunFor(1.5);
    EXPECT_EQ(flying(), 3) << "the fourth takes the first one's place";
    images.StopSpawn();
    world.RunFor(1);
    EXPECT_TRUE(images.isActive) << "the last ones land first";
    world.RunFor(1.5);
    EXPECT_FALSE(images.isActive);
    EXPECT_EQ(flying(), 0);
}

TEST_F(EffectsTest, GradientOfManyColours) {
    auto& colors =
        Show<MultiGradient>(R"(<image name="it"><MultiGradient gradient="#ff0000 #00ff00 #0000ff" textureSize="_32" angle="90"/></image>)");
    EXPECT_EQ(colors.LookUp()->Width(), 32);
    EXPECT_EQ(colors.LookUp()->Height(), 1);
    colors.SetTextureSize(MultiGradient::TextureSize::_64);
    EXPECT_EQ(colors.LookUp()->Width(), 64);
    const std::optional<Image> line = Image::FromPng(colors.EncodeTextureToPNG());
    ASSERT_TRUE(line);
    EXPECT_EQ(line->At(63, 0), (Color32{0, 0, 255, 255}));
}

TEST_F(EffectsTest, TheCameraOfTheMenusTravels) {
    auto& travels = Show<UITransitionManager>(R"(<object name="it"><UITransitionManager UI3DCamera="camera"><transitions>
          <item state="Default" camera="home"/>
          <item state="Shop" camera="shop" delayTimeBefore="0.2" duration="1" waitTimeAfter="0.3"/>
          <item state="Social"/>
        </transitions></UITransitionManager>
        <object name="camera"/><object name="home" position="1 0 0"/><object name="shop" position="5 0 0"/></object>)");
    auto place = [&] { return travels.UI3DCameraTranform->LocalPosition().x; };
    EXPECT_NEAR(place(), 1, 1e-4f);
    travels.SetState(UIStates::Shop);
    world.RunFor(0.2);
    EXPECT_NEAR(place(), 1, 0.01f);
    world.RunFor(0.5);
    EXPECT_NEAR(place(), 3, 0.2f);
    travels.SetState(UIStates::Shop);
    world.RunFor(0.6);
    EXPECT_NEAR(place(), 5, 1e-4f);
    EXPECT_TRUE(travels.IsMoving()) << "waits a little";
    world.RunFor(0.3);
    EXPECT_FALSE(travels.IsMoving());
    travels.SetState(UIStates::Social);
    EXPECT_FALSE(travels.UI3DCameraTranform->IsActive()) << "a state without a place switches it off";
}

}  // namespace
