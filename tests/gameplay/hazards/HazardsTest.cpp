#include <gtest/gtest.h>

#include "MatchWorld.h"
#include "config/TerrainType.h"
#include "engine/math/Bounds.h"
#include "engine/physics/Collider.h"
#include "gameplay/hazards/ForceZones.h"
#include "gameplay/hazards/HoleTrigger.h"
#include "gameplay/hazards/MovingObject.h"
#include "gameplay/hazards/Water.h"

namespace {

/// A ball on a course with obstacles, thrown wherever a test wants it.
struct HazardWorld : MatchWorld {
    using MatchWorld::MatchWorld;

    template <typename T>
    SceneObject& The() const {
        T* found = hole->Object().GetInChildren<T>();
        Expect(found != nullptr, "the hole has none of it");
        return found->Object();
    }
    void Throw(const Vector3& from, const Vector3& velocity) {
        PlaceBall(from);
        RigidBody& body = player->BallRigidbody();
        body.SetKinematic(false);
        body.useGravity = true;
        body.SetVelocity(velocity);
    }
    float Highest(double seconds) {
        float highest = Ball().y;
        for (double passed = 0; passed < seconds; passed += 0.02) {
            RunFrame(0.02);
            highest = std::max(highest, Ball().y);
        }
        return highest;
    }
};

constexpr Vector3 overGround{0, 0.12f, 0};

}  // namespace

TEST(HoleTrigger, EndsTheHoleOnce) {
    HazardWorld world("forest_practice");
    int scored = 0;
    world.player->BeginHoleReached.Do(world.player.Get(), [&] { ++scored; });
    world.Throw(world.hole->GetHolePos() + Vector3{0, 0.6f, 0}, {});
    world.RunFor(1.5);
    EXPECT_EQ(scored, 1);
}

TEST(Wind, BlowsAcrossTheWay) {
    HazardWorld world("desert_dune_ridge");
    const SceneObject& wind = world.The<ForceTrigger>();
    const Vector3 along = Vector3::Cross(wind.Forward(), Vector3::up);
    const Vector3 middle = wind.Position() + wind.Forward() * 4;
    world.Throw(middle - along * 3 + overGround, along * 9);
    world.RunFor(0.8);
    EXPECT_GT(Vector3::Dot(world.Ball() - middle, wind.Forward()), 0.3f);
}

TEST(Geyser, ThrowsUpWhoWaitsOnIt) {
    HazardWorld world("desert_oasis");
    const Vector3 spring = world.The<ForceGeyser>().Position();
    world.Throw(spring + overGround, {});
    EXPECT_GT(world.Highest(5), spring.y + 1);
    EXPECT_TRUE(world.UntilRest());
    EXPECT_GT(Vector3::Distance(world.Ball(), spring), 2) << "it would be thrown up again";
}

TEST(Magnet, BendsTheWayAndLetsGo) {
    HazardWorld world("snow_frozen_lake");
    const Vector3 post = world.The<Magnet>().Position();
    world.Throw(post + Vector3{-2, 0.12f, -5}, {0, 0, 8});
    world.RunFor(1);
    EXPECT_GT(world.Ball().x, post.x - 1.9f);
    EXPECT_TRUE(world.UntilRest());
}

TEST(Bumper, KicksHarderThanAWall) {
    HazardWorld world("desert_rush_slide");
    const Vector3 bumper = world.The<AddImpulseOnCollision>().Position();
    world.Throw(bumper + Vector3{0, 0.3f, -1.6f}, {0, 0, 4});
    world.RunFor(0.35);
    EXPECT_LT(world.player->BallRigidbody().Velocity().z, -4.5f);
}

/// Wherever an obstacle sweeps, a ball goes on until it is out of the way, and can be shot then.
TEST(MovingObject, LetsNoBallRestInItsWay) {
    struct Case {
        const char* hole;
        std::vector<Vector3> places;  // from the middle of its way
    };
    for (const auto& [name, places] :
         {Case{"snow_icefall", {{0.7f, 0, 0}, {0, 0, 1}, {-0.9f, 0, -0.4f}}},
          Case{"desert_canyon", {{0, 0, 0.45f}, {2.2f, 0, 0}, {-2.2f, 0, 0.1f}}},
          Case{"forest_old_bridge", {{1.2f, 0, 0.3f}, {-0.6f, 0, 0}}}, Case{"forest_windmill", {{0.4f, 0, 0.1f}, {-0.4f, 0, -0.2f}}}}) {
        SCOPED_TRACE(name);
        HazardWorld world(name);
        const SceneObject& sweep = *world.hole->Object().FindDeep("Sweep");
        for (const Vector3& place : places) {
            SCOPED_TRACE(testing::Message() << place.x << " " << place.z);
            world.Throw(sweep.Position() + place - Vector3::up * 0.2f, {0.1f, 0, 0});
            EXPECT_TRUE(world.UntilRest(12));
            world.RunFor(0.1);
            EXPECT_FALSE(world.player->IsInMovingArea());
            EXPECT_TRUE(world.player->CanShoot());
        }
    }
}

TEST(Brook, TakesBallsAlongAndLetsGo) {
    HazardWorld world("forest_stream");
    const SceneObject& current = world.The<ForceTrigger>();
    const Vector3 middle = current.Position();
    world.Throw(middle + Vector3{0, 0.15f, 0}, {});
    world.RunFor(0.5);
    EXPECT_TRUE(world.player->Ground().IsOn(TerrainType::Water));
    EXPECT_FALSE(world.player->CanShoot());
    EXPECT_TRUE(world.UntilRest(30));
    EXPECT_GT(Vector3::Dot(world.Ball() - middle, current.Forward()), 3);
    world.RunFor(0.1);
    EXPECT_TRUE(world.player->CanShoot());
}

TEST(Pond, SkipsFlatBallsAndBringsSunkenOnesBack) {
    HazardWorld world("forest_twin_ponds");
    const SceneObject& pond = world.The<PondWaterBounce>();
    const Bounds water = pond.Get<Collider>()->WorldBounds();
    const Vector3 middle{water.Center().x, water.highest.y, water.Center().z};

    world.Throw(middle + Vector3{0, 0.4f, -2.5f}, {0, -1, 12});
    EXPECT_GT(world.Highest(0.6), middle.y + 0.3f);

    const Vector3 tee = world.hole->GetSpawnPoint(0)->Object().Position();
    world.player->MoveToSpawnPoint();
    world.Throw(middle + Vector3{0, 3, 0}, {0, -5, 0});
    EXPECT_TRUE(world.UntilRest());
    EXPECT_LT(Vector3::Distance(world.Ball(), tee), 0.5f);
}
