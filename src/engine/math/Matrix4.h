#pragma once

#include <array>

#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

/// A transform of space. Column by column: at(row, column) is values[column * 4 + row]; points are columns, so `a * b` does b first.
struct Matrix4 {
    std::array<float, 16> values{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

    static const Matrix4 identity;

    constexpr bool operator==(const Matrix4&) const = default;
    constexpr float operator()(int row, int column) const { return values[column * 4 + row]; }
    constexpr float& operator()(int row, int column) { return values[column * 4 + row]; }

    /// Scales, then rotates, then moves.
    static Matrix4 Place(const Vector3& position, const Quaternion& rotation, const Vector3& scale = Vector3::one);
    /// What a camera sees that looks along z: x and y fall within -1..1, z too, from the near to the far plane.
    static Matrix4 Perspective(float verticalDegrees, float widthByHeight, float nearest, float farthest);
    static Matrix4 Orthographic(float left, float right, float bottom, float top, float nearest, float farthest);

    /// The identity for a matrix that squeezes space flat.
    Matrix4 Inverse() const;
    float Determinant() const;

    /// A place, through a matrix without perspective.
    Vector3 Point(const Vector3& point) const;
    /// A place, divided by its depth.
    Vector3 Project(const Vector3& point) const;
    /// A direction with its length: turned and scaled, not moved.
    Vector3 Direction(const Vector3& direction) const;

    Vector3 Position() const { return {values[12], values[13], values[14]}; }
    /// The rotation of a matrix without shear; a mirrored one counts as mirrored along x.
    Quaternion Rotation() const;
    /// The length of each axis; x is negative when the matrix mirrors.
    Vector3 Scale() const;

    friend Matrix4 operator*(const Matrix4& a, const Matrix4& b);
};

inline constexpr Matrix4 Matrix4::identity{};
