/*
 * Builds, multiplies, inverts and applies 4x4 transforms. Place and the two projections fill a
 * matrix entry by entry, and the product chains them so that the right-hand one acts first.
 * Determinant and Inverse share one set of 2x2 determinants held in Blocks. Point and Direction
 * leave the bottom row out, so a matrix with perspective has to go through Project, which divides
 * by the w of that row.
 */
#include "engine/math/Matrix4.h"

#include <cmath>

Matrix4 Matrix4::Place(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    // Each scaled axis, once rotated, becomes a column. The list below is in storage order, so
    // every four values that look like a row are a column, and the position fills values 12 to 14.
    Vector3 x = rotation * Vector3{scale.x, 0, 0}, y = rotation * Vector3{0, scale.y, 0}, z = rotation * Vector3{0, 0, scale.z};
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
}

// The bottom row copies z into w, and Project's division by w then shrinks what is far away. With
// planes at 1 and 3 the z row is 2 and -3: z = 1 gives (2 - 3) / 1 = -1, z = 3 gives (6 - 3) / 3 =
// 1. The planes must differ, and the aspect ratio must not be zero.
Matrix4 Matrix4::Perspective(float verticalDegrees, float widthByHeight, float nearest, float farthest) {
    float zoom = 1 / std::tan(verticalDegrees * Scalar::degreesToRadians / 2);
    float depth = farthest - nearest;
    Matrix4 m;
    m(0, 0) = zoom / widthByHeight;
    m(1, 1) = zoom;
    m(2, 2) = (farthest + nearest) / depth;
    m(2, 3) = -2 * farthest * nearest / depth;
    m(3, 2) = 1;
    // A new matrix starts as the identity, so its last 1 has to be cleared or w would be z + 1.
    m(3, 3) = 0;
    return m;
}

// Scales each range to a width of 2 and moves its middle to 0: left 0 and right 10 give x * 0.2 -
// 1, so 0 lands on -1 and 10 on 1. The bottom row stays that of the identity, which keeps w at 1.
// The two ends of a range must differ.
Matrix4 Matrix4::Orthographic(float left, float right, float bottom, float top, float nearest, float farthest) {
    Matrix4 m;
    m(0, 0) = 2 / (right - left);
    m(0, 3) = -(right + left) / (right - left);
    m(1, 1) = 2 / (top - bottom);
    m(1, 3) = -(top + bottom) / (top - bottom);
    m(2, 2) = 2 / (farthest - nearest);
    m(2, 3) = -(farthest + nearest) / (farthest - nearest);
    return m;
}

namespace {

/// The determinants of all 2x2 blocks in the two upper and the two lower rows: everything that an inverse needs.
struct Blocks {
    float upper[6], lower[6];

    explicit Blocks(const Matrix4& m) {
        // Pair i and pair 5 - i together name all four columns, and Determinant multiplies upper
        // and lower blocks by that rule. The order of this table is therefore fixed by the indices
        // there and in Inverse.
        constexpr int pairs[6][2] = {{0, 1}, {0, 2}, {0, 3}, {1, 2}, {1, 3}, {2, 3}};
        for (int i = 0; i < 6; i++) {
            auto [a, b] = pairs[i];
            upper[i] = m(0, a) * m(1, b) - m(1, a) * m(0, b);
            lower[i] = m(2, a) * m(3, b) - m(3, a) * m(2, b);
        }
    }

    float Determinant() const {
        return upper[0] * lower[5] - upper[1] * lower[4] + upper[2] * lower[3] + upper[3] * lower[2] - upper[4] * lower[1] +
               upper[5] * lower[0];
    }
};

}  // namespace

float Matrix4::Determinant() const {
    return Blocks(*this).Determinant();
}

