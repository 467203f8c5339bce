#include "Terrain.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

namespace {

constexpr float sampleDistance = 0.7f;

float Smooth(float from, float to, float value) {
    const float t = std::clamp((value - from) / (to - from), 0.0f, 1.0f);
    return t * t * (3 - 2 * t);
}

float Mix(float a, float b, float t) {
    return a + (b - a) * t;
}

/// Joins two shapes with a rounded inner corner.
float Union(float a, float b) {
    constexpr float round = 1.6f;
    const float h = std::clamp(0.5f + 0.5f * (b - a) / round, 0.0f, 1.0f);
    return Mix(b, a, h) - round * h * (1 - h);
}

template <typename T>
T CatmullRom(const T& a, const T& b, const T& c, const T& d, float t) {
    return (b * 2.0f + (c - a) * t + (a * 2.0f - b * 5.0f + c * 4.0f - d) * (t * t) + (b * 3.0f - a - c * 3.0f + d) * (t * t * t)) * 0.5f;
}

std::vector<Terrain::Sample> Follow(const Course::Way& way) {
    std::vector<Terrain::Sample> samples;
    const auto at = [&](int i) { return way.points[size_t(std::clamp(i, 0, int(way.points.size()) - 1))]; };
    float along = 0;
    Vector2 last = way.points[0].place;
    for (int i = 0; i + 1 < int(way.points.size()); ++i) {
        const int steps = std::max(2, int(Vector2::Distance(at(i).place, at(i + 1).place) / sampleDistance));
        for (int step = i == 0 ? 0 : 1; step <= steps; ++step) {
            const float t = float(step) / float(steps);
            const Vector2 place = CatmullRom(at(i - 1).place, at(i).place, at(i + 1).place, at(i + 2).place, t);
            along += Vector2::Distance(last, place);
            last = place;
            samples.push_back({place, Mix(at(i).height, at(i + 1).height, Smooth(0, 1, t)), along, way.width / 2});
        }
    }
    return samples;
}

Vector2 Turned(Vector2 v, float degrees) {
    const float angle = degrees * std::numbers::pi_v<float> / 180;
    return {v.x * std::cos(angle) - v.y * std::sin(angle), v.x * std::sin(angle) + v.y * std::cos(angle)};
}

}  // namespace

Terrain::Terrain(const Course& course) : course(course) {
    low = high = course.ways[0].points[0].place;
    const auto include = [this](Vector2 place, float radius) {
        low = Vector2::Min(low, place - Vector2(radius, radius));
        high = Vector2::Max(high, place + Vector2(radius, radius));
    };
    for (const Course::Way& way : course.ways) {
        ways.push_back(Follow(way));
        Join(ways.back());
        for (const Sample& sample : ways.back()) {
            include(sample.place, sample.halfWidth);
            lowest = std::min(lowest, sample.height);
        }
    }
    for (const Course::Disc& green : course.greens) include(green.place, green.radius);
    cupHeight = LieOfWays(course.cup).height;
}

/// Lets a way count on from where it leaves the route, and takes it into the route when it begins at its end.
void Terrain::Join(std::vector<Sample>& way) {
    if (route.empty()) {
        route = way;
        return;
    }
    const auto from =
        std::ranges::min_element(route, {}, [&](const Sample& sample) { return Vector2::Distance(sample.place, way.front().place); });
    const float gap = Vector2::Distance(from->place, way.front().place), offset = from->along + gap;
    const bool goesOn = route.back().along - from->along < 4 && gap <= route.back().halfWidth + way.front().halfWidth;
    for (Sample& sample : way) {
        sample.along += offset;
        if (goesOn && sample.along > route.back().along) route.push_back(sample);
    }
}

float Terrain::ToPlay(Vector2 place) const {
    float nearest = std::numeric_limits<float>::max();
    for (const auto& way : ways) {
        float distance = std::numeric_limits<float>::max();
        for (size_t i = 0; i + 1 < way.size(); ++i) {
            const Vector2 step = way[i + 1].place - way[i].place;
            const float t = std::clamp(Vector2::Dot(place - way[i].place, step) / std::max(step.SquaredLength(), 1e-6f), 0.0f, 1.0f);
            distance = std::min(distance, Vector2::Distance(place, way[i].place + step * t) - way[i].halfWidth);
        }
        nearest = nearest == std::numeric_limits<float>::max() ? distance : Union(nearest, distance);
    }
    return Union(nearest, ToGreen(place));
}

float Terrain::ToGreen(Vector2 place) const {
    float nearest = 1e3f;
    for (const Course::Disc& green : course.greens) nearest = std::min(nearest, Vector2::Distance(place, green.place) - green.radius);
    return nearest;
}

