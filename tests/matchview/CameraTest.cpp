// How the camera behaves on every hole, whatever a player does.
#include "GameOfTest.h"
#include "PlayedHole.h"
#include "engine/math/Random.h"
#include "engine/physics/Physics.h"
#include "gameplay/ball/BallRespawn.h"
#include "gameplay/course/AIGraph.h"
#include "gameplay/course/Hole.h"
#include "matchview/camera/CameraShake.h"

namespace {

/// Looks through the match's camera, frame by frame.
class Eye {
public:
    explicit Eye(PlayedHole& hole) : hole(hole) { Blink(); }

    /// What comes next is seen anew: the ball was put somewhere else, behind a dark screen.
    void Blink() { framesSeen = 0; }

    void Look() {
        const SceneObject& camera = Camera::Main()->Object();
        const Vector3 ball = hole.Place();
        constexpr float thrown = 1.5f;  // farther than it can fly in a frame
        if (framesSeen > 0 && Vector3::Distance(ball, lastBall) > thrown) Blink();
        const Vector3 speed = (camera.Position() - lastPlace) * framesASecond;
        const float turning = Quaternion::Angle(lastRotation, camera.Rotation()) * framesASecond;
        if (framesSeen > 2) {
            jerk = std::max(jerk, (speed - lastSpeed).Length());
            twitch = std::max(twitch, std::fabs(turning - lastTurning));
            CheckGround(camera.Position());
        }
        framesSeen++;
        lastPlace = camera.Position();
        lastRotation = camera.Rotation();
        lastSpeed = speed;
        lastTurning = turning;
        lastBall = ball;
    }
    void CheckBall() {
        const Vector3 seen = Camera::Main()->WorldToViewport(AimedBall::Place(hole.Player()));
        leftmost = std::min(leftmost, seen.x);
        rightmost = std::max(rightmost, seen.x);
        lowest = std::min(lowest, seen.y);
        highest = std::max(highest, seen.y);
    }

    float jerk = 0;                                              // units a second, from one frame to the next
    float twitch = 0;                                            // degrees a second
    float clearance = 100;                                       // above the ground
    float leftmost = 1, rightmost = 0, lowest = 1, highest = 0;  // the ball, in parts of the picture

private:
    void CheckGround(const Vector3& place) {
        constexpr float above = 5, below = 10;
        const Vector3 solid = place + Vector3::up * hole.Player().CurrentHole()->CurrentLevelOffset();
        const RayHit ground = Physics::Raycast({solid + Vector3::up * above, -Vector3::up}, above + below,
                                               Layers::Mask("Ground", "Environment"), Triggers::Ignore);
        if (ground && ground.collider->Object().tag != "Wood") clearance = std::min(clearance, ground.distance - above);
    }

    static constexpr float framesASecond = 60;
    PlayedHole& hole;
    int framesSeen = 0;
    Vector3 lastPlace, lastSpeed, lastBall;
    Quaternion lastRotation;
    float lastTurning = 0;
};

std::vector<int> AllHoles() {
    UiWorld world;
    UseBuiltInConfiguration();
    std::vector<int> ids;
    for (const HoleConfig* hole : ConfigurationHandlers::Current().HolesConfigs->GetHoleConfigs()) ids.push_back(hole->ID);
    return ids;
}

}  // namespace

TEST(MatchCamera, MovesSmoothlyOnEveryHole) {
    for (int id : AllHoles()) {
        SCOPED_TRACE(id);
        PlayedHole hole(id);
        Random random(static_cast<std::uint64_t>(id));
        Eye eye(hole);
        for (int shot = 0; shot < 3; ++shot) {
            hole.UntilRest();
            hole.RunFor(0.5);
            hole.DrawBack(random.Fraction(0.4f, 1), random.Fraction(-40, 40));
            hole.LetGo();
            eye.Blink();
            for (int frame = 0; frame < 300; ++frame) {
                hole.RunFrame();
                eye.Look();
                if (!hole.Player().Respawn().IsRespawning()) eye.CheckBall();  // a lost one is let go
            }
        }
        EXPECT_LT(eye.jerk, 8);
        EXPECT_LT(eye.twitch, 7);
        EXPECT_GT(eye.clearance, 0.5f);
        EXPECT_GT(eye.leftmost, 0.05f);
        EXPECT_LT(eye.rightmost, 0.95f);
        EXPECT_GT(eye.lowest, 0.1f);
        EXPECT_LT(eye.highest, 0.6f);
    }
}

