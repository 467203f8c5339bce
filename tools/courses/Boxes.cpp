/*
 * Builds the meshes of chests, golf bags and a piggy bank, with its loose parts and shards, out of
 * a few simple solids. AddBoxes appends a thing for each, opens a part in its mesh and hands a
 * Model over it to the function that shapes it. Such a function calls Stand to choose a place and
 * a turn, then adds solids, which are all put there until the next Stand. Every solid ends in
 * Vertex and the mesh's triangles, and takes its colours from the palette by name.
 */
#include "Boxes.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace {

/// Solids that are seen from close by: round ones are smooth, and they stand anywhere.
class Model {
public:
    // Keeps references to both, so neither may go away before the Model does.
    Model(MeshBuilder& mesh, const Palette& colors) : mesh(mesh), colors(colors) {}

    Color operator[](const std::string& color) const { return colors[color]; }
    Color Between(const std::string& a, const std::string& b, float share) const { return Color::Lerp(colors[a], colors[b], share); }

    // Replaces the last place and turn instead of adding to them. Leaving out the turn sets it
    // back to the default.
    void Stand(const Vector3& newPlace, const Quaternion& newTurn = {}) {
        place = newPlace;
        turn = newTurn;
    }

    // One step of a profile: how far up the axis, and how far from it.
    struct Ring {
        float height, radius;
        Color color;
    };
    /// Turned on a lathe, from the bottom to the top. Two rings in one place are an edge.
    void Lathe(const std::vector<Ring>& rings, int sides = 32) {
        for (size_t i = 0; i + 1 < rings.size(); ++i) {
            const Ring &low = rings[i], &high = rings[i + 1];
            // Such a pair has no surface between its rings; it only lets the colour change at
            // once.
            if (low.height == high.height && low.radius == high.radius) continue;
            const auto corner = [&](int side, bool isHigh) {
                const float round = 2 * Scalar::pi * float(side) / float(sides);
                const Ring& ring = isHigh ? high : low;
                const Vector3 out{std::cos(round), 0, std::sin(round)};
                // Its x says how much the normal points away from the axis, its y how much it
                // points up.
                const Vector2 slope = SlopeAt(rings, i, isHigh);
                return Vertex(out * ring.radius + Vector3::up * ring.height, out * slope.x + Vector3::up * slope.y, ring.color);
            };
            for (int side = 0; side < sides; ++side)
                Face(corner(side, false), corner(side, true), corner(side + 1, true), corner(side + 1, false));
        }
    }

    void Ball(const Vector3& radii, const Color& bottom, const Color& top) {
        constexpr int floors = 10, sides = 18;
        const auto corner = [&](int side, int floor) {
            // Floor 0 is the lowest point at -90 degrees, floor 5 the widest and floor 10 the top.
            const float round = 2 * Scalar::pi * float(side) / sides, up = Scalar::pi * (float(floor) / floors - 0.5f);
            const Vector3 out{std::cos(up) * std::cos(round), std::sin(up), std::cos(up) * std::sin(round)};
            // On a stretched ball the normal isn't the way out from the middle: each part is
            // divided by its radius, so that flat balls are lit as flat. No radius may be 0.
            return Vertex(Vector3::Scale(out, radii), {out.x / radii.x, out.y / radii.y, out.z / radii.z},
                          Color::Lerp(bottom, top, 0.5f + 0.5f * out.y));
        };
        for (int floor = 0; floor < floors; ++floor)
            for (int side = 0; side < sides; ++side)
                Face(corner(side, floor), corner(side, floor + 1), corner(side + 1, floor + 1), corner(side + 1, floor));
    }

    /// A quarter of the lower (-0.5) or upper half of a hollow ball.
    void Shard(const Vector3& radii, float from, const Color& bottom, const Color& top, const Color& inside) {
        constexpr int steps = 7;
        const auto corner = [&](int side, int floor, bool isInside) {
            // Side runs over 90 degrees. From -0.5 the height goes from -90 to 0 degrees, from 0
            // it goes on to 90.
            const float round = Scalar::pi / 2 * float(side) / steps, up = Scalar::pi * (from + 0.5f * float(floor) / steps);
            const Vector3 out{std::cos(up) * std::cos(round), std::sin(up), std::cos(up) * std::sin(round)};
            const Color color = isInside ? inside : Color::Lerp(bottom, top, float(floor) / steps);
            return Vertex(Vector3::Scale(out, radii) * (isInside ? 0.9f : 1), isInside ? -out : out, color);
        };
        for (bool isInside : {false, true})
            for (int floor = 0; floor < steps; ++floor)
                for (int side = 0; side < steps; ++side)
                    Face(corner(side, floor, isInside), corner(side, floor + 1, isInside), corner(side + 1, floor + 1, isInside),
                         corner(side + 1, floor, isInside));
    }

