#include "Finish.h"

#include <algorithm>
#include <cmath>

#include "engine/math/Scalar.h"

namespace {

constexpr float fairwayStripe = 1.7f, greenStripe = 0.75f;

/// 1 and -1 by turns; the edges between them are soft.
float Stripe(float at, float width) {
    return std::clamp(std::sin(Scalar::pi * at / width) * width * 4, -1.0f, 1.0f);
}

/// Mown once in each of two directions: light, dark, and between them where they cross.
float Diamonds(Vector2 place, float width) {
    return (Stripe(place.x + place.y * 0.6f, width) + Stripe(place.y * 0.6f - place.x, width)) / 2;
}

float Smooth(float from, float to, float value) {
    const float t = Scalar::Clamp01((value - from) / (to - from));
    return t * t * (3 - 2 * t);
}

/// Large soft patches, the same at every build.
float Patches(Vector2 p) {
    return 0.5f * std::sin(p.x * 0.83f + 1.7f * std::sin(p.y * 0.41f)) * std::sin(p.y * 0.67f + 1.3f * std::sin(p.x * 0.53f)) +
           0.3f * std::sin(p.x * 2.1f + 1.9f * std::sin(p.y * 1.3f)) * std::sin(p.y * 1.9f - 1.1f * std::sin(p.x * 1.7f));
}

}  // namespace

float Finish::At(Vector2 place) const {
    const float outside = terrain.ToPlay(place);
    for (const Course::Patch& patch : course.patches) {
        const float inside = -terrain.ToPatch(patch, place);
        if (inside <= 0 || patch.kind == "slope" || patch.kind == "water" || patch.kind == "brook") continue;
        if (patch.kind == "ice") return 0.5f * Patches(place * 1.7f);
        constexpr float rake = 0.42f;  // along the edge of the bunker
        return 0.28f * std::sin(2 * Scalar::pi * inside / rake) * Smooth(0, 0.5f, inside) + 0.3f * Patches(place);
    }
    return std::clamp(outside > 0 ? Around(place, outside) : Turf(place, outside), -1.0f, 1.0f);
}

float Finish::Around(Vector2 place, float outside) const {
    return 0.9f * Patches(place) - 0.35f * Smooth(1.2f, 0, outside);
}

/// Longer, darker grass along the border, where no mower comes, and as a ring round the green.
float Finish::Turf(Vector2 place, float outside) const {
    const float toGreen = terrain.ToGreen(place);
    const float mown = toGreen < 0 ? 0.35f * Diamonds(place, greenStripe) : 0.62f * Diamonds(place, fairwayStripe);
    const float uncut = std::max(Smooth(-0.45f, -0.15f, outside), Smooth(0.28f, 0.18f, std::abs(toGreen - 0.15f)));
    return Scalar::Lerp(mown, -0.75f, uncut) + 0.25f * Patches(place);
}
