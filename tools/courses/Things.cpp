#include "Things.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <set>
#include <stdexcept>

#include "Boxes.h"
#include "Ground.h"
#include "Obstacles.h"
#include "Scenery.h"

namespace {

/// The same numbers at every build.
class Dice {
public:
    explicit Dice(const std::string& name) {
        for (char letter : name) state = state * 31 + uint8_t(letter);
    }
    float Between(float low, float high) {
        state = state * 6364136223846793005u + 1442695040888963407u;
        return low + (high - low) * float(state >> 40) / float(1 << 24);
    }

private:
    uint64_t state = 7;
};

Color Darker(const Color& color, float share) {
    return Color::Lerp(color, Color{0.05f, 0.12f, 0.2f, 1}, share);
}

void Trunk(MeshBuilder& mesh, const Palette& colors, float radius, float height) {
    const Color bark = Color::Lerp(colors["trunk"], colors["cream"], 0.16f);  // in the shade of the leaves it gets dark enough
    mesh.Cone({0, -0.3f, 0}, radius * 1.35f, radius, height + 0.3f, 6, bark, bark);
}

void Crown(MeshBuilder& mesh, const Color& dark, const Color& middle, const Color& light) {
    mesh.Leaves({-0.45f, 1.7f, 0.15f}, {0.8f, 0.68f, 0.8f}, dark, middle);
    mesh.Leaves({0.5f, 1.75f, -0.2f}, {0.78f, 0.66f, 0.78f}, dark, middle);
    mesh.Leaves({0, 2.35f, 0}, {0.92f, 0.85f, 0.92f}, middle, light);
}

void RoundTree(MeshBuilder& mesh, const Palette& colors) {
    Trunk(mesh, colors, 0.16f, 1.3f);
    Crown(mesh, Darker(colors["leaf"], 0.15f), colors["leaf"], colors["leaf-light"]);
}

void BlossomTree(MeshBuilder& mesh, const Palette& colors) {
    Trunk(mesh, colors, 0.14f, 1.3f);
    Crown(mesh, colors["blossom-dark"], colors["blossom"], colors["blossom-light"]);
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

void Fir(MeshBuilder& mesh, const Palette& colors) {
    constexpr int floors = 5;
    Trunk(mesh, colors, 0.14f, 0.7f);
    for (int floor = 0; floor < floors; ++floor) {
        const float share = float(floor) / floors;
        Branches(mesh, 1.6f + 0.54f * float(floor), 1.15f - 0.1f * float(floor), 1.12f * (1 - share * 0.8f), Darker(colors["leaf"], 0.25f),
                 Color::Lerp(colors["leaf"], colors["leaf-light"], 0.8f + 0.2f * share));
    }
}

/// A leaf that rises from the crown and bends down under its weight.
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
                  Darker(colors["trunk"], 0.2f), Color::Lerp(colors["trunk"], colors["desert-sand"], 0.15f));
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

/// Large leaves from the ground.
void Fern(MeshBuilder& mesh, const Palette& colors) {
    constexpr int fronds = 7;
    for (int frond = 0; frond < fronds; ++frond)
        Frond(mesh, colors, {0, 0.05f, 0}, 2 * Scalar::pi * float(frond) / fronds, frond % 2 ? 0.8f : 1.1f, frond % 2 ? 1.35f : 1.1f);
}

/// High, with its leaves in two flat storeys: one looks through below.
void JungleTree(MeshBuilder& mesh, const Palette& colors) {
    Trunk(mesh, colors, 0.22f, 3.2f);
    const Color dark = Darker(colors["leaf"], 0.2f);
    mesh.Leaves({0.5f, 2.5f, 0.2f}, {0.95f, 0.36f, 0.9f}, dark, colors["leaf"]);
    mesh.Leaves({-0.3f, 3.4f, 0}, {1.5f, 0.55f, 1.4f}, dark, colors["leaf-light"]);
}

/// What grows or lies around: plants bend in the wind.
struct Growing {
    Model model;
    const char* material = "plant";
};
const Growing rock{Rock, "prop"}, bush{Bush}, cactus{Cactus, "prop"}, pebbles{Pebbles, "prop"}, tuft{Tuft}, fern{Fern}, fir{Fir}, roundTree{RoundTree};
const std::map<std::string, std::vector<Growing>> plants = {
    {"forest", {roundTree, {BlossomTree}, roundTree, fir, roundTree, fir, bush}},
    {"desert", {cactus, {Palm}, cactus, rock}},
    {"snow", {fir, fir, fir, rock}},
    {"cliffs", {bush, rock, bush, rock}},
    {"jungle", {{JungleTree}, {Palm}, {JungleTree}, fern, bush}},
    {"sakura", {{BlossomTree}, {BlossomTree}, bush, {BlossomTree}, fir}},
};

Growing Blossom(const char* petals) {
    return {[petals](MeshBuilder& mesh, const Palette& colors) { Flower(mesh, colors, petals); }};
}
const std::map<std::string, std::vector<Growing>> smallThings = {
    {"forest", {tuft, tuft, Blossom("white"), tuft, Blossom("yellow"), tuft, Blossom("red-light"), tuft, Blossom("purple-light")}},
    {"desert", {tuft, pebbles, tuft}},
    {"snow", {pebbles, tuft}},
    {"jungle", {fern, tuft, Blossom("red-light"), tuft}},
    {"sakura", {tuft, Blossom("white"), pebbles, tuft}},
    {"cliffs", {tuft, Blossom("white"), tuft, Blossom("purple-light"), pebbles}},
};

void Grow(const Growing& kind, MeshBuilder& mesh, const Palette& colors) {
    mesh.Part(kind.material == std::string("plant") ? "plants" : "stones", kind.material);
    kind.model(mesh, colors);
}

/// Nothing grows through a house.
bool IsTaken(Vector2 place, const Course& course) {
    constexpr float room = 3.2f;
    return std::ranges::any_of(course.things, [&](const Course::Thing& thing) {
        return Scenery().contains(thing.kind) && Vector2::Distance(thing.place, place) < room;
    });
}

/// In groups beside the border, where balls pass and cameras look.
void GrowSmallThings(MeshBuilder& mesh, const Course& course, const Terrain& terrain, const Palette& colors) {
    Dice dice(course.name + " small");
    constexpr int groups = 70, most = 6;
    constexpr float nearest = 0.55f, farthest = 4.5f, across = 1.1f;
    const auto& models = smallThings.at(course.land);
    const Vector2 low = terrain.LowCorner() - Vector2{farthest, farthest}, high = terrain.HighCorner() + Vector2{farthest, farthest};
    for (int tries = groups * 40, left = groups; tries > 0 && left > 0; --tries) {
        const Vector2 middle{dice.Between(low.x, high.x), dice.Between(low.y, high.y)};
        if (terrain.ToPlay(middle) < nearest || terrain.ToPlay(middle) > farthest) continue;
        const Growing& kind = models[size_t(dice.Between(0, float(models.size()) - 0.01f))];
        for (int count = int(dice.Between(2, most)); count > 0; --count) {
            const Vector2 place = middle + Vector2{dice.Between(-across, across), dice.Between(-across, across)};
            const float turn = dice.Between(0, 360), scale = dice.Between(0.8f, 1.5f);
            const bool isSteep = terrain.Normal(place).y < 0.85f;
            if (terrain.ToPlay(place) < nearest || terrain.ToWater(place) < 0.3f || isSteep) continue;
            mesh.Place(terrain.On(place), turn, scale);
            Grow(kind, mesh, colors);
        }
        --left;
    }
    mesh.Place({});
}

/// Whether it would hide the cup from the tee, or stand where the camera does behind the tee.
bool InTheWay(Vector2 place, const Course& course, const Terrain& terrain) {
    const Vector2 tee = terrain.Route().front().place, way = course.cup - tee;
    const float share = Vector2::Dot(place - tee, way) / way.SquaredLength();
    return Vector2::Distance(place, tee + way * Scalar::Clamp01(share)) < (share < 0 ? 6.5f : 3.4f);
}

// What closes the view, seen from afar only: few triangles.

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

/// A pillar of layered rock that the sea has left, with turf on it.
void Stack(MeshBuilder& mesh, const Palette& colors) {
    constexpr int sides = 9;
    constexpr float radii[] = {3.6f, 2.5f, 2.2f, 2.4f, 1.9f, 2.1f, 1.8f, 0.02f}, heights[] = {-3, 0.6f, 2, 3.4f, 4.6f, 6, 7.2f, 7.5f};
    const auto at = [&](int ring, int side) {
        const float round = 2 * Scalar::pi * float(side) / sides, rough = 1 + 0.18f * std::sin(4.3f * float(side % sides) + float(ring));
        return mesh.Placed({std::cos(round) * radii[ring] * rough * 1.2f, heights[ring], std::sin(round) * radii[ring] * rough});
    };
    const Color layers[] = {colors["rock-dark"], colors["rock"], colors["rock-light"], colors["rock"], colors["rock-dark"], colors["rock-light"], colors["rough"]};
    for (int ring = 0; ring < int(std::size(layers)); ++ring)
        for (int side = 0; side < sides; ++side)
            mesh.Quad(at(ring, side), at(ring + 1, side), at(ring + 1, side + 1), at(ring, side + 1), layers[ring]);
}

/// Woods and mountains on the hills all around, so that nobody sees where the land ends.
void BuildBackdrop(MeshBuilder& mesh, const Course& course, const Terrain& terrain, const Palette& colors) {
    if (course.round == "sea" && course.land != "cliffs") return;
    struct Kind {
        Model model;
        int count;
        float nearest, farthest, smallest, largest;
    };
    static const std::map<std::string, std::vector<Kind>> kinds = {
        {"forest", {{FarTree, 45, 26, 50, 1, 1.8f}, {FarFir, 70, 25, 56, 0.8f, 1.5f}, {Peak, 16, 64, 80, 1.1f, 2.2f}}},
        {"desert", {{Mesa, 13, 46, 76, 0.8f, 1.9f}}},
        {"snow", {{FarFir, 130, 24, 56, 0.8f, 1.5f}, {Peak, 18, 62, 80, 1.2f, 2.5f}}},
        {"jungle", {{FarTree, 90, 24, 50, 1.2f, 2.2f}, {Peak, 12, 62, 80, 0.8f, 1.6f}}},
        {"sakura", {{FarTree, 70, 25, 52, 1, 1.6f}, {Peak, 7, 66, 80, 1.6f, 2.6f}}},
        {"cliffs", {{Stack, 14, 14, 60, 0.7f, 1.8f}}},
    };
    Dice dice(course.name + " far");
    for (const auto& [model, count, nearest, farthest, smallest, largest] : kinds.at(course.land)) {
        const Vector2 margin{farthest, farthest}, low = terrain.LowCorner() - margin, high = terrain.HighCorner() + margin;
        for (int tries = count * 30, left = count; tries > 0 && left > 0; --tries) {
            const Vector2 place{dice.Between(low.x, high.x), dice.Between(low.y, high.y)};
            const float outside = terrain.ToPlay(place), turn = dice.Between(0, 360), scale = dice.Between(smallest, largest);
            if (outside < nearest || outside > farthest || IsTaken(place, course)) continue;
            mesh.Part("far", "prop");
            mesh.Place(terrain.On(place), turn, scale, true);
            model(mesh, colors);
            --left;
        }
    }
    mesh.Place({});
}

/// Whether it would stand right behind the flag, which must be seen from afar.
bool BehindFlag(Vector2 place, const Course& course, const Terrain& terrain) {
    constexpr float farthest = 18, room = 2.2f;
    const auto& way = terrain.Route();
    const Vector2 ahead = (course.cup - way[way.size() - std::min<size_t>(way.size(), 8)].place).Normalized(), off = place - course.cup;
    const float along = Vector2::Dot(off, ahead);
    return along > 0 && along < farthest && std::abs(off.x * ahead.y - off.y * ahead.x) < room;
}

}  // namespace

