#include "SceneWriter.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>

#include "Ground.h"
#include "Obstacles.h"
#include "SceneText.h"
#include "Things.h"

std::string Number(float value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.3f", double(value));
    std::string number = text;
    number.erase(number.find_last_not_of('0') + 1);
    if (number.back() == '.') number.pop_back();
    return number == "-0" ? "0" : number;
}

namespace {

using namespace std::string_literals;

constexpr int players = 6;
constexpr float levelHeight = 120;      // more than any ball flies, and than the rays that look for the ground
constexpr float playableDepth = 0.45f;  // a ball that sinks deeper is lost
constexpr float skipHeight = 1.2f;      // so high over a pond it carries balls on

/// Places along the way to the cup, the last one in it.
std::vector<Vector2> NodesOf(const Course& course, const Terrain& terrain, float distance) {
    std::vector<Vector2> nodes;
    float next = 0;
    for (const Terrain::Sample& sample : terrain.Route()) {
        if (sample.along < next || Vector2::Distance(sample.place, course.cup) < distance * 0.7f) continue;
        nodes.push_back(sample.place);
        next = sample.along + distance;
    }
    nodes.push_back(course.cup);
    return nodes;
}

class SceneWriter {
public:
    SceneWriter(const Course& course, const Terrain& terrain) : course(course), terrain(terrain) {}

    std::string Write() {
        text = "<scene>\n";
        const float height = levelHeight * float(course.level);
        Line(1, "<object" + Named(course.name) + Place({0, height, 0}) + ">");
        Line(2, "<Hole HoleGfx=\"HoleGfx\" HoleParticleFx=\"Fx\" FlagPlaceholder=\"FlagPlaceholder\" DirLight=\"Sun\"" + HintsForBots() +
                    "/>");
        Line(2, "<object name=\"HoleGfx\"" + Place({0, -height, 0}) + ">");  // what is seen always lies on the ground of the land
        const std::string files = "\"courses/" + course.name;
        Line(3, "<course_look mesh=" + files + ".mesh\" light=" + files + ".png\" picture=" + files + ".png\"/>");
        WriteCovers();
        for (const std::string& line : ObstaclesSeen(course, terrain)) Line(3, line);
        Line(2, "</object>");
        Line(2, "<object name=\"Fx\"" + Place({0, -height, 0}) + "/>");
        Line(2, "<object name=\"FlagPlaceholder\"" + Place(terrain.On(course.cup)) + Turn(HeadingOf(FlagLooksAlong())) + "/>");
        Line(2, "<course_sun name=\"Sun\"/>");
        WriteSpawnPoints();
        WriteColliders();
        for (const std::string& line : ObstaclesFelt(course, terrain)) Line(2, line);
        WriteCameraPath();
        Line(2, "<object name=\"Graph\"><AIGraph AIGraphData=\"" + course.name + "_graph\"/></object>");
        Line(1, "</object>");
        return text + "</scene>\n";
    }

private:
    void Line(int depth, const std::string& line) { text += std::string(size_t(depth) * 2, ' ') + line + "\n"; }

    bool Has(const std::string& kind) const {
        return std::ranges::any_of(course.patches, [&](const Course::Patch& patch) { return patch.kind == kind; });
    }

    std::string HintsForBots() const {
        return std::string(Has("sand") ? " HasSandForMonkeys=\"true\"" : "") + (Has("ice") ? " HasIceForMonkeys=\"true\"" : "");
    }

    /// What may stand between camera and ball.
    void WriteCovers() {
        int number = 0;
        for (const Course::Thing& thing : course.things) {
            if (!Hides(thing)) continue;
            const std::string name = CoverName(number++);
            Line(3, "<course_cover" + Named(name) + " mesh=\"meshes/" + course.name + "_" + name + ".mesh\"/>");
        }
    }

