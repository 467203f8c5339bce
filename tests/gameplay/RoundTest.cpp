// Whole rounds: every built course is played with the rules of ball, cup and water.

#include <gmock/gmock.h>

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

    /// One step of physics a frame, until all lie still.
    template <typename EachStep>
    void UntilRest(EachStep eachStep) {
        for (int steps = 0; steps < 900; ++steps) {
            match.RunFrame(0.02);
            bool moves = false;
            for (const auto& ball : balls) {
                eachStep(*ball);
                moves |= !ball->IsInHole && (ball->Respawn().IsRespawning() || !ball->BallRigidbody().IsKinematic());
            }
            if (!moves) return;
        }
    }

    MatchWorld& match;
    std::vector<Ref<GolfPlayer>> balls;
};

Vector3 Towards(float degrees) {
    return Quaternion::AngleAxis(degrees, Vector3::up) * Vector3::forward;
}

}  // namespace

TEST(Round, NoBallPassesAKerbOrJumpsOnTheTurf) {
    MatchWorld match("forest_practice");
    match.AddMatch();
    Crowd crowd(match, 24);
    Random random(7);
    for (const HoleConfig* config : HolesWith({})) {
        SCOPED_TRACE(config->HoleTemplateName);
        match.Play(config->HoleTemplateName);
        std::map<const GolfPlayer*, Vector3> before, speedBefore;
        for (const auto& ball : crowd.balls) {
            ball->MoveToSpawnPoint();
            const std::vector<POI>& way = match.hole->graph->AIGraphData->newPois;
            const Vector3 place = way[static_cast<size_t>(random.Whole(0, static_cast<int>(way.size())))].Position;
            const RayHit ground = Physics::Raycast({place + Vector3::up, -Vector3::up}, 3, CourseLayers::Ground(), Triggers::Ignore);
            if (ground) ball->MoveInstantly(ground.point + Vector3::up * ball->BallRadius(), true, true);
            before[ball.Get()] = ball->BallRigidbody().Position();
        }
        match.RunFor(0.1);
        for (const auto& ball : crowd.balls) ball->OnShoot(random.Fraction(0.2f, 1), Towards(random.Fraction(0, 360)));
        crowd.UntilRest([&](GolfPlayer& ball) {
            const Vector3 now = ball.BallRigidbody().Position(), speed = ball.BallRigidbody().Velocity();
            const Vector3 last = std::exchange(before[&ball], now), lastSpeed = std::exchange(speedBefore[&ball], speed);
            if (ball.IsInHole || ball.Respawn().IsRespawning() || ball.BallRigidbody().IsKinematic()) return;
            const Vector3 step = now - last;
            const RayHit passed = Physics::Raycast({last, step.Normalized()}, step.Length(), CourseLayers::Ground(), Triggers::Ignore);
            EXPECT_FALSE(passed) << "through " << passed.collider->ObjectName() << " at " << passed.point.x << " " << passed.point.z;

            const bool rollsOn = Vector3::Angle({speed.x, 0, speed.z}, {lastSpeed.x, 0, lastSpeed.z}) < 3;
            const bool wasRolling = std::fabs(lastSpeed.y) < 0.3f && ball.Ground().IsOnGround && ball.Ground().SlopeAngle < 5;
            if (!rollsOn || !wasRolling || ball.IsMagnetized() || ball.IsInForceTrigger() || ball.GetDistanceFromCurrentHole() < 1) return;
            const Vector3 ahead = last + lastSpeed.Normalized() * (2 * ball.BallRadius()) + Vector3::up * 0.5f;
            const RayHit next = Physics::Raycast({ahead, -Vector3::up}, 2, CourseLayers::Ground(), Triggers::Ignore);
            if (!next || Vector3::Angle(next.normal, Vector3::up) > 5) return;  // it has come to a ramp
            constexpr float gentleRise = 0.1f;
            EXPECT_LT(speed.y - lastSpeed.y, 0.7f + gentleRise * speed.Length()) << "jumps on the turf at " << now.x << " " << now.z;
        });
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