void GrowPlants(MeshBuilder& mesh, const Course& course, const Terrain& terrain, const Palette& colors) {
    constexpr float cameraReach = 4.6f;  // so far outside it may go behind a ball: nothing high stands there
    Dice dice(course.name);
    const float margin = course.round == "sea" ? 1 : 22;
    const Vector2 low = terrain.LowCorner() - Vector2{margin, margin}, high = terrain.HighCorner() + Vector2{margin, margin};
    const auto& models = plants.at(course.land);
    int wanted = course.plants + course.rocks;
    for (int tries = wanted * 30; tries > 0 && wanted > 0; --tries) {
        const Vector2 place{dice.Between(low.x, high.x), dice.Between(low.y, high.y)};
        const float outside = terrain.ToPlay(place);
        const float nearest = course.round == "walls" ? 3.5f : course.round == "sea" ? 0.8f : 2.2f;
        if (outside < nearest || (course.round == "sea" && outside > 1.2f)) continue;
        bool wet = false;
        for (const Course::Patch& patch : course.patches) wet |= terrain.ToPatch(patch, place) < 1;
        if (wet || IsTaken(place, course) || (course.round == "sea" && InTheWay(place, course, terrain))) continue;
        constexpr float wellSeen = 11;
        const float turn = dice.Between(0, 360), scale = dice.Between(0.75f, 1.25f) * (outside > 9 ? 1.5f : 1);
        mesh.Place(terrain.On(place), turn, scale, outside > wellSeen);
        const Growing& kind = models[size_t(dice.Between(0, float(models.size()) - 0.01f))];
        const bool isLow = course.round != "sea" && (outside < cameraReach || BehindFlag(place, course, terrain));
        Grow(wanted <= course.rocks ? rock : !isLow ? kind : course.land == "snow" ? rock : bush, mesh, colors);
        --wanted;
    }
    mesh.Place({});
    GrowSmallThings(mesh, course, terrain, colors);
    BuildBackdrop(mesh, course, terrain, colors);
}