    /// A rod or a strap along a line.
    void Tube(const std::vector<Vector3>& line, float radius, const Color& from, const Color& to) {
        constexpr int sides = 10;
        const auto corner = [&](size_t at, int side) {
            // The direction from the point before to the point after, so that bends are smooth;
            // the first and last point use themselves for the one they lack.
            const Vector3 along = (line[std::min(at + 1, line.size() - 1)] - line[at > 0 ? at - 1 : 0]).Normalized();
            // A cross product with a nearly parallel vector is close to nothing, so a line that
            // runs mostly along z is crossed with right instead.
            const Vector3 aside = Vector3::Cross(along, std::abs(along.z) < 0.9f ? Vector3::forward : Vector3::right).Normalized();
            const float round = 2 * Scalar::pi * float(side) / sides;
            const Vector3 out = aside * std::cos(round) + Vector3::Cross(along, aside) * std::sin(round);
            return Vertex(line[at] + out * radius, out, Color::Lerp(from, to, float(at) / float(line.size() - 1)));
        };
        for (size_t at = 0; at + 1 < line.size(); ++at)
            for (int side = 0; side < sides; ++side)
                Face(corner(at, side), corner(at + 1, side), corner(at + 1, side + 1), corner(at, side + 1));
    }

    /// A block with a slanted edge all round, that catches the light.
    void Block(const Vector3& size, float edge, const Color& bottom, const Color& top) {
        const Vector3 half = size * 0.5f, inner = half - Vector3::one * edge;
        const auto at = [&](const Vector3& point) { return Color::Lerp(bottom, top, 0.5f + 0.5f * point.y / half.y); };
        const auto flat = [&](const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d) {
            Vector3 normal = Vector3::Cross(b - a, c - a);
            // The block lies round the origin, so a + c points outwards through the face. This
            // sets the normal right whichever way the corners were listed.
            if (Vector3::Dot(normal, a + c) < 0) normal = -normal;
            Face(Vertex(a, normal, at(a)), Vertex(b, normal, at(b)), Vertex(c, normal, at(c)), Vertex(d, normal, at(d)));
        };
        // s picks one of two opposite faces in each direction, t one of the edges beside it and r
        // one of the corners.
        for (float s : {-1.0f, 1.0f}) {
            const float x = half.x * s, y = half.y * s, z = half.z * s;
            const float u = inner.x, v = inner.y, w = inner.z;
            flat({x, -v, -w}, {x, v, -w}, {x, v, w}, {x, -v, w});
            flat({-u, y, -w}, {u, y, -w}, {u, y, w}, {-u, y, w});
            flat({-u, -v, z}, {-u, v, z}, {u, v, z}, {u, -v, z});
            for (float t : {-1.0f, 1.0f}) {
                flat({x, v * t, -w}, {x, v * t, w}, {u * s, half.y * t, w}, {u * s, half.y * t, -w});
                flat({x, -v, w * t}, {x, v, w * t}, {u * s, v, half.z * t}, {u * s, -v, half.z * t});
                flat({-u, y, w * t}, {u, y, w * t}, {u, v * s, half.z * t}, {-u, v * s, half.z * t});
                // A corner is a triangle, passed as a face with its last point doubled. The double
                // must come last, because flat takes the normal from the first three.
                for (float r : {-1.0f, 1.0f})
                    flat({x, v * t, w * r}, {u * s, half.y * t, w * r}, {u * s, v * t, half.z * r}, {u * s, v * t, half.z * r});
            }
        }
    }

