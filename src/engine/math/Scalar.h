#pragma once

#include <algorithm>
#include <cmath>

/// Single numbers: what every formula of the game is built from.
namespace Scalar {

inline constexpr float pi = 3.14159265358979f;
inline constexpr float degreesToRadians = pi / 180.0f;
inline constexpr float radiansToDegrees = 180.0f / pi;

inline constexpr float Clamp01(float value) {
    return value < 0.0f ? 0.0f : value > 1.0f ? 1.0f : value;
}

/// Linear interpolation; the factor is held within 0..1.
inline constexpr float Lerp(float from, float to, float t) {
    return from + (to - from) * Clamp01(t);
}
inline constexpr float LerpUnclamped(float from, float to, float t) {
    return from + (to - from) * t;
}

/// Where `value` lies between the ends, held within 0..1; 0 when both ends are equal.
inline constexpr float InverseLerp(float from, float to, float value) {
    return from == to ? 0.0f : Clamp01((value - from) / (to - from));
}

/// 1 for zero and above, otherwise -1.
inline constexpr float Sign(float value) {
    return value >= 0.0f ? 1.0f : -1.0f;
}

/// The remainder that is never negative: Repeat(-1, 3) is 2.
inline float Repeat(float value, float length) {
    return std::clamp(value - std::floor(value / length) * length, 0.0f, length);
}
inline float PingPong(float value, float length) {
    return length - std::fabs(Repeat(value, length * 2.0f) - length);
}

inline float MoveTowards(float from, float to, float most) {
    return std::fabs(to - from) <= most ? to : from + Sign(to - from) * most;
}

/// The shortest turn from one angle to another, in degrees (-180, 180].
inline float DeltaAngle(float from, float to) {
    float delta = Repeat(to - from, 360.0f);
    return delta > 180.0f ? delta - 360.0f : delta;
}

inline bool Approximately(float a, float b) {
    return std::fabs(b - a) < std::max(1e-6f * std::max(std::fabs(a), std::fabs(b)), 1e-38f * 8.0f);
}

/// Rounds to the nearest whole number, ties to the even one.
inline float RoundHalfToEven(float value) {
    return std::nearbyint(value);
}
inline double RoundHalfToEven(double value) {
    return std::nearbyint(value);
}

/// A spring without overshoot: moves `current` towards `target` in about `smoothTime` seconds.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed, float deltaTime);

}  // namespace Scalar
