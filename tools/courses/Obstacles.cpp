#include "Obstacles.h"

#include <map>

#include "SceneText.h"
#include "Things.h"

namespace {

// Balls roll 0.1 above the ground, so only what sweeps low needs an area.
const std::map<std::string, Obstacle> obstacles = {
    {"sails", {2.42f, "RotatingObject", {1.8f, 0.6f, 0.5f}, {0, 0.3f, 0}, false, "size=\"2.8\""}},
    {"gate", {0, "RotatingObject", {2.7f, 0.8f, 2.7f}, {0, 0.4f, 0}, false, "size=\"1.6\""}},
    {"slider", {0, "MovingCube", {2.2f, 0.8f, 0.7f}, {0, 0.4f, 0}, false, "size=\"1.3\" changes=\"false\""}},  // and as far as it slides
    {"pendulum", {3.3f, "PendulumObject", {2.6f, 0.8f, 1.2f}, {0, 0.4f, 0}, false, "size=\"3.4\" extraSpace=\"-3.5\""}},
    {"wind", {0, nullptr, {}, {}, true}},
    {"geyser", {0, nullptr, {}, {}, true}},
    {"magnet", {0, nullptr, {}, {}, true}},
    {"bumper", {0, nullptr, {}, {}, false}},
    {"spray", {1.2f, nullptr, {}, {}, true, "", false}},
    {"gulls", {13, nullptr, {}, {}, true, "", false}},
};

struct Placed {
    const Course::Thing& thing;
    const Obstacle& kind;
    Vector3 ground;
    std::string number;

    float Given(size_t at, float usual) const { return thing.numbers.size() > at ? thing.numbers[at] : usual; }
};

std::vector<Placed> PlacedOn(const Course& course, const Terrain& terrain) {
    std::vector<Placed> placed;
    for (const Course::Thing& thing : course.things)
        if (const Obstacle* kind = FindObstacle(thing))
            placed.push_back(
                {thing, *kind, kind->isFelt ? terrain.Deck(thing.place) : terrain.On(thing.place), std::to_string(placed.size() + 1)});
    return placed;
}

float SlideLength(const Placed& it) {
    return it.Given(1, 3);
}

/// The fields of MovingData; the thing's numbers are its speed (degrees or units a second) and the length of a slide.
std::string MovingData(const Placed& it) {
    const std::string speed = Number(it.Given(0, it.thing.kind == "slider" ? 1.5f : 40));
    const std::string eased = " AnimationCurve=\"0,0,0 1,1,0\"";
    if (it.thing.kind == "slider") return " Speed=\"" + speed + " 0 0\" TotalDistance=\"" + Number(SlideLength(it)) + "\"" + eased;
    if (it.thing.kind == "gate") return " Speed=\"0 " + speed + " 0\"";
    return " Speed=\"0 0 " + speed + "\"" + (it.thing.kind == "pendulum" ? eased : "");
}

/// What tells how far a slider goes, while it is at the other end.
std::string Rail(const Placed& it, const Course& course) {
    constexpr float ends = 0.7f;
    return "<object name=\"Rail" + it.number + "\"" + Place(it.ground) + Turn(it.thing.turn) + " scale=\"" +
           Number(SlideLength(it) + 2 * ends) + " 1 1\"><MeshRenderer mesh=\"" + MeshOfMoving("rail", course) + "\"/></object>";
}

/// Where bots wait until it is out of the way: the stretch before it. They aim at a point behind it.
void WriteWaitingPlace(const Placed& it, const Terrain& terrain, std::vector<std::string>& lines) {
    constexpr float length = 11, gap = 0.8f, beyond = 4;
    const float at = terrain.Along(it.thing.place);
    const Terrain::Sample *middle = nullptr, *behind = nullptr;
    for (const Terrain::Sample& sample : terrain.Route()) {
        if (sample.along <= at - gap - length / 2 || !middle) middle = &sample;
        if (sample.along <= at + beyond) behind = &sample;
    }
    const Vector2 ahead = it.thing.place - middle->place;
    lines.push_back("<object name=\"Beyond" + it.number + "\"" + Place(terrain.On(behind->place)) + "/>");
    lines.push_back("<course_wait" + Place(terrain.On(middle->place)) + Turn(HeadingOf(ahead)) + " size=\"" +
                    Numbers({middle->halfWidth * 2 + 1, 4, length}) + "\" Id=\"" + it.number + "\" movingElements=\"Obstacle" + it.number +
                    "/Moving\" focusWayPoints=\"Beyond" + it.number + "\"/>");
}

}  // namespace

const Obstacle* FindObstacle(const Course::Thing& thing) {
    const auto found = obstacles.find(thing.kind);
    return found == obstacles.end() ? nullptr : &found->second;
}

std::vector<std::string> ObstaclesSeen(const Course& course, const Terrain& terrain) {
    std::vector<std::string> lines;
    for (const Placed& it : PlacedOn(course, terrain)) {
        const std::string seen = "Seen" + it.number, place = Place(it.ground + Vector3::up * it.kind.hub);
        const std::string where = Named(seen) + place + Turn(it.thing.turn);
        if (it.kind.component)
            lines.push_back("<course_cover" + where + " layer=\"Moving\" mesh=\"" + MeshOfMoving(it.thing.kind, course) + "\"/>");
        if (it.thing.kind == "slider") lines.push_back(Rail(it, course));
        if (*it.kind.shadow)
            lines.push_back("<course_sunShadow" + place + " Target=\"" + seen + "\"><at path=\"Thrower\" " + it.kind.shadow +
                            "/></course_sunShadow>");
        if (it.kind.hasEffects) lines.push_back("<course_" + it.thing.kind + "_look" + where + "/>");
    }
    return lines;
}

std::vector<std::string> ObstaclesFelt(const Course& course, const Terrain& terrain) {
    std::vector<std::string> lines;
    for (const Placed& it : PlacedOn(course, terrain)) {
        if (!it.kind.isFelt) continue;
        const std::string where = Named("Obstacle" + it.number) + Place(it.ground + Vector3::up * it.kind.hub) + Turn(it.thing.turn);
        const std::string element = "course_" + it.thing.kind;
        if (!it.kind.component) {
            const bool isGeyser = it.thing.kind == "geyser";  // its strength shows
            const std::string effects =
                " syncronizedEffectsPre=\"Seen" + it.number + "/Warning\" syncronizedEffects=\"Seen" + it.number + "/Erupting\"";
            lines.push_back("<" + element + where + (isGeyser ? effects : "") + "/>");
            continue;
        }
        const std::string component = it.kind.component;
        lines.push_back("<" + element + where + "><at path=\"Moving\"><" + component + " Gfx=\"Seen" + it.number +
                        "\"><MonkeyData Id=\"0\"/><MovingData" + MovingData(it) + "/></" + component + "></at></" + element + ">");
        Vector3 sweep = it.kind.sweep;
        if (it.thing.kind == "slider") sweep.x += SlideLength(it);
        lines.push_back("<course_sweep" + Place(it.ground + it.kind.sweepMiddle) + Turn(it.thing.turn) + " size=\"" + Numbers(sweep) +
                        "\"/>");
        WriteWaitingPlace(it, terrain, lines);
    }
    return lines;
}
