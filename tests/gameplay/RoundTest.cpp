// Whole rounds: every built course is played with the rules of ball, cup and water.

#include <gmock/gmock.h>

#include <cstdlib>
#include <functional>

#include "MatchWorld.h"
#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "gameplay/course/CourseLayers.h"
#include "gameplay/hazards/MovingObject.h"
#include "gameplay/state/GameConstants.h"

namespace {

std::vector<const HoleConfig*> HolesWith(std::initializer_list<const char*> unwanted) {
    std::vector<const HoleConfig*> holes;
    for (const HoleConfig* hole : ConfigurationHandlers::Current().HolesConfigs->GetHoleConfigs())
        if (std::ranges::none_of(unwanted, [&](const char* part) { return hole->HoleTemplateName.find(part) != std::string::npos; }))
            holes.push_back(hole);
    return holes;
}

/// Many balls on one hole; they don't feel each other.
class Crowd {
public:
    Crowd(MatchWorld& match, int size) : match(match) {
        while (static_cast<int>(balls.size()) < size) {
            balls.emplace_back(&MatchWorld::AddPlayer());
            balls.back()->InitializeThePlayer(static_cast<std::uint32_t>(100 + balls.size()), "one of many");
        }
    }

    /// All from one place, as a ball that came to rest there.
    void Place(const Vector3& place) {
        for (const auto& ball : balls) {
            ball->MoveToSpawnPoint();
            ball->MoveInstantly(place, true, true);
        }
        match.RunFor(0.1);
    }

    /// One step of physics a frame, until all lie still. False when one never does.
    template <typename EachStep>
    bool UntilRest(EachStep eachStep) {
        for (int steps = 0; steps < 900; ++steps) {
            match.RunFrame(0.02);
            bool moves = false;
            for (const auto& ball : balls) {
                eachStep(*ball);
                moves |= !ball->IsInHole && (ball->Respawn().IsRespawning() || !ball->BallRigidbody().IsKinematic());
            }
            if (!moves) return true;
        }
        return false;
    }

    MatchWorld& match;
    std::vector<Ref<GolfPlayer>> balls;
};

Vector3 Towards(float degrees) {
    return Quaternion::AngleAxis(degrees, Vector3::up) * Vector3::forward;
}

/// Looks at every step of every ball for what no ball may do.
class Watch {
public:
    void Look(const GolfPlayer& ball) {
        const Step now{ball.BallRigidbody().Position(), ball.BallRigidbody().Velocity(), ball.Ground().IsOnGround};
        const Step last = std::exchange(steps.try_emplace(&ball, now).first->second, now);
        const bool isInPlay = !ball.IsInHole && !ball.Respawn().IsRespawning() && !ball.BallRigidbody().IsKinematic();
        int& slow = slowSteps[&ball];
        slow = isInPlay && now.speed.Length() < creeping ? slow + 1 : 0;
        EXPECT_NE(slow, longestCreep) << "hangs at " << now;
        if (!isInPlay) return;
        LookForWalls(last, now);
        const bool isAtCup = ball.IsMagnetized() || ball.GetDistanceFromCurrentHole() < 1;  // which throws up fast ones
        if (!isAtCup) LookForJumps(ball, last, now);
    }

private:
    struct Step {
        Vector3 place, speed;
        bool wasOnGround;  // before it
        friend std::ostream& operator<<(std::ostream& out, const Step& step) { return out << step.place.x << " " << step.place.z; }
    };
    static constexpr float creeping = 0.3f;
    static constexpr int longestCreep = 125;  // steps: 2.5 seconds

    static void LookForWalls(const Step& last, const Step& now) {
        const Vector3 way = now.place - last.place;
        const RayHit passed = Physics::Raycast({last.place, way.Normalized()}, way.Length(), CourseLayers::Ground(), Triggers::Ignore);
        if (passed) ADD_FAILURE() << "passes " << passed.collider->ObjectName() << " at " << now;
    }