    /// A flat shape with a rim, round a middle: its outline goes round once.
    void Plate(const std::vector<Vector2>& outline, float thickness, const Color& rim, const Color& face) {
        for (size_t i = 0; i < outline.size(); ++i) {
            const Vector2 a = outline[i], b = outline[(i + 1) % outline.size()];
            const Vector3 front = -Vector3::forward, out{b.y - a.y, a.x - b.x, 0};
            Face(Vertex({a.x, a.y, 0}, out, rim), Vertex({b.x, b.y, 0}, out, rim), Vertex({b.x, b.y, -thickness}, out, rim),
                 Vertex({a.x, a.y, -thickness}, out, rim));
            const uint32_t middle = Vertex({0, 0, -thickness}, front, face);
            mesh.Triangle(middle, Vertex({a.x, a.y, -thickness}, front, face), Vertex({b.x, b.y, -thickness}, front, face));
        }
    }

    /// A vault over a line from front to back, between two places aside; its ends are closed.
    void Arch(const std::vector<Vector3>& line, float left, float right, const Vector3& middle, const Color& low, const Color& high) {
        float highest = 0;
        for (const Vector3& point : line) highest = std::max(highest, point.y);
        const auto corner = [&](size_t at, float x) {
            const Vector3 along = line[std::min(at + 1, line.size() - 1)] - line[at > 0 ? at - 1 : 0];
            Vector3 out = Vector3::Cross(along, Vector3::right);
            // The cross product may point either way, depending on the direction of the line. Away
            // from the middle is outside.
            if (Vector3::Dot(out, line[at] - middle) < 0) out = -out;
            return Vertex(line[at] + Vector3::right * x, out, Color::Lerp(low, high, line[at].y / highest));
        };
        Stand({});
        for (size_t at = 0; at + 1 < line.size(); ++at) {
            Face(corner(at, left), corner(at + 1, left), corner(at + 1, right), corner(at, right));
            // Closes each end with a fan of triangles around the middle, one for each piece of the
            // line.
            for (float x : {left, right}) {
                const Vector3 aside = Vector3::right * x;
                mesh.Triangle(Vertex(middle + aside, aside, low), Vertex(line[at] + aside, aside, low),
                              Vertex(line[at + 1] + aside, aside, low));
            }
        }
    }

private:
    // The way along the profile, turned by a right angle. A wall going up gives (1, 0), outwards;
    // a floor going from the axis to the rim gives (0, -1), down. Rings that go down again, as in
    // the mouth of the bag, face the axis, which makes an inside.
    static Vector2 Outwards(const Ring& low, const Ring& high) {
        return Vector2{high.height - low.height, low.radius - high.radius}.Normalized();
    }
    /// Between the pieces that meet there, unless they make an edge.
    static Vector2 SlopeAt(const std::vector<Ring>& rings, size_t piece, bool isHigh) {
        const Vector2 own = Outwards(rings[piece], rings[piece + 1]);
        // For the lower ring of the first piece this wraps round to a huge number; the test below
        // returns before it is used.
        const size_t next = isHigh ? piece + 1 : piece - 1;
        if ((!isHigh && piece == 0) || next + 1 >= rings.size()) return own;
        const Vector2 other = Outwards(rings[next], rings[next + 1]);
        // Above 0.5 the pieces differ by less than 60 degrees and share a normal, which looks
        // round. The foot of the piggy's leg has (0, -1) beside about (0.96, -0.29): their product
        // is 0.29, so the edge stays sharp.
        return Vector2::Dot(own, other) > 0.5f ? (own + other).Normalized() : own;
    }

    // Turns first and then moves, so a turn is round the solid's own origin. Normals may come in
    // any length. Each call makes a new vertex, so faces that meet can differ in normal and
    // colour.
    uint32_t Vertex(const Vector3& local, const Vector3& normal, const Color& color) {
        return mesh.Vertex(place + turn * local, turn * normal.Normalized(), color);
    }
    // The corners go round the face; it is split from a to c.
    void Face(uint32_t a, uint32_t b, uint32_t c, uint32_t d) {
        mesh.Triangle(a, b, c);
        mesh.Triangle(a, c, d);
    }

    MeshBuilder& mesh;
    const Palette& colors;
    Vector3 place;
    Quaternion turn;
};

// Ten points, 36 degrees apart, first the top one. Every second lies at 0.46 of the radius and
// makes a notch.
std::vector<Vector2> Star(float radius) {
    std::vector<Vector2> outline;
    for (int i = 0; i < 10; ++i) {
        const float round = Scalar::pi * float(i) / 5, out = i % 2 ? radius * 0.46f : radius;
        outline.push_back({std::sin(round) * out, std::cos(round) * out});
    }
    return outline;
}

