#pragma once

#include <cstdint>

#include "engine/math/Vector.h"

/// A source of evenly spread random numbers. The same seed gives the same numbers on every machine.
class Random {
public:
    explicit Random(uint64_t seed) : state(seed) {}

    /// The source that everybody uses, one for each thread; seeded by chance unless somebody seeds it.
    static Random& Shared();
    void Seed(uint64_t seed) { state = seed; }

    uint64_t Next();
    /// `from` may come out, `end` never does, whichever of them is the greater; `from` when they are equal.
    int Whole(int from, int end);
    /// Both ends may come out. They may be swapped.
    float Fraction(float from = 0, float to = 1);
    /// A direction, each as likely as any other.
    Vector3 Direction();
    bool Chance(float probability) { return Fraction() < probability; }

private:
    uint64_t state;
};
