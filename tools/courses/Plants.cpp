#include "Plants.h"

#include <cmath>

Color Darker(const Color& color, float share) {
    return Color::Lerp(color, Color{0.05f, 0.12f, 0.2f, 1}, share);
}

namespace {

void Crown(MeshBuilder& mesh, const Color& dark, const Color& middle, const Color& light) {
    mesh.Leaves({-0.45f, 1.7f, 0.15f}, {0.8f, 0.68f, 0.8f}, dark, middle);
    mesh.Leaves({0.5f, 1.75f, -0.2f}, {0.78f, 0.66f, 0.78f}, dark, middle);
    mesh.Leaves({0, 2.35f, 0}, {0.92f, 0.85f, 0.92f}, middle, light);
}

/// A skirt of branches that hang down, each with a tip of its own.
void Branches(MeshBuilder& mesh, float top, float height, float radius, const Color& dark, const Color& light) {
    constexpr int tips = 9, corners = tips * 2;
    const auto at = [&](int corner, int ring) {  // from the trunk over the bend to the tips, and back under them
        const bool isTip = corner % 2 == 0;
        const float round = 2 * Scalar::pi * float(corner) / corners + top;
        const float out[] = {0, 0.4f, isTip ? 1 : 0.8f, 0.15f}, down[] = {0, 0.5f, isTip ? 1 : 0.84f, 0.8f};
        const Vector3 side{std::cos(round), 0, std::sin(round)};
        const Vector3 up = ring == 3 ? -Vector3::up + side * 0.3f : side + Vector3::up * (isTip ? 0.75f : 0.35f);
        const Color shades[] = {Color::Lerp(dark, light, 0.55f), Color::Lerp(dark, light, isTip ? 0.7f : 0.35f), isTip ? light : dark,
                                Darker(dark, 0.35f)};
        return mesh.Vertex(mesh.Placed(side * (radius * out[ring]) + Vector3{0, top - height * down[ring], 0}),
                           (mesh.Placed(up) - mesh.Placed({})).Normalized(), shades[ring]);
    };
    for (int corner = 0; corner < corners; ++corner)
        for (int ring = 0; ring < 3; ++ring) {
            const uint32_t a = at(corner, ring), b = at(corner, ring + 1), c = at(corner + 1, ring + 1);
            mesh.Triangle(a, c, b);
            if (ring > 0) mesh.Triangle(a, at(corner + 1, ring), c);
        }
}

}  // namespace

void Trunk(MeshBuilder& mesh, const Palette& colors, float radius, float height) {
    const Color bark = Color::Lerp(colors["trunk"], colors["cream"], 0.16f);  // in the shade of the leaves it gets dark enough
    mesh.Cone({0, -0.3f, 0}, radius * 1.35f, radius, height + 0.3f, 6, bark, bark);
}

void RoundTree(MeshBuilder& mesh, const Palette& colors) {
    Trunk(mesh, colors, 0.16f, 1.3f);
    Crown(mesh, Darker(colors["leaf"], 0.15f), colors["leaf"], colors["leaf-light"]);
}

void BlossomTree(MeshBuilder& mesh, const Palette& colors) {
    Trunk(mesh, colors, 0.14f, 1.3f);
    Crown(mesh, colors["blossom-dark"], colors["blossom"], colors["blossom-light"]);
}

void Fir(MeshBuilder& mesh, const Palette& colors) {
    constexpr int floors = 5;
    Trunk(mesh, colors, 0.14f, 0.7f);
    for (int floor = 0; floor < floors; ++floor) {
        const float share = float(floor) / floors;
        Branches(mesh, 1.6f + 0.54f * float(floor), 1.15f - 0.1f * float(floor), 1.12f * (1 - share * 0.8f), Darker(colors["leaf"], 0.25f),
                 Color::Lerp(colors["leaf"], colors["leaf-light"], 0.8f + 0.2f * share));
    }
}