// 24 points, 15 degrees apart. Higher stretches only y: the chest's lock, with 0.27 and 1.1, is
// 0.297 high from its middle.
std::vector<Vector2> Disc(float radius, float higher = 1) {
    std::vector<Vector2> outline;
    for (int i = 0; i < 24; ++i) {
        const float round = 2 * Scalar::pi * float(i) / 24;
        outline.push_back({std::sin(round) * radius, std::cos(round) * radius * higher});
    }
    return outline;
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// Golf bags

/// 2 high; its mouth is 0.6 wide from the middle.
void Bag(Model& model, const std::string& cloth, const std::string& trim) {
    // The palette must know each cloth and trim in three shades: the plain name, and the name with
    // -dark and with -light.
    const Color dark = model[cloth + "-dark"], usual = model[cloth], light = model[cloth + "-light"];
    const Color band = model[trim], bandDark = model[trim + "-dark"], ink = model["ink"], soft = model["ink-soft"];
    model.Stand({});
    model.Lathe({{0, 0, ink}, {0, 0.6f, ink}, {0.05f, 0.66f, soft}, {0.17f, 0.66f, soft}, {0.21f, 0.62f, ink}});
    model.Lathe({{0.2f, 0.6f, dark},
                 {0.5f, 0.61f, Color::Lerp(dark, usual, 0.6f)},
                 {0.9f, 0.575f, usual},
                 {1.25f, 0.585f, usual},
                 {1.6f, 0.64f, Color::Lerp(usual, light, 0.4f)}});
    // A band round the cloth: it starts about level with it at 0.585 and stands out to 0.625.
    model.Lathe({{1.18f, 0.585f, bandDark}, {1.2f, 0.615f, bandDark}, {1.3f, 0.625f, band}, {1.32f, 0.595f, band}});
    // The mouth, and the dark inside
    model.Lathe({{1.58f, 0.62f, bandDark},
                 {1.6f, 0.7f, bandDark},
                 {1.68f, 0.735f, band},
                 {1.78f, 0.735f, band},
                 {1.85f, 0.7f, model[trim + "-light"]},
                 {1.86f, 0.63f, band},
                 {1.78f, 0.58f, ink},
                 {1.5f, 0.55f, ink},
                 {1.5f, 0, ink}});

    // The pocket with its star
    model.Stand({0, 0.72f, -0.6f});
    // Reaches from z = -0.73 to -0.47, so its back is sunk into the round cloth and no gap shows.
    model.Block({0.74f, 0.74f, 0.26f}, 0.07f, model["paper-dark"], model["paper"]);
    model.Stand({0, 1.0f, -0.62f});
    model.Block({0.8f, 0.2f, 0.3f}, 0.06f, bandDark, band);
    model.Stand({0, 0.65f, -0.73f});
    // Starts on the front of the pocket, -0.6 - 0.13 = -0.73, and stands out by 0.04.
    model.Plate(Star(0.22f), 0.04f, dark, usual);

    // A strap at the side
    std::vector<Vector3> strap;
    // Half an ellipse in the plane z = 0, from (0.56, 0.56) out to (0.98, 1.02) and back to (0.56,
    // 1.48). Both ends lie within the cloth, which hides the open tube.
    for (int i = 0; i <= 14; ++i) {
        const float round = Scalar::pi * float(i) / 14;
        strap.push_back({0.56f + std::sin(round) * 0.42f, 1.02f - std::cos(round) * 0.46f, 0});
    }
    model.Stand({});
    model.Tube(strap, 0.075f, bandDark, band);
}

/// They stand in the bag: the origin is at its bottom between them.
void Clubs(Model& model) {
    // Draws a shaft from its foot at x and z. It leans sideways by lean and to the front or back
    // by 0.4 of it: 13 degrees come with 5.2.
    const auto stand = [&](float x, float z, float lean, float height) {
        const Quaternion turn = Quaternion::Euler(0, 0, -lean) * Quaternion::Euler(lean * 0.4f, 0, 0);
        model.Stand({x, 0, z}, turn);
        model.Tube({Vector3{}, Vector3::up * height}, 0.038f, model["grey-dark"], model["grey-light"]);
        model.Stand(Vector3{x, 0, z} + turn * (Vector3::up * height), turn);
    };
    // Places the head of a club at the tip of its shaft, moved by an offset that leans along with
    // it. The first four numbers must be the same as for the shaft, or the head floats beside it.
    const auto shift = [&](float x, float z, float lean, float height, const Vector3& by) {
        const Quaternion turn = Quaternion::Euler(0, 0, -lean) * Quaternion::Euler(lean * 0.4f, 0, 0);
        model.Stand(Vector3{x, 0, z} + turn * (Vector3::up * height + by), turn);
    };
    // Two woods, an iron and a putter
    stand(-0.26f, 0.1f, -12, 1.12f);
    shift(-0.26f, 0.1f, -12, 1.12f, {-0.14f, 0.06f, 0});
    model.Ball({0.3f, 0.19f, 0.22f}, model["red-dark"], model["red"]);
    stand(0.0f, 0.24f, -2, 1.32f);
    shift(0.0f, 0.24f, -2, 1.32f, {0.12f, 0.05f, 0});
    model.Ball({0.28f, 0.17f, 0.2f}, model["yellow-dark"], model["yellow-light"]);
    stand(0.28f, 0.02f, 13, 1.08f);
    shift(0.28f, 0.02f, 13, 1.08f, {0.13f, 0.08f, 0});
    model.Block({0.36f, 0.26f, 0.09f}, 0.03f, model["grey-dark"], model["white"]);
    stand(0.02f, -0.2f, 4, 0.86f);
    shift(0.02f, -0.2f, 4, 0.86f, {-0.12f, 0.05f, 0});
    model.Block({0.4f, 0.15f, 0.15f}, 0.04f, model["grey-deep"], model["grey-light"]);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// Chests: 2 wide and 1.3 deep. The lid's origin is its hinge, at the back.

constexpr float width = 2, depth = 1.3f;

void ChestBase(Model& model, const std::string& wood) {
    const Color dark = model[wood + "-dark"], usual = model[wood], gold = model["yellow"], goldDark = model["yellow-dark"];
    model.Stand({0, 0.09f, 0});
    model.Block({width + 0.06f, 0.18f, depth + 0.06f}, 0.05f, goldDark, gold);
    // Planks of 0.24 stand 0.25 apart, which leaves seams of 0.01. The lowest reaches down to
    // 0.17, behind the gold foot that ends at 0.18. Each plank is lighter than the one below: 0.5,
    // 0.75 and then the full colour.
    for (int plank = 0; plank < 3; ++plank) {
        model.Stand({0, 0.29f + 0.25f * float(plank), 0});
        model.Block({width, 0.24f, depth}, 0.03f, dark, Color::Lerp(dark, usual, 0.5f + 0.25f * float(plank)));
    }
    model.Stand({0, 0.95f, 0});
    model.Block({width + 0.08f, 0.12f, depth + 0.08f}, 0.04f, goldDark, gold);
    for (float x : {-0.74f, 0.74f}) {
        model.Stand({x, 0.5f, 0});
        // Deeper than the planks by 0.1, so the bands stand out by 0.05 in front and behind.
        model.Block({0.26f, 0.98f, depth + 0.1f}, 0.04f, goldDark, gold);
        for (float y : {0.26f, 0.74f}) {
            // The middle of each rivet lies on the front of the band, so half of it shows.
            model.Stand({x, y, -depth / 2 - 0.05f});
            model.Ball({0.06f, 0.06f, 0.05f}, goldDark, model["yellow-light"]);
        }
    }
    // Dark inside, while the lid is open
    model.Stand({0, 1.012f, 0});
    // The chest is solid, and this thin plate only looks like an opening. Its top is at 1.017,
    // just above the gold rim at 1.01; any lower and the rim would hide it.
    model.Block({width - 0.2f, 0.01f, depth - 0.2f}, 0.002f, model["ink"], model["ink"]);
}

void ChestLid(Model& model, const std::string& wood) {
    constexpr float height = 0.62f;
    // Half an ellipse from the front edge over the top to the hinge, closed around the middle of
    // the lid's depth. Wider pushes it out everywhere: with 0.05 the top rises from 0.62 to 0.67
    // and the front moves from -1.3 to -1.35.
    const auto hoop = [&](float left, float right, float wider, const Color& low, const Color& high) {
        constexpr int ribs = 14;
        std::vector<Vector3> line;
        for (int rib = 0; rib <= ribs; ++rib) {
            const float round = Scalar::pi * float(rib) / ribs;
            line.push_back({0, std::sin(round) * (height + wider), -depth / 2 - std::cos(round) * (depth / 2 + wider)});
        }
        model.Arch(line, left, right, {0, 0, -depth / 2}, low, high);
    };
    const Color gold = model["yellow-light"], goldDark = model["yellow-dark"];
    hoop(-width / 2, width / 2, 0, model[wood + "-dark"], model[wood + "-light"]);
    // The same places and the same width of 0.26 as the bands of the base, so that they meet when
    // the lid is shut.
    for (float x : {-0.74f, 0.74f}) hoop(x - 0.13f, x + 0.13f, 0.05f, goldDark, gold);
    // Needed after the hoops, since Arch has set the place back to the origin.
    model.Stand({0, 0.05f, -depth / 2});
    model.Block({width + 0.08f, 0.1f, depth + 0.08f}, 0.035f, goldDark, model["yellow"]);
    // The lock
    model.Stand({0, 0.02f, -depth - 0.03f});
    model.Plate(Disc(0.27f, 1.1f), 0.1f, goldDark, model["yellow"]);
    model.Stand({0, 0.05f, -depth - 0.12f});
    // The keyhole is a disc and a wedge below it. Both end at -depth - 0.14, which is 0.01 in
    // front of the lock's face.
    model.Plate(Disc(0.075f), 0.02f, model["ink"], model["ink"]);
    model.Stand({0, -0.07f, -depth - 0.12f});
    model.Plate({{-0.035f, 0.1f}, {0.035f, 0.1f}, {0.06f, -0.08f}, {-0.06f, -0.08f}}, 0.02f, model["ink"], model["ink"]);
}

// ---------------------------------------------------------------------------------------------------------------------------------------
// The piggy bank: 2 long, and as high. The pieces that it breaks into are quarters of its belly.

constexpr Vector3 belly{0.86f, 0.8f, 0.98f}, middleOfBelly{0, 1.02f, 0};

void Piggy(Model& model) {
    const Color pink = model["piggy"], light = model["piggy-light"], dark = model["piggy-dark"], ink = model["ink"];
    for (float side : {-1.0f, 1.0f}) {
        for (float z : {-0.46f, 0.5f}) {
            model.Stand({0.44f * side, 0, z});
            // The legs reach up to 0.82, well into the belly, which begins at 0.22, so their open
            // tops are hidden.
            model.Lathe({{0, 0, dark}, {0, 0.2f, dark}, {0.1f, 0.23f, dark}, {0.12f, 0.23f, pink}, {0.82f, 0.27f, pink}}, 18);
        }
        // Eyes with a glint, and rosy cheeks
        model.Stand({0.37f * side, 1.27f, -0.79f}, Quaternion::Euler(0, -24 * side, 0));
        model.Ball({0.115f, 0.155f, 0.05f}, ink, ink);
        model.Stand({0.33f * side, 1.33f, -0.84f});
        model.Ball({0.045f, 0.055f, 0.03f}, model["white"], model["white"]);
        model.Stand({0.57f * side, 0.98f, -0.7f}, Quaternion::Euler(0, -38 * side, 0));
        model.Ball({0.13f, 0.1f, 0.03f}, model["piggy-cheek"], model["piggy-cheek"]);
    }
    model.Stand(middleOfBelly);
    model.Ball(belly, dark, light);

    // Turns up into -z, the way the piggy looks, so that the snout can be turned on the lathe like
    // anything upright.
    const Quaternion forwards = Quaternion::Euler(-90, 0, 0);
    model.Stand({0, 1.0f, -0.84f}, forwards);
    // The two rings at 0.25 and 0.27 change the colour at once at the rim, from light to dark;
    // from there it fades back to light in the middle.
    model.Lathe({{0, 0.31f, pink}, {0.2f, 0.3f, pink}, {0.25f, 0.27f, light}, {0.25f, 0.27f, dark}, {0.25f, 0, light}}, 24);
    for (float side : {-1.0f, 1.0f}) {
        model.Stand({0.11f * side, 1.01f, -1.08f});
        model.Ball({0.05f, 0.085f, 0.03f}, model["piggy-deep"], model["piggy-deep"]);
    }

    std::vector<Vector3> tail;
    // A spiral of 1.6 turns that moves 0.4 backwards. It starts at a height of 1.25 and z = 0.94,
    // about on the skin of the belly.
    for (int i = 0; i <= 20; ++i) {
        const float round = 3.2f * Scalar::pi * float(i) / 20;
        tail.push_back({std::sin(round) * 0.13f, 1.12f + std::cos(round) * 0.13f, 0.94f + 0.02f * float(i)});
    }
    model.Stand({});
    model.Tube(tail, 0.05f, dark, pink);

    model.Stand({0, 1.81f, 0.04f});
    model.Block({0.2f, 0.05f, 0.76f}, 0.02f, model["yellow-dark"], model["yellow"]);
    model.Stand({0, 1.835f, 0.04f});
    // The dark slot ends at 1.845, 0.01 above the gold plate around it, so it isn't covered.
    model.Block({0.1f, 0.02f, 0.62f}, 0.002f, ink, ink);
}

/// Its origin is where it grows.
void PiggyEar(Model& model) {
    // The ball reaches from -0.08 to 0.48, so a little of it sinks into the head below the origin.
    model.Stand({0, 0.2f, 0});
    model.Ball({0.2f, 0.28f, 0.08f}, model["piggy-dark"], model["piggy"]);
    model.Stand({0, 0.2f, -0.05f});
    // Reaches to z = -0.10, while the outer ball ends at -0.08, so the inner colour shows in front
    // only.
    model.Ball({0.12f, 0.18f, 0.05f}, model["piggy-deep"], model["piggy-cheek"]);
}

void PiggyCoin(Model& model) {
    // Two halves, back to back, that face along x in opposite directions. Plates have no back, but
    // here the open backs meet at x = 0 and can't be seen.
    for (float side : {-1.0f, 1.0f}) {
        model.Stand({}, Quaternion::Euler(0, 90 * side, 0));
        model.Plate(Disc(0.36f), 0.05f, model["yellow-dark"], model["yellow"]);
        model.Plate(Disc(0.27f), 0.06f, model["yellow-dark"], model["yellow-light"]);
        // The plates start in the same plane and grow thicker as they grow smaller, 0.05, 0.06 and
        // 0.08, so each one stands out from the one before.
        model.Plate(Star(0.2f), 0.08f, model["yellow-deep"], model["yellow"]);
    }
}

}  // namespace

void AddBoxes(std::vector<LooseThing>& things, const Palette& colors) {
    const auto add = [&](const std::string& name, const std::function<void(Model&)>& build) {
        // The reference holds only until the next thing is appended, as the vector may move its
        // contents. That is why the thing is finished before add returns.
        LooseThing& thing = things.emplace_back(name);
        thing.look.Part(name, "prop");
        Model model(thing.look, colors);
        build(model);
    };
    struct Kind {
        std::string name, color, trim;
    };
    // The names end up in the things' names, the colours are the first half of palette names. The
    // lambdas may hold references to them because add calls them at once.
    for (const auto& [name, color, trim] :
         {Kind{"common", "blue", "yellow"}, Kind{"premium", "yellow", "red"}, Kind{"vip", "purple", "yellow"}}) {
        add("chest_" + name, [&](Model& model) { ChestBase(model, color); });
        add("chest_lid_" + name, [&](Model& model) { ChestLid(model, color); });
        add("bag_" + name, [&](Model& model) { Bag(model, color, trim); });
    }
    add("bag_clubs", Clubs);
    add("piggy", Piggy);
    add("piggy_ear", PiggyEar);
    add("piggy_coin", PiggyCoin);
    // Both kinds share the belly's radii, and their colours meet in plain piggy at the widest
    // line. Nothing calls Stand, so their origin is the middle of the belly and not the ground.
    // Four of each, mirrored in x and z, make up the whole ball.
    add("piggy_shard_low", [&](Model& model) { model.Shard(belly, -0.5f, model["piggy-dark"], model["piggy"], model["piggy-deep"]); });
    add("piggy_shard_high", [&](Model& model) { model.Shard(belly, 0, model["piggy"], model["piggy-light"], model["piggy-deep"]); });
}