namespace {

/// One kind of thing that stands still: how it looks and, in simpler triangles, how it feels.
struct Standing {
    Model look;
    std::function<void(MeshBuilder&)> feel;
    const char* tag;
    bool hides = false;  // is high enough to stand between camera and ball
};

void Mill(MeshBuilder& mesh, const Palette& colors) {
    const Color wall = Color::Lerp(colors["cream"], colors["yellow-light"], 0.3f), shade = Color::Lerp(wall, colors["yellow-deep"], 0.15f);
    const Color beam = colors["forest-kerb"], lightBeam = colors["forest-kerb-top"];
    for (float x : {-1.15f, 1.15f}) {  // the ball rolls through
        mesh.Box({x, 0.9f, 0}, {0.7f, 1.8f, 1.5f}, shade, wall);
        mesh.Box({x, 0.1f, 0}, {0.8f, 0.4f, 1.6f}, colors["forest-rock-dark"], colors["forest-rock-light"]);
        mesh.Box({x * 0.62f, 1.06f, 0}, {0.44f, 0.12f, 1.58f}, beam, lightBeam, x > 0 ? -45.0f : 45.0f);
    }
    mesh.Box({0, 1.55f, 0}, {1.7f, 0.7f, 1.5f}, shade, wall);
    mesh.Box({0, 1.27f, 0}, {1.72f, 0.16f, 1.62f}, beam, lightBeam);
    mesh.Cone({0, 1.76f, 0}, 1.42f, 1.42f, 0.16f, 16, beam, lightBeam);
    mesh.Cone({0, 1.9f, 0}, 1.28f, 0.95f, 1.8f, 16, wall, shade);
    for (float x : {-0.68f, 0.68f}) {
        mesh.Box({x, 2.4f, -0.9f}, {0.42f, 0.54f, 0.16f}, beam, lightBeam);
        mesh.Box({x, 2.4f, -0.95f}, {0.3f, 0.42f, 0.12f}, colors["yellow-light"], colors["yellow-light"]);
    }
    mesh.Cone({0, 3.62f, 0}, 1.3f, 1.2f, 0.12f, 16, colors["red-deep"], colors["red-dark"]);
    mesh.Cone({0, 3.72f, 0}, 1.22f, 0.04f, 1.15f, 16, colors["red-dark"], colors["red"]);
    mesh.Ball({0, 4.9f, 0}, {0.11f, 0.11f, 0.11f}, colors["yellow-dark"], colors["yellow"]);
}
void FeelMill(MeshBuilder& mesh) {
    for (float x : {-1.15f, 1.15f}) mesh.Box({x, 0.9f, 0}, {0.7f, 1.8f, 1.5f}, Color::white, Color::white);
    mesh.Box({0, 2.6f, 0}, {2.4f, 2.6f, 1.5f}, Color::white, Color::white);
}
void Pole(MeshBuilder& mesh, const Palette& colors) {
    for (int band = 0; band < 5; ++band)
        mesh.Cone({0, -0.1f + 0.3f * float(band), 0}, 0.13f, 0.13f, 0.3f, 10, colors[band % 2 ? "white" : "red"],
                  colors[band % 2 ? "white" : "red"]);
    mesh.Ball({0, 1.42f, 0}, {0.18f, 0.18f, 0.18f}, colors["yellow-dark"], colors["yellow"]);
}
void FeelPole(MeshBuilder& mesh) {
    mesh.Cone({0, -0.1f, 0}, 0.13f, 0.13f, 1.6f, 10, Color::white, Color::white);
}
void Beam(MeshBuilder& mesh, const Palette& colors) {
    mesh.Box({0, 0.15f, 0}, {3, 0.5f, 0.3f}, colors["kerb"], colors["kerb-top"]);
}
void FeelBeam(MeshBuilder& mesh) {
    mesh.Box({0, 0.15f, 0}, {3, 0.5f, 0.3f}, Color::white, Color::white);
}
void FeelRock(MeshBuilder& mesh) {
    mesh.Ball({0, 0.2f, 0}, {0.9f, 0.7f, 0.75f}, Color::white, Color::white);
}
void FeelTree(MeshBuilder& mesh) {
    mesh.Cone({0, -0.2f, 0}, 0.2f, 0.16f, 1.6f, 8, Color::white, Color::white);
}

/// A bridge of planks, 7 long, with low rails: for ways over water.
void Bridge(MeshBuilder& mesh, const Palette& colors) {
    for (int plank = 0; plank < 14; ++plank)
        mesh.Box({0, -0.06f, -3.25f + 0.5f * float(plank)}, {3.4f, 0.14f, 0.46f}, colors["kerb"],
                 Color::Lerp(colors["kerb-top"], colors["kerb"], plank % 3 * 0.2f));
    for (float x : {-1.62f, 1.62f}) {
        mesh.Box({x, 0.42f, 0}, {0.14f, 0.12f, 7}, colors["kerb"], colors["kerb-top"]);
        for (int post = 0; post < 5; ++post)
            mesh.Box({x, 0.1f, -3.3f + 1.65f * float(post)}, {0.2f, 1, 0.2f}, colors["kerb"], colors["kerb-top"]);
    }
}
/// The deck is a sheet that lies level with the banks: a ball feels neither a step nor an end.
void FeelBridge(MeshBuilder& mesh) {
    constexpr float halfWidth = 1.7f, halfLength = 3.7f;
    const auto at = [&](float x, float z) { return mesh.Placed({x, 0, z}); };
    mesh.Quad(at(-halfWidth, -halfLength), at(-halfWidth, halfLength), at(halfWidth, halfLength), at(halfWidth, -halfLength), Color::white);
    for (float x : {-1.62f, 1.62f}) mesh.Box({x, 0.24f, 0}, {0.2f, 0.48f, 7}, Color::white, Color::white);
}

/// What a pendulum hangs from.
void Gallows(MeshBuilder& mesh, const Palette& colors) {
    for (float x : {-2.3f, 2.3f}) {
        mesh.Box({x, 1.6f, 0}, {0.24f, 3.6f, 0.24f}, colors["kerb"], colors["kerb-top"]);
        mesh.Box({x, 0.1f, 0}, {0.5f, 0.4f, 0.5f}, colors["kerb"], colors["kerb-top"]);
    }
    mesh.Box({0, 3.4f, 0}, {5, 0.26f, 0.3f}, colors["kerb"], colors["kerb-top"]);
}
void FeelGallows(MeshBuilder& mesh) {
    for (float x : {-2.3f, 2.3f}) mesh.Box({x, 0.4f, 0}, {0.5f, 1.6f, 0.5f}, Color::white, Color::white);
}

/// A wind machine on its foot; the propeller turns in front of it.
void Fan(MeshBuilder& mesh, const Palette& colors) {
    mesh.Cone({0, -0.3f, -0.25f}, 0.3f, 0.12f, 1.5f, 10, colors["grey"], colors["white"]);
    mesh.Ball({0, 1.3f, -0.3f}, {0.3f, 0.3f, 0.42f}, colors["red-dark"], colors["red"]);
}
void FeelFan(MeshBuilder& mesh) {
    mesh.Cone({0, -0.3f, -0.25f}, 0.34f, 0.3f, 2, 8, Color::white, Color::white);
}

/// Stones round a hot spring.
void Spring(MeshBuilder& mesh, const Palette& colors) {
    constexpr int stones = 9;
    for (int stone = 0; stone < stones; ++stone) {
        const float round = 2 * Scalar::pi * float(stone) / stones;
        mesh.Ball({std::cos(round) * 0.72f, -0.03f, std::sin(round) * 0.72f}, {0.22f, 0.09f, 0.22f}, Darker(colors["rock"], 0.3f),
                  colors["rock"]);
    }
    mesh.Cone({0, -0.1f, 0}, 0.62f, 0.6f, 0.115f, 16, colors["blue-dark"], colors["blue-light"]);
}

void MagnetPost(MeshBuilder& mesh, const Palette& colors) {
    mesh.Cone({0, -0.2f, 0}, 0.34f, 0.3f, 0.5f, 12, colors["grey"], colors["white"]);
    for (float side : {-1.0f, 1.0f}) {
        mesh.Box({0.3f * side, 1.28f, 0}, {0.2f, 0.3f, 0.22f}, colors["white"], colors["white"]);
        mesh.Box({0.3f * side, 0.92f, 0}, {0.2f, 0.5f, 0.22f}, colors["red-dark"], colors["red"]);
        mesh.Box({0.22f * side, 0.6f, 0}, {0.26f, 0.2f, 0.22f}, colors["red-dark"], colors["red"], 45 * side);
    }
    mesh.Box({0, 0.48f, 0}, {0.46f, 0.2f, 0.22f}, colors["red-dark"], colors["red"]);
}
void FeelMagnetPost(MeshBuilder& mesh) {
    mesh.Cone({0, -0.2f, 0}, 0.34f, 0.34f, 1.6f, 12, Color::white, Color::white);
}

/// A toadstool: whoever hits it is kicked off.
void Bumper(MeshBuilder& mesh, const Palette& colors) {
    mesh.Cone({0, -0.2f, 0}, 0.38f, 0.3f, 0.75f, 12, colors["cream-dark"], colors["cream"]);
    mesh.Ball({0, 0.55f, 0}, {0.72f, 0.46f, 0.72f}, colors["red-dark"], colors["red"]);
    constexpr int dots = 6;
    for (int dot = 0; dot < dots; ++dot) {
        const float round = 2 * Scalar::pi * float(dot) / dots;
        mesh.Ball({std::cos(round) * 0.5f, 0.84f, std::sin(round) * 0.5f}, {0.12f, 0.08f, 0.12f}, colors["white"], colors["white"]);
    }
    mesh.Ball({0, 0.98f, 0}, {0.15f, 0.07f, 0.15f}, colors["white"], colors["white"]);
}

void FeelNothing(MeshBuilder&) {}

std::map<std::string, Standing> AllThatStands() {
    std::map<std::string, Standing> all = {
        {"mill", {Mill, FeelMill, "Wood", true}},
        {"pole", {Pole, FeelPole, "Wood"}},
        {"beam", {Beam, FeelBeam, "Wood"}},
        {"bridge", {Bridge, FeelBridge, "Wood"}},
        {"rock", {Rock, FeelRock, "Untagged"}},
        {"tree", {RoundTree, FeelTree, "Wood", true}},
        {"fir", {Fir, FeelTree, "Wood", true}},
        {"palm", {Palm, FeelTree, "Wood", true}},
        {"cactus", {Cactus, FeelTree, "Wood"}},
        {"pendulum", {Gallows, FeelGallows, "Wood", true}},
        {"wind", {Fan, FeelFan, "Wood"}},
        {"geyser", {Spring, FeelNothing, ""}},
        {"magnet", {MagnetPost, FeelMagnetPost, "Wood"}},
        {"bumper", {Bumper, FeelNothing, ""}},
    };
    for (const auto& [name, look] : Scenery()) all[name] = {look, FeelNothing, ""};
    return all;
}
const std::map<std::string, Standing> standing = AllThatStands();
const std::set<std::string> onlyMoving = {"sails", "slider", "gate"};

}  // namespace

