/*
 * Plays holes with an imitated finger and checks what comes of it: the shot, the camera, the name
 * and arrow beside the balls, and the side from which a sound is heard. A PlayedHole is ready to
 * play once it is constructed; a test then draws back, lets go, and runs frames until the ball
 * rests or enough time has passed. Several tests run both plain and mirrored, because the same
 * rules must hold either way. The guideline is tested apart from this, between walls in a bare
 * world.
 */
#include "PlayedHole.h"
#include "engine/physics/Physics.h"
#include "gameplay/aim/GuidelinePath.h"
#include "matchview/labels/BallLabels.h"
#include "protocol/Match.h"

namespace {

constexpr int practice = 1000;

// Looked up afresh at each call, and usable while a PlayedHole exists.
InputBall& Aim() {
    return *InputsManager::Instance()->InputBall;
}

// Anna takes id 2 and the second start position, as PlayedHole gives the player id 1. One frame
// runs before she is handed out.
GolfPlayer& AddAnna(PlayedHole& hole) {
    golf::golf_player other;
    other.id = 2;
    other.display_name = "Anna";
    other.start_position = 2;
    GolfPlayer& anna = Match::Instance()->AddPlayer(other);
    hole.RunFrame();
    return anna;
}

}  // namespace

TEST(Play, ADragShootsTheBallAwayFromTheFinger) {
    PlayedHole hole(practice);
    for (bool isMirrored : {false, true}) {
        SCOPED_TRACE(isMirrored);
        StageManager::Instance()->OnSceneMirroredModeChanged.Raise(isMirrored);
        // The round before has shot the ball away, so it goes back and gets half a second to
        // settle before its place is taken as the tee.
        hole.Player().MoveToSpawnPoint();
        hole.RunFor(0.5);
        const Vector3 tee = hole.Place();
        // The power is the square of the part drawn: 0.75 * 0.75 = 0.5625. Ten degrees clockwise
        // from straight down leads the finger a little to the left, so the ball must go up and to
        // the right.
        hole.DrawBack(0.75f, 10);
        EXPECT_TRUE(MatchState::Instance()->IsAiming);
        EXPECT_NEAR(Aim().CurrentShootPower, 0.5625f, 0.02f);
        const Vector3 aim = Aim().CurrentDirection;
        // Farther up the screen and to the right of the ball, whichever way round the hole is shown
        const Vector3 ahead = Camera::Main()->WorldToScreen(AimedBall::Place(hole.Player()) + aim * 3);
        EXPECT_GT(ahead.x, hole.Ball().x + 10);
        EXPECT_GT(ahead.y, hole.Ball().y + 50);
        hole.LetGo();
        EXPECT_TRUE(hole.UntilRest());
        const Vector3 way = hole.Place() - tee;
        EXPECT_GT(way.Length(), 5);
        // Height is left out of the angle, and 12 degrees are allowed for what the ground does to
        // the ball.
        EXPECT_LT(Vector3::Angle(aim, way.Flat()), 12);
    }
}

TEST(Play, ASoftPullIsTakenBack) {
    PlayedHole hole(practice);
    const Vector3 tee = hole.Place();
    hole.DrawBack(0.2f);  // a power of 0.04
    hole.LetGo();
    hole.RunFor(1);
    EXPECT_LT(Vector3::Distance(hole.Place(), tee), 0.01f);
    EXPECT_EQ(hole.Player().ShotsCount(), 0);
    EXPECT_TRUE(hole.Player().CanShoot());
}

TEST(Play, OnlyTheFirstFingerAims) {
    PlayedHole hole(practice);
    const auto isSwiping = [] { return InputsManager::Instance()->InputCameraCircle->IsDragging; };
    hole.DrawBack(0.8f);
    // A second finger, with id 1, touches and leaves while the first one aims. It must neither end
    // the aim nor shoot.
    Input::FeedTouch(TouchPhase::Began, {100, 1000}, 1);
    hole.RunFrame();
    Input::FeedTouch(TouchPhase::Ended, {100, 1000}, 1);
    hole.RunFor(0.3);
    EXPECT_TRUE(Aim().IsDragging);
    EXPECT_EQ(hole.Player().ShotsCount(), 0);

    // The system takes the touch away: the next one begins anew.
    Input::ReleaseAll();
    hole.RunFor(0.1);
    EXPECT_FALSE(Aim().IsDragging);
    // This touch is away from the ball, so it turns the camera, and its end must not count as a
    // shot.
    Input::FeedTouch(TouchPhase::Began, {100, 1000});
    hole.RunFrame();
    EXPECT_TRUE(isSwiping());
    Input::FeedTouch(TouchPhase::Ended, {100, 1000});
    hole.RunFor(0.3);
    EXPECT_EQ(hole.Player().ShotsCount(), 0);

    hole.DrawBack(0.8f);
    hole.LetGo();
    hole.RunFor(0.3);
    EXPECT_EQ(hole.Player().ShotsCount(), 1);
    hole.DrawBack(0.5f);  // too early: it rolls
    // A touch on a rolling ball must start nothing, neither an aim nor a swipe.
    EXPECT_FALSE(Aim().IsDragging);
    EXPECT_FALSE(isSwiping()) << "the camera would spin";
}

