#include "TestWorld.h"
#include "engine/objects/Layout.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/TrailRenderer.h"

TEST(Particles, LiveAndDieWithoutARenderer) {
    TestWorld world;
    auto& system = SceneObject::Create("Sparks").Add<ParticleSystem>();
    auto& child = SceneObject::Create("Smoke", &system.Object()).Add<ParticleSystem>();
    child.looping = true;
    system.playOnWake = false;
    system.Stop(true, true);
    EXPECT_FALSE(system.IsAlive());

    system.duration = 0.5f;
    system.rate = 20;
    system.lifetime = {1, 1};
    system.bursts = {{0, 30}};
    system.Play(false);
    world.RunFor(0.6);
    EXPECT_NEAR(system.ParticleCount(), 40, 1) << "a burst of 30, and 20 a second for half a second";
    EXPECT_FALSE(system.IsPlaying());
    EXPECT_TRUE(system.IsAlive(false));
    world.RunFor(1.0);
    EXPECT_FALSE(system.IsAlive());

    system.Play();
    EXPECT_TRUE(child.IsPlaying());
    world.RunFor(3);
    EXPECT_FALSE(system.IsAlive(false));
    EXPECT_TRUE(system.IsAlive(true)) << "the one below goes round and round";

    system.Simulate(0.3f, false);
    EXPECT_EQ(system.ParticleCount(), 36);
    world.RunFor(1);
    EXPECT_EQ(system.ParticleCount(), 36) << "stands still until it is played";
    system.Play(false);
    system.emitting = false;
    world.RunFor(0.1);
    EXPECT_EQ(system.ParticleCount(), 36);
    system.Stop(true, true);
    EXPECT_FALSE(system.IsAlive());
}

TEST(Particles, AreMadeByDesigners) {
    TestWorld world;
    Ref<SceneObject> effect =
        Layout::Parse(R"(<object name="Splash"><ParticleSystem rate="0" shape="Hemisphere" lifetime="0.4 0.8" speed="2 3" gravity="9.8"
        colors="#FFFFFF #FFFFFF00" sizes="0,1 1,0"><bursts><burst time="0" count="12"/></bursts></ParticleSystem></object>)",
                      "splash.xml");
    ASSERT_TRUE(effect);
    SceneObject& splash = SceneObject::Clone(*effect);
    world.RunFrame();
    world.RunFrame();
    EXPECT_EQ(splash.Get<ParticleSystem>()->ParticleCount(), 12);
    effect->DestroyNow();
}

TEST(Trail, FollowsItsObjectAndFades) {
    TestWorld world;
    SceneObject& ball = SceneObject::Create("Ball");
    auto& trail = ball.Add<TrailRenderer>();
    trail.time = 0.2f;
    for (int i = 0; i < 60; i++) {
        ball.SetPosition(ball.Position() + Vector3(0.1f, 0, 0));
        world.RunFrame();
    }
    EXPECT_NEAR(trail.PointCount(), 12, 2) << "a fifth of a second of it is left";
    trail.emitting = false;
    ball.SetPosition({100, 0, 0});
    world.RunFrame();
    EXPECT_LT(trail.PointCount(), 13) << "a jump without emission leaves no line";
    trail.Clear();
    EXPECT_EQ(trail.PointCount(), 0);
}
