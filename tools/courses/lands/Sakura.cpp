#include "../Land.h"
#include "../Plants.h"
#include "../Shapes.h"

namespace {

/// A red gate over the way, 8 wide.
void Torii(MeshBuilder& mesh, const Palette& colors) {
    for (float x : {-3.6f, 3.6f}) {
        mesh.Cone({x, -0.3f, 0}, 0.26f, 0.2f, 4.6f, 10, colors["red-dark"], colors["red"]);
        mesh.Cone({x, -0.1f, 0}, 0.36f, 0.33f, 0.4f, 10, colors["ink"], colors["ink-soft"]);
    }
    mesh.Box({0, 3.5f, 0}, {8, 0.3f, 0.26f}, colors["red-dark"], colors["red"]);
    mesh.Box({0, 4.4f, 0}, {9, 0.34f, 0.44f}, colors["red-dark"], colors["red"]);
    for (float x : {-4.6f, 4.6f}) mesh.Box({x, 4.52f, 0}, {1, 0.34f, 0.44f}, colors["red-dark"], colors["red"], x > 0 ? 14.0f : -14.0f);
    mesh.Box({0, 4.66f, 0}, {9.4f, 0.16f, 0.6f}, colors["ink"], colors["ink-soft"]);
}

void StoneLantern(MeshBuilder& mesh, const Palette& colors) {
    const Color dark = colors["grey-dark"], light = colors["grey"];
    mesh.Cone({0, -0.1f, 0}, 0.32f, 0.24f, 0.3f, 8, dark, light);
    mesh.Cone({0, 0.2f, 0}, 0.13f, 0.11f, 0.75f, 8, dark, light);
    mesh.Cone({0, 0.95f, 0}, 0.3f, 0.34f, 0.12f, 6, dark, light);
    mesh.Cone({0, 1.07f, 0}, 0.2f, 0.2f, 0.34f, 6, colors["yellow"], colors["yellow-light"]);
    mesh.Cone({0, 1.41f, 0}, 0.46f, 0.08f, 0.32f, 6, dark, light);
}

/// Three roofs above each other.
void Pagoda(MeshBuilder& mesh, const Palette& colors) {
    mesh.Box({0, 0, 0}, {4.4f, 0.8f, 4.4f}, colors["grey-dark"], colors["grey"]);
    for (int floor = 0; floor < 3; ++floor) {
        const float size = 3.2f - 0.7f * float(floor), foot = 0.4f + 2.1f * float(floor);
        mesh.Box({0, foot + 0.7f, 0}, {size, 1.5f, size}, colors["cream-dark"], colors["cream"]);
        for (float x : {-0.5f, 0.5f}) mesh.Box({x * size, foot + 0.7f, -size / 2}, {0.16f, 1.5f, 0.16f}, colors["red-dark"], colors["red"]);
        Turned(mesh, {0, foot + 1.35f, 0}, {{size * 1.12f, 0.12f}, {size * 0.75f, 0.4f}, {size * 0.4f, 0.95f}}, 4,
               Bands(colors["blue-deep"], colors["purple-dark"]));
    }
    mesh.Cone({0, 6.6f, 0}, 0.12f, 0.02f, 1.5f, 6, colors["yellow-dark"], colors["yellow"]);
}

}  // namespace

const Land& TheLand() {
    static const Land sakura = {
        .name = "sakura",
        .plants = {blossomTree, blossomTree, bush, blossomTree, fir},
        .smallThings = {tuft, Blossom("white"), pebbles, tuft},
        .backdrop = {{FarTree, 70, 25, 52, 1, 1.6f}, {Peak, 7, 66, 80, 1.6f, 2.6f}},
        .isGrassy = true,
        .things = {{"torii", Torii}, {"stonelantern", StoneLantern}, {"pagoda", Pagoda}},
        .moving = {},
    };
    return sakura;
}
