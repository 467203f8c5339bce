#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/storage/MeshFile.h"

/// Finds the triangles of a mesh near a place without looking at all of them.
class TriangleGrid {
public:
    explicit TriangleGrid(const MeshFile& mesh);
    /// The first index of every triangle whose bounds touch the box; each once.
    std::vector<uint32_t> Near(const Vector3& low, const Vector3& high) const;

private:
    struct Range {
        int fromX, toX, fromZ, toZ;
    };
    Range CellsOf(const Vector3& low, const Vector3& high) const;

    const MeshFile& mesh;
    int side = 1;  // cells in each direction, seen from above
    std::vector<std::vector<uint32_t>> cells;
};