void Frond(MeshBuilder& mesh, const Palette& colors, const Vector3& crown, float round, float length, float rise) {
    constexpr int pieces = 5;
    const Vector3 out{std::cos(round), 0, std::sin(round)}, side{-out.z, 0, out.x};
    const Vector3 origin = mesh.Placed({});
    const auto at = [&](int piece, float aside) {
        const float along = float(piece) / pieces, width = 0.3f * std::sin(Scalar::pi * (0.12f + 0.88f * along));
        const Vector3 ridge = crown + out * (length * along) + Vector3{0, rise * along - 1.15f * along * along, 0};
        const Vector3 up = Vector3{0, 1, 0} + out * (0.8f * along) + side * (0.5f * aside);
        return mesh.Vertex(mesh.Placed(ridge + side * (width * aside) - Vector3{0, 0.1f * std::abs(aside), 0}),
                           (mesh.Placed(up) - origin).Normalized(), Color::Lerp(colors["leaf"], colors["leaf-light"], along));
    };
    for (int piece = 0; piece < pieces; ++piece)
        for (float aside : {-1.0f, 1.0f}) {
            const uint32_t a = at(piece, 0), b = at(piece, aside), c = at(piece + 1, aside), d = at(piece + 1, 0);
            mesh.Triangle(a, b, c);
            mesh.Triangle(a, c, d);
        }
}

void Palm(MeshBuilder& mesh, const Palette& colors) {
    constexpr int rings = 11;
    for (int ring = 0; ring < rings; ++ring) {
        const float at = 0.46f * float(ring);
        mesh.Cone({0.04f * at * at, at * 0.55f - 0.15f, 0}, 0.15f - 0.013f * at, 0.18f - 0.015f * at, 0.3f, 8,
                  Darker(colors["trunk"], 0.2f), Color::Lerp(colors["trunk"], colors["straw"], 0.15f));
    }
    const Vector3 crown{0.86f, 2.72f, 0};
    constexpr int fronds = 9;
    for (int frond = 0; frond < fronds; ++frond)
        Frond(mesh, colors, crown, 2 * Scalar::pi * float(frond) / fronds, frond % 2 ? 1.25f : 1.7f, frond % 2 ? 0.75f : 0.3f);
    for (float x : {-0.13f, 0.13f})
        mesh.Ball(crown + Vector3{x, -0.14f, -0.1f}, {0.12f, 0.13f, 0.12f}, colors["trunk"], colors["yellow-deep"]);
}

void Cactus(MeshBuilder& mesh, const Palette& colors) {
    const Color dark = Darker(colors["leaf"], 0.15f), light = colors["leaf-light"];
    const auto column = [&](Vector3 foot, float radius, float height) {
        mesh.Cone(foot, radius, radius, height, 8, dark, colors["leaf"]);
        mesh.Ball(foot + Vector3{0, height, 0}, {radius, radius, radius}, colors["leaf"], light);
    };
    column({0, -0.2f, 0}, 0.25f, 1.9f);
    column({0.55f, 0.85f, 0}, 0.15f, 0.6f);
    column({-0.5f, 0.6f, 0}, 0.15f, 0.65f);
    mesh.Box({0.3f, 0.85f, 0}, {0.55f, 0.24f, 0.24f}, dark, colors["leaf"]);
    mesh.Box({-0.27f, 0.6f, 0}, {0.5f, 0.24f, 0.24f}, dark, colors["leaf"]);
}

void Bush(MeshBuilder& mesh, const Palette& colors) {
    mesh.Leaves({0, 0.25f, 0}, {0.6f, 0.5f, 0.55f}, Darker(colors["leaf"], 0.2f), colors["leaf-light"]);
    mesh.Leaves({0.5f, 0.15f, 0.2f}, {0.42f, 0.36f, 0.42f}, Darker(colors["leaf"], 0.2f), colors["leaf"]);
}

void Rock(MeshBuilder& mesh, const Palette& colors) {
    const Color snow = Color::Lerp(colors["rock"], colors["rough-stripe"], 0.45f);
    mesh.Stone({0, 0.2f, 0}, {0.9f, 0.7f, 0.75f}, Darker(colors["rock"], 0.35f), snow);
    mesh.Stone({0.7f, 0.1f, 0.35f}, {0.5f, 0.4f, 0.45f}, Darker(colors["rock"], 0.35f), colors["rock"]);
}

void Tuft(MeshBuilder& mesh, const Palette& colors) {
    constexpr int blades = 6;
    for (int blade = 0; blade < blades; ++blade) {
        const float round = 2.4f * float(blade), lean = 0.1f + 0.025f * float(blade);
        const Vector3 out{std::cos(round), 0, std::sin(round)}, side{-out.z * 0.035f, 0, out.x * 0.035f};
        const Vector3 foot = out * 0.05f, tip = out * lean + Vector3{0, 0.3f - 0.02f * float(blade), 0};
        const Color dark = colors["rough"], light = Color::Lerp(colors["leaf-light"], colors["rough-stripe"], 0.4f);
        mesh.Triangle(mesh.Vertex(mesh.Placed(foot - side), Vector3::up, dark), mesh.Vertex(mesh.Placed(tip), Vector3::up, light),
                      mesh.Vertex(mesh.Placed(foot + side), Vector3::up, dark));
    }
}

