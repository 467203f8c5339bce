#include "Scenery.h"

#include <array>
#include <cmath>
#include <vector>

#include "Shapes.h"

namespace {

Model Cabin(const char* roof, const char* roofShade) {
    return [=](MeshBuilder& mesh, const Palette& colors) {
        constexpr int logs = 5;
        for (int log = 0; log < logs; ++log) {
            const float wider = log % 2 ? 0.0f : 0.12f;
            mesh.Box({0, 0.1f + 0.38f * float(log), 0}, {3 + wider, 0.36f, 2.4f + wider}, colors["trunk"], colors["wood-light"]);
        }
        Roof(mesh, 1.9f, 1.75f, 3.1f, 1.7f, colors[roof], colors[roofShade]);
        mesh.Box({0.95f, 2.9f, 0.5f}, {0.45f, 1.3f, 0.45f}, colors["grey-dark"], colors["grey-light"]);
        mesh.Box({0.55f, 0.62f, -1.24f}, {0.95f, 1.5f, 0.1f}, colors["trunk"], colors["wood-light"]);
        mesh.Box({0.55f, 0.6f, -1.29f}, {0.75f, 1.34f, 0.08f}, colors["blue"], colors["blue-light"]);
        mesh.Ball({0.82f, 0.58f, -1.35f}, {0.05f, 0.05f, 0.05f}, colors["yellow-dark"], colors["yellow-light"]);
        mesh.Box({0.55f, -0.02f, -1.5f}, {1.1f, 0.16f, 0.5f}, colors["rock-dark"], colors["rock-light"]);
        for (float x : {-0.95f, -0.2f}) {
            mesh.Box({x, 1.05f, -1.24f}, {0.64f, 0.7f, 0.1f}, colors["white"], colors["white"]);
            mesh.Box({x, 1.05f, -1.28f}, {0.5f, 0.55f, 0.1f}, colors["yellow-light"], colors["white"]);
            mesh.Box({x, 0.66f, -1.38f}, {0.66f, 0.16f, 0.2f}, colors["trunk"], colors["wood-light"]);  // with flowers
            for (float off : {-0.2f, 0.0f, 0.2f})
                mesh.Ball({x + off, 0.8f, -1.4f}, {0.1f, 0.09f, 0.09f}, colors["red-dark"], colors["red-light"]);
        }
    };
}

void Balloon(MeshBuilder& mesh, const Palette& colors) {
    mesh.Part("balloon", "pennant");
    const std::vector<Vector2> skin = {{0.45f, 2.2f}, {1.4f, 3.3f}, {2, 4.6f}, {1.95f, 5.7f}, {1.35f, 6.7f}, {0.05f, 7.15f}};
    Turned(mesh, {}, skin, 12, [&](int side, int) { return colors[side % 3 == 0 ? "red" : side % 3 == 1 ? "yellow" : "white"]; });
    mesh.Box({0, 0.8f, 0}, {0.8f, 0.65f, 0.8f}, colors["yellow-deep"], colors["trunk"]);
    for (float x : {-0.33f, 0.33f})
        for (float z : {-0.33f, 0.33f}) mesh.Box({x, 1.7f, z}, {0.04f, 1.2f, 0.04f}, colors["trunk"], colors["trunk"]);
}

void Tent(MeshBuilder& mesh, const Palette& colors) {
    Turned(mesh, {}, {{1.45f, -0.2f}, {1.45f, 1.5f}}, 10, Stripes(colors["cream"], colors["cream-dark"]));
    Turned(mesh, {}, {{1.75f, 1.35f}, {0.75f, 2.2f}, {0.03f, 3.1f}}, 10, Stripes(colors["red"], colors["white"]));
    mesh.Box({0, 0.65f, -1.4f}, {0.8f, 1.5f, 0.2f}, colors["purple-deep"], colors["purple-deep"]);
    mesh.Ball({0, 3.15f, 0}, {0.13f, 0.13f, 0.13f}, colors["yellow-dark"], colors["yellow"]);
}

void Lighthouse(MeshBuilder& mesh, const Palette& colors) {
    mesh.Stone({0, 0, 0}, {2.4f, 1.3f, 2.2f}, colors["grey-deep"], colors["grey"]);
    Turned(mesh, {0, 1, 0}, {{1, 0}, {0.93f, 1.1f}, {0.86f, 2.2f}, {0.79f, 3.3f}, {0.72f, 4.4f}, {0.65f, 5.4f}}, 14,
           Bands(colors["red"], colors["white"]));
    mesh.Cone({0, 6.4f, 0}, 0.95f, 0.95f, 0.18f, 14, colors["grey-deep"], colors["grey-dark"]);
    mesh.Cone({0, 6.58f, 0}, 0.45f, 0.45f, 0.75f, 10, colors["yellow"], colors["yellow-light"]);
    mesh.Cone({0, 7.33f, 0}, 0.7f, 0.02f, 0.7f, 12, colors["red-dark"], colors["red"]);
}

/// Three rows of people under a roof.
void Stand(MeshBuilder& mesh, const Palette& colors) {
    constexpr int rows = 3, seats = 9;
    constexpr std::array shirts = {"red", "blue", "yellow", "white", "purple", "green"};
    for (int row = 0; row < rows; ++row) {
        const float height = 0.5f + 0.55f * float(row), back = 0.9f * float(row);
        mesh.Box({0, height / 2 - 0.2f, back}, {7, height + 0.4f, 0.9f}, colors["grey"], colors["grey-light"]);
        for (int seat = 0; seat < seats; ++seat) {
            const int who = seat * 5 + row * 7;
            if (who % 11 == 3) continue;  // gone to fetch a drink
            const Vector3 place{-2.9f + 0.72f * float(seat) + 0.08f * float(who % 3), height, back + 0.05f * float(who % 4)};
            const Color shirt = colors[shirts[size_t(who) % shirts.size()]];
            mesh.Cone(place, 0.2f, 0.13f, 0.5f, 7, shirt, shirt);
            mesh.Ball(place + Vector3{0, 0.64f, 0}, {0.16f, 0.17f, 0.16f}, colors[who % 2 ? "trunk" : "skin"],
                      colors[who % 3 ? "ink" : "yellow-dark"]);
            if (who % 4 == 0) mesh.Box(place + Vector3{0.2f, 0.6f, 0}, {0.07f, 0.5f, 0.07f}, shirt, shirt, -25);
        }
    }
    for (float x : {-3.4f, 3.4f}) mesh.Box({x, 1.8f, 2.2f}, {0.16f, 4, 0.16f}, colors["white"], colors["white"]);
    for (int strip = 0; strip < 8; ++strip)
        mesh.Box({-3.15f + 0.9f * float(strip), 3.75f, 1}, {0.9f, 0.1f, 3.2f}, colors[strip % 2 ? "red-dark" : "grey"],
                 colors[strip % 2 ? "red" : "white"]);
}

/// Two poles with pennants between them, 8 long.
void Bunting(MeshBuilder& mesh, const Palette& colors) {
    constexpr std::array cloths = {"red", "yellow", "blue", "white"};
    constexpr int pennants = 14;
    for (float x : {-4.0f, 4.0f}) {
        mesh.Cone({x, -0.2f, 0}, 0.07f, 0.05f, 2.6f, 6, colors["white"], colors["white"]);
        mesh.Ball({x, 2.45f, 0}, {0.12f, 0.12f, 0.12f}, colors["yellow-dark"], colors["yellow"]);
    }
    mesh.Part("pennants", "pennant");
    const auto rope = [](float share) { return Vector3{-4 + 8 * share, 1.65f + 2.6f * (share - 0.5f) * (share - 0.5f), 0}; };
    for (int pennant = 0; pennant < pennants; ++pennant) {
        const Vector3 left = rope(float(pennant) / pennants), right = rope((float(pennant) + 0.85f) / pennants);
        const Vector3 tip = (left + right) / 2 - Vector3{0, 0.5f, 0};
        const Color cloth = colors[cloths[size_t(pennant) % cloths.size()]];
        // One triangle for both sides, which the light from above reaches alike.
        const auto corner = [&](const Vector3& place) { return mesh.Vertex(mesh.Placed(place), Vector3::up, cloth); };
        mesh.Triangle(corner(left), corner(right), corner(tip));
    }
}

void Signpost(MeshBuilder& mesh, const Palette& colors) {  // points to the right
    mesh.Cone({0, -0.2f, 0}, 0.08f, 0.07f, 1.7f, 7, colors["trunk"], colors["trunk"]);
    mesh.Box({0.1f, 1.2f, -0.09f}, {1, 0.42f, 0.08f}, colors["yellow-dark"], colors["yellow"]);
    const auto at = [&](float x, float y, float z) { return mesh.Placed({x, y, z}); };
    const Color tip = colors["yellow-dark"];
    mesh.Triangle(at(0.6f, 0.92f, -0.13f), at(0.6f, 1.48f, -0.13f), at(0.95f, 1.2f, -0.13f), tip);
    mesh.Triangle(at(0.6f, 0.92f, -0.05f), at(0.95f, 1.2f, -0.05f), at(0.6f, 1.48f, -0.05f), tip);
}

/// An arch of layered rock from one side of a way to the other, 9 wide.
void Arch(MeshBuilder& mesh, const Palette& colors) {
    constexpr int pieces = 16, sides = 7;
    constexpr float halfWidth = 4.9f, height = 4.5f;
    const auto at = [&](int piece, int side) {
        const float round = Scalar::pi * float(piece) / pieces, turn = 2 * Scalar::pi * float(side % sides) / sides;
        const float thick =
            (0.85f + 0.75f * std::abs(std::cos(round))) * (1 + 0.16f * std::sin(2.3f * float(piece) + 4.1f * float(side % sides)));
        const float out = std::cos(turn) * thick, level = std::sin(round) * height - (piece == 0 || piece == pieces ? 0.8f : 0);
        return Vector3{-std::cos(round) * (halfWidth + out), level + std::sin(round) * out, std::sin(turn) * thick * 1.1f};
    };
    const char* const layers[] = {"rock", "rock-light", "rock", "rock-dark"};
    for (int piece = 0; piece < pieces; ++piece)
        for (int side = 0; side < sides; ++side) {
            const Vector3 a = at(piece, side), b = at(piece + 1, side), c = at(piece + 1, side + 1), d = at(piece, side + 1);
            const auto layer = size_t(std::max(0.0f, (a.y + b.y + c.y + d.y) / 4 + 1) / 0.8f);
            mesh.Quad(mesh.Placed(d), mesh.Placed(c), mesh.Placed(b), mesh.Placed(a), colors[layers[layer % std::size(layers)]]);
        }
}

void Columns(MeshBuilder& mesh, const Palette& colors) {
    constexpr std::array heights = {2.9f, 1.4f, 2.9f, 2.9f};
    for (size_t column = 0; column < heights.size(); ++column) {
        const float x = -2.1f + 1.4f * float(column);
        mesh.Box({x, 0.05f, 0}, {0.8f, 0.5f, 0.8f}, colors["cream-dark"], colors["cream"]);
        mesh.Cone({x, 0.2f, 0}, 0.3f, 0.26f, heights[column] - 0.2f, 9, colors["cream-dark"], colors["cream"]);
    }
    mesh.Box({1.4f, 3.05f, 0}, {2.3f, 0.3f, 0.8f}, colors["cream-dark"], colors["cream"]);
    mesh.Box({-2.1f, 3.02f, 0}, {0.75f, 0.24f, 0.75f}, colors["cream-dark"], colors["cream"]);
}

void Pyramid(MeshBuilder& mesh, const Palette& colors) {
    constexpr int steps = 7;
    mesh.Box({0, -2, 0}, {9.6f, 4.2f, 9.6f}, colors["sandstone-dark"], colors["sandstone"]);  // the ground may fall away under it
    Turned(mesh, {}, {{9.5f, -1.6f}, {7.4f, 0.05f}, {6.2f, 0.5f}}, 14, [&](int, int) { return colors["sandstone"]; });  // drifted sand
    for (int step = 0; step < steps; ++step) {
        const float size = 9 - 1.3f * float(step);
        mesh.Box({0, 0.3f + 0.8f * float(step), 0}, {size, 0.9f, size}, colors["sandstone-dark"], colors["sandstone"]);
    }
}

void Igloo(MeshBuilder& mesh, const Palette& colors) {
    const Color shade = colors["ice-shade"], ice = colors["white"];
    Turned(mesh, {}, {{1.7f, -0.2f}, {1.62f, 0.5f}, {1.3f, 1.05f}, {0.8f, 1.42f}, {0.03f, 1.6f}}, 12,
           [&](int side, int ring) { return Color::Lerp(ice, shade, (side + ring) % 2 ? 0.65f : 0.1f); });
    mesh.Ball({0, 0.1f, -1.6f}, {0.75f, 0.85f, 0.6f}, shade, ice);
    mesh.Ball({0, 0.1f, -1.85f}, {0.48f, 0.6f, 0.4f}, colors["blue-deep"], colors["blue-deep"]);
}

void Snowman(MeshBuilder& mesh, const Palette& colors) {
    const Color shade = colors["snow-shade"], snow = colors["white"];
    mesh.Ball({0, 0.45f, 0}, {0.62f, 0.58f, 0.62f}, shade, snow);
    mesh.Ball({0, 1.2f, 0}, {0.45f, 0.43f, 0.45f}, shade, snow);
    mesh.Ball({0, 1.78f, 0}, {0.32f, 0.31f, 0.32f}, shade, snow);
    mesh.Cone({0, 1.5f, 0}, 0.36f, 0.33f, 0.14f, 10, colors["red-dark"], colors["red"]);
    mesh.Cone({0, 2, 0}, 0.42f, 0.42f, 0.06f, 10, colors["ink"], colors["ink"]);
    mesh.Cone({0, 2.06f, 0}, 0.26f, 0.24f, 0.36f, 10, colors["ink"], colors["ink-soft"]);
    mesh.Box({0, 1.78f, -0.42f}, {0.07f, 0.07f, 0.32f}, colors["yellow-dark"], colors["yellow-dark"]);
    for (float x : {-0.11f, 0.11f}) mesh.Ball({x, 1.87f, -0.28f}, {0.04f, 0.04f, 0.04f}, colors["ink"], colors["ink"]);
    for (float y : {1.02f, 1.24f}) mesh.Ball({0, y, -0.43f}, {0.05f, 0.05f, 0.05f}, colors["ink"], colors["ink"]);
    for (float x : {-0.7f, 0.7f}) mesh.Box({x, 1.35f, 0}, {0.75f, 0.05f, 0.05f}, colors["trunk"], colors["trunk"], x * 40);
}

void Crystals(MeshBuilder& mesh, const Palette& colors) {
    struct Spike {
        float x, z, radius, height;
    };
    for (auto [x, z, radius, height] : {Spike{0, 0, 0.55f, 2.7f},
                                        {0.75f, 0.2f, 0.38f, 1.7f},
                                        {-0.7f, 0.1f, 0.42f, 2},
                                        {0.3f, -0.6f, 0.3f, 1.1f},
                                        {-0.45f, -0.5f, 0.24f, 0.8f}}) {
        mesh.Cone({x, -0.2f, z}, radius * 0.8f, radius, height * 0.65f, 5, colors["blue"], colors["blue-light"]);
        mesh.Cone({x, height * 0.65f - 0.2f, z}, radius, 0.02f, height * 0.35f, 5, colors["blue-light"], colors["white"]);
    }
}

/// Legs, body, neck and head of an animal that looks to the left.
void Legs(MeshBuilder& mesh, float length, float apart, float thick, const Color& color) {
    for (float x : {-apart, apart})
        for (float z : {-0.16f, 0.16f}) mesh.Box({x, length / 2 - 0.05f, z}, {thick, length + 0.1f, thick}, color, color);
}

void Sheep(MeshBuilder& mesh, const Palette& colors) {
    Legs(mesh, 0.35f, 0.24f, 0.09f, colors["ink"]);
    mesh.Leaves({0, 0.58f, 0}, {0.52f, 0.36f, 0.36f}, colors["cream-dark"], colors["white"]);  // wool has bunches, too
    mesh.Ball({-0.55f, 0.72f, 0}, {0.2f, 0.17f, 0.15f}, colors["ink"], colors["ink-soft"]);
    mesh.Ball({-0.45f, 0.86f, 0}, {0.15f, 0.1f, 0.14f}, colors["white"], colors["white"]);
}

void Camel(MeshBuilder& mesh, const Palette& colors) {
    const Color dark = Color::Lerp(colors["yellow-deep"], colors["straw"], 0.2f),
                fur = Color::Lerp(colors["yellow-deep"], colors["straw"], 0.6f);
    for (float x : {-0.52f, 0.5f})
        for (float z : {-0.19f, 0.19f}) {
            mesh.Cone({x, -0.05f, z}, 0.1f, 0.06f, 0.16f, 8, colors["yellow-deep"], dark);
            mesh.Cone({x, 0.1f, z}, 0.06f, 0.13f, 1.05f, 8, dark, fur);
        }
    mesh.Ball({0, 1.3f, 0}, {0.82f, 0.42f, 0.36f}, dark, fur);
    for (float x : {-0.3f, 0.34f}) mesh.Ball({x, 1.6f, 0}, {0.26f, 0.4f, 0.22f}, fur, Color::Lerp(fur, colors["straw"], 0.4f));
    constexpr int links = 12;  // of the neck, which hangs and rises again
    for (int link = 0; link < links; ++link) {
        const float along = float(link) / (links - 1);
        mesh.Ball({-0.68f - 0.52f * along, 1.34f - 0.25f * along + 0.95f * along * along, 0},
                  {0.2f - 0.07f * along, 0.21f - 0.06f * along, 0.19f - 0.07f * along}, Color::Lerp(dark, fur, 0.4f), fur);
    }
    mesh.Ball({-1.36f, 2.08f, 0}, {0.27f, 0.14f, 0.13f}, dark, fur);
    for (float side : {-1.0f, 1.0f}) {
        mesh.Ball({-1.3f, 2.15f, 0.11f * side}, {0.035f, 0.04f, 0.03f}, colors["ink"], colors["ink"]);
        mesh.Cone({-1.16f, 2.14f, 0.08f * side}, 0.04f, 0.01f, 0.14f, 6, dark, fur);
    }
    mesh.Ball({0.02f, 1.45f, 0}, {0.15f, 0.29f, 0.39f}, colors["red-dark"], colors["red"]);  // the blanket between the humps
    mesh.Cone({0.8f, 0.95f, 0}, 0.05f, 0.03f, 0.4f, 6, dark, fur);
}

void Penguin(MeshBuilder& mesh, const Palette& colors) {
    mesh.Ball({0, 0.45f, 0}, {0.27f, 0.46f, 0.25f}, colors["ink"], colors["ink"]);
    mesh.Ball({0, 0.42f, -0.08f}, {0.2f, 0.38f, 0.2f}, colors["white"], colors["white"]);
    mesh.Ball({0, 0.95f, 0}, {0.18f, 0.18f, 0.18f}, colors["ink"], colors["ink"]);
    mesh.Box({0, 0.94f, -0.2f}, {0.08f, 0.06f, 0.18f}, colors["yellow-dark"], colors["yellow"]);
    for (float x : {-0.28f, 0.28f}) mesh.Box({x, 0.5f, 0}, {0.06f, 0.46f, 0.16f}, colors["ink"], colors["ink"], x * 70);
    for (float x : {-0.11f, 0.11f}) mesh.Box({x, 0.02f, -0.1f}, {0.14f, 0.06f, 0.24f}, colors["yellow-dark"], colors["yellow"]);
}

// These float on ponds.

void Duck(MeshBuilder& mesh, const Palette& colors) {
    mesh.Part("afloat", "afloat");
    mesh.Ball({0, 0.12f, 0}, {0.34f, 0.2f, 0.22f}, colors["yellow-dark"], colors["yellow"]);
    mesh.Ball({-0.15f, 0.27f, 0}, {0.14f, 0.17f, 0.13f}, colors["yellow"], colors["yellow"]);
    mesh.Ball({-0.22f, 0.43f, 0}, {0.16f, 0.155f, 0.15f}, colors["yellow"], colors["yellow-light"]);
    mesh.Ball({-0.39f, 0.4f, 0}, {0.11f, 0.035f, 0.08f}, colors["red"], colors["yellow-dark"]);
    for (float side : {-1.0f, 1.0f}) {
        mesh.Ball({-0.29f, 0.47f, 0.115f * side}, {0.03f, 0.035f, 0.025f}, colors["ink"], colors["ink"]);
        mesh.Ball({0.08f, 0.18f, 0.19f * side}, {0.22f, 0.11f, 0.06f}, colors["yellow-dark"], colors["yellow-light"]);
    }
    mesh.Cone({0.28f, 0.16f, 0}, 0.1f, 0.02f, 0.2f, 8, colors["yellow-dark"], colors["yellow-light"]);
}

/// A round leaf with a notch, its rim bent up a little.
void Lily(MeshBuilder& mesh, const Palette& colors, const Vector3& middle, float radius, float notch) {
    constexpr int sides = 18;
    const auto at = [&](int side, float out) {
        const float round = notch + 0.2f + (2 * Scalar::pi - 0.4f) * float(side) / sides;
        const Vector3 place = middle + Vector3{std::cos(round) * radius * out, out < 1 ? 0 : 0.035f, std::sin(round) * radius * out};
        return mesh.Vertex(mesh.Placed(place), Vector3::up,
                           Color::Lerp(colors["green-dark"], colors["green"], side % 3 ? out : out * 0.7f));
    };
    for (int side = 0; side < sides; ++side) {
        const uint32_t a = at(side, 0.85f), b = at(side + 1, 0.85f);
        mesh.Triangle(at(side, 0.05f), b, a);
        mesh.Triangle(a, b, at(side + 1, 1));
        mesh.Triangle(a, at(side + 1, 1), at(side, 1));
    }
}

/// Two rings of pointed petals round a yellow heart.
void WaterLily(MeshBuilder& mesh, const Palette& colors, const Vector3& middle) {
    for (int ring = 0; ring < 2; ++ring)
        for (int petal = 0; petal < 8; ++petal) {
            const float round = Scalar::pi * (float(petal) + 0.5f * float(ring)) / 4, length = ring ? 0.15f : 0.22f,
                        high = ring ? 0.17f : 0.1f;
            const Vector3 out{std::cos(round), 0, std::sin(round)}, side = Vector3{-out.z, 0, out.x} * 0.055f;
            const auto corner = [&](const Vector3& place, const char* color) {
                return mesh.Vertex(mesh.Placed(middle + place), Vector3::up, colors[color]);
            };
            const uint32_t heart = corner({0, 0.02f, 0}, "purple"),
                           left = corner(out * (length * 0.55f) + side + Vector3{0, high * 0.4f, 0}, "purple-light"),
                           right = corner(out * (length * 0.55f) - side + Vector3{0, high * 0.4f, 0}, "purple-light"),
                           tip = corner(out * length + Vector3{0, high, 0}, "white");
            mesh.Triangle(heart, left, right);
            mesh.Triangle(left, tip, right);
        }
    mesh.Ball(middle + Vector3{0, 0.08f, 0}, {0.06f, 0.05f, 0.06f}, colors["yellow-dark"], colors["yellow-light"]);
}

void Lilies(MeshBuilder& mesh, const Palette& colors) {
    mesh.Part("afloat", "afloat");
    struct Leaf {
        float x, z, radius;
        bool blooms;
    };
    for (auto [x, z, radius, blooms] :
         {Leaf{0, 0, 0.42f, true}, {0.8f, 0.3f, 0.3f, false}, {-0.5f, 0.75f, 0.34f, true}, {0.35f, -0.75f, 0.26f, false}}) {
        Lily(mesh, colors, {x, 0.045f, z}, radius, 5 * x + z);
        if (blooms) WaterLily(mesh, colors, {x, 0.06f, z});
    }
}

void Boat(MeshBuilder& mesh, const Palette& colors) {
    mesh.Part("afloat", "afloat");
    constexpr int ribs = 10;
    const auto rib = [&](int i, int line, float side) {  // from the keel over a stripe to the edge of the deck
        const float along = float(i) / ribs, round = std::sin(Scalar::pi * (0.1f + 0.9f * along));
        const float wide[] = {0.12f, 0.42f, 0.48f, 0.52f}, high[] = {-0.15f, 0.12f, 0.24f, 0.36f};
        return mesh.Placed({1.25f - 2.3f * along, high[line] + 0.16f * (1 - along) * (1 - along), side * wide[line] * round});
    };
    const char* const paint[] = {"red", "white", "blue"};
    for (int i = 0; i < ribs; ++i) {
        for (int line = 0; line < 3; ++line) {
            mesh.Quad(rib(i, line, -1), rib(i + 1, line, -1), rib(i + 1, line + 1, -1), rib(i, line + 1, -1), colors[paint[line]]);
            mesh.Quad(rib(i + 1, line, 1), rib(i, line, 1), rib(i, line + 1, 1), rib(i + 1, line + 1, 1), colors[paint[line]]);
        }
        mesh.Quad(rib(i, 3, -1), rib(i + 1, 3, -1), rib(i + 1, 3, 1), rib(i, 3, 1), colors["wood-light"]);
    }
    mesh.Cone({-0.1f, 0.3f, 0}, 0.045f, 0.03f, 2.25f, 8, colors["trunk"], colors["wood-light"]);
    mesh.Box({-0.55f, 0.62f, 0}, {0.95f, 0.05f, 0.05f}, colors["trunk"], colors["wood-light"]);
    // Wind fills the sails; thin cloth is as bright on both sides.
    const auto sail = [&](const Vector3& top, const Vector3& foot, const Vector3& end, const char* cloth, const char* shade) {
        constexpr int strips = 6;
        const auto at = [&](int strip, float out) {
            const float down = float(strip) / strips;
            const Vector3 mast = Vector3::Lerp(top, foot, down), edge = Vector3::Lerp(top, end, down);
            const float belly = 0.9f * out * (1 - out) * down;
            return mesh.Vertex(mesh.Placed(Vector3::Lerp(mast, edge, out) + Vector3{0, 0, belly}), Vector3::up,
                               Color::Lerp(colors[shade], colors[cloth], 0.35f + 0.65f * out));
        };
        for (int strip = 0; strip < strips; ++strip)
            for (float out : {0.0f, 0.5f}) {
                const uint32_t a = at(strip, out), b = at(strip, out + 0.5f), c = at(strip + 1, out + 0.5f), d = at(strip + 1, out);
                mesh.Triangle(a, b, c);
                mesh.Triangle(a, c, d);
            }
    };
    sail({-0.05f, 2.45f, 0}, {-0.03f, 0.6f, 0}, {1.12f, 0.62f, 0.05f}, "red", "red-dark");
    sail({-0.14f, 2.35f, 0}, {-0.16f, 0.68f, 0}, {-1, 0.7f, 0.05f}, "white", "cream-dark");
}

}  // namespace

const std::map<std::string, Model>& Scenery() {
    static const std::map<std::string, Model> all = {
        {"cabin", Cabin("red", "red-dark")},
        {"hut", Cabin("white", "snow-shade")},
        {"balloon", Balloon},
        {"tent", Tent},
        {"lighthouse", Lighthouse},
        {"stand", Stand},
        {"bunting", Bunting},
        {"signpost", Signpost},
        {"arch", Arch},
        {"columns", Columns},
        {"pyramid", Pyramid},
        {"igloo", Igloo},
        {"snowman", Snowman},
        {"crystals", Crystals},
        {"sheep", Sheep},
        {"camel", Camel},
        {"penguin", Penguin},
        {"duck", Duck},
        {"lilies", Lilies},
        {"boat", Boat},
    };
    return all;
}
