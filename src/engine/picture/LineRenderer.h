#pragma once

#include "engine/picture/Strip.h"

/// A line through points that code or a designer sets.
class LineRenderer final : public Strip {
public:
    std::vector<Vector3> points;
    bool inWorld = true;  // otherwise the points move with the object
    bool isClosed = false;

protected:
    void Build(const Camera& eye) override;
};