TEST(Play, TheCameraStaysAboveGroundAndKeepsTheBallInView) {
    for (int id : {2002, 3003}) {  // the hilliest ones
        SCOPED_TRACE(id);
        PlayedHole hole(id);
        for (int shot = 0; shot < 4; ++shot) {
            hole.DrawBack(0.95f, shot % 2 ? 14.0f : -8.0f);
            hole.LetGo();
            Vector3 last = Camera::Main()->Object().Position(), lastBall = hole.Place();
            for (int frame = 0; frame < 240; ++frame) {
                hole.RunFrame();
                const Vector3 camera = Camera::Main()->Object().Position();
                // The offset brings the camera's place to the height at which the colliders are
                // asked.
                const Vector3 level = Vector3::up * hole.Player().CurrentHole()->CurrentLevelOffset();
                EXPECT_FALSE(Physics::IsSphereTouching(camera + level, 0.1f, Layers::Mask("Environment"), Triggers::Ignore)) << "in a hill";
                // More than 1.5 in one frame would be 90 per second, so the ball was put back and
                // didn't roll, and the camera may leap with it. Both last places are renewed in
                // each frame, which makes these limits per frame.
                const bool wasPutBack = Vector3::Distance(hole.Place(), lastBall) > 1.5f;  // behind a dark screen
                EXPECT_TRUE(wasPutBack || Vector3::Distance(camera, last) < 1.5f) << "a jerk";
                lastBall = hole.Place();
                last = camera;
            }
            // The next pull needs a ball at rest; on a rolling one it would start no aim.
            hole.UntilRest();
        }
    }
}

TEST(Play, ANameStandsBelowItsBallWhenAnotherOneLiesAbove) {
    for (const bool isMirrored : {false, true}) {
        SCOPED_TRACE(isMirrored);
        PlayedHole hole(1001);
        GolfPlayer& anna = AddAnna(hole);
        StageManager::Instance()->OnSceneMirroredModeChanged.Raise(isMirrored);
        const LabelSpace& label = *anna.Object().GetInChildren<LabelSpace>(true);
        // A positive distance puts Anna nearer to the camera, so the player's ball lies above hers
        // on the screen and her name must hang below. A negative one puts her farther off, and the
        // name stands above.
        const auto isBelow = [&](float behind) {
            anna.MoveInstantly(hole.Place() - CameraManager::Instance()->LookDirection() * behind, true, true);
            hole.RunFor(0.5);
            return label.group->Object().LocalPosition().y < 0;
        };
        EXPECT_TRUE(isBelow(0.45f));
        EXPECT_FALSE(isBelow(-0.8f));
        if (std::getenv("LOOK")) hole.Capture(isMirrored ? "hole_mirrored" : "hole_plain");
    }
}

TEST(Play, TheArrowComesFromWhereNoOtherBallLies) {
    PlayedHole hole(1001);
    Match& match = *Match::Instance();
    GolfPlayer& anna = AddAnna(hole);
    const SceneObject& arrow = *PlayedHole::Player().Object().GetInChildren<UIPlayerIndicator>(true)->Indicator;
    for (const float ahead : {0.5f, -0.5f}) {
        anna.MoveInstantly(hole.Place() + CameraManager::Instance()->LookDirection() * ahead, true, true);
        hole.RunFrame();
        match.IsInCountDown = true;
        match.HoleOpened.Raise();
        hole.RunFor(0.7);
        EXPECT_TRUE(arrow.IsActive());
        // Two truths are compared: the arrow must be lower on the screen than the ball exactly
        // when Anna lies ahead. With 0.5 it comes from below, with -0.5 from above.
        EXPECT_EQ(Camera::Main()->WorldToScreen(arrow.Position()).y<hole.Ball().y, ahead> 0) << ahead;
        if (std::getenv("LOOK")) hole.Capture(ahead > 0 ? "arrow_below" : "arrow_above");
        // The countdown ends and a second passes, so that the next round begins without the arrow
        // of this one.
        match.IsInCountDown = false;
        hole.RunFor(1);
    }
}

TEST(Play, WhatIsSeenOnOneSideIsHeardThere) {
    PlayedHole hole(practice);
    const Vector3 way = Vector3::right + Vector3::forward;
    for (const bool isMirrored : {false, true}) {
        StageManager::Instance()->OnSceneMirroredModeChanged.Raise(isMirrored);
        hole.RunFrame();
        // Above zero when the place is seen to the right of the ball. Multiplied by the x that the
        // ears give to the same direction, it stays above zero just when both signs agree, so
        // mirroring must turn picture and hearing together.
        const float seen = Camera::Main()->WorldToScreen(hole.Place() + way).x - hole.Ball().x;
        EXPECT_GT(seen * CameraManager::Instance()->Ears->ToLocalDirection(way).x, 0) << isMirrored;
    }
}

TEST(GuidelinePath, RollsOnAndComesOffWalls) {
    TestWorld world;
    auto wall = [](const Vector3& place, const Vector3& size) {
        SceneObject& object = SceneObject::Create("Wall");
        object.SetPosition(place);
        object.Add<BoxCollider>().SetSize(size);
    };
    // The floor's top is at height 0: the centre at -0.5 plus half of 1. The wall's near face is
    // at z = 5 - 0.5 = 4.5, and it reaches from x = -5 to 5.
    wall({0, -0.5f, 0}, {40, 1, 40});
    wall({0, 0.5f, 5}, {10, 1, 1});
    world.RunFrame();
    const GuidelinePath free({0, 0.1f, 0}, Vector3::right, 6, {});
    ASSERT_EQ(free.points.size(), 2u);
    EXPECT_NEAR(free.points[1].x, 6, 0.01f);
    const GuidelinePath bounced({0, 0.1f, 0}, Vector3(1, 0, 1).Normalized(), 10, {});
    ASSERT_EQ(bounced.points.size(), 3u);
    // The ball's centre turns one radius before the face. At 45 degrees the way there takes at
    // most 6.4 of the 10, and what is left leads back by at least 2.5, to below z = 2.
    EXPECT_NEAR(bounced.points[1].z, 4.5f - GuidelinePath::Rules().ballRadius, 0.01f);
    EXPECT_LT(bounced.points[2].z, 2);
    EXPECT_GT(bounced.points[2].x, bounced.points[1].x);
}
