#include <array>
#include <cmath>

#include "../Land.h"
#include "../Plants.h"
#include "../Shapes.h"

namespace {

Color Moss(const Palette& colors) {
    return Color::Lerp(colors["leaf-light"], colors["rock-light"], 0.25f);
}

/// High, on roots like walls, with its leaves in flat storeys that lianas hang from: one looks through below.
void JungleTree(MeshBuilder& mesh, const Palette& colors) {
    Trunk(mesh, colors, 0.2f, 3.5f);
    const Color bark = Color::Lerp(colors["trunk"], colors["cream"], 0.16f), dark = Darker(colors["leaf"], 0.2f);
    for (int root = 0; root < 4; ++root) {
        const float round = 0.5f + Scalar::pi / 2 * float(root);
        const Vector3 out{std::cos(round), 0, std::sin(round)};
        const Vector3 side = Vector3{-out.z, 0, out.x} * 0.07f, top = mesh.Placed(out * 0.12f + Vector3{0, 1.1f, 0}),
                      foot = mesh.Placed(out * 0.75f - Vector3{0, 0.15f, 0});
        const Vector3 left = mesh.Placed(side - Vector3{0, 0.15f, 0}), right = mesh.Placed(-side - Vector3{0, 0.15f, 0});
        mesh.Triangle(top, foot, left, bark);
        mesh.Triangle(top, right, foot, bark);
    }
    mesh.Leaves({0.6f, 2.6f, 0.2f}, {0.95f, 0.34f, 0.9f}, dark, colors["leaf"]);
    mesh.Leaves({-0.25f, 3.7f, 0}, {1.7f, 0.6f, 1.55f}, dark, colors["leaf-light"]);
    for (int liana = 0; liana < 5; ++liana) {
        const float round = 1.9f * float(liana), length = 0.9f + 0.35f * float(liana * 2 % 3);
        mesh.Box({-0.25f + 1.25f * std::cos(round), 3.5f - length / 2, 1.15f * std::sin(round)}, {0.05f, length, 0.05f}, colors["leaf"],
                 colors["leaf"]);
    }
}

/// A bush of leaves as large as umbrellas, each on its stalk.
void Umbrellas(MeshBuilder& mesh, const Palette& colors) {
    constexpr int leaves = 6, corners = 8;
    for (int leaf = 0; leaf < leaves; ++leaf) {
        const float round = 2.4f * float(leaf), high = 0.55f + 0.17f * float(leaf), size = 0.62f - 0.035f * float(leaf);
        const Vector3 out{std::cos(round), 0, std::sin(round)}, side{-out.z, 0, out.x},
            middle = out * (0.72f - 0.07f * float(leaf)) + Vector3{0, high, 0};
        const auto at = [&](int corner) {  // longer outwards, where it hangs
            const float turn = 2 * Scalar::pi * float(corner) / corners, along = std::cos(turn), across = std::sin(turn);
            const Vector3 place = middle + out * (size * along * (along > 0 ? 1.25f : 0.8f)) + side * (size * 0.78f * across) -
                                  Vector3{0, along > 0 ? 0.3f * along * along : 0.02f, 0};
            return mesh.Vertex(mesh.Placed(place), (Vector3::up + out * 0.35f * along).Normalized(),
                               Color::Lerp(colors["leaf"], colors["leaf-light"], 0.5f + 0.3f * along));
        };
        const uint32_t heart = mesh.Vertex(mesh.Placed(middle - Vector3{0, 0.06f, 0}), Vector3::up, Darker(colors["leaf"], 0.1f));
        for (int corner = 0; corner < corners; ++corner) mesh.Triangle(heart, at(corner + 1), at(corner));
        mesh.Box(middle * 0.5f, {0.05f, high, 0.05f}, colors["leaf"], colors["leaf"]);
    }
}

/// Red and yellow claws on a stalk, one above the other.
void Heliconia(MeshBuilder& mesh, const Palette& colors) {
    mesh.Box({0, 0.35f, 0}, {0.03f, 0.8f, 0.03f}, colors["leaf"], colors["leaf-light"]);
    for (int claw = 0; claw < 5; ++claw) {
        const float side = claw % 2 ? 1.0f : -1.0f, high = 0.34f + 0.09f * float(claw), length = 0.2f - 0.022f * float(claw);
        const auto at = [&](float x, float y, const char* color) {
            return mesh.Vertex(mesh.Placed({x * side, high + y, 0}), Vector3::up, colors[color]);
        };
        const uint32_t foot = at(0, -0.03f, "red"), top = at(0, 0.06f, "red"), tip = at(length, 0.12f, "yellow");
        mesh.Triangle(foot, top, tip);
        mesh.Triangle(foot, tip, top);
    }
}

// Seen from afar

/// A giant above the others.
void FarGiant(MeshBuilder& mesh, const Palette& colors) {
    const Color dark = Darker(colors["leaf"], 0.12f);
    mesh.Cone({0, -0.5f, 0}, 0.26f, 0.2f, 3.4f, 4, colors["trunk"], colors["trunk"]);
    mesh.Ball({0.1f, 3.2f, 0}, {1.6f, 0.62f, 1.5f}, dark, colors["leaf-light"]);
    mesh.Ball({-0.5f, 2.3f, 0.1f}, {0.9f, 0.38f, 0.9f}, dark, colors["leaf"]);
}

/// A hill like a sugar loaf, green to the top.
void Loaf(MeshBuilder& mesh, const Palette& colors) {
    constexpr int sides = 11;
    const Vector3 place = mesh.Placed({});
    const std::vector<Vector2> profile = {{7.6f, -3}, {6.3f, 1.6f}, {5.2f, 4.4f}, {4.3f, 7.2f}, {2.9f, 9.6f}, {0.03f, 10.9f}};
    Turned(mesh, {}, profile, sides, [&](int side, int ring) {
        const bool isRock = std::sin(2.9f * float(side) + 1.7f * float(ring) + place.x) > 0.55f && ring < 4;
        return isRock ? colors["peak-snow"] : Darker(colors["peak"], 0.07f * float((side * 3 + ring) % 3));
    });
}

// To look at

/// A wall of rock with a river that falls over it, 15 wide.
void Falls(MeshBuilder& mesh, const Palette& colors) {
    struct Column {
        float x, z, radius, height;
    };
    constexpr Column columns[] = {{-6.6f, 0.6f, 1.5f, 4.6f}, {-4.7f, 0, 1.7f, 6.6f}, {-2.5f, -0.2f, 1.6f, 8.3f},
                                  {-3.6f, 1.8f, 1.9f, 8.9f}, {0, 1.4f, 2, 8.1f},     {2.6f, -0.3f, 1.7f, 8.9f},
                                  {4.6f, 0.3f, 1.6f, 7},     {3.8f, 2, 1.9f, 9.4f},  {6.5f, 0.4f, 1.4f, 5.2f}};
    const std::array layers = {colors["rock"],       colors["rock-light"], colors["rock-dark"],
                               colors["rock-light"], colors["leaf"],       colors["leaf-light"]};
    for (const auto& [x, z, radius, height] : columns) {
        std::vector<Vector2> profile;
        constexpr std::array wide = {1.25f, 1.08f, 1.12f, 0.98f, 1.05f, 0.8f, 0.02f}, high = {-0.3f, 0.25f, 0.5f, 0.74f, 0.9f, 1.0f, 1.04f};
        for (size_t ring = 0; ring < wide.size(); ++ring) profile.push_back({radius * wide[ring], height * high[ring]});
        Turned(mesh, {x, 0, z}, profile, 8,
               [&](int side, int ring) { return Darker(layers[size_t(ring)], 0.05f * float((side * 3 + ring) % 3)); });
    }
    const Color white = colors["white"], water = Color::Lerp(colors["water"], white, 0.4f);
    for (int strip = 0; strip < 7; ++strip) {
        const float x = -0.9f + 0.3f * float(strip), out = 0.07f * float(strip * 2 % 3);
        mesh.Box({x, 3.6f, -0.8f - out}, {0.31f, 9.4f, 0.1f}, strip % 2 ? white : water, white);
    }
    mesh.Box({0, 8.28f, 0.4f}, {2.1f, 0.16f, 2.4f}, water, water);
    for (float x : {-1.3f, -0.4f, 0.5f, 1.4f}) mesh.Ball({x, -0.1f, -1.6f}, {0.8f, 0.55f, 0.6f}, white, white);  // spray
    mesh.Part("falling", TheLand().water);                                                                       // foam runs down before it
    const auto corner = [&](float x, float y) { return mesh.Vertex(mesh.Placed({x, y, -1.1f}), Vector3::up, water.WithAlpha(0.12f)); };
    const uint32_t low = corner(-1.05f, -0.5f), high = corner(-1.05f, 8.3f), far = corner(1.05f, 8.3f), near = corner(1.05f, -0.5f);
    mesh.Triangle(low, high, far);
    mesh.Triangle(low, far, near);
    mesh.Part("things", "prop");
}

/// Steps overgrown with moss, a door with two eyes above it.
void Temple(MeshBuilder& mesh, const Palette& colors) {
    const Color stone = colors["rock"], light = colors["rock-light"], moss = Moss(colors), dark = colors["rock-dark"];
    for (int step = 0; step < 5; ++step) {
        const float size = 8 - 1.25f * float(step), high = 0.2f + 0.95f * float(step);
        mesh.Box({0, high, 0}, {size, 0.8f, size}, step % 2 ? stone : light, moss);
        mesh.Box({0, high + 0.34f, 0}, {size + 0.16f, 0.2f, size + 0.16f}, light, moss);
    }
    for (int stair = 0; stair < 10; ++stair)
        mesh.Box({0, 0.2f + 0.48f * float(stair), -4.3f + 0.31f * float(stair)}, {1.7f, 0.5f, 0.8f}, stair % 2 ? stone : light, light);
    for (float x : {-1.05f, 1.05f}) {
        for (int block = 0; block < 5; ++block)
            mesh.Box({x, 0.4f + 0.96f * float(block), -4.15f + 0.62f * float(block)}, {0.42f, 0.9f, 0.75f}, dark, moss);
        mesh.Cone({x, 0.9f, -4.15f}, 0.2f, 0.26f, 0.34f, 8, colors["red"], colors["yellow"]);  // bowls of fire
    }
    mesh.Box({0, 5.5f, 0}, {2.6f, 1.9f, 2.4f}, stone, light);
    for (float x : {-0.95f, 0.95f}) mesh.Box({x, 5.4f, -1.2f}, {0.45f, 1.7f, 0.3f}, light, light);
    mesh.Box({0, 6.5f, 0}, {3.2f, 0.4f, 3}, light, moss);
    mesh.Box({0, 6.95f, 0}, {2.2f, 0.6f, 2}, stone, moss);
    mesh.Box({0, 5.25f, -1.2f}, {0.9f, 1.4f, 0.1f}, colors["ink"], colors["ink"]);
    for (float x : {-0.5f, 0.5f}) mesh.Ball({x, 6.95f, -1}, {0.2f, 0.17f, 0.1f}, colors["yellow"], colors["yellow-light"]);
    mesh.Part("plants", "plant");
    for (float x : {-1.5f, -1.1f, 1.2f, 1.6f}) mesh.Box({x, 5.9f, -1.4f}, {0.12f, 1.3f, 0.08f}, colors["leaf"], colors["leaf-light"]);
    mesh.Leaves({3, 1.5f, -2.6f}, {0.8f, 0.4f, 0.6f}, Darker(colors["leaf"], 0.2f), colors["leaf-light"]);
    mesh.Leaves({-2.3f, 3.4f, -1.6f}, {0.7f, 0.35f, 0.5f}, Darker(colors["leaf"], 0.2f), colors["leaf-light"]);
    mesh.Part("things", "prop");
}

/// A great head of stone that has been here for longer than the trees.
void Idol(MeshBuilder& mesh, const Palette& colors) {
    const Color stone = colors["rock"], light = colors["rock-light"], dark = colors["rock-dark"], moss = Moss(colors);
    mesh.Box({0, 0.05f, 0.1f}, {2.3f, 0.5f, 1.9f}, dark, moss);
    mesh.Box({0, 1.35f, 0.15f}, {1.6f, 2.3f, 1.3f}, stone, light);
    mesh.Box({0, 2.6f, 0.15f}, {1.9f, 0.5f, 1.5f}, dark, moss);
    mesh.Box({0, 2.05f, -0.55f}, {1.5f, 0.26f, 0.35f}, light, moss);  // brow
    mesh.Box({0, 1.45f, -0.6f}, {0.36f, 1, 0.45f}, light, light);     // nose
    mesh.Box({0, 0.68f, -0.53f}, {0.85f, 0.28f, 0.2f}, dark, dark);   // mouth
    for (float x : {-0.42f, 0.42f}) {
        mesh.Box({x, 1.72f, -0.5f}, {0.34f, 0.3f, 0.1f}, colors["ink"], colors["ink"]);
        mesh.Ball({x, 1.7f, -0.56f}, {0.1f, 0.09f, 0.05f}, colors["yellow"], colors["yellow-light"]);
        mesh.Box({x * 2.15f, 1.4f, 0.1f}, {0.3f, 1.3f, 0.5f}, dark, stone);  // ears
    }
}

/// Faces above each other, the topmost with wings.
void Totem(MeshBuilder& mesh, const Palette& colors) {
    constexpr std::array faces = {"red", "blue", "yellow"};
    constexpr std::array shades = {"red-dark", "blue-dark", "yellow-dark"};
    for (size_t face = 0; face < faces.size(); ++face) {
        const float high = 0.95f * float(face);
        mesh.Cone({0, high - 0.1f, 0}, 0.42f, 0.42f, 0.92f, 10, colors[shades[face]], colors[faces[face]]);
        mesh.Cone({0, high + 0.8f, 0}, 0.47f, 0.47f, 0.1f, 10, colors["trunk"], colors["kerb-top"]);
        for (float x : {-0.17f, 0.17f}) {
            mesh.Ball({x, high + 0.55f, -0.36f}, {0.12f, 0.12f, 0.07f}, colors["white"], colors["white"]);
            mesh.Ball({x, high + 0.55f, -0.42f}, {0.055f, 0.06f, 0.03f}, colors["ink"], colors["ink"]);
        }
        mesh.Box({0, high + 0.2f, -0.4f}, {0.44f, 0.12f, 0.08f}, colors["cream"], colors["cream"]);
    }
    mesh.Cone({0, 2.35f, -0.42f}, 0.12f, 0.02f, 0.2f, 6, colors["yellow-deep"], colors["yellow"]);
    for (float side : {-1.0f, 1.0f})
        for (int feather = 0; feather < 3; ++feather)
            mesh.Box({side * (0.8f - 0.06f * float(feather)), 2.5f - 0.2f * float(feather), 0},
                     {0.85f - 0.2f * float(feather), 0.17f, 0.1f}, colors[faces[size_t(feather)]], colors[faces[size_t(feather)]],
                     side * 14);
}

/// A toucan on its post; the bill is half of it.
void Toucan(MeshBuilder& mesh, const Palette& colors) {
    mesh.Cone({0, -0.2f, 0}, 0.1f, 0.08f, 1.5f, 7, colors["trunk"], colors["kerb-top"]);
    mesh.Box({0, 1.3f, 0}, {0.75f, 0.09f, 0.09f}, colors["trunk"], colors["kerb-top"]);
    mesh.Ball({0.05f, 1.7f, 0}, {0.27f, 0.36f, 0.24f}, colors["ink"], colors["ink"]);
    mesh.Ball({-0.06f, 1.86f, 0}, {0.2f, 0.2f, 0.2f}, colors["white"], colors["yellow-light"]);
    mesh.Ball({-0.02f, 2.03f, 0}, {0.2f, 0.18f, 0.18f}, colors["ink"], colors["ink"]);
    for (int piece = 0; piece < 6; ++piece) {  // the bill bends down
        const float along = float(piece) / 5, thick = 0.12f - 0.07f * along * along;
        mesh.Ball({-0.24f - 0.44f * along, 2.02f - 0.13f * along * along, 0}, {0.11f, thick, thick * 0.7f},
                  colors[piece < 5 ? "yellow-deep" : "ink"],
                  colors[piece < 4   ? "yellow"
                         : piece < 5 ? "red"
                                     : "ink"]);
    }
    for (float side : {-1.0f, 1.0f}) {
        mesh.Ball({-0.08f, 2.08f, 0.15f * side}, {0.07f, 0.07f, 0.04f}, colors["blue"], colors["blue-light"]);
        mesh.Ball({-0.09f, 2.08f, 0.185f * side}, {0.03f, 0.035f, 0.02f}, colors["ink"], colors["ink"]);
    }
    mesh.Box({0.36f, 1.36f, 0}, {0.12f, 0.6f, 0.16f}, colors["ink"], colors["ink"], 24);
}

void Monkey(MeshBuilder& mesh, const Palette& colors) {  // sits and looks
    const Color fur = Color::Lerp(colors["trunk"], colors["kerb-top"], 0.25f), dark = colors["trunk"], face = colors["cream-dark"];
    mesh.Ball({0, 0.4f, 0}, {0.29f, 0.38f, 0.25f}, dark, fur);
    mesh.Ball({0, 0.36f, -0.13f}, {0.19f, 0.26f, 0.15f}, face, face);
    mesh.Ball({0, 0.95f, 0}, {0.27f, 0.25f, 0.24f}, dark, fur);
    mesh.Ball({0, 0.9f, -0.14f}, {0.19f, 0.16f, 0.13f}, face, face);
    for (float x : {-1.0f, 1.0f}) {
        mesh.Ball({0.3f * x, 0.98f, 0.02f}, {0.1f, 0.11f, 0.06f}, face, face);
        mesh.Ball({0.08f * x, 0.98f, -0.25f}, {0.035f, 0.045f, 0.03f}, colors["ink"], colors["ink"]);
        mesh.Box({0.32f * x, 0.42f, -0.08f}, {0.11f, 0.6f, 0.12f}, dark, fur, x * 14);
        mesh.Ball({0.25f * x, 0.06f, -0.24f}, {0.12f, 0.09f, 0.2f}, dark, fur);
    }
    for (int link = 0; link < 8; ++link) {  // the tail curls up
        const float along = float(link) / 7, turn = 3.4f * along;
        mesh.Ball({0.3f + 0.32f * std::sin(turn), 0.12f + 0.34f * (1 - std::cos(turn)), 0.1f}, {0.06f, 0.06f, 0.06f}, dark, fur);
    }
}

/// Two columns and what is left of a lintel, in the arms of a plant.
void Ruin(MeshBuilder& mesh, const Palette& colors) {
    const Color stone = colors["rock"], light = colors["rock-light"], moss = Moss(colors);
    constexpr std::array heights = {3.1f, 3.1f, 1.5f};
    for (size_t column = 0; column < heights.size(); ++column) {
        const float x = -1.7f + 1.7f * float(column);
        mesh.Box({x, 0.05f, 0}, {0.95f, 0.5f, 0.95f}, stone, moss);
        for (float high = 0.3f; high < heights[column] - 0.1f; high += 0.56f) mesh.Cone({x, high, 0}, 0.33f, 0.31f, 0.54f, 9, stone, light);
        mesh.Box({x, heights[column], 0}, {0.85f, 0.22f, 0.85f}, light, moss);
    }
    mesh.Box({-0.85f, 3.38f, 0}, {3.1f, 0.5f, 0.9f}, stone, moss);
    mesh.Stone({2.9f, 0.1f, -0.3f}, {0.6f, 0.35f, 0.5f}, stone, light);
    mesh.Part("plants", "plant");
    mesh.Leaves({-1.9f, 3.6f, -0.2f}, {0.75f, 0.35f, 0.6f}, Darker(colors["leaf"], 0.2f), colors["leaf-light"]);
    for (int liana = 0; liana < 5; ++liana)
        mesh.Box({-2.2f + 0.55f * float(liana), 2.9f - 0.12f * float(liana % 3), -0.5f}, {0.07f, 0.8f + 0.25f * float(liana % 3), 0.05f},
                 colors["leaf"], colors["leaf-light"]);
    mesh.Part("things", "prop");
}

// These float.

/// What one sees of it.
void Crocodile(MeshBuilder& mesh, const Palette& colors) {
    mesh.Part("afloat", "afloat");
    const Color dark = colors["green-deep"], skin = colors["green-dark"];
    mesh.Ball({0.9f, 0, 0}, {0.85f, 0.17f, 0.36f}, dark, skin);
    mesh.Ball({-0.25f, 0.02f, 0}, {0.5f, 0.16f, 0.3f}, dark, skin);
    mesh.Ball({-0.95f, 0.02f, 0}, {0.5f, 0.11f, 0.2f}, dark, skin);
    for (float side : {-1.0f, 1.0f}) {
        mesh.Ball({-0.2f, 0.2f, 0.16f * side}, {0.12f, 0.12f, 0.1f}, colors["yellow"], colors["green"]);
        mesh.Ball({-0.29f, 0.21f, 0.18f * side}, {0.04f, 0.06f, 0.05f}, colors["ink"], colors["ink"]);
        mesh.Ball({-1.35f, 0.12f, 0.08f * side}, {0.06f, 0.05f, 0.05f}, dark, skin);
    }
    for (int spike = 0; spike < 5; ++spike) mesh.Cone({0.3f + 0.28f * float(spike), 0.12f, 0}, 0.09f, 0.01f, 0.14f, 4, dark, skin);
}

void Canoe(MeshBuilder& mesh, const Palette& colors) {
    mesh.Part("afloat", "afloat");
    constexpr int ribs = 10;
    const auto rib = [&](int i, int line, float side) {
        const float along = float(i) / ribs * 2 - 1, wide = std::sqrt(std::max(0.0f, 1 - along * along));
        constexpr std::array widths = {0.08f, 0.34f, 0.38f}, heights = {-0.14f, 0.1f, 0.24f};
        return mesh.Placed(
            {1.6f * along, heights[size_t(line)] + 0.3f * along * along * along * along, side * widths[size_t(line)] * wide});
    };
    for (int i = 0; i < ribs; ++i) {
        for (int line = 0; line < 2; ++line) {
            const Color paint = colors[line ? (i % 2 ? "red" : "yellow") : "kerb"];
            mesh.Quad(rib(i, line, -1), rib(i + 1, line, -1), rib(i + 1, line + 1, -1), rib(i, line + 1, -1), paint);
            mesh.Quad(rib(i + 1, line, 1), rib(i, line, 1), rib(i, line + 1, 1), rib(i + 1, line + 1, 1), paint);
        }
        const Vector3 down{0, 0.1f, 0};
        mesh.Quad(rib(i, 2, -1) - down, rib(i + 1, 2, -1) - down, rib(i + 1, 2, 1) - down, rib(i, 2, 1) - down, colors["trunk"]);
    }
    mesh.Box({0.2f, 0.32f, 0}, {1.5f, 0.05f, 0.07f}, colors["kerb-top"], colors["kerb-top"], 8);
    mesh.Box({-0.6f, 0.22f, 0}, {0.4f, 0.04f, 0.2f}, colors["kerb-top"], colors["kerb-top"], 8);
}

// What all lands have, as it looks here

/// A gate of great stones that the ball rolls through, under the eyes of a god.
void TempleGate(MeshBuilder& mesh, const Palette& colors) {
    const Color stone = colors["rock"], light = colors["rock-light"], dark = colors["rock-dark"], moss = Moss(colors);
    for (float x : {-1.0f, 1.0f}) {
        mesh.Box({1.18f * x, 0.25f, 0}, {0.78f, 0.7f, 1.62f}, dark, light);
        mesh.Box({1.16f * x, 0.95f, 0}, {0.7f, 0.8f, 1.5f}, stone, light);
        mesh.Box({1.16f * x, 1.55f, 0}, {0.74f, 0.5f, 1.56f}, light, light);
        mesh.Box({0.62f * x, 3.1f, -0.82f}, {0.44f, 0.36f, 0.12f}, colors["ink"], colors["ink"]);
        mesh.Ball({0.62f * x, 3.1f, -0.9f}, {0.13f, 0.13f, 0.06f}, colors["yellow"], colors["yellow-light"]);
        mesh.Box({1.45f * x, 3, 0}, {0.3f, 1.2f, 0.9f}, dark, stone);
        mesh.Ball({1.45f * x, 2.3f, 0}, {0.2f, 0.2f, 0.2f}, colors["yellow-dark"], colors["yellow"]);
    }
    mesh.Box({0, 2, 0}, {3.2f, 0.55f, 1.7f}, dark, moss);
    mesh.Box({0, 3, 0}, {2.5f, 1.6f, 1.5f}, stone, light);
    mesh.Box({0, 3.45f, -0.8f}, {1.8f, 0.2f, 0.2f}, light, light);
    mesh.Box({0, 2.95f, -0.85f}, {0.3f, 0.75f, 0.3f}, light, light);
    for (int tooth = 0; tooth < 5; ++tooth)
        mesh.Box({-0.56f + 0.28f * float(tooth), 2.42f, -0.8f}, {0.2f, 0.24f, 0.1f}, colors["white"], colors["white"]);
    mesh.Box({0, 3.95f, 0}, {2.9f, 0.35f, 1.8f}, dark, moss);
    mesh.Box({0, 4.35f, 0}, {1.9f, 0.5f, 1.3f}, stone, moss);
    constexpr std::array feathers = {"red", "yellow", "blue", "yellow", "red"};
    for (size_t feather = 0; feather < feathers.size(); ++feather) {
        const float aside = float(feather) - 2;
        mesh.Box({0.42f * aside, 5 - 0.07f * aside * aside, -0.3f}, {0.26f, 1, 0.1f}, colors[feathers[feather]], colors[feathers[feather]],
                 -14 * aside);
    }
}

/// Trunks tied together, and lianas on them.
void Frame(MeshBuilder& mesh, const Palette& colors) {
    const Color bark = colors["kerb"], light = colors["kerb-top"];
    for (float x : {-2.3f, 2.3f}) {
        mesh.Cone({x, -0.2f, 0}, 0.2f, 0.16f, 3.9f, 9, bark, light);
        mesh.Stone({x, 0, 0}, {0.45f, 0.32f, 0.42f}, colors["rock-dark"], colors["rock-light"]);
        for (float high : {3.16f, 3.3f, 3.44f}) mesh.Cone({x, high, 0}, 0.22f, 0.22f, 0.08f, 8, colors["cream-dark"], colors["cream"]);
    }
    mesh.Box({0, 3.4f, 0}, {5.4f, 0.26f, 0.26f}, bark, light);
    for (int liana = 0; liana < 6; ++liana) {
        const float x = -2 + 0.8f * float(liana), length = 0.3f + 0.22f * float(liana * 2 % 3);
        mesh.Box({x, 3.3f - length / 2, -0.12f}, {0.06f, length, 0.05f}, colors["leaf"], colors["leaf-light"]);
    }
}

/// A boulder on a rope.
void SwingingStone(MeshBuilder& mesh, const Palette& colors) {
    const Color rope = colors["cream-dark"], light = colors["cream"];
    mesh.Cone({0, -2.4f, 0}, 0.045f, 0.045f, 2.4f, 6, rope, light);
    mesh.Stone({0, -2.75f, 0}, {0.54f, 0.5f, 0.54f}, colors["rock-dark"], colors["rock-light"]);
    mesh.Cone({0, -2.36f, 0}, 0.2f, 0.06f, 0.24f, 8, rope, light);
}

/// A drum: what hits it is thrown back.
void Drum(MeshBuilder& mesh, const Palette& colors) {
    mesh.Cone({0, -0.2f, 0}, 0.5f, 0.62f, 1, 14, colors["red-dark"], colors["red"]);
    mesh.Cone({0, 0.72f, 0}, 0.67f, 0.67f, 0.16f, 14, colors["kerb"], colors["kerb-top"]);
    mesh.Cone({0, 0.8f, 0}, 0.57f, 0.55f, 0.1f, 14, colors["cream-dark"], colors["cream"]);
    mesh.Cone({0, 0.12f, 0}, 0.585f, 0.595f, 0.12f, 14, colors["yellow-dark"], colors["yellow"]);
    for (int cord = 0; cord < 10; ++cord) {
        const float round = 2 * Scalar::pi * float(cord) / 10;
        mesh.Box({0.62f * std::cos(round), 0.48f, 0.62f * std::sin(round)}, {0.05f, 0.5f, 0.05f}, colors["cream"], colors["cream"],
                 cord % 2 ? 12.0f : -12.0f);
    }
}

}  // namespace

const Land& TheLand() {
    static const Growing jungleTree{JungleTree}, umbrellas{Umbrellas}, heliconia{Heliconia};
    static const Land jungle = {
        .name = "jungle",
        .plants = {jungleTree, palm, jungleTree, umbrellas, jungleTree, fern},
        .low = umbrellas,
        .smallThings = {fern, heliconia, tuft, heliconia, tuft},
        .backdrop = {{FarGiant, 115, 13, 46, 1.2f, 2.7f}, {Loaf, 13, 56, 78, 0.9f, 2.1f}},
        .isGrassy = true,
        .water = "water_jungle",
        .things = {{"falls", Falls},
                   {"temple", Temple},
                   {"toucan", Toucan},
                   {"monkey", Monkey},
                   {"ruin", Ruin},
                   {"crocodile", Crocodile},
                   {"canoe", Canoe},
                   {"mill", TempleGate},
                   {"pendulum", Frame},
                   {"bumper", Drum}},
        .buildings = {{"idol", {Idol, {}, "", true}}, {"totem", {Totem, {}, "", true}}},
        .moving = {{"pendulum", SwingingStone}},
    };
    return jungle;
}
