#include "core/scene/DatabaseHandler.h"
#include "engine/animation/Animator.h"
#include "engine/canvas/CanvasWorld.h"
#include "engine/canvas/ImageView.h"
#include "engine/math/Easing.h"
#include "presentation/UICamera3DManager.h"
#include "rewards/BoxData.h"
#include "rewards/RandomCardAnim.h"
#include "rewards/RevealEffectsElement.h"

namespace {

TEST(BoxDatabase, HasAModelForEveryCategoryThatAppearsAndOpens) {
    CanvasWorld world;
    Assets::LoadFolder(ASSETS "/clips");
    Assets::LoadText(*Files::Read(ASSETS "/data/boxes.xml"), "boxes.xml");
    Layout::AddFolder(ASSETS "/objects");
    auto& handler = SceneObject::Create("Databases").Add<DatabaseHandler>();
    handler.databases = {Ref<Asset>(Assets::Find<BoxDatabase>("BoxDatabase"))};

    const auto& boxes = DatabaseHandler::GetDatabaseOfType<BoxDatabase>();
    boxes.CheckAllResources();
    for (BoxCategory category : AllValues<BoxCategory>()) {
        SCOPED_TRACE(Name(category));
        const BoxData* box = boxes.Get(Name(category));
        ASSERT_TRUE(box);
        EXPECT_EQ(box->category, category);
        EXPECT_TRUE(box->icon && box->shopUIInfo.BackgroundSprite);
        EXPECT_TRUE(Layout::Load(box->FxOpen) && Layout::Load(box->FxGolden));

        SceneObject* model = Layout::Create(box->boxMdl);
        ASSERT_TRUE(model);
        Animator& animator = *model->Get<Animator>();
        animator.SetController(box->runtimeAnimatorController.Get());
        const Vector3 closed = model->Find("body")->LocalPosition();
        ASSERT_TRUE(animator.Play("Appear"));
        world.RunFrame();
        EXPECT_GT(model->Find("body")->LocalPosition().y, closed.y + 1) << "falls in from above";
        EXPECT_TRUE(animator.Play("Open"));
        model->DestroyNow();
    }
}

TEST(RandomCardAnim, GlowsInTurnsWhileItIsShown) {
    CanvasWorld world;
    SceneObject& card = world.Show(
        R"(<object name="glow"><RandomCardAnim premiumObjects="first" vipObjects="second" premiumColor="#FF000080" vipColor="#0000FF"/>
                                        <image name="first"/><image name="second"/></object>)");
    auto& glow = *card.GetInChildren<RandomCardAnim>();
    const auto colour = [&](const char* name) { return card.FindDeep(name)->Get<ImageView>()->GetColor(); };
    const float half = 128 / 255.0f;

    EXPECT_TRUE(glow.IsAnimating());
    EXPECT_NEAR(colour("first").a, 0, 0.1f);
    EXPECT_NEAR(colour("second").a, half, 0.1f);
    world.RunFor(glow.timeForFade / 2);
    EXPECT_NEAR(colour("first").a, Easing::EaseOutCubic(0.5f, 0, 1, 1), 0.05f);
    EXPECT_EQ(colour("first").WithAlpha(1), glow.vipColor);
    world.RunFor(glow.timeForFade / 2 + 0.05f);
    EXPECT_EQ(colour("first").a, 1);
    EXPECT_EQ(colour("second"), glow.premiumColor.WithAlpha(0));

    glow.vipColor = Color::white;  // counts from the next round on
    world.RunFor(0.5);
    EXPECT_EQ(colour("first").WithAlpha(1), Color(0, 0, 1));
    world.RunFor(glow.timeForFade + 0.5);
    EXPECT_EQ(colour("first").WithAlpha(1), Color::white);

    glow.Object().SetActive(false);
    EXPECT_FALSE(glow.IsAnimating());
    glow.Object().SetActive(true);
    world.RunFrame();
    EXPECT_TRUE(glow.IsAnimating());
}

TEST(RevealEffects, OfACardAreSwitchedOneByOne) {
    CanvasWorld world;
    SceneObject& card = world.Show(R"(
        <object name="card">
          <RevealEffectsElement>
            <effectList>
              <effect effectType="Vip" parent="vip" particleSystem="sparks" shakeDispatcher="vip" toDisableWhenTurned="back"/>
              <effect effectType="Random" parent="random"/>
            </effectList>
          </RevealEffectsElement>
          <object name="vip" active="false"><ShakeDispatcher/><object name="sparks"><ParticleSystem/></object><object name="back"/></object>
          <object name="random"><RandomCardAnim/></object>
        </object>)");
    auto& effects = *card.GetInChildren<RevealEffectsElement>();
    const auto isOn = [&](const char* name) { return card.FindDeep(name)->IsActiveSelf(); };
    using enum RevealEffectsTypes;

    effects.SetActiveEffectByType(Vip, true);
    effects.SetBackOverEnable(Vip, false);
    effects.SetShakeDispatcherEnable(Vip, false);
    EXPECT_TRUE(isOn("vip") && isOn("random") && !isOn("back"));
    EXPECT_FALSE(effects.GetShakeDispatcher(Vip)->isEnabled);
    EXPECT_EQ(effects.GetParticleSystems(Vip).size(), 1u);

    const auto& glow = *card.GetInChildren<RandomCardAnim>();
    EXPECT_TRUE(glow.IsAnimating());
    effects.SetActiveEffectByType(Random, false);
    EXPECT_FALSE(glow.IsAnimating());

    effects.SetActiveEffectByType(Premium, true);  // this card has none
    effects.SetShakeDispatcherEnable(Premium, true);
    effects.SetShakeDispatcherEnable(Random, true);
    EXPECT_TRUE(effects.GetParticleSystems(Premium).empty());
}

}  // namespace
