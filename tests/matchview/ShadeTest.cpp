// The shade that was found when a course was built falls on what moves there, too.
#include <gtest/gtest.h>

#include "engine/picture/GroundLight.h"
#include "gameplay/ball/BallLooks.h"
#include "matchview/PlayedHole.h"
#include "matchview/light/BallShade.h"

namespace {

TEST(Shade, FallsOnABallThatRollsIntoIt) {
    PlayedHole hole(1002);
    SceneObject& ball = SceneObject::Create("Ball");
    MeshRenderer& look = ball.Add<MeshRenderer>();
    look.SetSharedMaterial(Material::Find("ball"));
    // The shade is given the renderer whose material it must change. This ball is apart from the
    // player's, so the test can put it anywhere.
    ball.Add<BallShade>().ball = &look;

    float darkest = 1, brightest = 0;
    const Vector3 tee = PlayedHole::Player().Looks().VisiblePlace();
    for (float x = -8; x <= 8; x += 0.5f)
        for (float z = 0; z <= 20; z += 0.5f) {
            const auto light = GroundLight::Below(tee + Vector3{x, 2, z});
            if (!light) continue;
            // Running 0.2 s at all 1353 places would take long, so places strictly between the
            // extremes so far are skipped. After 0.7 and 0.6, a 0.65 is passed over and a 0.5 is
            // tried.
            if (light->sun > darkest && light->sun < brightest) continue;
            darkest = std::min(darkest, light->sun);
            brightest = std::max(brightest, light->sun);
            ball.SetPosition(tee + Vector3{x, 2, z});
            hole.RunFor(0.2);
            EXPECT_FLOAT_EQ(look.SharedMaterial()->GetVector("_Reach").x, light->sun);
        }
    EXPECT_LT(darkest, 0.5f) << "there are trees and kerbs";
    EXPECT_GT(brightest, 0.95f) << "and a sun";
    EXPECT_FALSE(GroundLight::Below({5000, 0, 0})) << "no course, no shade";
}

/// What floats there shades the bottom.
TEST(Shade, StaysUnderWater) {
    PlayedHole hole(2001);
    GolfPlayer& player = PlayedHole::Player();
    // The light is asked for at the visible place, while the ball is moved by the place of its
    // body, so both are kept.
    const Vector3 tee = PlayedHole::Place(), seenTee = player.Looks().VisiblePlace();
    int darkPlaces = 0;
    for (float x = -1.5f; x <= 2; x += 0.5f)
        for (float z = 16; z <= 23; z += 0.5f) {
            const auto bottom = GroundLight::Below(seenTee + Vector3{x, 1, z});
            // Places without ground or with enough sun prove nothing here. Where the bottom is
            // dark, the floating ball must still have its full light of 1.
            if (!bottom || bottom->sun > 0.5f) continue;
            darkPlaces++;
            player.MoveInstantly(tee + Vector3{x, 1, z}, true, true);
            hole.RunFor(0.2);
            EXPECT_FLOAT_EQ(player.Looks().BallMesh->SharedMaterial()->GetVector("_Reach").x, 1);
        }
    // Without a dark place the loop would have checked nothing and passed.
    EXPECT_GT(darkPlaces, 0) << "below lilies and a duck";
}

}  // namespace