    /// It rolls on over level ground, nothing pushes it, and yet it rises.
    static void LookForJumps(const GolfPlayer& ball, const Step& last, const Step& now) {
        constexpr float level = 5;  // degrees
        const bool wasRolling = last.wasOnGround && now.wasOnGround && std::fabs(last.speed.y) < 0.3f && ball.Ground().SlopeAngle < level;
        const bool rollsOn = Vector3::Angle(now.speed.Flat(), last.speed.Flat()) < 3 && now.speed.Length() < last.speed.Length() + 0.1f;
        if (!wasRolling || !rollsOn || now.speed.y - last.speed.y < 1 + 0.1f * now.speed.Length()) return;
        const Vector3 ahead = last.place + last.speed.Normalized() * (2 * ball.BallRadius()) + Vector3::up * 0.5f;
        const RayHit ground = Physics::Raycast({ahead, -Vector3::up}, 2, CourseLayers::Ground(), Triggers::Ignore);
        if (ground && Vector3::Angle(ground.normal, Vector3::up) < level) ADD_FAILURE() << "jumps on level ground at " << now;
    }

    std::map<const GolfPlayer*, Step> steps;
    std::map<const GolfPlayer*, int> slowSteps;
};

struct Shots {
    unsigned firstSeed = 7, rounds = 1;
};
/// More of them by hand: SHOTS=100,50 test_gameplay --gtest_filter=*Passes* plays 50 rounds on each hole, with the seeds from 100 on.
Shots ChosenShots() {
    Shots chosen;
    if (const char* wish = std::getenv("SHOTS")) std::sscanf(wish, "%u,%u", &chosen.firstSeed, &chosen.rounds);
    return chosen;
}

}  // namespace

TEST(Round, NoBallPassesAWallJumpsOnLevelGroundOrHangs) {
    MatchWorld match("forest_practice");
    MatchState& state = match.AddMatch();
    MovingOBJManager& obstacles = state.Object().Add<MovingOBJManager>();
    Crowd crowd(match, 24);
    const Shots shots = ChosenShots();
    for (const HoleConfig* config : HolesWith({})) {
        match.Play(config->HoleTemplateName);
        const std::vector<POI>& way = match.hole->graph->AIGraphData->newPois;
        const float above = match.hole->Object().Position().y + 1;
        for (unsigned seed = shots.firstSeed; seed < shots.firstSeed + shots.rounds; ++seed) {
            SCOPED_TRACE(config->HoleTemplateName + ", seed " + std::to_string(seed));
            state.Clock.StartTime();
            obstacles.OnMatchStart(state.Clock);
            Random random(seed);
            for (const auto& ball : crowd.balls) {
                ball->MoveToSpawnPoint();
                const Vector3 place =
                    way[static_cast<size_t>(random.Whole(0, static_cast<int>(way.size()) - 1))].Position;  // not in the cup
                const RayHit ground =
                    Physics::Raycast({place + Vector3::up * above, -Vector3::up}, 3, CourseLayers::Ground(), Triggers::Ignore);
                if (ground) ball->MoveInstantly(ground.point + Vector3::up * ball->BallRadius(), true, true);
            }
            match.RunFor(0.1);
            for (const auto& ball : crowd.balls) ball->OnShoot(random.Fraction(0.2f, 1), Towards(random.Fraction(0, 360)));
            Watch watch;
            EXPECT_TRUE(crowd.UntilRest([&](const GolfPlayer& ball) { watch.Look(ball); })) << "a ball never rests";
        }
    }
}

