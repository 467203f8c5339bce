#include <gtest/gtest.h>

#include "engine/math/Matrix4.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Random.h"

namespace {

void ExpectNear(const Vector3& actual, const Vector3& expected, float tolerance = 1e-4f) {
    EXPECT_LT(Vector3::Distance(actual, expected), tolerance) << "(" << actual.x << ", " << actual.y << ", " << actual.z << ") instead of ("
                                                              << expected.x << ", " << expected.y << ", " << expected.z << ")";
}

TEST(Rotation, TurnsLeftHandedInTheOrderZXY) {
    ExpectNear(Quaternion::Euler(0, 90, 0) * Vector3::forward, Vector3::right);
    ExpectNear(Quaternion::Euler(90, 0, 0) * Vector3::forward, -Vector3::up);
    ExpectNear(Quaternion::Euler(0, 0, 90) * Vector3::right, Vector3::up);
    // First about z, then about x, then about y.
    ExpectNear(Quaternion::Euler(90, 90, 90) * Vector3::right, Vector3::right);
    ExpectNear(Quaternion::Euler(90, 90, 0) * Vector3::up, Vector3::right);
}

TEST(Rotation, ReadsItsAnglesBack) {
    for (Vector3 angles : {Vector3{0, 0, 0}, {0, 90, 0}, {0, 270, 0}, {0, 359, 0}, {30, 200, 45}, {330, 10, 300}, {89, 120, 0}}) {
        SCOPED_TRACE(testing::Message() << angles.x << " " << angles.y << " " << angles.z);
        ExpectNear(Quaternion::Euler(angles).EulerAngles(), angles, 0.02f);
    }
    // Straight up and down the angles aren't unique, but the rotation is.
    Quaternion down = Quaternion::Euler(90, 40, 10);
    EXPECT_LT(Quaternion::Angle(Quaternion::Euler(down.EulerAngles()), down), 0.1f);
}

TEST(Rotation, KeepsItsYawThroughThousandsOfReadsAndWrites) {
    Quaternion turning = Quaternion::identity;
    for (int i = 0; i < 36'000; i++) turning = Quaternion::Euler(0, turning.EulerAngles().y + 0.01f, 0);
    float yaw = turning.EulerAngles().y;
    EXPECT_NEAR(Scalar::DeltaAngle(0, yaw), 0, 0.5f);
}

TEST(Rotation, LooksWhereItIsTold) {
    Random random(7);
    for (int i = 0; i < 200; i++) {
        Vector3 forward = random.Direction(), up = random.Direction();
        Quaternion look = Quaternion::LookRotation(forward * 3, up);
        ExpectNear(look * Vector3::forward, forward, 1e-3f);
        EXPECT_GE(Vector3::Dot(look * Vector3::up, up), -1e-3f);
        ExpectNear(Quaternion::FromToRotation(forward, up) * forward, up, 1e-3f);
    }
    EXPECT_EQ(Quaternion::LookRotation(Vector3::zero), Quaternion::identity);
    ExpectNear(Quaternion::LookRotation(Vector3::up) * Vector3::forward, Vector3::up);
    ExpectNear(Quaternion::FromToRotation(Vector3::up, -Vector3::up) * Vector3::up, -Vector3::up);
}

TEST(Rotation, TurnsByNoMoreThanAllowed) {
    Quaternion start = Quaternion::identity, end = Quaternion::Euler(0, 90, 0);
    EXPECT_NEAR(Quaternion::RotateTowards(start, end, 30).EulerAngles().y, 30, 0.01f);
    EXPECT_EQ(Quaternion::RotateTowards(start, end, 100), end);
    EXPECT_NEAR(Quaternion::Slerp(start, end, 0.25f).EulerAngles().y, 22.5f, 0.01f);
    Quaternion sameEnd{-end.x, -end.y, -end.z, -end.w};
    EXPECT_NEAR(Quaternion::Slerp(start, sameEnd, 0.25f).EulerAngles().y, 22.5f, 0.01f);

    ExpectNear(Vector3::RotateTowards(Vector3::forward, Vector3::right * 5, Scalar::pi / 4, 1), Vector3(1, 0, 1).Normalized() * 2);
    ExpectNear(Vector3::RotateTowards(Vector3::forward, Vector3::right * 5, 9, 9), Vector3::right * 5);
    ExpectNear(Vector3::Slerp(Vector3::forward, Vector3::right * 3, 0.5f), Vector3(1, 0, 1).Normalized() * 2);
    EXPECT_NEAR(Vector3::SignedAngle(Vector3::forward, Vector3::right, Vector3::up), 90, 1e-3f);
}

TEST(Matrix, PlacesAndTakesBack) {
    Vector3 position{1, 2, 3}, scale{2, 3, 0.5f}, point{4, -5, 6};
    Quaternion rotation = Quaternion::Euler(20, 130, 40);
    Matrix4 place = Matrix4::Place(position, rotation, scale);
    ExpectNear(place.Point(point), position + rotation * Vector3::Scale(scale, point));
    ExpectNear(place.Inverse().Point(place.Point(point)), point);
    ExpectNear(place.Scale(), scale);
    EXPECT_LT(Quaternion::Angle(place.Rotation(), rotation), 0.05f);
    ExpectNear((place * place).Point(point), place.Point(place.Point(point)), 1e-3f);
    EXPECT_EQ(Matrix4::Place(position, rotation, {1, 0, 1}).Inverse(), Matrix4::identity);
}

TEST(Matrix, ProjectsWhatACameraSees) {
    Matrix4 eye = Matrix4::Perspective(90, 0.5f, 1, 100);
    ExpectNear(eye.Project({0, 1, 1}), {0, 1, -1});
    ExpectNear(eye.Project({50, 100, 100}), {1, 1, 1});
    ExpectNear(eye.Inverse().Project(eye.Project({3, 4, 20})), {3, 4, 20}, 1e-2f);
    Matrix4 flat = Matrix4::Orthographic(0, 720, 0, 1280, -10, 10);
    ExpectNear(flat.Project({720, 640, 10}), {1, 0, 1});
}

}  // namespace
