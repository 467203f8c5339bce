/*
 * Makes unit quaternions from angles, axes and directions, blends them and turns them back into
 * angles. Euler rests on AngleAxis; LookRotation and Matrix4::Rotation both go through FromAxes,
 * which is why the matrix methods that take a transform apart stand here as well. RotateTowards
 * measures with Angle and moves with Slerp, which hands small angles to Lerp. Inverse only flips
 * the signs of x, y and z, so it undoes a rotation only at length 1.
 */
#include "engine/math/Quaternion.h"

#include "engine/math/Matrix4.h"

namespace {

/// Into 0..360, without turning the last digit's noise below zero into a full turn.
float FullCircle(float degrees) {
    // So -0.0005 becomes 0 and not 359.9995, while -90 becomes 270. One turn at most is added,
    // enough for the -180..180 that atan2 yields.
    constexpr float noise = 1e-3f;
    if (degrees >= 0) return degrees;
    return degrees > -noise ? 0 : degrees + 360;
}

/// The rotation that turns x, y and z into these three directions.
Quaternion FromAxes(const Vector3& x, const Vector3& y, const Vector3& z) {
    // The axes must have length 1, stand at right angles and not be mirrored. The trace is then
    // 4w² - 1, so s below is 4w: for no rotation the trace is 3, s is 4 and w is 1.
    float trace = x.x + y.y + z.z;
    // Divides by the greatest of the four parts, so that none of them drowns in noise.
    if (trace > 0) {
        float s = std::sqrt(trace + 1) * 2;
        return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
    }
    // A half turn about x has the trace -1 and w = 0, so dividing by w is out. Here s is 4 times
    // the x part instead: sqrt(1 + 1 + 1 + 1) * 2 = 4, which gives {1, 0, 0, 0}.
    if (x.x > y.y && x.x > z.z) {
        float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
        return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
    }
    if (y.y > z.z) {
        float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
        return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
    }
    float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
    return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

}  // namespace

Quaternion Quaternion::Euler(float x, float y, float z) {
    // EulerAngles takes apart exactly this order, so the two can only change together.
    return AngleAxis(y, Vector3::up) * AngleAxis(x, Vector3::right) * AngleAxis(z, Vector3::forward);
}

Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
    Vector3 unit = axis.Normalized();
    if (unit == Vector3::zero) return identity;
    float half = degrees * Scalar::degreesToRadians / 2;
    Vector3 part = unit * std::sin(half);
    return {part.x, part.y, part.z, std::cos(half)};
}

Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& up) {
    Vector3 z = forward.Normalized();
    if (z == Vector3::zero) return identity;
    // Up cross forward is right in this left-handed world. The given `up` need not be at right
    // angles to z, since the true one is rebuilt below from z and x. When it is zero or parallel
    // to z no x remains, and the shortest turn decides.
    Vector3 x = Vector3::Cross(up.Normalized(), z).Normalized();
    if (x == Vector3::zero) return FromToRotation(Vector3::forward, z);
    return FromAxes(x, Vector3::Cross(z, x), z);
}

Quaternion Quaternion::FromToRotation(const Vector3& from, const Vector3& to) {
    Vector3 a = from.Normalized(), b = to.Normalized();
    if (a == Vector3::zero || b == Vector3::zero) return identity;
    float dot = Vector3::Dot(a, b);
    // For opposite directions the cross product vanishes and 1 + dot is near 0, which leaves no
    // axis. Any axis at right angles serves for a half turn.
    if (dot < -0.999999f) {
        Vector3 axis = a, tangent = std::fabs(a.y) < 0.9f ? Vector3::up : Vector3::right;
        Vector3::OrthoNormalize(axis, tangent);
        return AngleAxis(180, tangent);
    }
    Vector3 cross = Vector3::Cross(a, b);
    // The cross product has the length sin(angle) and w is 1 + cos(angle); their ratio is the
    // tangent of half the angle. At 90 degrees both are 1, and normalizing makes them 0.707, the
    // sine and cosine of 45 degrees.
    return Quaternion{cross.x, cross.y, cross.z, 1 + dot}.Normalized();
}

float Quaternion::Angle(const Quaternion& a, const Quaternion& b) {
    Quaternion between = a.Inverse() * b;
    // q and -q are the same rotation; dropping the sign of w keeps the result within 0..180.
    return 2 * std::atan2(Vector3(between.x, between.y, between.z).Length(), std::fabs(between.w)) * Scalar::radiansToDegrees;
}

