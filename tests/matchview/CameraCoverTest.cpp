#include "PlayedHole.h"
#include "engine/picture/MeshRenderer.h"
#include "matchview/camera/CameraCover.h"

/// The windmill lets the player see the ball that has rolled through it, and is solid again afterwards.
TEST(CameraCover, FadesWhatHidesTheBall) {
    constexpr int windmill = 1002;
    PlayedHole hole(windmill);
    const auto mostSeeThrough = [] {
        float least = 1;
        for (CameraCoverObject* object : World::Current().FindAll<CameraCoverObject>())
            least = std::min(least, object->Get<MeshRenderer>()->SharedMaterial()->MainColor().a);
        return least;
    };
    const Vector3 tee = hole.Place();
    hole.RunFor(0.5);
    EXPECT_EQ(mostSeeThrough(), 1);

    constexpr float behindTheMill = 20.4f;
    CameraManager& camera = *CameraManager::Instance();
    const auto lookAtBallOn = [&](const Vector3& place) {
        hole.Player().MoveInstantly(place, true, true);
        camera.CameraContainer->SetForward(Vector3::forward);
        camera.SnapInstantly();
        hole.RunFor(1.5);
    };
    lookAtBallOn({0, tee.y + 0.3f, behindTheMill});
    EXPECT_LT(mostSeeThrough(), 0.3f);
    lookAtBallOn(tee);
    EXPECT_EQ(mostSeeThrough(), 1);
}