/// Shots of others and of bots are played again from their start: all screens must see the same.
TEST(Round, AShotEndsAtTheSamePlaceAtAnyFrameRateWhateverElseRolls) {
    MatchWorld match("forest_practice");
    MatchState& state = match.AddMatch();
    MovingOBJManager& obstacles = state.Object().Add<MovingOBJManager>();
    GolfPlayer& other = MatchWorld::AddPlayer();
    other.InitializeThePlayer(2, "somebody else");
    const auto shoot = [&](float aside, bool alone, const std::function<double(int)>& lengthOfFrame) {
        match.player->MoveToSpawnPoint();
        other.MoveToSpawnPoint();
        match.RunFor(0.2);
        state.Clock.StartTime();
        obstacles.OnMatchStart(state.Clock);
        if (!alone) other.OnShootFromNetwork({-aside * 9, 0, 12}, match.Ball());
        match.player->OnShootFromNetwork({aside * 12, 0, 14}, match.Ball());
        for (int frame = 0; frame < 2000 && !match.player->BallRigidbody().IsKinematic(); ++frame) match.RunFrame(lengthOfFrame(frame));
        return match.Ball();
    };
    for (const char* hole : {"forest_brook", "forest_windmill", "forest_old_bridge", "desert_canyon"}) {
        match.Play(hole);
        for (const float aside : {-0.3f, 0.0f, 0.1f, 0.4f}) {
            SCOPED_TRACE(std::string(hole) + " " + std::to_string(aside));
            const Vector3 at60 = shoot(aside, true, [](int) { return 1.0 / 60; });
            EXPECT_EQ(at60, shoot(aside, false, [](int) { return 1.0 / 30; }));
            EXPECT_EQ(at60, shoot(aside, false, [](int frame) { return 0.004 + 0.007 * (frame * 7 % 11); }));
        }
    }
}

/// Tries many shots beside each other and replays the best, as another client does: it must end where the first one ended.
TEST(Round, EveryHoleCanBePlayedWithAFirstClub) {
    MatchWorld match("forest_practice");
    MatchState& state = match.AddMatch();
    MovingOBJManager& obstacles = state.Object().Add<MovingOBJManager>();
    const auto startClock = [&] {  // both shots meet the obstacles in the same places
        state.Clock.StartTime();
        obstacles.OnMatchStart(state.Clock);
    };
    constexpr int tries = 40;
    Crowd crowd(match, tries);
    for (const HoleConfig* config : HolesWith({"shootout", "luckyshot"})) {
        SCOPED_TRACE(config->HoleTemplateName);
        match.Play(config->HoleTemplateName);
        int strokes = 0;
        for (; !match.player->IsInHole && strokes < config->Par + 2; ++strokes) {
            const Vector3 place = match.Ball();
            crowd.Place(place);
            const Vector3 way = match.hole->GetHolePos() - place;
            const float straight = std::atan2(way.x, way.z) * Scalar::radiansToDegrees;
            std::vector<Vector3> launches;
            startClock();
            for (int i = 0; i < tries; ++i) {
                const float aside = static_cast<float>(i % 20 - 10) * (way.Length() < 8 ? 1.0f : 9.0f);
                const float power =
                    GameConstants::OfPlayers().EvaluatePowerByDistance(0, way.Length()) * (0.8f + 0.2f * static_cast<float>(i / 20));
                GolfPlayer& ball = *crowd.balls[static_cast<size_t>(i)];
                ball.OnShoot(std::min(power, 1.0f), Towards(straight + aside));
                launches.push_back(ball.BallRigidbody().Velocity());
            }
            crowd.UntilRest([](GolfPlayer&) {});
            const auto left = [&](const Ref<GolfPlayer>& ball) {
                return ball->IsInHole ? -1 : match.hole->graph->DistanceFromGoal(ball->BallRigidbody().Position());
            };
            const auto best = std::ranges::min_element(crowd.balls, {}, left);
            startClock();
            match.player->OnShootFromNetwork(launches[static_cast<size_t>(best - crowd.balls.begin())], (*best)->LastShotPoint());
            EXPECT_TRUE(match.UntilRest());
            EXPECT_EQ(match.player->IsInHole, (*best)->IsInHole);
            EXPECT_TRUE(match.player->IsInHole || Vector3::Distance(match.Ball(), (*best)->BallRigidbody().Position()) < 0.01f);
        }
        EXPECT_TRUE(match.player->IsInHole) << "after " << strokes << " strokes";
    }
}