bool Stands(const Course::Thing& thing) {
    if (!standing.contains(thing.kind) && !onlyMoving.contains(thing.kind))
        throw std::runtime_error("there is no thing called " + thing.kind);
    return standing.contains(thing.kind);
}

bool Hides(const Course::Thing& thing) {
    return Stands(thing) && standing.at(thing.kind).hides;
}

std::string TagOf(const Course::Thing& thing) {
    return Stands(thing) ? standing.at(thing.kind).tag : "";
}

void PlaceThings(MeshBuilder& look, MeshBuilder& collider, const Course& course, const Terrain& terrain, const Palette& colors) {
    int covers = 0;
    for (const Course::Thing& thing : course.things) {
        if (!Stands(thing)) continue;
        const Standing& kind = standing.at(thing.kind);
        const bool isObstacle = FindObstacle(thing) != nullptr;  // its numbers tell how it moves
        const float scale = isObstacle || thing.numbers.empty() ? 1 : thing.numbers[0];
        const float lift = isObstacle || thing.numbers.size() < 2 ? 0 : thing.numbers[1];
        for (MeshBuilder* mesh : {&look, &collider}) mesh->Place(terrain.Deck(thing.place) + Vector3{0, lift, 0}, thing.turn, scale);
        look.Part(kind.hides ? CoverName(covers++) : "things", "prop");
        kind.look(look, colors);
        if (!*kind.tag) continue;
        collider.Part(std::string("things ") + kind.tag, kind.tag);
        kind.feel(collider);
    }
    look.Place({});
    collider.Place({});
}

