#include "TestWorld.h"
#include "engine/objects/Layout.h"
#include "presentation/effects/EffectsManager.h"

namespace {

struct EffectWorld : TestWorld {
    EffectWorld() { Layout::AddFolder(ASSETS "/objects"); }
    ~EffectWorld() { Layout::ForgetAll(); }
    EffectsManager& effects = SceneObject::Create("Effects").Add<EffectsManager>();
};

}  // namespace

TEST(EffectsManager, HasAllThatTheGameAsksFor) {
    EffectWorld world;
    for (const char* name : {"Fx_PondWave_high", "Fx_PondWave_mid", "Fx_PondWave_low", "Fx_WaterSplash", "Fx_WaterTouch",
                             "Fx_SandImpactBig", "Fx_ShotNormal", "Fx_ShotPower", "Fx_IceTrail", "Fx_SandTrail", "Fx_WaterTrail",
                             "Fx_TurfImpact", "Fx_WoodImpact", "Fx_IceImpact", "Fx_HoleIn", "Fx_BallAppears"})
        EXPECT_TRUE(world.effects.AddEffect(name, {})) << name;
    EXPECT_FALSE(world.effects.AddEffect("Fx_Nobody", {}));
}

TEST(EffectsManager, UsesAgainWhatIsOver) {
    EffectWorld world;
    const auto play = [&](float lifetime = 0) { return world.effects.AddEffect("Fx_WaterSplash", {1, 0, 3}, 0.5f, lifetime); };
    SceneObject *first = play(), *second = play();
    EXPECT_NE(first, second);
    EXPECT_EQ(first->Position(), Vector3(1, 0, 3));
    EXPECT_EQ(first->LocalScale(), Vector3::one * 0.5f);
    world.RunFor(0.2);
    EXPECT_TRUE(first->IsActive());
    world.RunFor(5);
    EXPECT_FALSE(first->IsActive()) << "with its particles";
    EXPECT_EQ(play(0.1f), first);
    EXPECT_EQ(play(), second);
    world.RunFor(0.2);
    EXPECT_FALSE(first->IsActive()) << "its time is over";
    EXPECT_TRUE(second->IsActive());
    world.effects.ClearEffects();
    EXPECT_FALSE(second->IsActive()) << "the match is";
}
