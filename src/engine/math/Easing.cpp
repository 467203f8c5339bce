#include "engine/math/Easing.h"

#include <cmath>
#include <numbers>

namespace Easing {

float EaseNone(float t, float b, float c, float d) {
    return c * t / d + b;
}

float EaseInQuad(float t, float b, float c, float d) {
    t /= d;
    return c * t * t + b;
}

float EaseOutQuad(float t, float b, float c, float d) {
    t /= d;
    return -c * t * (t - 2) + b;
}

float EaseInOutQuad(float t, float b, float c, float d) {
    t /= d / 2;
    if (t < 1) return c / 2 * t * t + b;
    t -= 1;
    return -c / 2 * (t * (t - 2) - 1) + b;
}

float EaseInCubic(float t, float b, float c, float d) {
    t /= d;
    return c * t * t * t + b;
}

float EaseOutCubic(float t, float b, float c, float d) {
    t = t / d - 1;
    return c * (t * t * t + 1) + b;
}

float EaseInOutCubic(float t, float b, float c, float d) {
    t /= d / 2;
    if (t < 1) return c / 2 * t * t * t + b;
    t -= 2;
    return c / 2 * (t * t * t + 2) + b;
}

float EaseInQuart(float t, float b, float c, float d) {
    t /= d;
    return c * t * t * t * t + b;
}

float EaseInQuint(float t, float b, float c, float d) {
    t /= d;
    return c * t * t * t * t * t + b;
}

float EaseOutQuint(float t, float b, float c, float d) {
    t = t / d - 1;
    return c * (t * t * t * t * t + 1) + b;
}

float EaseInOutSine(float t, float b, float c, float d) {
    return -c / 2 * static_cast<float>(std::cos(std::numbers::pi * t / d) - 1) + b;
}

float EaseInExpo(float t, float b, float c, float d) {
    return t == 0 ? b : c * std::pow(2.0f, 10 * (t / d - 1)) + b - c * 0.001f;
}

float EaseInOutCirc(float t, float b, float c, float d) {
    t /= d / 2;
    if (t < 1) return -c / 2 * (std::sqrt(1 - t * t) - 1) + b;
    t -= 2;
    return c / 2 * (std::sqrt(1 - t * t) + 1) + b;
}

float EaseOutBack(float t, float b, float c, float d) {
    constexpr float overshoot = 1.70158f;
    t = t / d - 1;
    return c * (t * t * ((overshoot + 1) * t + overshoot) + 1) + b;
}

float EaseInBounce(float t, float b, float c, float d) {
    return c - EaseOutBounce(d - t, 0, c, d) + b;
}

float EaseOutBounce(float t, float b, float c, float d) {
    constexpr float steepness = 7.5625f;
    t /= d;
    if (t < 1 / 2.75f) return c * (steepness * t * t) + b;
    if (t < 2 / 2.75f) {
        t -= 1.5f / 2.75f;
        return c * (steepness * t * t + 0.75f) + b;
    }
    if (t < 2.5f / 2.75f) {
        t -= 2.25f / 2.75f;
        return c * (steepness * t * t + 0.9375f) + b;
    }
    t -= 2.625f / 2.75f;
    return c * (steepness * t * t + 0.984375f) + b;
}

}  // namespace Easing
