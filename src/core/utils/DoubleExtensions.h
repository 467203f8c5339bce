#pragma once

#include <bit>
#include <cmath>
#include <cstdint>

namespace Orv_ServicesUtils::DoubleExtensions {

/// True for a number without a fraction (3.0 is, 2.5 is not).
inline bool IsEven(double num) {
    return std::fabs(std::fmod(num, 1.0)) < std::bit_cast<double>(uint64_t{100});
}

}  // namespace Orv_ServicesUtils::DoubleExtensions
