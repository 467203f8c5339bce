#include "engine/picture/TriangleGrid.h"

#include <algorithm>
#include <cmath>

TriangleGrid::TriangleGrid(const MeshFile& mesh) : mesh(mesh) {
    side = std::clamp(static_cast<int>(std::sqrt(static_cast<float>(mesh.indices.size()) / 12)), 1, 128);
    cells.resize(static_cast<size_t>(side) * static_cast<size_t>(side));
    for (uint32_t i = 0; i + 2 < mesh.indices.size(); i += 3) {
        const Vector3 &a = mesh.vertices[mesh.indices[i]].position, &b = mesh.vertices[mesh.indices[i + 1]].position,
                      &c = mesh.vertices[mesh.indices[i + 2]].position;
        Range range = CellsOf(Vector3::Min(a, Vector3::Min(b, c)), Vector3::Max(a, Vector3::Max(b, c)));
        for (int z = range.fromZ; z <= range.toZ; z++)
            for (int x = range.fromX; x <= range.toX; x++) cells[static_cast<size_t>(z * side + x)].push_back(i);
    }
}

TriangleGrid::Range TriangleGrid::CellsOf(const Vector3& low, const Vector3& high) const {
    auto cell = [this](float value, float from, float to) {
        return to > from ? std::clamp(static_cast<int>((value - from) / (to - from) * static_cast<float>(side)), 0, side - 1) : 0;
    };
    return {cell(low.x, mesh.lowest.x, mesh.highest.x), cell(high.x, mesh.lowest.x, mesh.highest.x),
            cell(low.z, mesh.lowest.z, mesh.highest.z), cell(high.z, mesh.lowest.z, mesh.highest.z)};
}

std::vector<uint32_t> TriangleGrid::Near(const Vector3& low, const Vector3& high) const {
    std::vector<uint32_t> found;
    if (low.x > mesh.highest.x || low.y > mesh.highest.y || low.z > mesh.highest.z || high.x < mesh.lowest.x || high.y < mesh.lowest.y ||
        high.z < mesh.lowest.z)
        return found;
    Range range = CellsOf(low, high);
    for (int z = range.fromZ; z <= range.toZ; z++)
        for (int x = range.fromX; x <= range.toX; x++)
            for (uint32_t i : cells[static_cast<size_t>(z * side + x)]) {
                const Vector3 &a = mesh.vertices[mesh.indices[i]].position, &b = mesh.vertices[mesh.indices[i + 1]].position,
                              &c = mesh.vertices[mesh.indices[i + 2]].position;
                Vector3 from = Vector3::Min(a, Vector3::Min(b, c)), to = Vector3::Max(a, Vector3::Max(b, c));
                if (from.x <= high.x && from.y <= high.y && from.z <= high.z && to.x >= low.x && to.y >= low.y && to.z >= low.z)
                    found.push_back(i);
            }
    std::sort(found.begin(), found.end());
    found.erase(std::unique(found.begin(), found.end()), found.end());
    return found;
}
