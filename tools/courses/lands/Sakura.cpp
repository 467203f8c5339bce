#include <cmath>

#include "../Land.h"
#include "../Shapes.h"

namespace {

// What a garden is built of: lacquered or dark wood, paper, tiles.

struct Wood {
    explicit Wood(const Palette& colors)
        : dark(Darker(colors["trunk"], 0.35f)), light(Color::Lerp(colors["trunk"], colors["cream"], 0.1f)) {}
    Color dark, light;
};

/// A cherry blossom, flat against a wall that faces the tee (-1) or the green (1).
void Emblem(MeshBuilder& mesh, const Vector3& middle, float radius, float side, const Color& petal, const Color& heart) {
    constexpr int petals = 5;
    const auto at = [&](float round, float out, float nearer) {
        return mesh.Placed(middle + Vector3{std::sin(round) * out * radius, std::cos(round) * out * radius, side * nearer});
    };
    const auto face = [&](const Vector3& a, const Vector3& b, const Vector3& c, const Color& color) {
        side < 0 ? mesh.Triangle(a, b, c, color) : mesh.Triangle(a, c, b, color);
    };
    for (int i = 0; i < petals; ++i) {
        const float round = 2 * Scalar::pi * float(i) / petals, next = 2 * Scalar::pi / petals;
        const Vector3 root = at(round, 0.05f, 0.01f), left = at(round - 0.42f * next, 0.72f, 0.01f),
                      right = at(round + 0.42f * next, 0.72f, 0.01f), notch = at(round, 0.86f, 0.01f),
                      leftTip = at(round - 0.17f * next, 1, 0.01f), rightTip = at(round + 0.17f * next, 1, 0.01f);
        face(root, left, leftTip, petal);
        face(root, leftTip, notch, petal);
        face(root, notch, rightTip, petal);
        face(root, rightTip, right, petal);
        face(at(round, 0, 0.016f), at(round - next / 2, 0.24f, 0.016f), at(round + next / 2, 0.24f, 0.016f), heart);
    }
}

/// A hipped roof whose eaves swing up at the corners. Its foot is the height of the eaves; above, a ridge along x.
void SwungRoof(MeshBuilder& mesh, const Palette& colors, const Vector3& foot, Vector2 eaves, Vector2 ridge, float height) {
    constexpr int columns = 6, rows = 3;
    const Color dark = colors["roof"], light = colors["roof-light"];
    const auto at = [&](int side, int column, int row) {
        const float up = float(row) / rows, along = 2 * float(column) / columns - 1;
        const Vector2 half = Vector2::Lerp(eaves, ridge, up);
        const float swing = 0.2f * height * std::pow(std::abs(along), 3.0f) * (1 - up);
        const Vector3 edge{along * (side % 2 ? half.y : half.x), height * std::pow(up, 1.5f) + swing, side % 2 ? half.x : half.y};
        const float turn[] = {1, 0, -1, 0}, lean[] = {0, 1, 0, -1};  // cosine and sine of four sides
        return mesh.Placed(foot + Vector3{edge.x * turn[side] + edge.z * lean[side], edge.y, edge.z * turn[side] - edge.x * lean[side]});
    };
    for (int side = 0; side < 4; ++side)
        for (int column = 0; column < columns; ++column) {
            for (int row = 0; row < rows; ++row)
                mesh.Quad(at(side, column, row), at(side, column + 1, row), at(side, column + 1, row + 1), at(side, column, row + 1),
                          row == 0 ? light : Color::Lerp(dark, light, column % 2 ? 0.35f : 0.1f));
            mesh.Triangle(at(side, column, 0), mesh.Placed(foot + Vector3{0, 0.05f, 0}), at(side, column + 1, 0), colors["kerb"]);
        }
    mesh.Box(foot + Vector3{0, height + 0.04f, 0}, {ridge.x * 2 + 0.3f, 0.2f, ridge.y * 2 + 0.16f}, dark, light);
}

/// Paper between laths, as seen from outside from the left to the right. Each pane lies before the wall by itself: light is worked out for
/// corners, and those inside of a frame would be dark.
void Panes(MeshBuilder& mesh, const Vector3& left, const Vector3& right, float height, int columns, int rows, const Color& low,
           const Color& high) {
    constexpr float lath = 0.035f;
    const Vector3 way = (right - left).Normalized(), out = Vector3{way.z, 0, -way.x} * 0.015f;
    const float width = (right - left).Length() / float(columns), step = height / float(rows);
    const auto at = [&](float along, float up) {
        const Vector3 place = mesh.Placed(left + way * along + out + Vector3{0, up, 0});
        return mesh.Vertex(place, (mesh.Placed(out) - mesh.Placed({})).Normalized(), Color::Lerp(low, high, up / height));
    };
    for (int column = 0; column < columns; ++column)
        for (int row = 0; row < rows; ++row) {
            const float from = width * float(column) + lath, to = width * float(column + 1) - lath, foot = step * float(row) + lath,
                        top = step * float(row + 1) - lath;
            const uint32_t a = at(from, foot), b = at(from, top), c = at(to, top), d = at(to, foot);
            mesh.Triangle(a, b, c);
            mesh.Triangle(a, c, d);
        }
}

/// A wall of paper in a frame along x, with both sides to see: it shines a little as if somebody were at home.
void PaperWall(MeshBuilder& mesh, const Palette& colors, float left, float right, float foot, float top, float z, int panes) {
    const Wood wood(colors);
    constexpr float half = 0.07f, frame = 0.06f;
    mesh.Box({(left + right) / 2, (foot + top) / 2, z}, {right - left, top - foot, half * 2}, wood.dark, wood.light);
    const Color glow = Color::Lerp(colors["cream"], colors["yellow-light"], 0.4f);
    const float height = top - foot - 2 * frame, from = left + frame, to = right - frame, low = foot + frame;
    Panes(mesh, {from, low, z - half}, {to, low, z - half}, height, panes, 2, glow, colors["cream"]);
    Panes(mesh, {to, low, z + half}, {from, low, z + half}, height, panes, 2, glow, colors["cream"]);
}

// What moves

/// 2 wide, goes to and fro along x. A large blossom shows from afar which of the walls is a door.
void SlidingDoor(MeshBuilder& mesh, const Palette& colors) {
    const Color frame = colors["kerb"], edge = colors["kerb-top"];
    mesh.Box({0, 0.5f, 0}, {1.9f, 0.9f, 0.2f}, colors["cream"], colors["cream"]);
    for (float x : {-0.94f, 0.94f}) mesh.Box({x, 0.5f, 0}, {0.13f, 1, 0.42f}, frame, edge);
    for (float y : {0.08f, 0.97f}) mesh.Box({0, y, 0}, {2, 0.13f, 0.42f}, frame, edge);
    for (float x : {-0.5f, 0.5f}) mesh.Box({x, 0.5f, 0}, {0.045f, 0.9f, 0.25f}, frame, edge);
    for (float side : {-1.0f, 1.0f}) Emblem(mesh, {0, 0.52f, side * 0.13f}, 0.36f, side, colors["blossom-dark"], colors["yellow-light"]);
}

void Track(MeshBuilder& mesh, const Palette& colors) {
    const Wood wood(colors);
    mesh.Box({0, -0.02f, 0}, {1, 0.07f, 0.44f}, wood.dark, wood.light);
    for (float z : {-0.1f, 0.1f}) mesh.Box({0, -0.01f, z}, {0.99f, 0.07f, 0.06f}, wood.dark, Darker(wood.dark, 0.4f));
}

/// Four paper wings on a post, which turn round y.
void RevolvingDoor(MeshBuilder& mesh, const Palette& colors) {
    const Color frame = colors["kerb"], edge = colors["kerb-top"], paper = colors["cream"];
    for (int arm = 0; arm < 4; ++arm) {
        const float cosine = arm % 2 ? 0 : 1 - float(arm), sine = arm % 2 ? 2 - float(arm) : 0;
        const auto box = [&](float out, float y, float length, float height, float thick, const Color& side, const Color& top) {
            mesh.Box({out * cosine, y, out * sine}, arm % 2 ? Vector3{thick, height, length} : Vector3{length, height, thick}, side, top);
        };
        box(0.72f, 0.45f, 1.1f, 0.7f, 0.07f, paper, paper);
        for (float out : {0.32f, 1.24f}) box(out, 0.45f, 0.11f, 0.85f, 0.18f, frame, edge);
        for (float y : {0.08f, 0.86f}) box(0.72f, y, 1.14f, 0.11f, 0.18f, frame, edge);
        box(0.78f, 0.45f, 0.05f, 0.7f, 0.11f, frame, edge);
        box(0.78f, 0.47f, 0.9f, 0.05f, 0.11f, frame, edge);
    }
    mesh.Cone({0, 0, 0}, 0.25f, 0.25f, 1.05f, 12, frame, edge);
    mesh.Cone({0, 1.05f, 0}, 0.33f, 0.3f, 0.1f, 12, colors["yellow-dark"], colors["yellow"]);
    mesh.Ball({0, 1.24f, 0}, {0.17f, 0.17f, 0.17f}, colors["yellow-dark"], colors["yellow-light"]);
}

// What stands on the way

constexpr float wallHalf = 3.75f, doorHalf = 1.04f;  // a wall across a way 7 wide, with room for one sliding door

void DoorWall(MeshBuilder& mesh, const Palette& colors) {
    const Wood wood(colors);
    for (float side : {-1.0f, 1.0f}) {
        const float left = side < 0 ? -wallHalf : doorHalf, right = side < 0 ? -doorHalf : wallHalf;
        PaperWall(mesh, colors, left, right, 0.1f, 1.02f, 0, 4);
        mesh.Box({side * doorHalf, 0.68f, 0}, {0.2f, 1.5f, 0.3f}, colors["kerb"], colors["kerb-top"]);
        mesh.Ball({side * doorHalf, 1.5f, 0}, {0.13f, 0.13f, 0.13f}, colors["yellow-dark"], colors["yellow"]);
        mesh.Box({side * wallHalf, 0.6f, 0}, {0.26f, 1.4f, 0.34f}, wood.dark, wood.light);
        mesh.Box({(left + right) / 2, 1.13f, 0}, {right - left, 0.1f, 0.5f}, colors["roof"], colors["roof-light"]);
    }
}
void FeelDoorWall(MeshBuilder& mesh) {
    constexpr float width = wallHalf - doorHalf + 0.1f;
    for (float side : {-1.0f, 1.0f})
        mesh.Box({side * (doorHalf - 0.1f + width / 2), 0.6f, 0}, {width, 1.2f, 0.3f}, Color::white, Color::white);
}

/// One storey above the other, each smaller than the one below.
void Storeys(MeshBuilder& mesh, const Palette& colors, float foot, float size, int count) {
    for (int storey = 0; storey < count; ++storey, foot += 1.75f, size *= 0.78f) {
        const float half = size / 2;
        mesh.Box({0, foot + 0.45f, 0}, {size, 1, size}, colors["kerb"], colors["kerb-top"]);
        const Vector3 corners[] = {{-half, 0, -half}, {half, 0, -half}, {half, 0, half}, {-half, 0, half}};
        for (int side = 0; side < 4; ++side) {
            const Vector3 left = corners[side], along = (corners[(side + 1) % 4] - left).Normalized(), up{0, foot + 0.2f, 0};
            const auto panes = [&](float from, float to, const char* low, const char* high) {
                Panes(mesh, left + along * (size * from) + up, left + along * (size * to) + up, 0.62f, 1, 1, colors[low], colors[high]);
            };
            panes(0.08f, 0.3f, "cream-dark", "cream");
            panes(0.32f, 0.68f, "yellow", "yellow-light");
            panes(0.7f, 0.92f, "cream-dark", "cream");
        }
        mesh.Box({0, foot + 0.06f, 0}, {size + 0.36f, 0.12f, size + 0.36f}, colors["kerb"], colors["kerb-top"]);
        const bool isTop = storey + 1 == count;
        SwungRoof(mesh, colors, {0, foot + 0.9f, 0}, {half + 0.75f, half + 0.75f},
                  isTop ? Vector2{0.1f, 0.1f} : Vector2{half * 0.7f, half * 0.7f}, isTop ? 1.25f : 0.85f);
        if (!isTop) continue;
        const float top = foot + 2.1f;
        mesh.Cone({0, top, 0}, 0.09f, 0.04f, 1.5f, 8, colors["yellow-dark"], colors["yellow"]);
        for (int ring = 0; ring < 4; ++ring)
            mesh.Cone({0, top + 0.3f + 0.24f * float(ring), 0}, 0.25f - 0.04f * float(ring), 0.25f - 0.04f * float(ring), 0.07f, 10,
                      colors["yellow-dark"], colors["yellow-light"]);
    }
}

constexpr float pillarAt = 3.2f, pillarWidth = 0.76f;  // what two revolving doors leave free of a way 7 wide

/// The ground floor of a pagoda, open for the way.
void GateHouse(MeshBuilder& mesh, const Palette& colors) {
    for (float x : {-pillarAt, pillarAt}) {
        mesh.Box({x, 0.2f, 0}, {pillarWidth + 0.1f, 0.5f, 1.7f}, colors["rock-dark"], colors["rock-light"]);
        for (float z : {-0.6f, 0.6f}) mesh.Cone({x, 0.4f, z}, 0.24f, 0.22f, 2.4f, 12, colors["kerb"], colors["kerb-top"]);
        mesh.Box({x, 1.5f, 0}, {0.14f, 2, 1.1f}, colors["cream-dark"], colors["cream"]);
    }
    mesh.Box({0, 2.62f, 0}, {7.6f, 0.3f, 1.7f}, colors["kerb"], colors["kerb-top"]);
    for (float x : {-1.6f, 0.0f, 1.6f}) Emblem(mesh, {x, 2.62f, -0.86f}, 0.14f, -1, colors["yellow-light"], colors["yellow-dark"]);
    SwungRoof(mesh, colors, {0, 2.76f, 0}, {4.7f, 2}, {2.6f, 0.5f}, 1.15f);
}
void FeelGateHouse(MeshBuilder& mesh) {
    for (float x : {-pillarAt, pillarAt}) mesh.Box({x, 1, 0}, {pillarWidth, 2.2f, 1.6f}, Color::white, Color::white);
}

void PagodaGate(MeshBuilder& mesh, const Palette& colors) {
    GateHouse(mesh, colors);
    Storeys(mesh, colors, 3.75f, 2.9f, 2);
}

/// A red gate over the way, 8 wide.
void Torii(MeshBuilder& mesh, const Palette& colors) {
    const Color dark = colors["red-dark"], red = colors["red"];
    for (float x : {-3.6f, 3.6f}) {
        mesh.Cone({x, -0.3f, 0}, 0.26f, 0.2f, 4.6f, 14, dark, red);
        mesh.Cone({x, -0.1f, 0}, 0.36f, 0.33f, 0.4f, 14, colors["ink"], colors["ink-soft"]);
    }
    mesh.Box({0, 3.5f, 0}, {8.2f, 0.3f, 0.26f}, dark, red);
    mesh.Box({0, 3.95f, 0}, {0.5f, 0.6f, 0.3f}, colors["ink"], colors["yellow-dark"]);
    constexpr int pieces = 12;  // the upper beam swings up at its ends
    const auto at = [](int piece) {
        const float along = 2 * float(piece) / pieces - 1;
        return Vector3{along * 4.9f, 4.42f + 0.42f * std::pow(std::abs(along), 3.0f), 0};
    };
    for (int piece = 0; piece < pieces; ++piece) {
        const Vector3 from = at(piece), to = at(piece + 1), way = to - from;
        const float tilt = std::atan2(way.y, way.x) * Scalar::radiansToDegrees, length = way.Length() + 0.03f;
        mesh.Box((from + to) / 2, {length, 0.34f, 0.44f}, dark, red, tilt);
        mesh.Box((from + to) / 2 + Vector3{0, 0.24f, 0}, {length, 0.15f, 0.62f}, colors["ink"], colors["ink-soft"], tilt);
    }
}

// What stands around

void StoneLantern(MeshBuilder& mesh, const Palette& colors) {
    const Color dark = colors["grey-dark"], light = colors["grey"];
    mesh.Cone({0, -0.1f, 0}, 0.34f, 0.26f, 0.3f, 10, dark, light);
    mesh.Cone({0, 0.2f, 0}, 0.13f, 0.11f, 0.75f, 10, dark, light);
    mesh.Cone({0, 0.95f, 0}, 0.26f, 0.34f, 0.12f, 6, dark, light);
    mesh.Cone({0, 1.07f, 0}, 0.2f, 0.2f, 0.34f, 6, colors["yellow"], colors["yellow-light"]);
    mesh.Cone({0, 1.4f, 0}, 0.5f, 0.42f, 0.08f, 6, dark, light);
    mesh.Cone({0, 1.48f, 0}, 0.42f, 0.08f, 0.28f, 6, dark, light);
    mesh.Ball({0, 1.82f, 0}, {0.09f, 0.12f, 0.09f}, dark, light);
}

void Pagoda(MeshBuilder& mesh, const Palette& colors) {
    mesh.Box({0, 0, 0}, {5.6f, 0.7f, 5.6f}, colors["rock-dark"], colors["rock-light"]);
    mesh.Box({0, 0.1f, -3}, {1.6f, 0.5f, 0.7f}, colors["rock-dark"], colors["rock-light"]);
    Storeys(mesh, colors, 0.35f, 3.9f, 4);
    mesh.Box({0, 0.85f, -2}, {0.8f, 1, 0.14f}, colors["red-deep"], colors["red-dark"]);
}

/// Open to the front, with a table between two cushions.
void TeaHouse(MeshBuilder& mesh, const Palette& colors) {
    const Wood wood(colors);
    mesh.Box({0, 0.1f, 0}, {4.4f, 0.6f, 3.2f}, wood.dark, wood.light);
    mesh.Box({0, 0.05f, -1.85f}, {1.5f, 0.3f, 0.6f}, colors["rock-dark"], colors["rock-light"]);
    PaperWall(mesh, colors, -2, 2, 0.4f, 2.1f, 1.3f, 8);
    for (float x : {-2.0f, 2.0f}) {
        mesh.Box({x, 1.25f, 0.4f}, {0.12f, 1.7f, 1.8f}, wood.dark, wood.light);
        mesh.Box({x, 1.25f, -1.35f}, {0.18f, 1.8f, 0.18f}, wood.dark, wood.light);
        mesh.Cone({x * 0.42f, 0.4f, -0.5f}, 0.34f, 0.34f, 0.12f, 12, colors["purple-dark"], colors["purple"]);
        mesh.Ball({x * 0.78f, 1.75f, -1.35f}, {0.21f, 0.26f, 0.21f}, colors["yellow-dark"], colors["red-light"]);  // lanterns
    }
    mesh.Box({0, 0.62f, -0.5f}, {0.9f, 0.1f, 0.7f}, wood.dark, colors["yellow-deep"]);
    mesh.Cone({0.1f, 0.66f, -0.45f}, 0.1f, 0.13f, 0.17f, 10, colors["blue-dark"], colors["blue-light"]);
    SwungRoof(mesh, colors, {0, 2.15f, 0}, {2.9f, 2.2f}, {1.3f, 0.1f}, 1.25f);
}

/// Paper lanterns on a rope between two poles, 8 long.
void Lanterns(MeshBuilder& mesh, const Palette& colors) {
    constexpr int count = 7;
    const Wood wood(colors);
    for (float x : {-4.0f, 4.0f}) mesh.Cone({x, -0.2f, 0}, 0.09f, 0.07f, 3.2f, 8, wood.dark, wood.light);
    mesh.Part("lanterns", "pennant");
    const auto rope = [](float share) { return Vector3{-4 + 8 * share, 2.2f + 2.9f * (share - 0.5f) * (share - 0.5f), 0}; };
    for (int i = 0; i < count; ++i) {
        const Vector3 at = rope((float(i) + 0.5f) / count);
        mesh.Box((rope(float(i) / count) + rope(float(i + 1) / count)) / 2, {8.1f / count, 0.03f, 0.03f}, wood.dark, wood.dark,
                 std::atan2(rope(float(i + 1) / count).y - rope(float(i) / count).y, 8.0f / count) * Scalar::radiansToDegrees);
        const bool isPink = i % 2 == 0;  // none is red: the flag stands before them
        mesh.Ball(at - Vector3{0, 0.32f, 0}, {0.25f, 0.29f, 0.25f}, colors[isPink ? "blossom" : "yellow-light"],
                  colors[isPink ? "blossom-light" : "white"]);
        for (float y : {0.05f, 0.6f}) mesh.Cone(at - Vector3{0, y, 0}, 0.12f, 0.12f, 0.06f, 8, colors["ink"], colors["ink"]);
    }
}

/// Raked sand, 5 across, with three stones like islands.
void RakedGarden(MeshBuilder& mesh, const Palette& colors) {
    constexpr int rings = 9;
    for (int ring = 0; ring < rings; ++ring) {  // the outermost first, so that each lies on the one before
        const float radius = 2.5f - 0.25f * float(ring);
        const Color sand = ring == 0 ? colors["rock"] : ring % 2 ? colors["sand"] : Darker(colors["sand"], 0.1f);
        mesh.Cone({0, -0.25f, 0}, radius, radius, 0.29f + 0.006f * float(ring), 28, colors["rock"], sand);
    }
    mesh.Stone({-0.45f, 0.2f, 0.2f}, {0.5f, 0.75f, 0.42f}, colors["rock-dark"], colors["rock-light"]);
    mesh.Stone({0.35f, 0.1f, -0.1f}, {0.4f, 0.35f, 0.36f}, colors["rock-dark"], colors["rock"]);
    mesh.Stone({1.2f, 0.08f, 0.9f}, {0.3f, 0.26f, 0.3f}, colors["rock-dark"], colors["rock"]);
}

/// Fish that follow one another round, just below the surface: their backs are out of the water.
void Koi(MeshBuilder& mesh, const Palette& colors) {
    mesh.Part("afloat", "afloat");
    constexpr int fish = 3, pieces = 8;
    const char* const coats[] = {"white", "red", "yellow-dark"};
    const char* const spots[] = {"red", "white", "white"};
    for (int i = 0; i < fish; ++i) {
        const float start = 2 * Scalar::pi * float(i) / fish, radius = 1.1f - 0.14f * float(i);
        const auto along = [&](float share) {  // from the tail to the head, bent as it turns
            const float round = start + share * 1.05f / radius;
            return Vector3{std::cos(round) * radius, 0.02f, std::sin(round) * radius};
        };
        const auto fin = [&](const Vector3& root, const Vector3& first, const Vector3& second) {
            const auto corner = [&](const Vector3& place) {
                return mesh.Vertex(mesh.Placed(place + Vector3{0, 0.05f, 0}), Vector3::up,
                                   Color::Lerp(colors[coats[i]], colors["white"], 0.5f));
            };
            mesh.Triangle(corner(root), corner(first), corner(second));
            mesh.Triangle(corner(root), corner(second), corner(first));
        };
        for (int piece = 0; piece < pieces; ++piece) {
            const float share = float(piece) / (pieces - 1),
                        thick = 0.05f + 0.17f * std::sin(Scalar::pi * std::pow(share, 0.7f) * 0.86f + 0.1f);
            const Color coat = colors[piece == 2 || piece == 5 ? spots[i] : coats[i]];
            mesh.Ball(along(share), {thick, 0.09f, thick}, coat, coat);
        }
        const Vector3 tail = along(0), back = (tail - along(0.2f)).Normalized(), side{-back.z, 0, back.x}, breast = along(0.65f);
        fin(tail, tail + back * 0.4f + side * 0.2f, tail + back * 0.18f);
        fin(tail, tail + back * 0.4f - side * 0.2f, tail + back * 0.18f);
        for (float aside : {-1.0f, 1.0f})
            fin(breast, breast + side * (0.4f * aside) + back * 0.2f, breast + side * (0.14f * aside) + back * 0.22f);
    }
}

/// A white bird with black tail and red cap that looks to the left.
void Crane(MeshBuilder& mesh, const Palette& colors) {
    for (float z : {-0.07f, 0.07f}) mesh.Cone({0, -0.05f, z}, 0.025f, 0.03f, 0.8f, 6, colors["ink"], colors["ink-soft"]);
    mesh.Ball({0.02f, 0.98f, 0}, {0.4f, 0.23f, 0.21f}, colors["paper-dark"], colors["white"]);
    mesh.Ball({0.4f, 0.9f, 0}, {0.24f, 0.15f, 0.15f}, colors["ink"], colors["ink-soft"]);
    constexpr int links = 8;
    for (int link = 0; link < links; ++link) {
        const float share = float(link) / (links - 1);
        const Color color = share > 0.3f && share < 0.85f ? colors["ink"] : colors["white"];
        mesh.Ball({-0.3f - 0.16f * std::sin(share * 3), 1.08f + 0.62f * share, 0}, {0.075f, 0.085f, 0.075f}, color, color);
    }
    mesh.Ball({-0.34f, 1.74f, 0}, {0.12f, 0.1f, 0.09f}, colors["white"], colors["red"]);
    mesh.Box({-0.54f, 1.72f, 0}, {0.26f, 0.04f, 0.04f}, colors["yellow-deep"], colors["yellow-dark"]);
}

/// A pipe that fills with water and tips over onto its stone.
void WaterPipe(MeshBuilder& mesh, const Palette& colors) {
    const Color dark = colors["green-dark"], light = Color::Lerp(colors["green-light"], colors["yellow-light"], 0.4f);
    for (float z : {-0.2f, 0.2f}) mesh.Cone({0, -0.1f, z}, 0.06f, 0.06f, 0.95f, 8, dark, light);
    for (int piece = 0; piece < 3; ++piece)
        mesh.Box({-0.42f + 0.46f * float(piece), 0.52f + 0.16f * float(piece), 0}, {0.48f, 0.15f, 0.15f}, dark, light, 19);
    mesh.Cone({0.95f, -0.1f, 0}, 0.07f, 0.07f, 1.5f, 8, dark, light);
    mesh.Box({0.7f, 1.25f, 0}, {0.6f, 0.1f, 0.1f}, dark, light, 12);
    mesh.Stone({-0.7f, 0.05f, 0}, {0.34f, 0.24f, 0.3f}, colors["rock-dark"], colors["rock-light"]);
    mesh.Cone({0.5f, -0.1f, 0}, 0.42f, 0.46f, 0.35f, 12, colors["rock-dark"], colors["rock"]);
    mesh.Cone({0.5f, 0.2f, 0}, 0.36f, 0.36f, 0.06f, 12, colors["water"], colors["blue-light"]);
}

/// Red, with a rail that rises to the middle: balls roll over it on the level.
void RedBridge(MeshBuilder& mesh, const Palette& colors) {
    constexpr int planks = 14, pieces = 12;
    const Wood wood(colors);
    for (int plank = 0; plank < planks; ++plank)
        mesh.Box({0, -0.06f, -3.25f + 0.5f * float(plank)}, {3.4f, 0.14f, 0.46f}, wood.dark,
                 Color::Lerp(wood.light, colors["yellow-deep"], float(plank % 3) * 0.25f));
    const auto rail = [](int piece) {
        const float along = 2 * float(piece) / pieces - 1;
        return Vector3{0, 0.5f + 0.42f * (1 - along * along), along * 3.5f};
    };
    for (float x : {-1.62f, 1.62f}) {
        mesh.Box({x, 0.2f, 0}, {0.14f, 0.12f, 7}, colors["kerb"], colors["kerb-top"]);
        for (int piece = 0; piece < pieces; ++piece) {
            const Vector3 from = rail(piece), to = rail(piece + 1);
            const float half = 0.07f;
            const auto at = [&](const Vector3& place, float aside, float up) {
                return mesh.Placed({x + aside * half, place.y + up * half, place.z});
            };
            const Color side = colors["kerb"], top = colors["kerb-top"];
            mesh.Quad(at(from, -1, 1), at(to, -1, 1), at(to, 1, 1), at(from, 1, 1), top);
            mesh.Quad(at(from, -1, -1), at(to, -1, -1), at(to, -1, 1), at(from, -1, 1), side);
            mesh.Quad(at(from, 1, 1), at(to, 1, 1), at(to, 1, -1), at(from, 1, -1), side);
            if (piece % 2 == 0) mesh.Box({x, from.y / 2, from.z}, {0.1f, from.y, 0.1f}, side, top);
        }
        for (float z : {-3.5f, 3.5f}) {
            mesh.Box({x, 0.3f, z}, {0.24f, 1, 0.24f}, colors["kerb"], colors["kerb-top"]);
            mesh.Ball({x, 0.9f, z}, {0.15f, 0.18f, 0.15f}, colors["yellow-dark"], colors["yellow"]);
        }
    }
}

// What grows

/// Old and bent, its crown as wide as it is high.
void CherryTree(MeshBuilder& mesh, const Palette& colors) {
    const Color bark = Color::Lerp(colors["trunk"], colors["ink"], 0.3f), dark = colors["blossom-dark"], middle = colors["blossom"],
                light = colors["blossom-light"];
    mesh.Cone({0, -0.3f, 0}, 0.26f, 0.17f, 1.25f, 7, bark, bark);
    mesh.Box({-0.35f, 1.2f, 0}, {0.95f, 0.17f, 0.17f}, bark, bark, 140);
    mesh.Box({0.35f, 1.25f, 0.05f}, {1, 0.16f, 0.16f}, bark, bark, 42);
    mesh.Leaves({-0.95f, 1.85f, 0.1f}, {0.85f, 0.55f, 0.85f}, dark, middle);
    mesh.Leaves({0.95f, 1.95f, -0.1f}, {0.9f, 0.58f, 0.9f}, dark, middle);
    mesh.Leaves({0, 2.4f, 0.05f}, {1.15f, 0.72f, 1.1f}, middle, light);
}

void Bamboo(MeshBuilder& mesh, const Palette& colors) {
    const Color dark = colors["leaf"], light = Color::Lerp(colors["leaf-light"], colors["yellow-light"], 0.35f);
    constexpr int stalks = 5;
    for (int stalk = 0; stalk < stalks; ++stalk) {
        const float round = 2.4f * float(stalk), height = 2.6f + 0.4f * float(stalk % 3);
        const Vector3 foot{std::cos(round) * 0.16f * float(stalk), -0.2f, std::sin(round) * 0.16f * float(stalk)};
        mesh.Cone(foot, 0.07f, 0.045f, height, 6, dark, light);
        for (int leaf = 0; leaf < 4; ++leaf)
            Frond(mesh, colors, foot + Vector3{0, height * (0.62f + 0.12f * float(leaf)), 0}, round + 1.7f * float(leaf), 0.75f, 0.5f);
    }
}

/// What the wind has brought: petals on the grass.
void Fallen(MeshBuilder& mesh, const Palette& colors) {
    constexpr int petals = 16;
    for (int petal = 0; petal < petals; ++petal) {
        const float round = 2.4f * float(petal), out = 0.13f * std::sqrt(float(petal)) * 1.6f, turn = 5.1f * float(petal);
        const Vector3 at{std::cos(round) * out, 0.03f + 0.002f * float(petal % 5), std::sin(round) * out};
        const Vector3 along = Vector3{std::cos(turn), 0, std::sin(turn)} * 0.1f,
                      aside = Vector3{-std::sin(turn), 0, std::cos(turn)} * 0.065f;
        const Color color = colors[petal % 3 ? "blossom" : "blossom-dark"];
        const auto corner = [&](const Vector3& place) { return mesh.Vertex(mesh.Placed(place), Vector3::up, color); };
        const uint32_t a = corner(at - along), b = corner(at + aside), c = corner(at + along), d = corner(at - aside);
        mesh.Triangle(a, c, b);
        mesh.Triangle(a, d, c);
    }
}

void FarCherryTree(MeshBuilder& mesh, const Palette& colors) {
    mesh.Cone({0, -0.4f, 0}, 0.2f, 0.16f, 1.3f, 4, colors["trunk"], colors["trunk"]);
    mesh.Ball({0, 1.55f, 0}, {1.3f, 0.95f, 1.25f}, colors["blossom-dark"], colors["blossom-light"]);
}

}  // namespace

