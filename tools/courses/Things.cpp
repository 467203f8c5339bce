#include "Things.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <set>
#include <stdexcept>

#include "Boxes.h"
#include "Ground.h"
#include "Land.h"
#include "Obstacles.h"
#include "Plants.h"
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

/// Nothing grows through a house.
bool IsTaken(Vector2 place, const Course& course) {
    constexpr float room = 3.2f;
    const auto isScenery = [](const std::string& kind) {
        return Scenery().contains(kind) || TheLand().things.contains(kind) || TheLand().buildings.contains(kind);
    };
    return std::ranges::any_of(
        course.things, [&](const Course::Thing& thing) { return isScenery(thing.kind) && Vector2::Distance(thing.place, place) < room; });
}

/// In groups beside the border, where balls pass and cameras look.
void GrowSmallThings(MeshBuilder& mesh, const Course& course, const Terrain& terrain, const Palette& colors) {
    Dice dice(course.name + " small");
    constexpr int groups = 70, most = 6;
    constexpr float nearest = 0.55f, farthest = 4.5f, across = 1.1f;
    const auto& models = TheLand().smallThings;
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

/// Whether it would stand before something that makers put there to be seen from the tee.
bool HidesAThing(Vector2 place, const Course& course, const Terrain& terrain) {
    constexpr float room = 5;
    const Vector2 tee = terrain.Route().front().place;
    return std::ranges::any_of(course.things, [&](const Course::Thing& thing) {
        const Vector2 way = thing.place - tee;
        const float share = Vector2::Dot(place - tee, way) / way.SquaredLength();
        return share > 0 && share < 1 && Vector2::Distance(place, tee + way * share) < room;
    });
}

/// Woods and mountains on the hills all around, so that nobody sees where the land ends.
void BuildBackdrop(MeshBuilder& mesh, const Course& course, const Terrain& terrain, const Palette& colors) {
    Dice dice(course.name + " far");
    for (const auto& [model, count, nearest, farthest, smallest, largest, standsInSea] : TheLand().backdrop) {
        if (course.round == "sea" && !standsInSea) continue;
        const Vector2 margin{farthest, farthest}, low = terrain.LowCorner() - margin, high = terrain.HighCorner() + margin;
        for (int tries = count * 30, left = count; tries > 0 && left > 0; --tries) {
            const Vector2 place{dice.Between(low.x, high.x), dice.Between(low.y, high.y)};
            const float outside = terrain.ToPlay(place), turn = dice.Between(0, 360), scale = dice.Between(smallest, largest);
            if (outside < nearest || outside > farthest || IsTaken(place, course)) continue;
            if (course.round == "sea" && HidesAThing(place, course, terrain)) continue;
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
    const auto& models = TheLand().plants;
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
        Grow(wanted <= course.rocks ? rock : isLow ? TheLand().low : kind, mesh, colors);
        --wanted;
    }
    mesh.Place({});
    GrowSmallThings(mesh, course, terrain, colors);
    BuildBackdrop(mesh, course, terrain, colors);
}

namespace {

/// Nothing of it reaches to where sails turn, 1 before its middle.
void Mill(MeshBuilder& mesh, const Palette& colors) {
    const Color wall = Color::Lerp(colors["cream"], colors["yellow-light"], 0.3f), shade = Color::Lerp(wall, colors["yellow-deep"], 0.15f);
    const Color beam = colors["wood"], lightBeam = colors["wood-light"];
    for (float x : {-1.15f, 1.15f}) {  // the ball rolls through
        mesh.Box({x, 0.9f, 0}, {0.7f, 1.8f, 1.5f}, shade, wall);
        mesh.Box({x, 0.1f, 0}, {0.8f, 0.4f, 1.6f}, colors["stone-dark"], colors["stone-light"]);
        mesh.Box({x * 0.62f, 1.06f, 0}, {0.44f, 0.12f, 1.58f}, beam, lightBeam, x > 0 ? -45.0f : 45.0f);
    }
    mesh.Box({0, 1.55f, 0}, {1.7f, 0.7f, 1.5f}, shade, wall);
    mesh.Box({0, 1.27f, 0}, {1.72f, 0.16f, 1.62f}, beam, lightBeam);
    mesh.Cone({0, 1.76f, 0}, 1, 1, 0.16f, 16, beam, lightBeam);
    mesh.Cone({0, 1.9f, 0}, 0.93f, 0.76f, 1.8f, 16, wall, shade);
    for (float x : {-0.48f, 0.48f}) {
        mesh.Box({x, 2.4f, -0.72f}, {0.38f, 0.54f, 0.16f}, beam, lightBeam);
        mesh.Box({x, 2.4f, -0.77f}, {0.27f, 0.42f, 0.12f}, colors["yellow-light"], colors["yellow-light"]);
    }
    mesh.Cone({0, 3.62f, 0}, 0.99f, 0.95f, 0.12f, 16, colors["red-deep"], colors["red-dark"]);
    mesh.Cone({0, 3.72f, 0}, 0.96f, 0.04f, 1.15f, 16, colors["red-dark"], colors["red"]);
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
    for (const auto& [name, look] : TheLand().things) all.try_emplace(name, Standing{{}, FeelNothing, ""}).first->second.look = look;
    all.insert(TheLand().buildings.begin(), TheLand().buildings.end());
    return all;
}
const std::map<std::string, Standing>& AllStanding() {
    static const std::map<std::string, Standing> all = AllThatStands();
    return all;
}
const std::set<std::string> onlyMoving = {"sails", "slider", "gate", "spray", "gulls"};

}  // namespace

bool Stands(const Course::Thing& thing) {
    if (!AllStanding().contains(thing.kind) && !onlyMoving.contains(thing.kind))
        throw std::runtime_error("there is no thing called " + thing.kind);
    return AllStanding().contains(thing.kind);
}

bool Hides(const Course::Thing& thing) {
    return Stands(thing) && AllStanding().at(thing.kind).hides;
}

std::string TagOf(const Course::Thing& thing) {
    return Stands(thing) ? AllStanding().at(thing.kind).tag : "";
}

void PlaceThings(MeshBuilder& look, MeshBuilder& collider, const Course& course, const Terrain& terrain, const Palette& colors) {
    int covers = 0;
    for (const Course::Thing& thing : course.things) {
        if (!Stands(thing)) continue;
        const Standing& kind = AllStanding().at(thing.kind);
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

/// Flies forward; its wings are of their own, to beat.
void Gull(MeshBuilder& mesh, const Palette& colors) {
    mesh.Ball({0, 0, 0}, {0.13f, 0.12f, 0.42f}, colors["grey-light"], colors["white"]);
    mesh.Ball({0, 0.05f, 0.4f}, {0.1f, 0.095f, 0.13f}, colors["white"], colors["white"]);
    mesh.Cone({0, 0.03f, 0.5f}, 0.045f, 0.03f, 0.03f, 6, colors["yellow-dark"], colors["yellow"]);
    mesh.Box({0, 0.03f, 0.57f}, {0.05f, 0.04f, 0.13f}, colors["yellow-dark"], colors["yellow"]);
    mesh.Box({0, 0.02f, -0.46f}, {0.2f, 0.03f, 0.24f}, colors["white"], colors["white"]);
}
void GullWing(MeshBuilder& mesh, const Palette& colors) {  // to the right
    struct Rib {
        float out, height, front, back;
        const char* color;
    };
    constexpr Rib ribs[] = {{0.05f, 0.04f, 0.2f, -0.14f, "white"},
                            {0.5f, 0.16f, 0.24f, -0.06f, "grey-light"},
                            {0.95f, 0.12f, 0.1f, -0.12f, "grey"},
                            {1.3f, 0.02f, -0.12f, -0.2f, "ink"}};
    for (size_t rib = 0; rib + 1 < std::size(ribs); ++rib)
        for (float side : {-1.0f, 1.0f}) {
            const auto corner = [&](const Rib& at, float along) {
                return mesh.Vertex({at.out, at.height + 0.01f * side, along}, Vector3::up,
                                   Color::Lerp(colors[at.color], colors["grey-dark"], side < 0 ? 0.3f : 0));
            };
            const uint32_t a = corner(ribs[rib], ribs[rib].back), b = corner(ribs[rib], ribs[rib].front),
                           c = corner(ribs[rib + 1], ribs[rib + 1].front), d = corner(ribs[rib + 1], ribs[rib + 1].back);
            side > 0 ? mesh.Triangle(a, b, c) : mesh.Triangle(a, c, b);
            side > 0 ? mesh.Triangle(a, c, d) : mesh.Triangle(a, d, c);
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

std::string MeshOfMoving(const std::string& kind, const Course& course) {
    return "meshes/" + (TheLand().moving.contains(kind) ? course.name + "_" : "") + kind + ".mesh";
}

std::vector<LooseThing> BuildMovingThings(const Course& course, const Palette& colors) {
    std::vector<LooseThing> things;
    const auto isOn = [&course](const std::string& kind) {
        return std::ranges::any_of(
            course.things, [&](const Course::Thing& thing) { return thing.kind == kind || (kind == "rail" && thing.kind == "slider"); });
    };
    for (const auto& [kind, look] : TheLand().moving) {
        if (!isOn(kind)) continue;
        LooseThing& thing = things.emplace_back(course.name + "_" + kind);
        thing.look.Part(kind, "prop");
        look(thing.look, colors);
    }
    return things;
}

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
    add("gull", Gull);
    add("gullwing", GullWing);
    AddBoxes(things, colors);
    return things;
}