Matrix4 Matrix4::Inverse() const {
    const Matrix4& m = *this;
    Blocks blocks(m);
    const float *s = blocks.upper, *c = blocks.lower;
    float determinant = blocks.Determinant();
    // A determinant can be above zero and still too small to invert: a uniform scale of 1e-13
    // gives about 1e-39, whose reciprocal overflows a float. A NaN determinant ends here too.
    if (determinant == 0 || !std::isfinite(1 / determinant)) return identity;
    float d = 1 / determinant;

    Matrix4 r;
    // Each entry is a signed 3x3 determinant, leaving out the row and column with its own indices
    // swapped, times d. The first two columns of the result leave out an upper row and so use the
    // lower blocks c; the last two use the upper blocks s.
    r(0, 0) = (m(1, 1) * c[5] - m(1, 2) * c[4] + m(1, 3) * c[3]) * d;
    r(0, 1) = (-m(0, 1) * c[5] + m(0, 2) * c[4] - m(0, 3) * c[3]) * d;
    r(0, 2) = (m(3, 1) * s[5] - m(3, 2) * s[4] + m(3, 3) * s[3]) * d;
    r(0, 3) = (-m(2, 1) * s[5] + m(2, 2) * s[4] - m(2, 3) * s[3]) * d;
    r(1, 0) = (-m(1, 0) * c[5] + m(1, 2) * c[2] - m(1, 3) * c[1]) * d;
    r(1, 1) = (m(0, 0) * c[5] - m(0, 2) * c[2] + m(0, 3) * c[1]) * d;
    r(1, 2) = (-m(3, 0) * s[5] + m(3, 2) * s[2] - m(3, 3) * s[1]) * d;
    r(1, 3) = (m(2, 0) * s[5] - m(2, 2) * s[2] + m(2, 3) * s[1]) * d;
    r(2, 0) = (m(1, 0) * c[4] - m(1, 1) * c[2] + m(1, 3) * c[0]) * d;
    r(2, 1) = (-m(0, 0) * c[4] + m(0, 1) * c[2] - m(0, 3) * c[0]) * d;
    r(2, 2) = (m(3, 0) * s[4] - m(3, 1) * s[2] + m(3, 3) * s[0]) * d;
    r(2, 3) = (-m(2, 0) * s[4] + m(2, 1) * s[2] - m(2, 3) * s[0]) * d;
    r(3, 0) = (-m(1, 0) * c[3] + m(1, 1) * c[1] - m(1, 2) * c[0]) * d;
    r(3, 1) = (m(0, 0) * c[3] - m(0, 1) * c[1] + m(0, 2) * c[0]) * d;
    r(3, 2) = (-m(3, 0) * s[3] + m(3, 1) * s[1] - m(3, 2) * s[0]) * d;
    r(3, 3) = (m(2, 0) * s[3] - m(2, 1) * s[1] + m(2, 2) * s[0]) * d;
    return r;
}

Vector3 Matrix4::Point(const Vector3& point) const {
    return Direction(point) + Position();
}

Vector3 Matrix4::Direction(const Vector3& v) const {
    const auto& m = values;
    return {m[0] * v.x + m[4] * v.y + m[8] * v.z, m[1] * v.x + m[5] * v.y + m[9] * v.z, m[2] * v.x + m[6] * v.y + m[10] * v.z};
}

Vector3 Matrix4::Project(const Vector3& point) const {
    const auto& m = values;
    // For a matrix from Perspective this is the z of the point, negative behind the camera. Only
    // an exact zero is caught below.
    float w = m[3] * point.x + m[7] * point.y + m[11] * point.z + m[15];
    return w == 0 ? Vector3::zero : Point(point) / w;
}

Matrix4 operator*(const Matrix4& a, const Matrix4& b) {
    Matrix4 product;
    for (int column = 0; column < 4; column++)
        for (int row = 0; row < 4; row++) {
            float sum = 0;
            for (int i = 0; i < 4; i++) sum += a(row, i) * b(i, column);
            product(row, column) = sum;
        }
    return product;
}