Quaternion Quaternion::Slerp(const Quaternion& a, const Quaternion& b, float t) {
    t = Scalar::Clamp01(t);
    float dot = Dot(a, b);
    float side = dot < 0 ? -1 : 1;
    dot = std::fabs(dot);
    // Near 1 the sine below approaches zero, and rounding may push the dot past 1, where acos
    // gives NaN. Lerp picks the shorter way by itself, so `b` goes in unflipped.
    if (dot > 0.9995f) return Lerp(a, b, t);
    float angle = std::acos(dot);
    float fromA = std::sin((1 - t) * angle) / std::sin(angle), fromB = side * std::sin(t * angle) / std::sin(angle);
    return Quaternion{a.x * fromA + b.x * fromB, a.y * fromA + b.y * fromB, a.z * fromA + b.z * fromB, a.w * fromA + b.w * fromB}
        .Normalized();
}

Quaternion Quaternion::Lerp(const Quaternion& a, const Quaternion& b, float t) {
    t = Scalar::Clamp01(t);
    float fromA = 1 - t, fromB = Dot(a, b) < 0 ? -t : t;
    return Quaternion{a.x * fromA + b.x * fromB, a.y * fromA + b.y * fromB, a.z * fromA + b.z * fromB, a.w * fromA + b.w * fromB}
        .Normalized();
}

Quaternion Quaternion::RotateTowards(const Quaternion& from, const Quaternion& to, float mostDegrees) {
    float angle = Angle(from, to);
    // With 90 degrees to go and 30 allowed, t is 1/3. A negative limit is clamped to 0 by Slerp
    // and stays at `from`.
    return angle <= mostDegrees || angle == 0 ? to : Slerp(from, to, mostDegrees / angle);
}

// Reads the angles off the turned axes. Pitch stays within a quarter turn of level, so other
// angles than those given to Euler may come back for the same rotation: (100, 0, 0) returns as
// (80, 180, 180).
Vector3 Quaternion::EulerAngles() const {
    Quaternion q = Normalized();
    Vector3 toX = q * Vector3::right, toY = q * Vector3::up, toZ = q * Vector3::forward;
    float level = std::sqrt(toZ.x * toZ.x + toZ.z * toZ.z);
    float pitch = std::atan2(-toZ.y, level), yaw, roll;
    constexpr float straightUp = 1e-4f;
    if (level > straightUp) {
        yaw = std::atan2(toZ.x, toZ.z);
        roll = std::atan2(toX.y, toY.y);
    } else {
        // Looking straight up or down, yaw and roll are the same turn: yaw takes all of it.
        yaw = std::atan2(-toX.z, toX.x);
        roll = 0;
    }
    return {FullCircle(pitch * Scalar::radiansToDegrees), FullCircle(yaw * Scalar::radiansToDegrees),
            FullCircle(roll * Scalar::radiansToDegrees)};
}

Quaternion Quaternion::Normalized() const {
    float length = std::sqrt(Dot(*this, *this));
    return length < 1e-6f ? identity : Quaternion{x / length, y / length, z / length, w / length};
}

Vector3 Matrix4::Scale() const {
    const auto& m = values;
    Vector3 x{m[0], m[1], m[2]}, y{m[4], m[5], m[6]}, z{m[8], m[9], m[10]};
    // The triple product is negative when the three columns form a mirrored set.
    float side = Vector3::Dot(Vector3::Cross(x, y), z) < 0 ? -1 : 1;
    return {x.Length() * side, y.Length(), z.Length()};
}

Quaternion Matrix4::Rotation() const {
    const auto& m = values;
    Vector3 scale = Scale();
    if (scale.x == 0 || scale.y == 0 || scale.z == 0) return Quaternion::identity;
    // Dividing by the negative x scale turns a mirrored x axis back, so FromAxes gets a set it can
    // express. Scale and Rotation must agree on the axis that carries the sign.
    return FromAxes(Vector3{m[0], m[1], m[2]} / scale.x, Vector3{m[4], m[5], m[6]} / scale.y, Vector3{m[8], m[9], m[10]} / scale.z)
        .Normalized();
}
