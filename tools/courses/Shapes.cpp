#include "Shapes.h"

#include <cmath>

void Turned(MeshBuilder& mesh, const Vector3& foot, const std::vector<Vector2>& profile, int sides, const Paint& paint) {
    const auto at = [&](int side, Vector2 edge) {
        const float round = 2 * Scalar::pi * float(side) / float(sides);
        return mesh.Placed(foot + Vector3{std::cos(round) * edge.x, edge.y, std::sin(round) * edge.x});
    };
    for (int ring = 0; ring + 1 < int(profile.size()); ++ring)
        for (int side = 0; side < sides; ++side)
            mesh.Quad(at(side, profile[size_t(ring)]), at(side, profile[size_t(ring) + 1]), at(side + 1, profile[size_t(ring) + 1]),
                      at(side + 1, profile[size_t(ring)]), paint(side, ring));
}

Paint Stripes(const Color& first, const Color& second) {
    return [=](int side, int) { return side % 2 ? first : second; };
}
Paint Bands(const Color& first, const Color& second) {
    return [=](int, int ring) { return ring % 2 ? first : second; };
}

void Roof(MeshBuilder& mesh, float halfLength, float eaves, float ridge, float reach, const Color& front, const Color& back) {
    const auto at = [&](float x, float y, float z) { return mesh.Placed({x, y, z}); };
    mesh.Quad(at(-halfLength, eaves, -reach), at(-halfLength, ridge, 0), at(halfLength, ridge, 0), at(halfLength, eaves, -reach), front);
    mesh.Quad(at(halfLength, eaves, reach), at(halfLength, ridge, 0), at(-halfLength, ridge, 0), at(-halfLength, eaves, reach), back);
    mesh.Quad(at(-halfLength, eaves, -reach), at(halfLength, eaves, -reach), at(halfLength, eaves, reach), at(-halfLength, eaves, reach),
              back);
    for (float side : {-1.0f, 1.0f}) {
        const Vector3 low = at(halfLength * side, eaves, -reach * side), high = at(halfLength * side, ridge, 0),
                      far = at(halfLength * side, eaves, reach * side);
        mesh.Triangle(low, high, far, back);
    }
}
