#include "PlayedHole.h"

namespace {

constexpr int practice = 1000;

}  // namespace

TEST(Play, ADragShootsTheBallAwayFromTheFinger) {
    PlayedHole hole(practice);
    const Vector3 tee = hole.Place();
    hole.Capture("play_tee");
    hole.DrawBack(0.75f);
    EXPECT_TRUE(MatchState::Instance()->IsAiming);
    hole.RunFor(0.4);
    hole.Capture("play_aim");
    const Vector3 aim = InputsManager::Instance()->InputBall->CurrentDirection;
    hole.LetGo();
    hole.RunFor(0.5);
    hole.Capture("play_flight");
    const Vector3 flown = hole.Place() - tee;
    EXPECT_TRUE(hole.UntilRest());
    hole.RunFor(0.5);
    hole.Capture("play_rest");
    EXPECT_GT((hole.Place() - tee).Length(), 5);
    EXPECT_LT(Vector3::Angle(aim, {flown.x, 0, flown.z}), 12);
}
