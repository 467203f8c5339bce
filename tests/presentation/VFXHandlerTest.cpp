#include "TestWorld.h"
#include "engine/picture/ParticleSystem.h"
#include "presentation/effects/VFXHandler.h"

namespace {

template <typename T>
T& Template(const char* name, float lifetime) {
    SceneObject& object = SceneObject::Create(name);
    object.SetActive(false);
    object.SetLocalScale({2, 2, 2});
    auto& particles = object.Add<ParticleSystem>();
    particles.rate = 0;
    particles.duration = 0.1f;
    particles.bursts = {{0, 3}};
    particles.lifetime = {lifetime, lifetime};
    return object.Add<T>();
}

}  // namespace

TEST(VFXHandler, UsesAgainWhatIsOver) {
    TestWorld world;
    SceneObject& object = SceneObject::Create("Effects");
    object.SetActive(false);
    auto& effects = object.Add<VFXHandler>();
    effects.vfxSandImpactTemplate = &Template<VFXSandImpact>("Impact", 0.5f);
    effects.vfxSandTrailTemplate = &Template<VFXSandTrail>("Trail", 0.5f);
    object.SetActive(true);

    VFXSandImpact& first = effects.Play<VFXSandImpact>({1, 0, 3}, 0.5f);
    VFXSandImpact& second = effects.Play<VFXSandImpact>({0, 0, 0});
    EXPECT_NE(&first, &second);
    EXPECT_EQ(first.Object().Position(), Vector3(1, 0, 3));
    EXPECT_EQ(first.Object().LocalScale(), Vector3::one) << "half of its template";
    world.RunFor(0.3);
    EXPECT_TRUE(first.IsAlive());
    world.RunFor(0.5);
    EXPECT_FALSE(first.Object().IsActive()) << "back by itself";
    EXPECT_EQ(&effects.Play<VFXSandImpact>({}), &first);
    EXPECT_EQ(effects.Get<VFXSandImpact>().Object().Parent(), &object);

    VFXSandTrail& trail = effects.Play<VFXSandTrail>({});
    world.RunFor(2);
    EXPECT_TRUE(trail.Object().IsActive()) << "until it is given back";
    effects.Recycle(trail);
    EXPECT_EQ(&effects.Get<VFXSandTrail>(), &trail);

    effects.DeRegister<VFXSandTrail>();
    EXPECT_ANY_THROW(effects.Get<VFXSandTrail>());
}
