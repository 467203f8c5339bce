#include <gtest/gtest.h>

#include "TestWorld.h"
#include "engine/time/Clocks.h"
#include "gameplay/hazards/ForceZones.h"
#include "gameplay/hazards/MovingObject.h"
#include "gameplay/state/MatchTime.h"

namespace {

template <typename T>
T& Obstacle(const Vector3& speed) {
    T& obstacle = SceneObject::Create("Obstacle").Add<T>();
    obstacle.MovingData.Speed = speed;
    return obstacle;
}

}  // namespace

TEST(MovingCube, SlidesToAndFroByTheClockAlone) {
    TestWorld world;
    auto& block = Obstacle<MovingCube>({0, 0, 1});
    block.MovingData.TotalDistance = 4;
    block.MovingData.Center = &SceneObject::Create("Center");
    block.Initialize();
    EXPECT_EQ(block.Object().Position(), Vector3(0, 0, -2));

    struct Case {
        float time, z, cursor;
        bool isOutward;
    };
    for (auto [time, z, cursor, isOutward] :
         {Case{0, 0, 0, true}, Case{1, -1, 0.25f, true}, Case{4, 2, 0, false}, Case{6, 0, 0.5f, false}}) {
        SCOPED_TRACE(time);
        block.Move(time);
        EXPECT_NEAR(block.Object().Position().z, z, 1e-4f);
        EXPECT_NEAR(block.MonkeyData.AnimationCursor, cursor, 1e-4f);
        EXPECT_EQ(block.MonkeyData.Direction, isOutward);
    }
}

TEST(RotatingObject, KnowsItsSector) {
    TestWorld world;
    auto& gate = Obstacle<RotatingObject>({0, 90, 0});
    gate.doors = 4;
    gate.Move(1.5f);
    EXPECT_NEAR(Scalar::DeltaAngle(gate.Object().EulerAngles().y, 135), 0, 0.01f);
    EXPECT_NEAR(gate.MonkeyData.AnimationCursor, 0.5f, 1e-4f);
}

TEST(PendulumObject, SwingsFromSideToSide) {
    TestWorld world;
    auto& pendulum = Obstacle<PendulumObject>({0, 0, 60});
    struct Case {
        float time, angle;
        bool isForward;
    };
    for (auto [time, angle, isForward] : {Case{0, -30, false}, Case{0.5f, 0, true}, Case{1, 30, true}, Case{1.5f, 0, false}}) {
        SCOPED_TRACE(time);
        pendulum.Move(time);
        EXPECT_NEAR(Scalar::DeltaAngle(0, pendulum.Object().EulerAngles().z), angle, 0.01f);
        EXPECT_EQ(pendulum.MonkeyData.Direction, isForward);
    }
}

/// Whatever the pictures do, a step finds the obstacle where the same step of the match found it before.
TEST(MovingOBJManager, GoesWithTheStepsAndFollowsTheClock) {
    const auto play = [](std::initializer_list<double> frames) {
        TestWorld world;
        SceneObject& object = SceneObject::Create("Match");
        object.Add<MonoEventsEngine>();
        auto& manager = object.Add<MovingOBJManager>();
        auto& gate = Obstacle<RotatingObject>({0, 10, 0});
        world.RunFrame();
        MatchTime clock;
        clock.StartTime();
        manager.OnMatchStart(clock);
        for (double passed = 0; passed < 2;)
            for (double frame : frames) {
                world.RunFrame(frame);
                passed += frame;
                const float steps = gate.Object().EulerAngles().y / (10 * FrameTime::FixedStep());
                EXPECT_NEAR(steps, std::round(steps), 0.01f) << "between two steps";
                EXPECT_NEAR(gate.Object().EulerAngles().y / 10, clock.MatchTimeSEC(), 0.061f);
            }
        constexpr double pause = 3.3;
        world.RunFrame(pause);
        world.RunFor(0.1);
        EXPECT_NEAR(gate.Object().EulerAngles().y / 10, clock.MatchTimeSEC(), 0.061f);
        manager.OnMatchEnded();
        const float last = gate.Object().EulerAngles().y;
        world.RunFor(0.5);
        EXPECT_EQ(gate.Object().EulerAngles().y, last);
    };
    play({1.0 / 60});
    play({1.0 / 30});
    play({0.01, 0.09, 0.02});
}

TEST(ForceGeyser, EruptsInRounds) {
    TestWorld world;
    auto& data = Assets::Create<ForceGeyserData>("test");
    data.fxTimeLoop = 4;
    data.ApplyForceDelay = 1;
    auto& geyser = Obstacle<ForceGeyser>({});
    geyser.Data = &data;
    geyser.Move(1);
    EXPECT_FLOAT_EQ(geyser.MonkeyData.AnimationCursor, 0.5f);
    geyser.Move(3);
    EXPECT_FLOAT_EQ(geyser.MonkeyData.AnimationCursor, 0);
    Assets::UnloadAll();
}
