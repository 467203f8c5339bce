#include <cmath>

#include "../Land.h"
#include "../Plants.h"

namespace {

/// A pillar of layered rock that the sea has left, with turf on it.
void Stack(MeshBuilder& mesh, const Palette& colors) {
    constexpr int sides = 9;
    constexpr float radii[] = {3.6f, 2.5f, 2.2f, 2.4f, 1.9f, 2.1f, 1.8f, 0.02f}, heights[] = {-3, 0.6f, 2, 3.4f, 4.6f, 6, 7.2f, 7.5f};
    const auto at = [&](int ring, int side) {
        const float round = 2 * Scalar::pi * float(side) / sides, rough = 1 + 0.18f * std::sin(4.3f * float(side % sides) + float(ring));
        return mesh.Placed({std::cos(round) * radii[ring] * rough * 1.2f, heights[ring], std::sin(round) * radii[ring] * rough});
    };
    const Color layers[] = {colors["rock-dark"], colors["rock"],       colors["rock-light"], colors["rock"],
                            colors["rock-dark"], colors["rock-light"], colors["rough"]};
    for (int ring = 0; ring < int(std::size(layers)); ++ring)
        for (int side = 0; side < sides; ++side)
            mesh.Quad(at(ring, side), at(ring + 1, side), at(ring + 1, side + 1), at(ring, side + 1), layers[ring]);
}

}  // namespace

const Land& TheLand() {
    static const Land cliffs = {
        .name = "cliffs",
        .plants = {bush, rock, bush, rock},
        .smallThings = {tuft, Blossom("white"), tuft, Blossom("purple-light"), pebbles},
        .backdrop = {{.model = Stack, .count = 14, .nearest = 14, .farthest = 60, .smallest = 0.7f, .largest = 1.8f, .standsInSea = true}},
        .hasCliffs = true,
        .things = {},
        .moving = {},
    };
    return cliffs;
}
