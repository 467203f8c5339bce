#pragma once

#include <math/mat4.h>
#include <math/vec4.h>

#include "engine/math/Matrix4.h"

/// Numbers in the renderer's own types: only for files that know the renderer.
inline filament::math::float4 ToCard(const Vector4& v) {
    return {v.x, v.y, v.z, v.w};
}
inline filament::math::mat4f ToCard(const Matrix4& m) {
    filament::math::mat4f result;
    for (int column = 0; column < 4; column++) result[column] = {m(0, column), m(1, column), m(2, column), m(3, column)};
    return result;
}
