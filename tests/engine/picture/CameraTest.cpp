#include "TestWorld.h"
#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Picture.h"

namespace {

class CameraTest : public testing::Test {
protected:
    CameraTest() {
        Picture::SetSize(600, 1200);
        SceneObject& object = SceneObject::Create("Eye");
        object.SetPosition({3, 4, -5});
        object.SetEulerAngles({20, 30, 0});
        camera = &object.Add<Camera>();
    }

    static void ExpectNear(const Vector3& a, const Vector3& b, float most) {
        EXPECT_LT(Vector3::Distance(a, b), most) << a.x << " " << a.y << " " << a.z << " is not " << b.x << " " << b.y << " " << b.z;
    }

    TestWorld world;
    Camera* camera;
};

const Matrix4 mirrorX = [] {
    Matrix4 matrix;
    matrix(0, 0) = -1;
    return matrix;
}();

TEST_F(CameraTest, FindsItsWayFromTheWorldToTheScreenAndBack) {
    struct Case {
        const char* name;
        std::function<void(Camera&)> change;
    };
    for (const Case& test : {Case{"perspective", [](Camera&) {}},
                             {"orthographic", [](Camera& c) { c.orthographic = true; }},
                             {"part of the screen",
                              [](Camera& c) {
                                  c.viewport = {0.25f, 0.5f, 0.5f, 0.25f};
                              }},
                             {"mirrored", [](Camera& c) { c.SetProjection(mirrorX * c.Projection()); }}}) {
        SCOPED_TRACE(test.name);
        camera->orthographic = false;
        camera->viewport = {0, 0, 1, 1};
        camera->ResetProjection();
        test.change(*camera);

        const SceneObject& eye = camera->Object();
        Vector3 point = eye.Position() + eye.Forward() * 12 + eye.Right() * 1.5f + eye.Up() * 2;
        Vector3 pixel = camera->WorldToScreen(point);
        Rect pixels = camera->PixelRect();
        bool isMirrored = camera->HasOwnProjection();
        EXPECT_EQ(pixel.x > pixels.Center().x, !isMirrored);
        EXPECT_GT(pixel.y, pixels.Center().y) << "y grows upwards";
        EXPECT_NEAR(pixel.z, 12, 1e-3f);
        ExpectNear(camera->ScreenToWorld(pixel), point, 1e-3f);
        Ray ray = camera->ScreenToRay(pixel);
        ExpectNear(ray.At(Vector3::Dot(point - ray.origin, ray.direction)), point, 2e-3f);
    }
}

TEST_F(CameraTest, KeepsAProjectionOfItsOwnUntilItIsReset) {
    Vector3 point = camera->Object().ToWorldPoint({1, 0, 10});
    float before = camera->WorldToScreen(point).x;
    camera->SetProjection(camera->Projection());
    camera->fieldOfView = 30;
    EXPECT_FLOAT_EQ(camera->WorldToScreen(point).x, before);
    camera->ResetProjection();
    EXPECT_GT(camera->WorldToScreen(point).x, before + 10);
}

TEST_F(CameraTest, IsFoundByItsTagWhileItIsOn) {
    EXPECT_EQ(Camera::Main(), nullptr);
    camera->Object().tag = "MainCamera";
    EXPECT_EQ(Camera::Main(), camera);
    camera->SetEnabled(false);
    EXPECT_EQ(Camera::Main(), nullptr);
}

}  // namespace
