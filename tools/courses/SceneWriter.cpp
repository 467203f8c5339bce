#include "SceneWriter.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <map>

#include "Ground.h"
#include "Things.h"

namespace {

constexpr int players = 6;
constexpr float levelHeight = 120;      // more than any ball flies, and than the rays that look for the ground
constexpr float playableDepth = 0.45f;  // a ball that sinks deeper is lost

std::string Number(float value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.3f", double(value));
    std::string number = text;
    number.erase(number.find_last_not_of('0') + 1);
    if (number.back() == '.') number.pop_back();
    return number == "-0" ? "0" : number;
}

std::string Place(const Vector3& v) {
    return " position=\"" + Number(v.x) + " " + Number(v.y) + " " + Number(v.z) + "\"";
}
std::string Turn(float degrees) {
    return " rotation=\"0 " + Number(degrees) + " 0\"";
}
std::string Named(const std::string& name) {
    return " name=\"" + name + "\"";
}
float HeadingOf(Vector2 direction) {
    return std::atan2(direction.x, direction.y) * Scalar::radiansToDegrees;
}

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
        Line(2, "<Hole HoleGfx=\"HoleGfx\" HoleParticleFx=\"Fx\" FlagPlaceholder=\"FlagPlaceholder\" DirLight=\"Sun\"/>");
        Line(2, "<object name=\"HoleGfx\"" + Place({0, -height, 0}) + ">");  // what is seen always lies on the ground of the land
        Line(3, "<course_look mesh=\"courses/" + course.name + ".mesh\"/>");
        ForEachMoving([this](const Course::Thing& thing, const Vector3& place, const std::string& name) {
            Line(3, "<object" + Named(name) + Place(place) + Turn(thing.turn) + "><MeshRenderer mesh=\"meshes/" + thing.kind +
                        ".mesh\"/></object>");
        });
        Line(2, "</object>");
        Line(2, "<object name=\"Fx\"" + Place({0, -height, 0}) + "/>");
        Line(2, "<object name=\"FlagPlaceholder\"" + Place(terrain.On(course.cup)) + "/>");
        Line(2, "<course_sun name=\"Sun\"/>");
        Line(2, "<course_cup" + Place(terrain.On(course.cup)) + "/>");
        WriteSpawnPoints();
        WriteColliders();
        WriteMoving();
        WriteCameraPath();
        Line(2, "<object name=\"Graph\"><AIGraph AIGraphData=\"" + course.name + "_graph\"/></object>");
        Line(1, "</object>");
        return text + "</scene>\n";
    }

private:
    void Line(int depth, const std::string& line) { text += std::string(size_t(depth) * 2, ' ') + line + "\n"; }

    /// Calls `use` with the thing, its place and the name of what is seen of it.
    template <typename Use>
    void ForEachMoving(Use use) const {
        const std::map<std::string, float> hubs = {{"sails", 2.42f}, {"pendulum", 3.3f}, {"slider", 0.0f}, {"gate", 0.0f}};
        int number = 0;
        for (const Course::Thing& thing : course.things)
            if (Moves(thing))
                use(thing, terrain.Deck(thing.place) + Vector3{0, hubs.at(thing.kind), 0}, "MovingGfx" + std::to_string(++number));
    }

    /// What is hit moves up here on the level of the hole; what is seen follows it below.
    void WriteMoving() {
        const std::map<std::string, std::string> components = {
            {"slider", "MovingCube"}, {"pendulum", "PendulumObject"}, {"sails", "RotatingObject"}, {"gate", "RotatingObject"}};
        ForEachMoving([&](const Course::Thing& thing, const Vector3& place, const std::string& seen) {
            const std::string speed = thing.numbers.empty() ? "40" : Number(thing.numbers[0]);
            std::string data = " Speed=\"0 0 " + speed + "\"";
            if (thing.kind == "slider")
                data = " Speed=\"" + speed + " 0 0\" TotalDistance=\"" + Number(thing.numbers.size() > 1 ? thing.numbers[1] : 3) + "\"";
            if (thing.kind == "gate") data = " Speed=\"0 " + speed + " 0\"";
            const std::string& component = components.at(thing.kind);
            Line(2, "<course_" + thing.kind + Place(place) + Turn(thing.turn) + "><at path=\"Moving\"><" + component + " Gfx=\"" + seen +
                        "\"><MovingData" + data + "/></" + component + "></at></course_" + thing.kind + ">");
        });
    }

    /// Two rows on the tee, facing along the way.
    void WriteSpawnPoints() {
        const auto& way = terrain.Route();
        for (int player = 0; player < players; ++player) {
            const size_t at = std::min(way.size() - 2, size_t(player / 3 + 1));
            const Vector2 ahead = (way[at + 1].place - way[at].place).Normalized();
            const Vector2 place =
                way[at].place + Vector2{ahead.y, -ahead.x} * (float(player % 3) - 1) * std::min(0.8f, way[at].halfWidth * 0.5f);
            Line(2, "<object name=\"SP_0" + std::to_string(player + 1) + "\"" + Place(terrain.On(place)) + Turn(HeadingOf(ahead)) +
                        "><SpawnPoint/></object>");
        }
    }

    void WriteColliders() {
        const std::string from = " mesh=\"courses/" + course.name + ".collider\" part=\"";
        const auto has = [this](const std::string& kind) {
            return std::ranges::any_of(course.patches, [&](const auto& patch) { return patch.kind == kind; });
        };
        Line(2, "<course_ground" + from + "ground\" tag=\"Grass\"/>");
        if (has("ice")) Line(2, "<course_ground" + from + "ice\" tag=\"Ice\"/>");
        if (course.kerb) Line(2, "<course_ground" + from + "kerb\" tag=\"Wood\"/>");
        Line(2, "<course_around" + from + "around\"/>");
        for (const char* tag : {"Wood", "Untagged"})
            if (HasStanding(tag)) Line(2, "<course_thing" + from + "things " + tag + "\" tag=\"" + tag + "\"/>");
        const std::map<std::string, std::string> tags = {{"sand", "Sand"}, {"ice", "Ice"}, {"slope", "Slope"}};
        for (size_t zone = 0; zone < course.patches.size(); ++zone) {
            const std::string part = from + "zone" + std::to_string(zone) + "\"";
            const std::string& kind = course.patches[zone].kind;
            if (kind == "water") {
                Line(2, "<course_pond" + part + "/>");
                Line(2, "<course_depth" + part + Place({0, -playableDepth, 0}) + "/>");
            } else {
                Line(2, "<course_zone" + part + " tag=\"" + tags.at(kind) + "\"/>");
            }
        }
        const Vector2 low = terrain.LowCorner(), high = terrain.HighCorner();
        const float depth = course.round == "sea" ? terrain.SeaLevel() - 0.3f : terrain.SeaLevel() - 14;  // what falls below comes back
        const std::string out = course.name.find("luckyshot") == std::string::npos ? "<course_out" : "<course_out_lucky";
        Line(2, out + Place({(low.x + high.x) / 2, depth - 5, (low.y + high.y) / 2}) + " size=\"400 10 400\"/>");
    }

    bool HasStanding(const std::string& tag) const {
        return std::ranges::any_of(course.things, [&](const Course::Thing& thing) { return !Moves(thing) && TagOf(thing) == tag; });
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
            if (!last) heading = HeadingOf(nodes[i + 1] - nodes[i]);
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
                "\" Type=\"" + (last ? "1" : "0") + "\" Neighbours=\"" + neighbours + "\"/>\n";
    }
    return text + "    </newPois>\n  </AIGraphData>\n</assets>\n";
}
