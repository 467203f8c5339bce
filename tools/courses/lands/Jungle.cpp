#include "../Land.h"
#include "../Plants.h"

namespace {

/// High, with its leaves in two flat storeys: one looks through below.
void JungleTree(MeshBuilder& mesh, const Palette& colors) {
    Trunk(mesh, colors, 0.22f, 3.2f);
    const Color dark = Darker(colors["leaf"], 0.2f);
    mesh.Leaves({0.5f, 2.5f, 0.2f}, {0.95f, 0.36f, 0.9f}, dark, colors["leaf"]);
    mesh.Leaves({-0.3f, 3.4f, 0}, {1.5f, 0.55f, 1.4f}, dark, colors["leaf-light"]);
}

/// Steps overgrown with moss, a door with two eyes above it.
void Temple(MeshBuilder& mesh, const Palette& colors) {
    const Color stone = colors["rock"], light = colors["rock-light"], moss = colors["leaf-light"];
    for (int step = 0; step < 5; ++step) {
        const float size = 8 - 1.25f * float(step);
        mesh.Box({0, 0.2f + 0.95f * float(step), 0}, {size, 1, size}, stone, step % 2 ? light : moss);
    }
    mesh.Box({0, 5.4f, 0}, {2.4f, 1.7f, 2.4f}, stone, light);
    mesh.Box({0, 6.4f, 0}, {3, 0.4f, 3}, stone, moss);
    mesh.Box({0, 5.2f, -1.2f}, {0.9f, 1.3f, 0.1f}, colors["ink"], colors["ink"]);
    mesh.Box({0, 2.2f, -3.1f}, {1.7f, 5, 0.7f}, stone, light);  // the stairs, seen from afar
}

}  // namespace

const Land& TheLand() {
    static const Growing jungleTree{JungleTree};
    static const Land jungle = {
        .name = "jungle",
        .plants = {jungleTree, palm, jungleTree, fern, bush},
        .smallThings = {fern, tuft, Blossom("red-light"), tuft},
        .backdrop = {{FarTree, 90, 24, 50, 1.2f, 2.2f}, {Peak, 12, 62, 80, 0.8f, 1.6f}},
        .isGrassy = true,
        .things = {{"temple", Temple}},
        .moving = {},
    };
    return jungle;
}
