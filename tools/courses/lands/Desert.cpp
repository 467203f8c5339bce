#include <cmath>

#include "../Land.h"
#include "../Plants.h"

namespace {

/// A table mountain in layers, some 12 wide.
void Mesa(MeshBuilder& mesh, const Palette& colors) {
    constexpr int sides = 10;
    constexpr float radii[] = {7.4f, 5.6f, 4.9f, 4.8f, 4.3f, 4.2f, 0.02f}, heights[] = {-3, 1.6f, 3, 4.1f, 5.2f, 6.6f, 6.9f};
    const auto at = [&](int ring, int side) {
        const float round = 2 * Scalar::pi * float(side) / sides, rough = 1 + 0.14f * std::sin(4.3f * float(side % sides));
        return mesh.Placed({std::cos(round) * radii[ring] * rough * 1.3f, heights[ring], std::sin(round) * radii[ring] * rough});
    };
    const Color layers[] = {colors["rough"], colors["rock"],      colors["rock-light"],
                            colors["rock"],  colors["rock-dark"], colors["rough-stripe"]};
    for (int ring = 0; ring < int(std::size(layers)); ++ring)
        for (int side = 0; side < sides; ++side)
            mesh.Quad(at(ring, side), at(ring + 1, side), at(ring + 1, side + 1), at(ring, side + 1), layers[ring]);
}

}  // namespace

const Land& TheLand() {
    static const Land desert = {
        .name = "desert",
        .plants = {cactus, palm, cactus, rock},
        .smallThings = {tuft, pebbles, tuft},
        .backdrop = {{Mesa, 13, 46, 76, 0.8f, 1.9f}},
    };
    return desert;
}
