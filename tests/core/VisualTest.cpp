#include <gmock/gmock.h>

#include "TestWorld.h"
#include "core/text/Translation.h"
#include "core/visual/CanvasLooks.h"
#include "core/visual/CountdownShower.h"
#include "core/visual/InputUtils.h"
#include "core/visual/OnTapEvent.h"
#include "core/visual/RotateAuto.h"
#include "core/visual/UIParticlesManager.h"
#include "core/visual/WorldLooks.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/ImageView.h"
#include "engine/canvas/Text.h"
#include "engine/canvas/TextField.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/physics/Collider.h"
#include "engine/picture/Camera.h"
#include "engine/picture/ParticleSystem.h"
#include "engine/picture/Picture.h"

class TapCounter final : public Component {
public:
    int taps = 0;
    void OnTap() { ++taps; }
};
REGISTER(TapCounter) {
    METHODS(OnTap);
}

namespace {

TEST(RotateAuto, SwingsAboutItsPivot) {
    TestWorld world;
    SceneObject::Create("engine").Add<MonoEventsEngine>();
    SceneObject& object = SceneObject::Create("door");
    auto& rotation = object.Add<RotateAuto>();
    rotation.type = RotationType::ABClassic;
    rotation.RotateX = false;
    rotation.RotateY = true;
    rotation.Pivot = {1, 0, 0};
    world.RunFor(0.5);
    EXPECT_EQ(object.Rotation(), Quaternion::identity) << "no angles, no turn";

    rotation.ABAngles = {30, 330};
    rotation.speed = 90;
    float least = 0, most = 0;
    for (int i = 0; i < 300; ++i) {
        world.RunFrame();
        float angle = Scalar::DeltaAngle(0, object.EulerAngles().y);
        least = std::min(least, angle);
        most = std::max(most, angle);
        ASSERT_LT(Vector3::Distance(object.ToWorldPoint({1, 0, 0}), {1, 0, 0}), 1e-3f) << "the hinge moved";
    }
    EXPECT_NEAR(most, 31, 2);
    EXPECT_NEAR(least, -31, 2);
}

TEST(RotateAuto, DoesNotTrembleAtItsEnds) {
    for (float speed : {45.0f, 90.0f, 137.0f, 260.0f}) {
        SCOPED_TRACE(speed);
        TestWorld world;
        SceneObject::Create("engine").Add<MonoEventsEngine>();
        auto& rotation = SceneObject::Create("door").Add<RotateAuto>();
        rotation.type = RotationType::ABClassic;
        rotation.RotateX = false;
        rotation.RotateY = true;
        rotation.ABAngles = {30, 330};
        rotation.speed = speed;
        int turns = 0;
        float angle = 0, way = 1;
        for (int i = 0; i < 600; i++) {
            world.RunFrame(0.02);
            const float now = Scalar::DeltaAngle(0, rotation.Object().EulerAngles().y), next = now - angle;
            if (next * way < -1e-3f) way = -way, turns++;
            angle = now;
        }
        EXPECT_NEAR(turns, 12 * speed / 60, 2) << "one for each 60 degrees";
    }
}

TEST(RotateTo, GoesRoundAboutEveryAxis) {
    TestWorld world;
    auto& rotation = SceneObject::Create("prop").Add<RotateTo>();
    rotation.Delta = {10, 0, 0};
    rotation.Duration = 100;
    rotation.Speed = 60;
    world.RunFor(2);
    EXPECT_NEAR(Quaternion::Angle(rotation.Object().LocalRotation(), Quaternion::Euler({120, 0, 0})), 0, 3);
}

TEST(RotateTo, TurnsTwiceUnlessItLoops) {
    for (bool loops : {false, true}) {
        TestWorld world;
        auto& rotation = SceneObject::Create("prop").Add<RotateTo>();
        rotation.Delta = {0, 90, 0};
        rotation.Delay = 0.5f;
        rotation.Duration = 1;
        rotation.Speed = 10;
        rotation.Loop = loops;
        auto angle = [&] { return rotation.Object().LocalEulerAngles().y; };
        world.RunFor(0.75);
        EXPECT_NEAR(angle(), 5, 0.5) << "half a second, then a pause";
        world.RunFor(1.75);
        EXPECT_NEAR(angle(), 15, 0.5);
        world.RunFor(1.5);
        EXPECT_NEAR(angle(), loops ? 25 : 15, 1);
    }
}

TEST(ParticleCameraRatioFitter, LeavesNormalScreensAlone) {
    TestWorld world;
    struct Case {
        float width, y, height;
    };
    for (auto [width, y, height] : {Case{562.5f, 0, 1}, Case{500, 0.09095f, 0.84105f}, Case{550, 0.073363f, 0.8709585f}}) {
        SceneObject& object = SceneObject::Create("camera");
        object.SetActive(false);
        auto& camera = object.Add<Camera>();
        auto& fitter = object.Add<ParticleCameraRatioFitter>();
        RectPlace& place = RectPlace::Of(SceneObject::Create("reference"));
        place.SetSize({width, 1000});
        fitter.uiRatioReference = &place;
        object.SetActive(true);
        EXPECT_NEAR(camera.viewport.y, y, 1e-5);
        EXPECT_NEAR(camera.viewport.height, height, 1e-5);
    }
}

TEST(UIParticlesManager, SkipsTheDestroyed) {
    TestWorld world;
    auto& manager = SceneObject::Create("manager").Add<UIParticlesManager>();
    manager.StopAllParticles(ParticleType::Shop, true);
    std::vector<ParticleSystem*> systems;
    for (const char* name : {"1", "2"}) {
        systems.push_back(&SceneObject::Create(name).Add<ParticleSystem>());
        manager.SubscribeParticleSystem(*systems.back(), ParticleType::Shop);
    }
    manager.PlayAllParticles(ParticleType::Shop);
    EXPECT_TRUE(manager.IsPlayingParticles(ParticleType::Shop));
    EXPECT_FALSE(manager.IsPlayingParticles(ParticleType::LuckyShot));
    systems[0]->Object().DestroyNow();
    manager.StopAllParticles(ParticleType::Shop, true);
    EXPECT_FALSE(systems[1]->IsPlaying());
    EXPECT_FALSE(manager.IsPlayingParticles(ParticleType::Shop));
}

TEST(UIGradient, RunsFromTheBottomToTheTop) {
    TestWorld world;
    auto& gradient = SceneObject::Create("title").Add<UIGradient>();
    gradient.SetStartColor({1, 0, 0});
    gradient.SetEndColor({0, 0, 1});
    CanvasMesh mesh;
    mesh.AddQuad({0, 10, 50, 20}, {0, 0, 1, 1}, {});
    gradient.Change(mesh);
    for (const CanvasVertex& vertex : mesh.vertices)
        EXPECT_EQ(vertex.color, vertex.position.y > 20 ? (Color32{255, 0, 0, 255}) : (Color32{0, 0, 255, 255}));
    gradient.Offset = 0.5f;
    gradient.Change(mesh);
    EXPECT_THAT(mesh.vertices, testing::Contains(testing::Field(&CanvasVertex::color, Color32{128, 0, 128, 255})));
}

TEST(DeactivateAfter, WaitsItsTime) {
    TestWorld world;
    auto& timer = SceneObject::Create("effect").Add<DeactivateAfter>();
    timer.Init(2);
    world.RunFor(1.95);
    EXPECT_TRUE(timer.Object().IsActive());
    world.RunFor(0.1);
    EXPECT_FALSE(timer.Object().IsActive());
}

class TapsInTheWorld : public testing::Test {
protected:
    TapsInTheWorld() {
        Screen::SetSize(720, 1280);
        Picture::SetSize(720, 1280);
        SceneObject& eye = SceneObject::Create("camera");
        eye.tag = "MainCamera";
        eye.Add<Camera>();
        SceneObject& object = SceneObject::Create("box");
        object.SetPosition({0, 0, 5});
        object.Add<BoxCollider>();
        counter = &object.Add<TapCounter>();
        tap = &object.Add<OnTapEvent>();
        world.RunFrame();
    }
    int TapAt(Vector2 position) {
        counter->taps = 0;
        Input::Tap(position);
        for (int i = 0; i < 3; ++i) world.RunFrame();
        return counter->taps;
    }
    TestWorld world;
    Ref<TapCounter> counter;
    Ref<OnTapEvent> tap;
};

TEST_F(TapsInTheWorld, ReachWhatIsUnderTheFinger) {
    EXPECT_EQ(TapAt({360, 640}), 1);
    EXPECT_EQ(TapAt({10, 10}), 0);
    tap->TapType = OnTapEvent::TapTypes::TapUp;
    EXPECT_EQ(TapAt({360, 640}), 1);
    tap->Distance = 2;
    EXPECT_EQ(TapAt({360, 640}), 0);
}

TEST_F(TapsInTheWorld, StopAtACanvasOnRequest) {
    SceneObject& canvas = SceneObject::Create("canvas");
    canvas.Add<Canvas>();
    SceneObject& cover = SceneObject::Create("cover", &canvas);
    cover.Add<ImageView>();
    RectPlace::Of(cover).FillParent();
    EXPECT_EQ(TapAt({360, 640}), 1);
    tap->RaycastUI = true;
    EXPECT_EQ(TapAt({360, 640}), 0);
}

TEST(NumberField, CountsWithinItsLimits) {
    TestWorld world;
    auto& field = SceneObject::Create("field").Add<TextField>();
    auto& buttons = SceneObject::Create("buttons").Add<NumberInputFieldButtonModifier>();
    buttons.refInputField = &field;
    buttons.minValue = 1;
    buttons.maxValue = 3;
    struct Case {
        const char *before, *up, *down;
    };
    for (auto [before, up, down] : {Case{"2", "3", "1"}, Case{"3", "3", "2"}, Case{"1", "2", "1"}, Case{"x", "x", "x"}, Case{"", "", ""},
                                    Case{"2147483647", "2147483647", "2147483646"}}) {
        field.SetText(before);
        buttons.Call("Signal_OnIncrementNumber");
        EXPECT_EQ(field.GetText(), up);
        field.SetText(before);
        buttons.Call("Signal_OnDecrementNumber");
        EXPECT_EQ(field.GetText(), down);
    }
}

TEST(AnimationData, StopsAtTheEndOfItsCurve) {
    AnimationData data;
    data.Curve = Curve::Linear(0, 2, 1, 4);
    float cursor = 0.85f;
    EXPECT_NEAR(AnimationData::Animate(data, cursor, 0.1f), 3.9f, 1e-4);
    EXPECT_EQ(AnimationData::Animate(data, cursor, 0.1f), 4);
    EXPECT_EQ(cursor, 1);
}

TEST(CountdownShower, EndsOnceOnTheDevicesClock) {
    Translation::SetLookup([](std::string_view key) {
        return key == "time_second_text" ? "$s" : key == "left" ? "T left" : std::string(key);
    });
    TestWorld world;
    SceneObject& object = SceneObject::Create("countdown");
    object.SetActive(false);
    auto& text = object.Add<Text>();
    auto& countdown = object.Add<CountdownShower>();
    countdown.useActiveText = countdown.useFinishedText = countdown.useNotSetText = true;
    countdown.activeTextId = "left";
    countdown.targetToReplace = "T";
    countdown.finishedTextId = "over";
    countdown.notSetTextId = "soon";
    int ended = 0;
    countdown.OnTimeEnd.Do(&countdown, [&] { ++ended; });
    object.SetActive(true);
    EXPECT_EQ(text.GetText(), "soon");

    countdown.SetRemainigTime(3);
    EXPECT_EQ(text.GetText(), "03s left");
    world.RunFor(1.7);
    EXPECT_EQ(text.GetText(), "01s left");
    EXPECT_EQ(ended, 0);
    world.RunFor(2);
    EXPECT_EQ(text.GetText(), "over");
    EXPECT_EQ(ended, 1);
    countdown.Reset();
    EXPECT_EQ(text.GetText(), "soon");
    Translation::SetLookup({});
}

}  // namespace
