#pragma once

#include <algorithm>
#include <cmath>

#include "engine/math/Scalar.h"

struct Vector2 {
    float x = 0, y = 0;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : x(x), y(y) {}

    constexpr Vector2 operator+(Vector2 o) const { return {x + o.x, y + o.y}; }
    constexpr Vector2 operator-(Vector2 o) const { return {x - o.x, y - o.y}; }
    constexpr Vector2 operator*(Vector2 o) const { return {x * o.x, y * o.y}; }
    constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
    constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2& operator+=(Vector2 o) { return *this = *this + o; }
    constexpr Vector2& operator-=(Vector2 o) { return *this = *this - o; }
    constexpr Vector2& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vector2&) const = default;

    constexpr float SquaredLength() const { return x * x + y * y; }
    float Length() const { return std::sqrt(SquaredLength()); }
    Vector2 Normalized() const {
        float length = Length();
        return length > 1e-5f ? *this / length : Vector2{};
    }

    static constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
    static constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) { return a + (b - a) * Scalar::Clamp01(t); }
    /// The lower left corner of the box around both; Max is the upper right one.
    static constexpr Vector2 Min(Vector2 a, Vector2 b) { return {std::min(a.x, b.x), std::min(a.y, b.y)}; }
    static constexpr Vector2 Max(Vector2 a, Vector2 b) { return {std::max(a.x, b.x), std::max(a.y, b.y)}; }
    static float Distance(Vector2 a, Vector2 b) { return (a - b).Length(); }
};
constexpr Vector2 operator*(float s, Vector2 v) {
    return v * s;
}

/// x right, y up, z forward: a left-handed world, in every formula of the game.
struct Vector3 {
    float x = 0, y = 0, z = 0;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
    constexpr Vector3(Vector2 v) : x(v.x), y(v.y) {}
    constexpr operator Vector2() const { return {x, y}; }

    static const Vector3 zero, one, right, up, forward;

    constexpr Vector3 operator+(const Vector3& o) const { return {x + o.x, y + o.y, z + o.z}; }
    constexpr Vector3 operator-(const Vector3& o) const { return {x - o.x, y - o.y, z - o.z}; }
    constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
    constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3& operator+=(const Vector3& o) { return *this = *this + o; }
    constexpr Vector3& operator-=(const Vector3& o) { return *this = *this - o; }
    constexpr Vector3& operator*=(float s) { return *this = *this * s; }
    constexpr bool operator==(const Vector3&) const = default;

    /// The same without its height.
    constexpr Vector3 Flat() const { return {x, 0, z}; }

    constexpr float SquaredLength() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(SquaredLength()); }
    /// Length 1 in the same direction; a vector that is (nearly) zero stays zero.
    Vector3 Normalized() const {
        float length = Length();
        return length > 1e-5f ? *this / length : Vector3{};
    }

    static constexpr float Dot(const Vector3& a, const Vector3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
    static constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
        return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    }
    /// The lowest corner of the box around both; Max is the highest one.
    static constexpr Vector3 Min(const Vector3& a, const Vector3& b) {
        return {std::min(a.x, b.x), std::min(a.y, b.y), std::min(a.z, b.z)};
    }
    static constexpr Vector3 Max(const Vector3& a, const Vector3& b) {
        return {std::max(a.x, b.x), std::max(a.y, b.y), std::max(a.z, b.z)};
    }
    static constexpr Vector3 Scale(const Vector3& a, const Vector3& b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
    static float Distance(const Vector3& a, const Vector3& b) { return (a - b).Length(); }
    static constexpr Vector3 Lerp(const Vector3& a, const Vector3& b, float t) { return a + (b - a) * Scalar::Clamp01(t); }
    static constexpr Vector3 LerpUnclamped(const Vector3& a, const Vector3& b, float t) { return a + (b - a) * t; }
    /// Interpolates direction along the arc and length along the line.
    static Vector3 Slerp(const Vector3& a, const Vector3& b, float t);
    static Vector3 MoveTowards(const Vector3& from, const Vector3& to, float most);
    /// Turns a direction by at most `mostRadians` and changes its length by at most `mostLength`.
    static Vector3 RotateTowards(const Vector3& from, const Vector3& to, float mostRadians, float mostLength);
    static constexpr Vector3 Reflect(const Vector3& direction, const Vector3& normal) {
        return direction - normal * (2.0f * Dot(direction, normal));
    }
    /// The part of `v` that lies along `axis`; zero for a zero axis.
    static Vector3 Project(const Vector3& v, const Vector3& axis);
    static Vector3 ProjectOnPlane(const Vector3& v, const Vector3& normal) { return v - Project(v, normal); }
    /// Unsigned angle in degrees, 0 when either vector is zero.
    static float Angle(const Vector3& a, const Vector3& b);
    static float SignedAngle(const Vector3& a, const Vector3& b, const Vector3& axis);
    static Vector3 SmoothDamp(const Vector3& current, const Vector3& target, Vector3& velocity, float smoothTime, float maxSpeed,
                              float deltaTime);
    /// Both given vectors become length 1 and at right angles to each other; the first keeps its direction.
    static void OrthoNormalize(Vector3& normal, Vector3& tangent);
};
constexpr Vector3 operator*(float s, const Vector3& v) {
    return v * s;
}

inline constexpr Vector3 Vector3::zero{0, 0, 0}, Vector3::one{1, 1, 1}, Vector3::right{1, 0, 0}, Vector3::up{0, 1, 0},
    Vector3::forward{0, 0, 1};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;
    constexpr bool operator==(const Vector4&) const = default;
};
