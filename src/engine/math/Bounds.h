#pragma once

#include "engine/math/Vector.h"

/// A box along the axes, by its two outermost corners.
struct Bounds {
    Vector3 lowest, highest;

    constexpr bool operator==(const Bounds&) const = default;
    constexpr Vector3 Center() const { return (lowest + highest) * 0.5f; }
    constexpr Vector3 Size() const { return highest - lowest; }
    constexpr bool Contains(const Vector3& p) const {
        return p.x >= lowest.x && p.y >= lowest.y && p.z >= lowest.z && p.x <= highest.x && p.y <= highest.y && p.z <= highest.z;
    }
    constexpr bool Overlaps(const Bounds& o) const {
        return lowest.x <= o.highest.x && lowest.y <= o.highest.y && lowest.z <= o.highest.z && o.lowest.x <= highest.x &&
               o.lowest.y <= highest.y && o.lowest.z <= highest.z;
    }
};
