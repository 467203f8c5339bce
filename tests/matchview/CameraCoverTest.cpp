#include "PlayedHole.h"
#include "engine/picture/MeshRenderer.h"
#include "gameplay/ball/BallLooks.h"
#include "matchview/camera/BallGhost.h"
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

/// Kerbs never fade: the ball shines through them.
TEST(CameraCover, ShowsABallBehindAKerb) {
    constexpr int brook = 1001;
    PlayedHole hole(brook);
    const Vector3 tee = hole.Place();
    const BallGhost& ghost = *hole.Player().Get<BallGhost>();
    for (const auto& [x, isHidden] : {std::pair(0.0f, false), {2.65f, true}, {2.0f, false}}) {
        SCOPED_TRACE(x);
        hole.Player().MoveInstantly({x, tee.y, tee.z + 5}, true, true);
        CameraManager::Instance()->CameraContainer->SetForward(-Vector3::right);
        CameraManager::Instance()->SnapInstantly();
        hole.RunFor(0.5);
        EXPECT_EQ(ghost.ghost->Object().IsActive(), isHidden);
    }
}