namespace {

void Sails(MeshBuilder& mesh, const Palette& colors) {  // turn round z
    mesh.Box({0, 0, 0}, {0.5f, 0.5f, 0.34f}, colors["red-dark"], colors["red"]);
    mesh.Ball({0, 0, -0.2f}, {0.17f, 0.17f, 0.12f}, colors["yellow-dark"], colors["yellow"]);
    for (int sail = 0; sail < 4; ++sail) {
        const float angle = 90 * float(sail), radians = angle * Scalar::degreesToRadians;
        const Vector3 out{std::cos(radians), std::sin(radians), 0}, side{-out.y, out.x, 0};
        mesh.Box(out * 1.15f, {2.3f, 0.13f, 0.14f}, colors["kerb"], colors["kerb-top"], angle);
        mesh.Box(out * 1.45f + side * 0.76f, {1.7f, 0.07f, 0.08f}, colors["kerb"], colors["kerb-top"], angle);
        for (int lath = 0; lath < 5; ++lath)
            mesh.Box(out * (0.63f + 0.41f * float(lath)) + side * 0.38f, {0.06f, 0.8f, 0.07f}, colors["kerb"], colors["kerb-top"], angle);
        const Color cloth = colors[sail % 2 ? "red" : "white"], shade = colors[sail % 2 ? "red-dark" : "cream-dark"];
        mesh.Box(out * 1.45f + side * 0.41f + Vector3{0, 0, 0.05f}, {1.64f, 0.66f, 0.03f}, shade, cloth, angle);
    }
}
void FeelSails(MeshBuilder& mesh) {
    for (int sail = 0; sail < 4; ++sail) {
        const float angle = 90 * float(sail), radians = angle * Scalar::degreesToRadians;
        const Vector3 out{std::cos(radians), std::sin(radians), 0}, side{-out.y, out.x, 0};
        mesh.Box(out * 1.15f + side * 0.36f, {2.3f, 0.86f, 0.16f}, Color::white, Color::white, angle);
    }
}

void Slider(MeshBuilder& mesh, const Palette& colors) {  // goes to and fro along x
    for (int band = 0; band < 5; ++band) {
        const Color color = colors[band % 2 ? "white" : "red"];
        mesh.Box({-0.8f + 0.4f * float(band), 0.35f, 0}, {0.4f, 0.7f, 0.5f}, color, color);
    }
}

/// The slot that a slider goes in, 1 long: the scene draws it out.
void Rail(MeshBuilder& mesh, const Palette& colors) {
    mesh.Box({0, -0.02f, 0}, {1, 0.07f, 0.34f}, colors["kerb"], colors["kerb-top"]);
    mesh.Box({0, -0.01f, 0}, {0.99f, 0.07f, 0.16f}, Darker(colors["kerb"], 0.6f), Darker(colors["kerb"], 0.6f));
}

void Pendulum(MeshBuilder& mesh, const Palette& colors) {  // hangs from the origin and swings round z
    mesh.Box({0, -1.3f, 0}, {0.12f, 2.6f, 0.12f}, colors["grey"], colors["white"]);
    mesh.Ball({0, -2.75f, 0}, {0.5f, 0.5f, 0.5f}, colors["red-dark"], colors["red"]);
}

void Gate(MeshBuilder& mesh, const Palette& colors) {  // a cross that turns round y
    for (int arm = 0; arm < 2; ++arm)
        mesh.Box({0, 0.3f, 0}, arm ? Vector3{2.6f, 0.5f, 0.16f} : Vector3{0.16f, 0.5f, 2.6f}, colors["red"], colors["white"]);
    mesh.Cone({0, 0, 0}, 0.28f, 0.28f, 0.75f, 12, colors["yellow-dark"], colors["yellow"]);
}

void Propeller(MeshBuilder& mesh, const Palette& colors) {  // turns round z
    mesh.Ball({0, 0, 0.05f}, {0.13f, 0.13f, 0.16f}, colors["yellow-dark"], colors["yellow"]);
    for (int blade = 0; blade < 3; ++blade) {
        const float angle = 90 + 120 * float(blade), radians = angle * Scalar::degreesToRadians;
        mesh.Box(Vector3{std::cos(radians), std::sin(radians), 0} * 0.46f, {0.72f, 0.24f, 0.05f}, colors["white"], colors["white"], angle);
    }
}

void Flag(MeshBuilder& mesh, const Palette& colors) {  // stands on the floor of the cup
    mesh.Part("foot", "prop");                         // below the turf, where it mustn't throw a shadow
    mesh.Cone({0, -Ground::cupDepth, 0}, 0.022f, 0.022f, Ground::cupDepth, 8, colors["white"], colors["white"]);
    mesh.Part("flag", "cloth");
    mesh.Cone({0, 0, 0}, 0.022f, 0.018f, 2.1f, 8, colors["white"], colors["white"]);
    const auto cloth = [&](float along, float share, float side) {
        const float wave = 0.09f * std::sin(along * 6) * along, narrow = 0.3f * along;
        const float slope = 0.09f * (std::sin(along * 6) + 6 * along * std::cos(along * 6));
        const Vector3 normal = Vector3{-slope * side, 0.4f, side}.Normalized();  // a little upwards: thin cloth lets the light through
        return mesh.Vertex({along * 0.95f, 1.5f + narrow + (0.6f - 2 * narrow) * share, wave + 0.015f * side}, normal,
                           Color::Lerp(colors["red"], colors["red-dark"], 0.15f + 4 * wave));
    };
    constexpr int pieces = 10;
    for (int piece = 0; piece < pieces; ++piece) {
        const float near = float(piece) / pieces, far = float(piece + 1) / pieces;
        for (float side : {-1.0f, 1.0f}) {
            const uint32_t a = cloth(near, 0, side), b = cloth(near, 1, side), c = cloth(far, 1, side), d = cloth(far, 0, side);
            if (side < 0) {
                mesh.Triangle(a, b, c);
                mesh.Triangle(a, c, d);
            } else {
                mesh.Triangle(a, c, b);
                mesh.Triangle(a, d, c);
            }
        }
    }
    // A ball is painted on it.
    constexpr int corners = 20;
    constexpr float along = 0.27f, radius = 0.115f;
    for (float side : {-1.0f, 1.0f}) {
        const auto dot = [&](float out, float round) {
            const float x = along + radius * out * std::cos(round) * 1.2f, wave = 0.09f * std::sin(x * 6) * x;
            return mesh.Vertex({x * 0.95f, 1.8f + radius * out * std::sin(round), wave + 0.021f * side},
                               Vector3{0, 0.4f, side}.Normalized(), colors["white"]);
        };
        for (int corner = 0; corner < corners; ++corner) {
            const float from = 2 * Scalar::pi * float(corner) / corners, to = 2 * Scalar::pi * float(corner + 1) / corners;
            mesh.Triangle(dot(0, 0), dot(1, side < 0 ? to : from), dot(1, side < 0 ? from : to));
        }
    }
}

}  // namespace

std::vector<LooseThing> BuildLooseThings(const Palette& colors) {
    std::vector<LooseThing> things;
    const auto add = [&](const std::string& name, const Model& model, const std::function<void(MeshBuilder&)>& feel = {}) {
        LooseThing& thing = things.emplace_back(name);
        thing.look.Part(name, "prop");
        model(thing.look, colors);
        thing.collider.Part(name, "Wood");
        feel ? feel(thing.collider) : model(thing.collider, colors);
    };
    add("sails", Sails, FeelSails);
    add("slider", Slider);
    add("rail", Rail);
    add("pendulum", Pendulum);
    add("gate", Gate);
    add("propeller", Propeller);
    add("flag", Flag);
    AddBoxes(things, colors);
    return things;
}
