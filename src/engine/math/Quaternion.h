#pragma once

#include "engine/math/Vector.h"

/// A rotation. Angles are in degrees; Euler angles turn about z, then x, then y.
struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static const Quaternion identity;

    constexpr bool operator==(const Quaternion&) const = default;

    static Quaternion Euler(float x, float y, float z);
    static Quaternion Euler(const Vector3& degrees) { return Euler(degrees.x, degrees.y, degrees.z); }
    static Quaternion AngleAxis(float degrees, const Vector3& axis);
    /// Looks along `forward` with its head towards `up`; no rotation for a zero direction.
    static Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3::up);
    static Quaternion FromToRotation(const Vector3& from, const Vector3& to);

    static float Dot(const Quaternion& a, const Quaternion& b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
    static float Angle(const Quaternion& a, const Quaternion& b);
    static Quaternion Slerp(const Quaternion& a, const Quaternion& b, float t);
    /// Component-wise interpolation, normalized afterwards; takes the shorter way.
    static Quaternion Lerp(const Quaternion& a, const Quaternion& b, float t);
    static Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float mostDegrees);

    /// Degrees within 0..360.
    Vector3 EulerAngles() const;
    Quaternion Inverse() const { return {-x, -y, -z, w}; }
    Quaternion Normalized() const;

    /// First `b`, then `a`.
    friend constexpr Quaternion operator*(const Quaternion& a, const Quaternion& b) {
        return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
                a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
    }
    friend constexpr Vector3 operator*(const Quaternion& q, const Vector3& v) {
        Vector3 u{q.x, q.y, q.z};
        Vector3 t = Vector3::Cross(u, v) * 2.0f;
        return v + t * q.w + Vector3::Cross(u, t);
    }
};

inline constexpr Quaternion Quaternion::identity{0, 0, 0, 1};