    /// A passage is on the line to the cup.
    bool MayPlayStraight(Vector2 place) const {
        const Vector2 toCup = (course.cup - place).Normalized();
        return std::ranges::any_of(course.passages, [&](const Course::Disc& gap) {
            const float along = Vector2::Dot(gap.place - place, toCup);
            return along > 0 && along < Vector2::Distance(place, course.cup) &&
                   Vector2::Distance(gap.place, place + toCup * along) < gap.radius;
        });
    }

    /// Along the way, but turned so far that a flag that stands aside is in the picture with it, also on the tallest phone.
    float LookFrom(Vector2 place, Vector2 ahead) const {
        if (MayPlayStraight(place)) return HeadingOf(course.cup - place);
        constexpr float beside = 6, turnsFully = 31, notAtAll = 35;  // degrees: a way that bends more leads elsewhere first
        const float heading = HeadingOf(ahead), aside = std::remainder(HeadingOf(course.cup - place) - heading, 360.0f);
        const float inPicture = std::max(beside, std::fabs(aside) / 2);
        const float share = std::clamp((notAtAll - std::fabs(aside)) / (notAtAll - turnsFully), 0.0f, 1.0f);
        return heading + share * (aside - std::clamp(aside, -inPicture, inPicture));
    }

    /// Two rows on the tee.
    void WriteSpawnPoints() {
        const auto& way = terrain.Route();
        for (int player = 0; player < players; ++player) {
            const size_t at = std::min(way.size() - 2, size_t(player / 3 + 1));
            const Vector2 ahead = (way[at + 1].place - way[at].place).Normalized();
            const Vector2 place =
                way[at].place + Vector2{ahead.y, -ahead.x} * (float(player % 3) - 1) * std::min(0.8f, way[at].halfWidth * 0.5f);
            Line(2, "<object name=\"SP_0" + std::to_string(player + 1) + "\"" + Place(terrain.On(place)) + Turn(LookFrom(place, ahead)) +
                        "><SpawnPoint/></object>");
        }
    }

    void WriteColliders() {
        const std::string from = " mesh=\"courses/" + course.name + ".collider\" part=\"";
        Line(2, "<course_ground" + from + "ground\" tag=\"Grass\" material=\"grass\"/>");
        if (Has("ice")) Line(2, "<course_ground" + from + "ice\" tag=\"Ice\" material=\"ice\"/>");
        if (course.kerb) Line(2, "<course_ground" + from + "kerb\" tag=\"Wood\" material=\"wood\"/>");
        Line(2, "<course_around" + from + "around\"/>");
        for (const char* tag : {"Wood", "Untagged"})
            if (HasStanding(tag))
                Line(2, "<course_thing" + from + "things " + tag + "\" tag=\"" + tag + "\" material=\"" +
                            (tag == "Wood"s ? "wood" : "grass") + "\"/>");
        for (const Course::Thing& thing : course.things)
            if (thing.kind == "bridge") Line(2, "<course_planks" + Place(terrain.Deck(thing.place)) + Turn(thing.turn) + "/>");
        for (size_t zone = 0; zone < course.patches.size(); ++zone) {
            const std::string part = from + "zone" + std::to_string(zone) + "\"";
            const std::string& kind = course.patches[zone].kind;
            if (kind == "water") {
                Line(2, "<course_pond" + part + "/>");
                Line(2, "<course_depth" + part + Place({0, -playableDepth, 0}) + "/>");
                Line(2, "<course_skip" + part + Place({0, skipHeight, 0}) + "/>");
            } else {
                Line(2, "<course_zone" + part + " tag=\"" + course.patches[zone].tag + "\"/>");
                if (kind == "brook") WriteCurrent(course.patches[zone]);
            }
        }
        const Vector2 low = terrain.LowCorner(), high = terrain.HighCorner();
        const float depth = course.round == "sea" ? terrain.SeaLevel() - 0.3f : terrain.SeaLevel() - 14;  // what falls below comes back
        const bool isLuckyShot = course.name.find("luckyshot") != std::string::npos;
        if (isLuckyShot) Line(2, "<course_pull" + Place(terrain.On(course.cup)) + "/>");
        Line(2, (isLuckyShot ? "<course_out_lucky" : "<course_out") + Place({(low.x + high.x) / 2, depth - 5, (low.y + high.y) / 2}) +
                    " size=\"400 10 400\"/>");
    }

