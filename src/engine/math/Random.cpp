/*
 * Draws numbers by stepping a 64-bit state and mixing its bits; whole numbers, fractions and
 * directions all come from Next. Each draw moves the state on, so the order of calls decides which
 * results a seed gives.
 */
#include "engine/math/Random.h"

#include <sys/random.h>

#include <cmath>
#include <ctime>

Random& Random::Shared() {
    thread_local Random shared([] {
        uint64_t seed = 0;
        // Falls back to the clock when the system delivers fewer bytes than asked or fails.
        if (getrandom(&seed, sizeof seed, 0) != sizeof seed) seed = static_cast<uint64_t>(time(nullptr));
        return seed;
    }());
    return shared;
}

// A counter whose bits are then mixed: every one of the 2^64 states leads to another number.
uint64_t Random::Next() {
    uint64_t mixed = state += 0x9E3779B97F4A7C15;
    mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9;
    mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EB;
    return mixed ^ (mixed >> 31);
}

int Random::Whole(int from, int end) {
    // In 64 bits even the widest pair of ints has a difference that fits.
    int64_t span = int64_t{end} - from;
    uint64_t count = static_cast<uint64_t>(span < 0 ? -span : span);
    if (count == 0) return from;
    // Scales the upper 32 bits to 0..count - 1: half of their range with a count of 6 gives 3.
    // Whole(5, 2) yields 5, 4 or 3.
    auto step = static_cast<int64_t>((Next() >> 32) * count >> 32);
    return static_cast<int>(span < 0 ? from - step : from + step);
}

float Random::Fraction(float from, float to) {
    // A float holds 24 bits exactly, so both 0 and 1 can be reached.
    constexpr uint64_t finest = (1 << 24) - 1;
    return std::lerp(from, to, static_cast<float>(Next() >> 40) / static_cast<float>(finest));
}

Vector3 Random::Direction() {
    // Slices of a sphere of equal height have equal area, so an even z spreads the directions
    // evenly.
    float z = Fraction(-1, 1), angle = Fraction(0, 2 * Scalar::pi);
    float around = std::sqrt(std::max(0.0f, 1 - z * z));
    return {around * std::cos(angle), around * std::sin(angle), z};
}
