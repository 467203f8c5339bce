#include "core/utils/GaussianRandom.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstdint>

#include "engine/math/Random.h"
#include "engine/math/Scalar.h"

namespace GaussianRandom {

float NextGaussian() {
    // Nearly 0, so that the logarithm stays finite.
    constexpr float Least = std::bit_cast<float>(uint32_t{2});
    float u1 = Random::Shared().Fraction(Least, 1), u2 = Random::Shared().Fraction(Least, 1);
    return std::sqrt(-2 * std::log(std::max(u1, Least))) * std::cos(2 * Scalar::pi * u2);
}

float NextGaussian(float mean, float stddev) {
    return NextGaussian() * stddev + mean;
}

float NextGaussianClamped(float min, float max) {
    return std::clamp(NextGaussian((min + max) * 0.5f, (max - min) * 0.05f), min, max);
}

int NextGaussianClamped(int min, int max) {
    float value = NextGaussianClamped(static_cast<float>(min), static_cast<float>(max));
    return std::clamp(static_cast<int>(Scalar::RoundHalfToEven(value)), min, max);
}

}  // namespace GaussianRandom
