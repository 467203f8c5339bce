#include "Rays.h"

#include <algorithm>
#include <cmath>

namespace {
constexpr uint32_t fewSides = 4;
}

Rays::Rays(const MeshFile& mesh) {
    for (const MeshFile::Part& part : mesh.parts) {
        if (part.material.starts_with("water")) continue;  // lets the light through
        for (uint32_t i = part.firstIndex; i < part.firstIndex + part.indexCount; i += 3) {
            const auto at = [&](uint32_t corner) { return mesh.vertices[mesh.indices[i + corner]].position; };
            sides.push_back({at(0), at(1) - at(0), at(2) - at(0)});
        }
    }
    Split(0, uint32_t(sides.size()));
}

/// Halves the sides by their places until few are left in a box.
void Rays::Split(uint32_t first, uint32_t count) {
    const size_t here = boxes.size();
    Box box{sides[first].corner, sides[first].corner, first, count};
    for (uint32_t i = first; i < first + count; ++i)
        for (const Vector3& corner : {sides[i].corner, sides[i].corner + sides[i].toSecond, sides[i].corner + sides[i].toThird}) {
            box.low = Vector3::Min(box.low, corner);
            box.high = Vector3::Max(box.high, corner);
        }
    boxes.push_back(box);
    if (count <= fewSides) return;

    const Vector3 size = box.high - box.low;
    const auto axis = size.x > size.y && size.x > size.z ? &Vector3::x : size.y > size.z ? &Vector3::y : &Vector3::z;
    const auto from = sides.begin() + first;
    std::nth_element(from, from + count / 2, from + count, [axis](const Side& a, const Side& b) {
        return a.corner.*axis * 3 + a.toSecond.*axis + a.toThird.*axis < b.corner.*axis * 3 + b.toSecond.*axis + b.toThird.*axis;
    });
    Split(first, count / 2);
    boxes[here].first = uint32_t(boxes.size());
    boxes[here].count = 0;
    Split(first + count / 2, count - count / 2);
}

/// Calls `use` with the distance of each side that is met within reach, and whether the ray leaves there; `use` may shorten the reach.
template <typename Use>
void Rays::Walk(const Vector3& from, const Vector3& direction, float& reach, Use use) const {
    const Vector3 steps{1 / direction.x, 1 / direction.y, 1 / direction.z};
    uint32_t open[48], count = 0;
    open[count++] = 0;
    while (count > 0) {
        const uint32_t number = open[--count];
        const Box& box = boxes[number];
        const Vector3 low = Vector3::Scale(box.low - from, steps), high = Vector3::Scale(box.high - from, steps);
        const Vector3 in = Vector3::Min(low, high), out = Vector3::Max(low, high);
        if (std::max({in.x, in.y, in.z, 0.0f}) > std::min({out.x, out.y, out.z, reach})) continue;
        if (box.count == 0) {
            open[count++] = box.first;
            open[count++] = number + 1;
            continue;
        }
        for (uint32_t i = box.first; i < box.first + box.count; ++i) {
            const Side& side = sides[i];
            const Vector3 across = Vector3::Cross(direction, side.toThird);
            const float facing = Vector3::Dot(side.toSecond, across);
            if (std::abs(facing) < 1e-12f) continue;
            const Vector3 off = from - side.corner, turned = Vector3::Cross(off, side.toSecond);
            const float u = Vector3::Dot(off, across) / facing, v = Vector3::Dot(direction, turned) / facing;
            const float away = Vector3::Dot(side.toThird, turned) / facing;
            if (u < 0 || v < 0 || u + v > 1 || away <= 0 || away >= reach) continue;
            use(away, facing < 0);
            if (reach <= 0) return;
        }
    }
}

bool Rays::Meets(const Vector3& from, const Vector3& direction, float reach) const {
    Walk(from, direction, reach, [&reach](float, bool) { reach = 0; });
    return reach == 0;
}

float Rays::WayOut(const Vector3& from, const Vector3& direction, float reach) const {
    bool leaves = false;
    Walk(from, direction, reach, [&](float away, bool isLeaving) {
        reach = away;
        leaves = isLeaving;
    });
    return leaves ? reach : 0;
}
