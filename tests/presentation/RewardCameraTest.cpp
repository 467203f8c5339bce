#include "core/time/TimeManager.h"
#include "engine/canvas/CanvasWorld.h"
#include "presentation/UICamera3DManager.h"

namespace {

struct RewardCamera : CanvasWorld {
    explicit RewardCamera(int width = 720, int height = 1280) : CanvasWorld(width, height) { RunFrame(); }

    static UICamera3DManager& Create() {
        Assets::LoadFolder(ASSETS "/clips");
        Layout::AddFolder(ASSETS "/objects");
        TimeManager::Instance();
        return *Layout::Create("rewardCamera")->Get<UICamera3DManager>();
    }
    UICamera3DManager& manager = Create();
    Camera& camera = *manager.camAnim->Get<Camera>();
};

TEST(RewardCamera, SeesMoreOfTheMenuOnNarrowScreens) {
    struct Case {
        int width, height;
        float more;
    };
    for (auto [width, height, more] : {Case{720, 1280, 0}, Case{720, 1600, 8}}) {
        SCOPED_TRACE(height);
        RewardCamera world(width, height);
        const float inMenu = world.camera.fieldOfView;
        world.manager.OnMain();
        EXPECT_FLOAT_EQ(world.camera.fieldOfView, inMenu);
        world.manager.OnBoxAppear();
        EXPECT_FLOAT_EQ(world.camera.fieldOfView, inMenu - more);
        EXPECT_TRUE(world.manager.camAnim->IsPlaying("boxAppear"));
    }
}

TEST(RewardCamera, ShakesForAMomentOfGameTime) {
    RewardCamera world;
    auto& dispatcher = SceneObject::Create("card").Add<ShakeDispatcher>();
    const auto offset = [&] { return world.manager.CamRoot->Position().Length(); };
    dispatcher.isEnabled = false;
    dispatcher.ShakeCamera();
    world.RunFor(0.1);
    EXPECT_EQ(offset(), 0);

    dispatcher.isEnabled = true;
    dispatcher.ShakeCamera();
    world.RunFor(0.07);
    const float shaken = offset();
    EXPECT_GT(shaken, 0);
    EXPECT_LE(shaken, 0.00625f);
    TimeManager::Instance()->MasterSource()->Pause();
    world.RunFor(0.5);
    EXPECT_EQ(offset(), shaken);
    TimeManager::Instance()->MasterSource()->Resume();
    world.RunFor(0.2);
    const float rest = offset();
    world.RunFor(0.1);
    EXPECT_EQ(offset(), rest) << "over";
    world.manager.OnMain();
    world.RunFrame();
    EXPECT_EQ(offset(), 0);
}

}  // namespace