void Flower(MeshBuilder& mesh, const Palette& colors, const char* petals) {
    mesh.Box({0, 0.11f, 0}, {0.022f, 0.26f, 0.022f}, colors["leaf"], colors["leaf-light"]);
    mesh.Cone({0, 0.24f, 0}, 0.1f, 0.12f, 0.025f, 6, colors[petals], colors[petals]);
    mesh.Cone({0, 0.26f, 0}, 0.05f, 0.035f, 0.03f, 5, colors["yellow"], colors["yellow-light"]);
}

void Pebbles(MeshBuilder& mesh, const Palette& colors) {
    const Color light = Color::Lerp(colors["rock"], colors["rough-stripe"], 0.5f);
    mesh.Ball({0, 0.02f, 0}, {0.16f, 0.1f, 0.13f}, colors["rock"], light);
    mesh.Ball({0.22f, 0, 0.1f}, {0.09f, 0.07f, 0.08f}, colors["rock"], light);
}

void Fern(MeshBuilder& mesh, const Palette& colors) {
    constexpr int fronds = 7;
    for (int frond = 0; frond < fronds; ++frond)
        Frond(mesh, colors, {0, 0.05f, 0}, 2 * Scalar::pi * float(frond) / fronds, frond % 2 ? 0.8f : 1.1f, frond % 2 ? 1.35f : 1.1f);
}

void Grow(const Growing& kind, MeshBuilder& mesh, const Palette& colors) {
    mesh.Part(kind.material == std::string("plant") ? "plants" : "stones", kind.material);
    kind.model(mesh, colors);
}

void FarTree(MeshBuilder& mesh, const Palette& colors) {
    mesh.Cone({0, -0.4f, 0}, 0.2f, 0.16f, 1.3f, 4, colors["trunk"], colors["trunk"]);
    mesh.Ball({0, 1.6f, 0}, {1.05f, 1.1f, 1.05f}, Darker(colors["leaf"], 0.1f), colors["leaf-light"]);
}
void FarFir(MeshBuilder& mesh, const Palette& colors) {
    mesh.Cone({0, -0.4f, 0}, 1.1f, 0.02f, 4.2f, 6, Darker(colors["leaf"], 0.15f), Color::Lerp(colors["leaf"], colors["leaf-light"], 0.7f));
}

/// A mountain with ridges and snow on it, some 16 wide.
void Peak(MeshBuilder& mesh, const Palette& colors) {
    constexpr int sides = 14, rings = 6;
    constexpr float radii[] = {8.6f, 6.7f, 4.9f, 3.3f, 2, 0.9f, 0.03f}, heights[] = {-3, 1.2f, 3.8f, 6, 8, 9.6f, 10.9f};
    const Vector3 place = mesh.Placed({});
    const float kind = place.x + place.z;  // no two are alike
    const auto at = [&](int ring, int side) {
        side %= sides;
        const float round = 2 * Scalar::pi * float(side) / sides;
        const float ridge = (side % 2 ? 0.8f : 1.12f) + 0.14f * std::sin(3.7f * float(side) + 1.3f * float(ring) + kind);
        return mesh.Placed({std::cos(round) * radii[ring] * ridge, heights[ring] * (1 + 0.05f * std::sin(5.1f * float(side) + kind)),
                            std::sin(round) * radii[ring] * ridge});
    };
    const auto face = [&](const Vector3& a, const Vector3& b, const Vector3& c, int ring, int side) {
        const bool isSnow = float(ring) + 1.1f * std::sin(2.6f * float(side) + kind) > 2.2f;
        mesh.Triangle(a, b, c, isSnow ? colors["peak-snow"] : Darker(colors["peak"], 0.05f * float((side * 5 + ring * 3) % 4)));
    };
    for (int ring = 0; ring < rings; ++ring)
        for (int side = 0; side < sides; ++side) {
            face(at(ring, side), at(ring + 1, side), at(ring, side + 1), ring, side);
            if (ring + 1 < rings) face(at(ring, side + 1), at(ring + 1, side), at(ring + 1, side + 1), ring, side);
        }
}
