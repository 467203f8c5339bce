#include <algorithm>
#include <array>
#include <cmath>

#include "../Land.h"
#include "../Plants.h"
#include "../Shapes.h"

namespace {

/// A surface that closes round itself, smooth whatever its shape: `place` takes any ring (from the foot up) and any side between those that
/// are drawn, `paint` the ring of a face.
template <typename Place, typename Paint>
void Skin(MeshBuilder& mesh, int rings, int sides, const Place& place, const Paint& paint) {
    const auto corner = [&](int ring, int side, const Color& color) {
        constexpr float near = 0.4f;  // of a ring or a side, by which the surface is felt for its slope
        const float r = float(ring), s = float(side % sides);
        const Vector3 up = place(std::min(r + near, float(rings)), s) - place(std::max(r - near, 0.0f), s);
        const Vector3 along = place(r, s + near) - place(r, s - near);
        Vector3 normal = Vector3::Cross(mesh.Placed(up) - mesh.Placed({}), mesh.Placed(along) - mesh.Placed({}));
        if (normal.SquaredLength() < 1e-9f) normal = Vector3::up;
        return mesh.Vertex(mesh.Placed(place(r, s)), normal.Normalized(), color);
    };
    for (int ring = 0; ring < rings; ++ring)
        for (int side = 0; side < sides; ++side) {
            const Color color = paint(ring);
            const uint32_t a = corner(ring, side, color), c = corner(ring + 1, side + 1, color);
            mesh.Triangle(a, corner(ring + 1, side, color), c);
            mesh.Triangle(a, c, corner(ring, side + 1, color));
        }
}

struct Layer {
    float height, out;  // where it begins
    const char* color;
};

/// Rock in level layers, of which the hard ones stand out, with turf on top. The sea breaks at its foot.
void Layered(MeshBuilder& mesh, const Palette& colors, const std::vector<Layer>& layers, int sides, Vector2 size) {
    const Vector3 stands = mesh.Placed({});
    const float kind = stands.x * 1.7f + stands.z;  // no two are alike
    const auto rough = [&](float round, float ring) {
        const float worn = std::min(1.0f, (float(layers.size()) - 1 - ring) / 4);  // turf lies over the cracks
        return 1 + 0.13f * std::sin(2 * round + kind) + 0.09f * std::sin(3 * round + 2 * kind) +
               worn * (0.06f * std::sin(7 * round + kind) + 0.035f * std::sin(11 * round));
    };
    const auto place = [&](float ring, float side) {
        const size_t low = std::min(size_t(ring), layers.size() - 2);
        const float share = ring - float(low), round = 2 * Scalar::pi * side / float(sides);
        const float out = std::lerp(layers[low].out, layers[low + 1].out, share) * rough(round, ring);
        const float height = std::lerp(layers[low].height, layers[low + 1].height, share), tilt = 0.14f * std::sin(round + kind) * out;
        return Vector3{std::cos(round) * out * size.x, height + tilt, std::sin(round) * out * size.y};
    };
    Skin(mesh, int(layers.size()) - 1, sides, place, [&](int ring) { return colors[layers[size_t(ring)].color]; });
}

/// Foam round a rock: the water's own, which is white where it is shallow.
void Surf(MeshBuilder& mesh, const Palette& colors, Vector2 size, Vector2 middle = {}) {
    constexpr int sides = 22;
    const float rings[] = {0.8f, 1.12f, 1.3f, 1.55f}, depths[] = {0.12f, 0.11f, 0.06f, 0};
    constexpr float seaLevel = -1.08f;  // all ways of this land lie above 0
    const Vector3 stands = mesh.Placed({});
    const float height = (seaLevel - stands.y) / (mesh.Placed(Vector3::up) - stands).Length();
    mesh.Part("water", "water");
    const auto corner = [&](int side, int ring) {
        const float round = 2 * Scalar::pi * float(side % sides) / sides, out = rings[ring] * (1 + 0.07f * std::sin(3 * round));
        return mesh.Vertex(mesh.Placed({middle.x + std::cos(round) * size.x * out, height, middle.y + std::sin(round) * size.y * out}),
                           Vector3::up, colors["water"].WithAlpha(depths[ring]));
    };
    for (int side = 0; side < sides; ++side)
        for (int ring = 0; ring < 3; ++ring) {
            const uint32_t a = corner(side, ring), c = corner(side + 1, ring + 1);
            mesh.Triangle(a, corner(side + 1, ring), c);
            mesh.Triangle(a, c, corner(side, ring + 1));
        }
}

/// A pillar that the sea has left.
void Stack(MeshBuilder& mesh, const Palette& colors) {
    const std::vector<Layer> layers = {{-1, 3.5f, "rock-dark"},   {1.6f, 2.7f, "rock"},       {2.7f, 2.5f, "rock-light"},
                                       {3.5f, 2.25f, "rock"},     {4.9f, 2.1f, "rock-light"}, {5.2f, 2.4f, "rock"},
                                       {6.1f, 2.2f, "rock-dark"}, {6.6f, 2, "rock-light"},    {8.1f, 1.85f, "rock"},
                                       {8.7f, 2.1f, "rough"},     {9, 1.9f, "rough-stripe"},  {9.35f, 1, "rough-stripe"},
                                       {9.45f, 0.02f, "rough"}};
    Layered(mesh, colors, layers, 20, {1, 1});
    Surf(mesh, colors, {3, 3});
    mesh.Part("far", "prop");
}

/// A piece of the coast, some 50 long, white and high.
void Headland(MeshBuilder& mesh, const Palette& colors) {
    const std::vector<Layer> layers = {{-1, 1.08f, "rock-dark"},    {1.6f, 1, "rock"},        {3.2f, 0.97f, "rock-light"},
                                       {5, 0.96f, "rock"},          {6, 0.94f, "rock-light"}, {8.2f, 0.93f, "rock-dark"},
                                       {8.8f, 0.92f, "rock-light"}, {11, 0.91f, "rough"},     {11.6f, 0.86f, "rough-stripe"},
                                       {13, 0.55f, "rough"},        {13.8f, 0.02f, "rough"}};
    Layered(mesh, colors, layers, 40, {24, 11});
    Surf(mesh, colors, {25, 12});
    mesh.Part("far", "prop");
}

struct Corner {
    Vector3 place, normal;
};
/// A face of rock in level layers, cut where one ends.
void Strata(MeshBuilder& mesh, const Palette& colors, const std::vector<Corner>& face, float thickness) {
    const char* const layers[] = {"rock", "rock", "rock-light", "rock", "rock-dark", "rock-light", "rock-light", "rock", "rock-light"};
    const auto [lowest, highest] = std::ranges::minmax(face, {}, [](const Corner& corner) { return corner.place.y; });
    for (int layer = int(std::floor(lowest.place.y / thickness)); float(layer) * thickness < highest.place.y; ++layer) {
        std::vector<Corner> piece = face;
        for (const float side : {1.0f, -1.0f}) {  // what is above its lower edge, and of that what is below the upper one
            const float edge = float(side > 0 ? layer : layer + 1) * thickness;
            std::vector<Corner> kept;
            for (size_t i = 0; i < piece.size(); ++i) {
                const Corner &a = piece[i], &b = piece[(i + 1) % piece.size()];
                const float inA = (a.place.y - edge) * side, inB = (b.place.y - edge) * side;
                if (inA >= 0) kept.push_back(a);
                if (inA * inB < 0)
                    kept.push_back(
                        {Vector3::Lerp(a.place, b.place, inA / (inA - inB)), Vector3::Lerp(a.normal, b.normal, inA / (inA - inB))});
            }
            piece = kept;
        }
        const Color color = colors[layers[size_t(layer + 100) % std::size(layers)]];
        const auto vertex = [&](const Corner& corner) { return mesh.Vertex(mesh.Placed(corner.place), corner.normal, color); };
        for (size_t i = 2; i < piece.size(); ++i) mesh.Triangle(vertex(piece[0]), vertex(piece[i - 1]), vertex(piece[i]));
    }
}

/// A gate that the waves have cut through a rock, 16 wide, with turf on top.
void SeaGate(MeshBuilder& mesh, const Palette& colors) {
    constexpr int pieces = 26, sides = 14;
    constexpr float halfWidth = 5.2f, height = 6, depth = 4;
    const auto place = [&](float piece, float side) {
        const float round = Scalar::pi * piece / pieces, turn = -2 * Scalar::pi * side / sides, foot = std::abs(std::cos(round));
        const float rough = 1 + 0.1f * std::sin(5 * round + 2 * turn) + 0.07f * std::sin(3 * turn + 9 * round);
        const float thick = (1.3f + 1.3f * foot * foot) * rough, out = std::cos(turn) * thick * (std::cos(turn) > 0 ? 1.25f : 0.9f);
        return Vector3{-std::cos(round) * (halfWidth + out), std::sqrt(std::sin(round) + 1e-4f) * (height + depth + out) - depth,
                       std::sin(turn) * thick * 1.2f};
    };
    const auto corner = [&](int piece, int side) {
        constexpr float near = 0.3f;
        const float p = std::clamp(float(piece), near, pieces - near), s = float(side);
        const Vector3 normal = Vector3::Cross(place(p + near, s) - place(p - near, s), place(p, s + near) - place(p, s - near));
        return Corner{place(float(piece), s), (mesh.Placed(normal) - mesh.Placed({})).Normalized()};
    };
    for (int piece = 0; piece < pieces; ++piece)
        for (int side = 0; side < sides; ++side) {
            const Corner face[] = {corner(piece, side), corner(piece + 1, side), corner(piece + 1, side + 1), corner(piece, side + 1)};
            const bool isTurf = (face[0].place.y + face[2].place.y) / 2 > height + 0.9f;
            for (const auto& [a, b, c] : {std::array{face[0], face[1], face[2]}, std::array{face[0], face[2], face[3]}}) {
                if (!isTurf) {
                    Strata(mesh, colors, {a, b, c}, 0.62f);
                    continue;
                }
                const auto vertex = [&](const Corner& at) { return mesh.Vertex(mesh.Placed(at.place), at.normal, colors["rough-stripe"]); };
                mesh.Triangle(vertex(a), vertex(b), vertex(c));
            }
        }
    for (float x : {-halfWidth - 1.4f, halfWidth + 1.4f}) Surf(mesh, colors, {2.9f, 2.9f}, {x, 0});
    mesh.Part("things", "prop");
}

/// The wind has bent it: it leans to the right, its leaves lie flat.
void Pine(MeshBuilder& mesh, const Palette& colors, const Vector3& foot, float size) {
    constexpr int links = 6;
    const auto trunk = [&](float along) { return foot + Vector3{0.75f * along * along, 1.9f * along, 0} * size; };
    for (int link = 0; link < links; ++link) {
        const float thick = (0.16f - 0.015f * float(link)) * size;
        mesh.Cone(trunk(float(link) / links) - Vector3{0, 0.05f, 0}, thick, thick * 0.9f, 0.42f * size, 7, colors["trunk"], colors["wood"]);
    }
    const Color dark = Darker(colors["leaf"], 0.15f);
    mesh.Part("plants", "plant");
    mesh.Leaves(trunk(0.7f) + Vector3{-0.45f, 0, 0.1f} * size, Vector3{0.6f, 0.28f, 0.5f} * size, dark, colors["leaf"]);
    mesh.Leaves(trunk(1) + Vector3{0.35f, 0.1f, 0} * size, Vector3{1.05f, 0.4f, 0.8f} * size, dark, colors["leaf-light"]);
}

/// A rock that stands out of the sea right beside the way, some 7 wide and 6 higher than the way, with what grows on it.
void Crag(MeshBuilder& mesh, const Palette& colors) {
    const std::vector<Layer> layers = {{-9, 1.2f, "rock-dark"},       {-3.5f, 1.06f, "rock"},       {-2.6f, 1.02f, "rock-light"},
                                       {-1.4f, 1.02f, "rock"},        {-0.4f, 0.96f, "rock-light"}, {0.2f, 1, "rock"},
                                       {1.3f, 0.93f, "rock-dark"},    {1.8f, 0.88f, "rock-light"},  {2.9f, 0.9f, "rock"},
                                       {3.7f, 0.84f, "rock-light"},   {4.2f, 0.88f, "rough"},       {4.6f, 0.8f, "rough-stripe"},
                                       {5.1f, 0.45f, "rough-stripe"}, {5.3f, 0.02f, "rough"}};
    Layered(mesh, colors, layers, 26, {3.4f, 2.9f});
    Surf(mesh, colors, {3.8f, 3.2f});
    mesh.Part("things", "prop");
    Pine(mesh, colors, {0.3f, 5, 0.2f}, 1.1f);
    mesh.Leaves({-1.5f, 4.85f, -0.9f}, {0.6f, 0.42f, 0.55f}, Darker(colors["leaf"], 0.2f), colors["leaf-light"]);
    mesh.Leaves({1.7f, 4.75f, -1}, {0.45f, 0.32f, 0.42f}, colors["purple-dark"], colors["purple-light"]);  // heather
    mesh.Leaves({-0.6f, 4.9f, -1.6f}, {0.36f, 0.26f, 0.36f}, colors["purple-dark"], colors["purple-light"]);
    mesh.Part("things", "prop");
}

void Heather(MeshBuilder& mesh, const Palette& colors) {
    mesh.Leaves({0, 0.12f, 0}, {0.42f, 0.3f, 0.4f}, colors["leaf"], colors["purple-light"]);
    mesh.Leaves({0.42f, 0.08f, 0.15f}, {0.3f, 0.22f, 0.3f}, colors["leaf"], colors["purple"]);
}

void Boulder(MeshBuilder& mesh, const Palette& colors) {
    mesh.Stone({0, 0.1f, 0}, {0.8f, 0.6f, 0.7f}, colors["rock-dark"], colors["rock-light"]);
    mesh.Stone({0.65f, 0, 0.3f}, {0.45f, 0.35f, 0.4f}, colors["rock-dark"], colors["rock"]);
}

/// Red and white on a rock in the sea, with the house of who keeps it.
void Lighthouse(MeshBuilder& mesh, const Palette& colors) {
    const std::vector<Layer> rock = {{-9, 1.25f, "rock-dark"}, {-1.6f, 1.1f, "rock"},         {-0.9f, 1.02f, "rock-light"},
                                     {-0.3f, 1, "rough"},      {0.05f, 0.9f, "rough-stripe"}, {0.15f, 0.02f, "rough"}};
    Layered(mesh, colors, rock, 20, {3.5f, 2.3f});
    Surf(mesh, colors, {4.1f, 2.8f});
    mesh.Part("things", "prop");
    constexpr int bands = 5;
    const auto radius = [](float height) { return 1.05f - 0.075f * height; };
    mesh.Cone({0, 0, 0}, 1.25f, 1.2f, 0.35f, 20, colors["grey-dark"], colors["grey-light"]);
    for (int band = 0; band < bands; ++band) {
        const float foot = 0.3f + 1.15f * float(band);
        const char* const color = band % 2 ? "white" : "red";
        mesh.Cone({0, foot, 0}, radius(foot), radius(foot + 1.15f), 1.15f, 20, colors[color], colors[color]);
    }
    for (float height : {1.9f, 4.2f}) mesh.Box({0, height, -radius(height)}, {0.28f, 0.42f, 0.12f}, colors["ink"], colors["ink-soft"]);
    mesh.Cone({0, 6.05f, 0}, 0.62f, 0.95f, 0.2f, 18, colors["grey-dark"], colors["white"]);
    constexpr int posts = 12;
    for (int post = 0; post < posts; ++post) {
        const float round = 2 * Scalar::pi * float(post) / posts;
        mesh.Box({std::cos(round) * 0.88f, 6.45f, std::sin(round) * 0.88f}, {0.04f, 0.42f, 0.04f}, colors["ink"], colors["ink"]);
    }
    mesh.Cone({0, 6.62f, 0}, 0.9f, 0.9f, 0.05f, 18, colors["ink"], colors["ink-soft"]);
    mesh.Cone({0, 6.25f, 0}, 0.46f, 0.46f, 0.85f, 12, colors["yellow"], colors["yellow-light"]);
    mesh.Cone({0, 7.08f, 0}, 0.66f, 0.3f, 0.35f, 16, colors["red-dark"], colors["red"]);
    mesh.Cone({0, 7.43f, 0}, 0.3f, 0.03f, 0.35f, 16, colors["red"], colors["red"]);
    mesh.Ball({0, 7.8f, 0}, {0.09f, 0.09f, 0.09f}, colors["yellow-dark"], colors["yellow"]);

    mesh.Box({1.75f, 0.55f, 0.1f}, {1.5f, 1.1f, 1.3f}, colors["white"], colors["white"]);
    for (float side : {-1.0f, 1.0f}) mesh.Box({1.75f, 1.32f, 0.1f + 0.36f * side}, {1.75f, 0.1f, 0.1f}, colors["red-dark"], colors["red"]);
    const auto at = [&](float x, float y, float z) { return mesh.Placed({x, y, z}); };
    for (float side : {-1.0f, 1.0f}) {
        const Vector3 low1 = at(0.9f, 1.05f, 0.1f + 0.8f * side), low2 = at(2.6f, 1.05f, 0.1f + 0.8f * side), high1 = at(0.9f, 1.7f, 0.1f),
                      high2 = at(2.6f, 1.7f, 0.1f);
        side < 0 ? mesh.Quad(low1, high1, high2, low2, colors["red"]) : mesh.Quad(low2, high2, high1, low1, colors["red-dark"]);
    }
    for (float x : {0.98f, 2.52f}) {
        const Vector3 a = at(x, 1.05f, -0.55f), b = at(x, 1.68f, 0.1f), c = at(x, 1.05f, 0.75f);
        x < 2 ? mesh.Triangle(a, c, b, colors["white"]) : mesh.Triangle(a, b, c, colors["white"]);
    }
    mesh.Box({1.5f, 0.45f, -0.57f}, {0.36f, 0.75f, 0.06f}, colors["blue-dark"], colors["blue"]);
    mesh.Box({2.05f, 0.62f, -0.57f}, {0.34f, 0.34f, 0.06f}, colors["ink-soft"], colors["blue-light"]);
}

/// Sits and looks to the left.
void Gull(MeshBuilder& mesh, const Palette& colors, const Vector3& feet) {
    for (float z : {-0.05f, 0.05f})
        mesh.Box(feet + Vector3{0, 0.07f, z}, {0.025f, 0.15f, 0.025f}, colors["yellow-dark"], colors["yellow-dark"]);
    mesh.Ball(feet + Vector3{0, 0.26f, 0}, {0.27f, 0.14f, 0.14f}, colors["grey-light"], colors["white"]);
    for (float side : {-1.0f, 1.0f}) {
        mesh.Ball(feet + Vector3{0.08f, 0.29f, 0.1f * side}, {0.25f, 0.09f, 0.05f}, colors["grey-dark"], colors["grey"]);
        mesh.Ball(feet + Vector3{-0.29f, 0.5f, 0.07f * side}, {0.02f, 0.025f, 0.02f}, colors["ink"], colors["ink"]);
    }
    mesh.Ball(feet + Vector3{0.31f, 0.28f, 0}, {0.12f, 0.035f, 0.05f}, colors["ink"], colors["ink-soft"]);
    mesh.Ball(feet + Vector3{-0.2f, 0.38f, 0}, {0.09f, 0.14f, 0.09f}, colors["white"], colors["white"]);
    mesh.Ball(feet + Vector3{-0.25f, 0.48f, 0}, {0.11f, 0.095f, 0.09f}, colors["white"], colors["white"]);
    mesh.Box(feet + Vector3{-0.4f, 0.46f, 0}, {0.13f, 0.04f, 0.045f}, colors["yellow-dark"], colors["yellow"], 8);
}

/// Three posts of a landing stage that is gone, gulls on two of them.
void GullPosts(MeshBuilder& mesh, const Palette& colors) {
    const Color wet = Darker(colors["trunk"], 0.35f), dry = Color::Lerp(colors["trunk"], colors["grey-light"], 0.45f);
    struct Post {
        float x, z, height;
    };
    for (auto [x, z, height] : {Post{0, 0, 1.15f}, {0.7f, 0.35f, 0.75f}, {-0.65f, 0.5f, 0.95f}}) {
        mesh.Cone({x, -7, z}, 0.15f, 0.14f, 7 + height, 10, wet, dry);
        mesh.Cone({x, height - 0.28f, z}, 0.165f, 0.165f, 0.1f, 10, colors["cream-dark"], colors["cream"]);
    }
    Gull(mesh, colors, {0, 1.15f, 0});
    Gull(mesh, colors, {0.7f, 0.75f, 0.35f});
}

/// Only its back, its tail and its breath are to be seen.
void Whale(MeshBuilder& mesh, const Palette& colors) {
    mesh.Part("afloat", "afloat");
    const Color dark = colors["blue-deep"], light = Color::Lerp(colors["blue-deep"], colors["blue-light"], 0.4f);
    mesh.Ball({0, -0.25f, 0}, {2.1f, 0.95f, 0.95f}, dark, light);
    mesh.Ball({-1.5f, -0.35f, 0}, {1.25f, 0.75f, 0.85f}, dark, light);
    for (float side : {-1.0f, 1.0f}) mesh.Ball({-2.2f, 0.02f, 0.55f * side}, {0.07f, 0.08f, 0.05f}, colors["white"], colors["white"]);
    constexpr int links = 7;
    for (int link = 0; link < links; ++link) {
        const float along = float(link) / (links - 1), thick = 0.36f - 0.2f * along;
        mesh.Ball({2.3f + 0.75f * along, -0.35f + 1.45f * along * along, 0}, {thick + 0.08f, thick, thick}, dark, light);
    }
    for (float side : {-1.0f, 1.0f}) {
        mesh.Ball({3.12f, 1.22f, 0.36f * side}, {0.28f, 0.09f, 0.46f}, dark, light);
        mesh.Ball({3.28f, 1.28f, 0.74f * side}, {0.2f, 0.07f, 0.24f}, dark, light);
    }
}

/// It rings when a wave lifts it.
void Buoy(MeshBuilder& mesh, const Palette& colors) {
    mesh.Part("afloat", "afloat");
    mesh.Cone({0, -0.3f, 0}, 0.55f, 0.7f, 0.35f, 14, colors["red-dark"], colors["red-dark"]);
    mesh.Cone({0, 0.05f, 0}, 0.7f, 0.55f, 0.3f, 14, colors["red"], colors["red-light"]);
    mesh.Cone({0, 0.35f, 0}, 0.36f, 0.24f, 0.5f, 12, colors["white"], colors["white"]);
    mesh.Cone({0, 0.85f, 0}, 0.24f, 0.14f, 0.5f, 12, colors["red"], colors["red"]);
    mesh.Cone({0, 1.35f, 0}, 0.1f, 0.1f, 0.2f, 10, colors["yellow"], colors["yellow-light"]);
    mesh.Ball({0, 1.62f, 0}, {0.13f, 0.1f, 0.13f}, colors["ink"], colors["ink-soft"]);
}

/// On stilts, with a boat's colours.
void FishingHut(MeshBuilder& mesh, const Palette& colors) {
    const Color wood = colors["wood"], lightWood = colors["wood-light"];
    for (float x : {-1.5f, 0.0f, 1.5f})
        for (float z : {-1.7f, 1.1f}) mesh.Cone({x, -9, z}, 0.13f, 0.12f, 9, 8, Darker(colors["trunk"], 0.3f), colors["trunk"]);
    for (int plank = 0; plank < 9; ++plank)
        mesh.Box({-1.72f + 0.43f * float(plank), 0.02f, -0.3f}, {0.4f, 0.12f, 3.3f}, wood,
                 Color::Lerp(wood, lightWood, 0.6f + 0.13f * float(plank % 4)));
    for (int board = 0; board < 8; ++board) {
        const Color paint = Color::Lerp(colors["blue"], colors[board % 2 ? "white" : "blue-dark"], 0.18f);
        mesh.Box({-1.22f + 0.35f * float(board), 0.85f, 0.35f}, {0.34f, 1.6f, 1.9f}, paint, paint);
    }
    Roof(mesh, 1.7f, 1.55f, 2.5f, 1.4f, colors["red"], colors["red-dark"]);
    mesh.Box({0.5f, 0.75f, -0.63f}, {0.7f, 1.35f, 0.08f}, colors["white"], colors["white"]);
    mesh.Box({0.5f, 0.72f, -0.67f}, {0.54f, 1.22f, 0.07f}, colors["yellow-dark"], colors["yellow"]);
    mesh.Box({-0.55f, 1, -0.63f}, {0.66f, 0.6f, 0.08f}, colors["white"], colors["white"]);
    mesh.Box({-0.55f, 1, -0.67f}, {0.5f, 0.45f, 0.07f}, colors["ink-soft"], colors["blue-light"]);
    for (float x : {-1.45f, -1.05f}) {  // barrels with fish
        mesh.Cone({x, 0.08f, -1.4f}, 0.2f, 0.24f, 0.28f, 10, wood, lightWood);
        mesh.Cone({x, 0.36f, -1.4f}, 0.24f, 0.2f, 0.28f, 10, wood, lightWood);
        mesh.Cone({x, 0.31f, -1.4f}, 0.25f, 0.25f, 0.08f, 10, colors["grey-dark"], colors["grey"]);
    }
}

/// The stand of all lands, on piles in the sea.
void StandOnPiles(MeshBuilder& mesh, const Palette& colors) {
    Scenery().at("stand")(mesh, colors);
    mesh.Box({0, -0.28f, 1}, {7.6f, 0.2f, 3.9f}, colors["wood"], colors["wood-light"]);
    for (float x : {-3.3f, -1.1f, 1.1f, 3.3f})
        for (float z : {-0.5f, 2.5f}) mesh.Cone({x, -7, z}, 0.17f, 0.16f, 6.8f, 8, Darker(colors["trunk"], 0.35f), colors["trunk"]);
}

/// A windsock on its mast, full of the wind from the left.
void Windsock(MeshBuilder& mesh, const Palette& colors) {
    mesh.Cone({0, -3, 0}, 0.09f, 0.06f, 6.2f, 8, colors["grey"], colors["white"]);
    mesh.Ball({0, 3.25f, 0}, {0.12f, 0.12f, 0.12f}, colors["yellow-dark"], colors["yellow"]);
    mesh.Part("sock", "pennant");
    constexpr int rings = 6, sides = 12;
    const auto corner = [&](int ring, int side, const Color& color) {
        const float along = float(ring) / rings, round = 2 * Scalar::pi * float(side) / sides, thick = 0.36f - 0.16f * along;
        const Vector3 out{0, std::cos(round), std::sin(round)};
        return mesh.Vertex(mesh.Placed(Vector3{0.08f + 1.9f * along, 2.9f - 0.35f * along * along, 0} + out * thick),
                           (out + Vector3::up * 0.5f).Normalized(), color);
    };
    for (int ring = 0; ring < rings; ++ring)
        for (int side = 0; side < sides; ++side) {
            const Color color = colors[ring % 2 ? "white" : "red"];
            const uint32_t a = corner(ring, side, color), c = corner(ring + 1, side + 1, color);
            mesh.Triangle(a, c, corner(ring + 1, side, color));
            mesh.Triangle(a, corner(ring, side + 1, color), c);
        }
    mesh.Part("things", "prop");
}

/// A ship's ventilator on a rock, which blows instead of breathing in.
void Ventilator(MeshBuilder& mesh, const Palette& colors) {
    const std::vector<Layer> rock = {{-9, 1.3f, "rock-dark"}, {-2, 1.15f, "rock"},     {-1.1f, 1.1f, "rock-light"},
                                     {-0.5f, 1, "rock"},      {-0.1f, 1.05f, "rough"}, {0.08f, 0.9f, "rough-stripe"},
                                     {0.14f, 0.02f, "rough"}};
    Layered(mesh, colors, rock, 14, {1.15f, 1.15f});
    Surf(mesh, colors, {1.4f, 1.4f});
    mesh.Part("things", "prop");
    const Color white = colors["white"], shade = colors["grey"];
    mesh.Cone({0, 0.05f, -0.55f}, 0.5f, 0.46f, 0.2f, 16, colors["red-dark"], colors["red"]);
    constexpr int rings = 9, sides = 16;
    const auto at = [&](float ring, float side) {  // up, and over to the front
        const float along = ring / rings, bend = Scalar::pi / 2 * Scalar::Clamp01((along - 0.35f) / 0.5f),
                    round = -2 * Scalar::pi * side / sides;
        const float thick = 0.34f + 0.38f * std::pow(Scalar::Clamp01((along - 0.3f) / 0.7f), 1.6f);
        const Vector3 up{0, std::sin(bend), -std::cos(bend)};
        const float rise = std::min(along, 0.35f) / 0.35f * 0.75f;
        const Vector3 middle{0, 0.2f + rise + 0.36f * std::sin(bend),
                             -0.55f + 0.36f * (1 - std::cos(bend)) + 0.22f * Scalar::Clamp01((along - 0.85f) / 0.15f)};
        return middle + Vector3::right * (std::cos(round) * thick) + up * (std::sin(round) * thick);
    };
    Skin(mesh, rings, sides, at,
         [&](int ring) { return ring == rings - 1 ? colors["red"] : Color::Lerp(shade, white, 0.5f + 0.5f * float(ring) / rings); });
    const Vector3 mouth{0, 1.31f, 0.03f};
    constexpr int corners = 16;
    for (int corner = 0; corner < corners; ++corner) {
        const auto rim = [&](int side) {
            const float round = 2 * Scalar::pi * float(side) / corners;
            return mesh.Placed(mouth + Vector3{std::cos(round), std::sin(round), 0} * 0.68f);
        };
        mesh.Triangle(mesh.Placed(mouth), rim(corner), rim(corner + 1), colors["red-deep"]);
    }
}

/// Two booms with a beam between them, for what hangs there.
void Derrick(MeshBuilder& mesh, const Palette& colors) {
    const Color rope = colors["cream-dark"];
    for (float side : {-1.0f, 1.0f}) {
        mesh.Cone({2.3f * side, -0.2f, 0}, 0.17f, 0.12f, 3.9f, 10, colors["trunk"], colors["wood-light"]);
        mesh.Cone({2.3f * side, -0.1f, 0}, 0.3f, 0.26f, 0.4f, 10, colors["kerb"], colors["kerb-top"]);
        for (float height : {0.75f, 0.85f, 0.95f, 3.2f, 3.3f})
            mesh.Cone({2.3f * side, height, 0}, 0.19f, 0.19f, 0.07f, 10, rope, colors["cream"]);
        mesh.Ball({2.3f * side, 3.75f, 0}, {0.16f, 0.16f, 0.16f}, colors["yellow-dark"], colors["yellow"]);
        mesh.Box({1.75f * side, 2.95f, 0}, {1.15f, 0.1f, 0.1f}, colors["trunk"], colors["wood-light"], -45 * side);
    }
    mesh.Box({0, 3.4f, 0}, {5, 0.2f, 0.2f}, colors["trunk"], colors["wood-light"]);
    mesh.Cone({0, 3.2f, 0}, 0.2f, 0.2f, 0.14f, 12, colors["grey-deep"], colors["grey"]);
}

/// A fisherman's float in its net, on a rope: hangs from the origin and swings round z.
void NetFloat(MeshBuilder& mesh, const Palette& colors) {
    mesh.Cone({0, -2.4f, 0}, 0.045f, 0.045f, 2.4f, 8, colors["cream-dark"], colors["cream"]);
    mesh.Ball({0, -2.75f, 0}, {0.47f, 0.47f, 0.47f}, colors["yellow-dark"], colors["yellow"]);
    mesh.Cone({0, -2.86f, 0}, 0.475f, 0.475f, 0.22f, 16, colors["red"], colors["red"]);
    constexpr int ropes = 6;
    for (int rope = 0; rope < ropes; ++rope)
        for (int link = 1; link < 9; ++link) {
            const float up = Scalar::pi * (float(link) / 9 - 0.5f), round = 2 * Scalar::pi * float(rope) / ropes;
            mesh.Ball(
                Vector3{0, -2.75f, 0} + Vector3{std::cos(up) * std::cos(round), std::sin(up), std::cos(up) * std::sin(round)} * 0.475f,
                {0.035f, 0.05f, 0.035f}, colors["white"], colors["white"]);
        }
}

}  // namespace

const Land& TheLand() {
    static const Land cliffs = {
        .name = "cliffs",
        .plants = {bush, {Boulder, "prop"}, {Heather}, bush, {Heather}},
        .smallThings = {tuft, Blossom("white"), tuft, Blossom("purple-light"), tuft},
        .backdrop = {{.model = Headland, .count = 5, .nearest = 55, .farthest = 78, .smallest = 0.8f, .largest = 1.2f, .standsInSea = true},
                     {.model = Stack, .count = 12, .nearest = 14, .farthest = 50, .smallest = 0.6f, .largest = 1.3f, .standsInSea = true}},
        .hasCliffs = true,
        .things = {{"buoy", Buoy},
                   {"crag", Crag},
                   {"fishinghut", FishingHut},
                   {"gullposts", GullPosts},
                   {"lighthouse", Lighthouse},
                   {"pendulum", Derrick},
                   {"seagate", SeaGate},
                   {"stand", StandOnPiles},
                   {"whale", Whale},
                   {"wind", Ventilator},
                   {"windsock", Windsock}},
        .moving = {{"pendulum", NetFloat}},
    };
    return cliffs;
}
