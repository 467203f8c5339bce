// What a ball stirs up, close by: LOOK=1 test_matchview --gtest_filter=EffectLooks* makes a series of pictures of each moment,
// 50 ms apart, in the build's folder "pictures/effects". Without LOOK the moments are only played.
#include <cstdlib>

#include "PlayedHole.h"
#include "engine/physics/Physics.h"
#include "engine/picture/ParticleSystem.h"
#include "presentation/effects/TempFxPlayer.h"

namespace {

// One shot to play: the ball is hit from one place of a hole towards another, and the named effect
// must be seen in one of ten looks afterwards. Both places are x and z of the world; the height
// comes from the ground found below.
struct Moment {
    const char* name;
    int hole;
    Vector2 from;     // where the ball is hit
    Vector2 towards;  // where it goes
    float power;
    double wait;  // seconds after the shot, until the pictures begin
    const char* effect;
    float high = 0;  // above the ground, at the start
};

/// Effects of this name that can be seen now.
int Seen(const std::string& effect) {
    // The particles may sit on a child of the named object, so the search climbs from each system
    // to its topmost parent. A system with two such parents counts twice, which does no harm as
    // callers ask whether the count is above zero.
    int count = 0;
    for (ParticleSystem* particles : World::Current().FindAll<ParticleSystem>())
        for (SceneObject* object = &particles->Object(); object; object = object->Parent())
            if (object->name.starts_with(effect) && particles->ParticleCount() > 0) count++;
    return count;
}

}  // namespace

TEST(EffectLooks, EveryGroundAnswersTheBall) {
    // Unset plays all moments without pictures, 1 takes pictures of all, and a name such as
    // LOOK=kerb plays and pictures that moment alone.
    const char* only = std::getenv("LOOK");
    for (const Moment& moment : {
             Moment{"launch", 1000, {0, 0}, {0, 10}, 1, 0, "Fx_ShotPower"},
             Moment{"launch_soft", 1000, {0, 0}, {0, 10}, 0.7f, 0, "Fx_ShotNormal"},
             Moment{"kerb", 1000, {0, 3}, {4, 7}, 0.6f, 0.2, "Fx_WoodImpact"},
             Moment{"from_sand", 2001, {6.8f, 26}, {0, 35}, 0.5f, 0, "Fx_SandImpactBig"},
             Moment{"into_sand", 2001, {7.4f, 20}, {6.8f, 26}, 0.35f, 0.5, "Fx_SandImpactBig"},
             Moment{"water", 2001, {0.4f, 15.5f}, {0.4f, 19}, 0.4f, 0, "Fx_PondWave", 0.9f},
             Moment{"lake", 2001, {0.4f, 18}, {0.4f, 19}, 0.04f, 0.2, "Fx_PondWave", 2},
             Moment{"ice", 3001, {0, 6}, {0, 15}, 0.6f, 0.5, "Fx_IceTrail"},
             Moment{"cup", 1000, {0, 21.5f}, {0, 24}, 0.12f, 1, "Fx_HoleIn"},
         }) {
        if (only && std::string(only) != "1" && std::string(only) != moment.name) continue;
        SCOPED_TRACE(moment.name);
        PlayedHole hole(moment.hole, 360, 640);
        // The ray starts 3 above the ball's present height and is 10 long, so it finds ground down
        // to 7 below that height.
        const Vector3 above{moment.from.x, hole.Place().y + 3, moment.from.y};
        const RayHit ground = Physics::Raycast({above, -Vector3::up}, 10, CourseLayers::Ground(), Triggers::Ignore);
        hole.Player().MoveInstantly(ground.point + Vector3::up * (hole.Player().BallRadius() + moment.high), true, true);
        const Vector2 way = moment.towards - moment.from;
        const Vector3 direction = Vector3(way.x, 0, way.y).Normalized();
        CameraManager::Instance()->CameraContainer->SetForward(direction);
        CameraManager::Instance()->SnapInstantly();
        hole.RunFor(1);
        hole.Player().OnShoot(moment.power, direction);
        hole.RunFor(moment.wait);
        bool isSeen = !moment.effect;
        for (int picture = 0; picture < 10; picture++) {
            if (only) hole.Capture("effects/" + std::string(moment.name) + (picture < 10 ? "_0" : "_") + std::to_string(picture));
            // Three frames of 1/60 s make the 50 ms. With LOOK one frame fewer runs here, as the
            // capture counts for the third.
            for (int frame = only ? 1 : 0; frame < 3; frame++) hole.RunFrame();
            // One sighting is enough, since an effect may come late or be gone early. Null is
            // checked first because Seen makes a string of the name.
            isSeen |= moment.effect && Seen(moment.effect) > 0;
        }
        EXPECT_TRUE(isSeen) << moment.effect;
    }
}

TEST(EffectLooks, AKeyShowsThemAll) {
    PlayedHole hole(1000);
    // The component must be there before the key goes down. After 0.3 s the three effects must be
    // alive at the same time.
    SceneObject::Create("Player").Add<TempFxPlayer>();
    Input::Press(Key::R);
    hole.RunFor(0.3);
    for (const char* effect : {"Fx_ShotPower", "Fx_SandImpactBig", "Fx_WaterSplash"}) EXPECT_GT(Seen(effect), 0) << effect;
    if (std::getenv("LOOK")) hole.Capture("effects/all");
}
