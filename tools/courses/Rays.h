#pragma once

#include <limits>
#include <vector>

#include "engine/storage/MeshFile.h"

/// Tells which triangles of a mesh a ray meets.
class Rays {
public:
    explicit Rays(const MeshFile& mesh);

    /// Whether anything is in the way; the direction has the length 1.
    bool Meets(const Vector3& from, const Vector3& direction, float reach) const;
    /// How far the first triangle is that the ray leaves a solid through; nothing when it enters one first, or meets none.
    float WayOut(const Vector3& from, const Vector3& direction, float reach) const;

private:
    struct Side {
        Vector3 corner, toSecond, toThird;
    };
    struct Box {
        Vector3 low, high;
        uint32_t first = 0, count = 0;  // sides; without any, `first` is the second half and the first one follows here
    };
    void Split(uint32_t first, uint32_t count);
    template <typename Use>
    void Walk(const Vector3& from, const Vector3& direction, float& reach, Use use) const;

    std::vector<Side> sides;
    std::vector<Box> boxes;
};