/// The canyon's rock behind him lifts the camera: the finger must have room below the ball all the same.
TEST(MatchCamera, LeavesRoomToDrawBackWhereverThePlayerLooks) {
    PlayedHole hole(2003);
    float highest = 0;
    for (const Vector3& beside : {Vector3::right, -Vector3::right, Vector3::forward, -Vector3::forward}) {
        hole.Player().BallRigidbody().Object().SetPosition(hole.Player().CurrentHole()->GetHolePos() + beside * 2.5f + Vector3::up * 0.3f);
        hole.RunFor(1);
        for (int degrees = 0; degrees < 360; degrees += 30) {
            CameraManager::Instance()->Rotator->Object().SetLocalEulerAngles({0, static_cast<float>(degrees), 0});
            hole.RunFor(0.7);
            const Vector3 ball = AimedBall::Place(hole.Player());
            EXPECT_GT(Camera::Main()->WorldToViewport(ball).y, 0.2f) << degrees;
            highest = std::max(highest, Camera::Main()->Object().Position().y - ball.y);
        }
    }
    EXPECT_GT(highest, 3) << "the rock isn't there";
}

TEST(MatchCamera, FliesFromTheCupAndRisesAfterTheHole) {
    for (int id : {1000, 2003, 3003}) {
        SCOPED_TRACE(id);
        PlayedHole hole(id);
        SceneObject::Create("Game").Add<GameOfTest>().state = GameStateTypes::PlayingStandard;
        Match& match = *Match::Instance();
        match.MovePlayersToStartPositionInCurrentHole();
        hole.RunFrame();
        EXPECT_TRUE(match.IsStartCameraAnimationActive);
        const auto watch = [&](double seconds) {
            Eye eye(hole);
            for (double passed = 0; passed < seconds; passed += 1.0 / 60) {
                hole.RunFrame();
                eye.Look();
            }
            return eye;
        };
        const Eye opening = watch(2.5);
        EXPECT_FALSE(match.IsStartCameraAnimationActive);
        EXPECT_LT(opening.jerk, 16) << "the whole way in a second";
        EXPECT_LT(opening.twitch, 16);
        EXPECT_GT(opening.clearance, 0.5f);

        const float before = Camera::Main()->Object().Position().y;
        CameraManager::Instance()->SetGameCameraState(GameplaycameraState::Aereal);
        EXPECT_LT(watch(3).jerk, 2);
        EXPECT_GT(Camera::Main()->Object().Position().y, before + 3);
    }
}

TEST(MatchCamera, LooksDownTheHoleAgainAfterASwipe) {
    PlayedHole hole(1000);
    CameraManager& camera = *CameraManager::Instance();
    const auto awayFromCup = [&] {
        const Vector3 toCup = (hole.Player().CurrentHole()->GetHolePos() - hole.Place()).Flat();
        return Vector3::Angle(camera.LookDirection(), toCup);
    };
    camera.UpdateCameraRotationAngle(1, 1500);
    hole.RunFor(1);
    EXPECT_GT(awayFromCup(), 30);
    hole.DrawBack(0.4f);
    hole.LetGo();
    hole.UntilRest();
    hole.RunFor(1);
    EXPECT_LT(awayFromCup(), 10);
}

/// The ring around the ball waits for it.
TEST(MatchCamera, TellsWhenItLooksDownTheHoleAgain) {
    PlayedHole hole(1000);
    CameraManager& camera = *CameraManager::Instance();
    hole.DrawBack(0.84f, 12);
    hole.LetGo();
    ASSERT_TRUE(hole.UntilRest());
    hole.RunFor(0.05);
    EXPECT_TRUE(camera.IsTurning());
    int frames = 0;
    for (; camera.IsTurning() && frames < 180; frames++) hole.RunFrame();

    const Vector3 seen = camera.LookDirection();
    hole.RunFor(3);
    EXPECT_LT(Vector3::Angle(seen, camera.LookDirection()), 11);
}