const Land& TheLand() {
    static const Growing cherryTree{CherryTree}, bamboo{Bamboo}, fallen{Fallen};
    static const Land sakura = {
        .name = "sakura",
        .plants = {cherryTree, cherryTree, bush, cherryTree, bamboo},
        .smallThings = {fallen, tuft, fallen, Blossom("white"), fallen, pebbles},
        .backdrop = {{FarCherryTree, 85, 24, 52, 1, 1.8f}, {FarTree, 25, 25, 52, 0.9f, 1.4f}},
        .isGrassy = true,
        .things = {{"stonelantern", StoneLantern},
                   {"pagoda", Pagoda},
                   {"teahouse", TeaHouse},
                   {"lanterns", Lanterns},
                   {"rakedgarden", RakedGarden},
                   {"koi", Koi},
                   {"crane", Crane},
                   {"waterpipe", WaterPipe},
                   {"mountain", Peak},
                   {"bridge", RedBridge}},
        .buildings = {{"doorwall", {DoorWall, FeelDoorWall, "Wood", true}},
                      {"gatehouse", {GateHouse, FeelGateHouse, "Wood", true}},
                      {"pagodagate", {PagodaGate, FeelGateHouse, "Wood", true}},
                      {"torii", {Torii, {}, "", true}}},
        .moving = {{"slider", SlidingDoor}, {"rail", Track}, {"gate", RevolvingDoor}},
    };
    return sakura;
}