    /// Takes balls along the second radius of a brook and lets go of them before its end, so that nobody lies there for ever.
    void WriteCurrent(const Course::Patch& brook) {
        constexpr float quietEnd = 0.6f;
        Line(2, "<course_current" + Place(terrain.On(brook.place)) + Turn(-brook.turn) + " size=\"" +
                    Numbers({brook.radii.x * 2, 1, (brook.radii.y - quietEnd) * 2}) + "\"/>");
    }

    /// So that its cloth isn't seen edge-on, neither from the last stretch, which counts most, nor from the tee.
    Vector2 FlagLooksAlong() const {
        const std::vector<Vector2> nodes = NodesOf(course, terrain, 5);
        return (course.cup - LastBend()).Normalized() * 2 + (course.cup - nodes.front()).Normalized();
    }

    /// Where the last stretch towards the cup begins.
    Vector2 LastBend() const {
        const std::vector<Vector2> nodes = NodesOf(course, terrain, 5);
        return nodes[nodes.size() - 2];
    }

    bool HasStanding(const std::string& tag) const {
        return std::ranges::any_of(course.things, [&](const Course::Thing& thing) { return TagOf(thing) == tag; });
    }

    /// Every few units along the way a node that tells the camera where to look, the last one at the cup.
    void WriteCameraPath() {
        const std::vector<Vector2> nodes = NodesOf(course, terrain, 5);
        Line(2, "<object name=\"CameraPath\">");
        std::string waypoints;
        for (size_t i = 0; i < nodes.size(); ++i) waypoints += (i ? ", Node" : "Node") + std::to_string(i);
        Line(3, "<CameraPath Goal=\"Node" + std::to_string(nodes.size() - 1) + "\" Waypoints=\"" + waypoints +
                    "\" PointToLookAtWhenInHole=\"PointToLookAtWhenInHole\"/>");
        float heading = 0;
        for (size_t i = 0; i < nodes.size(); ++i) {
            const bool last = i + 1 == nodes.size();
            if (!last) heading = LookFrom(nodes[i], nodes[i + 1] - nodes[i]);
            Line(3, "<object name=\"Node" + std::to_string(i) + "\"" + Place(terrain.On(nodes[i])) + Turn(heading) + "><CameraPathNode" +
                        (last ? "" : " Next=\"Node" + std::to_string(i + 1) + "\"") + "/></object>");
        }
        const Vector2 back = nodes[nodes.size() - 2];
        Line(3, "<object name=\"PointToLookAtWhenInHole\"" + Place(terrain.On(back)) + "><CameraPathNode/></object>");
        Line(2, "</object>");
    }

    const Course& course;
    const Terrain& terrain;
    std::string text;
};

}  // namespace

std::string WriteScene(const Course& course, const Terrain& terrain) {
    return SceneWriter(course, terrain).Write();
}

std::string WriteGraph(const Course& course, const Terrain& terrain) {
    const std::vector<Vector2> nodes = NodesOf(course, terrain, 3);
    std::string text = "<assets>\n  <AIGraphData name=\"" + course.name + "_graph\">\n    <newPois>\n";
    for (size_t i = 0; i < nodes.size(); ++i) {
        const bool last = i + 1 == nodes.size();
        std::string neighbours = i ? std::to_string(i - 1) : "";
        if (!last) neighbours += (i ? ", " : "") + std::to_string(i + 1);
        const Vector3 at = terrain.On(nodes[i]);
        text += "      <poi Id=\"" + std::to_string(i) + "\" Position=\"" + Number(at.x) + " " + Number(at.y) + " " + Number(at.z) +
                "\" Type=\"" + (last ? "Goal" : "Road") + "\" Neighbours=\"" + neighbours + "\"/>\n";
    }
    return text + "    </newPois>\n  </AIGraphData>\n</assets>\n";
}