float Terrain::ToNearest(const char* kind, Vector2 place) const {
    float nearest = 1e3f;
    for (const Course::Patch& patch : course.patches)
        if (patch.kind == kind) nearest = std::min(nearest, ToPatch(patch, place));
    return nearest;
}

float Terrain::ToWater(Vector2 place) const {
    return ToNearest("water", place);
}
float Terrain::ToBrook(Vector2 place) const {
    return ToNearest("brook", place);
}

float Terrain::ToPatch(const Course::Patch& patch, Vector2 place) const {
    const Vector2 local = Turned(place - patch.place, -patch.turn);
    const Vector2 unit{local.x / patch.radii.x, local.y / patch.radii.y};
    const float angle = std::atan2(unit.y, unit.x);
    const float wobble = 1 + 0.07f * std::sin(3 * angle + patch.place.x) + 0.05f * std::sin(2 * angle + patch.place.y);
    return (unit.Length() - wobble) * std::min(patch.radii.x, patch.radii.y);
}

float Terrain::BrookDepth(Vector2 place) const {
    constexpr float deepest = 0.11f;
    return deepest * Smooth(0, -0.5f, ToBrook(place));
}

/// Height and way of the nearest stretches, weighted so that neighbouring ones flow into each other.
Terrain::Lie Terrain::LieOfWays(Vector2 place) const {
    float nearest = std::numeric_limits<float>::max();
    for (const auto& way : ways)
        for (const Sample& sample : way) nearest = std::min(nearest, (place - sample.place).SquaredLength());
    const float reach = 1.2f + nearest * 0.06f;
    float weights = 0, height = 0, along = 0;
    for (const auto& way : ways) {
        for (const Sample& sample : way) {
            const float beyond = ((place - sample.place).SquaredLength() - nearest) / reach;
            if (beyond > 12) continue;
            const float weight = std::exp(-beyond);
            weights += weight;
            height += weight * sample.height;
            along += weight * sample.along;
        }
    }
    return {height / weights, along / weights};
}

Vector3 Terrain::Deck(Vector2 place) const {
    return {place.x, std::max(Height(place), LieOfWays(place).height), place.y};
}

float Terrain::Along(Vector2 place) const {
    return LieOfWays(place).along;
}

/// Gentle waves of the land around.
float Terrain::Rolling(Vector2 p) const {
    return 0.5f * std::sin(p.x * 0.21f + 1.3f) * std::sin(p.y * 0.17f) + 0.3f * std::sin(p.x * 0.47f + p.y * 0.39f) +
           0.12f * std::sin(p.x * 1.1f - p.y * 0.9f);
}

float Terrain::WaterLevel(const Course::Patch& patch) const {
    return LieOfWays(patch.place).height - 0.16f;
}

float Terrain::Height(Vector2 place) const {
    float height = LieOfWays(place).height;
    for (const Course::Disc& hill : course.hills)
        height += hill.height * std::exp(-(place - hill.place).SquaredLength() / (hill.radius * hill.radius) * 2);

    const float outside = ToPlay(place);
    if (outside > 0) {
        const float far = Smooth(2, 12, outside);
        if (course.round == "sea")
            height = Mix(height - 0.35f * Smooth(0, 0.8f, outside), SeaLevel() - 1.2f, Smooth(0.3f, 2.6f, outside));
        else if (course.round == "walls")
            height += Smooth(0.6f, 2.4f, outside) * (3.2f + 0.9f * Rolling(place * 2.0f)) + far * 2.5f * (1 + Rolling(place));
        else
            height += -0.12f * Smooth(0, 0.5f, outside) + (1.1f * Rolling(place) + 0.3f) * far +
                      7 * Smooth(16, 70, outside) * (1 + 0.7f * Rolling(place * 0.4f));
    }
    for (const Course::Patch& patch : course.patches) {
        const float edge = ToPatch(patch, place);
        if (edge > 1.5f) continue;
        if (patch.kind == "sand") height -= 0.34f * Smooth(0.05f, -0.9f, edge) * Smooth(0, 0.7f, std::abs(outside));  // level at the border
        if (patch.kind == "water") {
            const float level = WaterLevel(patch);
            height = Mix(height, level + 0.16f, Smooth(1.4f, 0.2f, edge));
            height -= 1.1f * Smooth(0.25f, -1.3f, edge);
        }
    }
    height -= BrookDepth(place);
    return Mix(cupHeight, height, Smooth(1.0f, 2.6f, Vector2::Distance(place, course.cup)));
}

Vector3 Terrain::Normal(Vector2 place) const {
    constexpr float step = 0.12f;
    const float here = Height(place);
    return Vector3{here - Height(place + Vector2{step, 0}), step, here - Height(place + Vector2{0, step})}.Normalized();
}