/// It hits the kerb behind the cup and comes back: whoever watches keeps the flag where it was.
TEST(MatchCamera, StaysCalmWhenABallRollsPastTheCup) {
    PlayedHole hole(1000);
    const Vector3 before = CameraManager::Instance()->LookDirection();
    hole.DrawBack(1);
    hole.LetGo();
    hole.RunFor(0.3);
    float turned = 0;
    for (int frame = 0; frame < 12 * 60 && hole.Player().IsMoving(); ++frame) {
        hole.RunFrame();
        turned = std::max(turned, Vector3::Angle(before, CameraManager::Instance()->LookDirection()));
    }
    EXPECT_LT(turned, 45);
}

TEST(MatchCamera, FeelsAHardShot) {
    for (const auto& [power, isFelt] : {std::pair(1.0f, true), {0.5f, false}}) {
        SCOPED_TRACE(power);
        PlayedHole hole(1000);
        const SceneObject& hand = CameraManager::Instance()->Shake->Object();
        hole.DrawBack(power);
        hole.LetGo();
        float farthest = 0;
        for (int frame = 0; frame < 30; ++frame) {
            hole.RunFrame();
            farthest = std::max(farthest, hand.LocalPosition().Length());
        }
        EXPECT_EQ(farthest > 0.01f, isFelt);
        EXPECT_LT(farthest, 0.05f);
        hole.RunFor(1);
        EXPECT_EQ(hand.LocalPosition(), Vector3::zero);
    }
}

TEST(MatchCamera, ShakesAndEases) {
    TestWorld world;
    SceneObject& object = SceneObject::Create("Camera");
    Camera& camera = object.Add<Camera>();
    auto& shake = object.Add<CameraShake>();
    shake.cameraRef = &camera;
    const auto farthest = [&](double seconds) {
        float most = 0;
        for (double passed = 0; passed < seconds; passed += 1.0 / 60) {
            world.RunFrame();
            most = std::max(most, shake.Noise().Length());
        }
        return most;
    };
    shake.StartShake(ShakeTypes::Vertical, 2, 0.5f, 0, 0.1f);
    shake.StartShake(ShakeTypes::Horizontal, 1, 5, 0, 0.1f);
    EXPECT_GT(farthest(0.4), 0.7f);
    EXPECT_EQ(shake.Noise().x, 0) << "the weaker one came too early";
    farthest(2);
    EXPECT_EQ(shake.Noise(), Vector3::zero);

    camera.fieldOfView = 60;
    shake.OnStartFovEasing(40, EasingTypes::Lerp, 1);
    world.RunFor(0.5);
    EXPECT_NEAR(camera.fieldOfView, 50, 1);
    world.RunFor(1);
    EXPECT_EQ(camera.fieldOfView, 40);
}

/// The rig may also move with the fixed steps.
TEST(MatchCamera, FollowsInEitherRhythm) {
    for (bool withFrames : {true, false}) {
        SCOPED_TRACE(withFrames);
        CameraManager::UseLateUpdate = withFrames;
        PlayedHole hole(1000);
        CameraManager::Instance()->Follow->UseSpeedOffset = withFrames;
        hole.Player().OnShoot(0.5f, Vector3::forward);
        hole.UntilRest();
        hole.RunFor(1);
        EXPECT_LT(Vector3::Distance(CameraManager::Instance()->Follow->Object().Position(), AimedBall::Place(hole.Player())), 0.05f);
    }
    CameraManager::UseLateUpdate = true;
}

/// On the narrowest phone: neither the flag nor the way to it lies beside the picture.
TEST(MatchCamera, SeesFlagAndWayFromEveryTee) {
    for (int id : AllHoles()) {
        SCOPED_TRACE(id);
        PlayedHole hole(id, 1080, 2340);
        const Hole& course = *hole.Player().CurrentHole();
        const auto isSeen = [](const Vector3& place) {
            const Vector3 seen = Camera::Main()->WorldToViewport(place);
            return seen.z > 0 && seen.x > 0.03f && seen.x < 0.97f && seen.y > 0 && seen.y < 1;
        };
        EXPECT_TRUE(isSeen(course.GetHoleGfxPosition() + Vector3::up));
        const AIGraph& graph = *course.graph;
        const auto way = graph.Dijkstra(*graph.GetNearestNode(hole.Place()), *graph.Goal());
        EXPECT_GE(std::ranges::count_if(way, [&](const POI* corner) { return isSeen(corner->Position); }), 3);
    }
}
