/*
 * Answers where a rectangle's edges lie, what it contains and what it overlaps, all from one
 * corner and a size that is expected not to be negative.
 */
#pragma once

#include "engine/math/Vector.h"

/// A rectangle by its lower left corner and its size; y grows upwards.
struct Rect {
    float x = 0, y = 0, width = 0, height = 0;

    constexpr bool operator==(const Rect&) const = default;
    constexpr float XMin() const { return x; }
    constexpr float YMin() const { return y; }
    constexpr float XMax() const { return x + width; }
    constexpr float YMax() const { return y + height; }
    constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }
    constexpr Vector2 Size() const { return {width, height}; }
    // The right and top edges are outside, so of two neighbours meeting at x = 10 only the right
    // one holds that point.
    constexpr bool Contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < XMax() && p.y < YMax(); }
    // Rectangles that merely touch do not overlap.
    constexpr bool Overlaps(const Rect& o) const { return o.x < XMax() && x < o.XMax() && o.y < YMax() && y < o.YMax(); }
};
