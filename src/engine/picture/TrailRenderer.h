#pragma once

#include <deque>

#include "engine/picture/Strip.h"

/// Draws the way that its object went lately; the newest end is the first.
class TrailRenderer final : public Strip {
public:
    float time = 0.3f;                // seconds until a piece fades away
    float minVertexDistance = 0.01f;  // between two points of it
    bool emitting = true;             // adds no points while it is off

    /// Forgets the way: for jumps.
    void Clear() { way.clear(); }
    int PointCount() const { return static_cast<int>(way.size()); }

    void OnLateFrame() override;
    void OnDisable() override;

protected:
    void Build(const Camera& eye) override;

private:
    struct Point {
        Vector3 place;
        double when;
    };
    std::deque<Point> way;  // the newest comes first
};
