#pragma once

#include <cmath>
#include <string>

#include "engine/math/Vector.h"

// Attributes as scenes write them

std::string Number(float value);

inline std::string Numbers(const Vector3& v) {
    return Number(v.x) + " " + Number(v.y) + " " + Number(v.z);
}
inline std::string Place(const Vector3& v) {
    return " position=\"" + Numbers(v) + "\"";
}
inline std::string Turn(float degrees) {
    return " rotation=\"0 " + Number(degrees) + " 0\"";
}
inline std::string Named(const std::string& name) {
    return " name=\"" + name + "\"";
}
inline float HeadingOf(Vector2 direction) {
    return std::atan2(direction.x, direction.y) * Scalar::radiansToDegrees;
}
