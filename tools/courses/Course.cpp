#include "Course.h"

#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <set>
#include <sstream>
#include <stdexcept>

#include "engine/data/DataNode.h"
#include "engine/storage/Files.h"

namespace {

/// Where a kind of ground is described, if it is one; a brook is shallow water.
std::string FileOfGround(const std::string& kind, const std::string& assets) {
    return assets + "/data/grounds/" + (kind == "brook" ? "water" : kind) + ".xml";
}

Course::Patch PatchOf(const std::string& kind, const std::string& file) {
    const std::optional<DataNode> root = ParseXml(Files::Read(file).value_or(""), file);
    const DataNode* ground = root ? root->Child("GroundKind") : nullptr;
    if (!ground || !ground->Find("name")) throw std::runtime_error(file + " has no GroundKind with a name");
    return {kind, std::string(ground->Get("name")), Color::Parse(ground->Get("color")), {}, {}};
}

class Line {
public:
    explicit Line(const std::string& text) : words(text) {}

    std::string Word() {
        std::string word;
        if (!(words >> word)) throw std::runtime_error("something is missing at the end");
        return word;
    }
    float Number() {
        const std::string word = Word();
        std::size_t end = 0;
        const float number = std::stof(word, &end);
        if (end != word.size()) throw std::runtime_error("not a number: " + word);
        return number;
    }
    Vector2 Place() {
        const float x = Number();
        return {x, Number()};
    }
    std::string OneOf(const std::set<std::string>& choices) {
        const std::string word = Word();
        if (!choices.contains(word)) throw std::runtime_error("unknown: " + word);
        return word;
    }
    bool More() { return !(words >> std::ws).eof(); }

private:
    std::istringstream words;
};

void ReadLine(Course& course, Line& line, const std::string& assets) {
    const std::string what = line.Word();
    const auto disc = [&line] {
        Vector2 place = line.Place();
        return Course::Disc{place, line.Number()};
    };
    const std::map<std::string, std::function<void()>> lines = {
        {"round",
         [&] {
             course.round = line.OneOf({"meadow", "walls", "sea"});
         }},
        {"kerb",
         [&] {
             course.kerb = line.OneOf({"yes", "no"}) == "yes";
         }},
        {"level", [&] { course.level = int(line.Number()); }},
        {"plants", [&] { course.plants = int(line.Number()); }},
        {"rocks", [&] { course.rocks = int(line.Number()); }},
        {"cup", [&] { course.cup = line.Place(); }},
        {"rings",
         [&] {
             while (line.More()) course.rings.push_back(line.Number());
         }},
        {"green", [&] { course.greens.push_back(disc()); }},
        {"open", [&] { course.openings.push_back(disc()); }},
        {"through", [&] { course.passages.push_back(disc()); }},
        {"hill",
         [&] {
             course.hills.push_back(disc());
             course.hills.back().height = line.Number();
         }},
        {"way",
         [&] {
             Course::Way way{line.Number(), {}};
             while (line.More()) {
                 const Vector2 place = line.Place();
                 way.points.push_back({place, line.Number()});
             }
             if (way.points.size() < 2) throw std::runtime_error("a way needs two points");
             course.ways.push_back(way);
         }},
        {"thing",
         [&] {
             Course::Thing thing{line.Word(), line.Place(), line.Number(), {}};
             while (line.More()) thing.numbers.push_back(line.Number());
             course.things.push_back(thing);
         }},
    };
    if (const auto found = lines.find(what); found != lines.end()) {
        found->second();
    } else if (const std::string ground = FileOfGround(what, assets); std::filesystem::exists(ground)) {
        course.grounds.insert(ground);
        Course::Patch patch = PatchOf(what, ground);
        patch.place = line.Place();
        patch.radii = line.Place();
        if (line.More()) patch.turn = line.Number();
        course.patches.push_back(patch);
    } else {
        throw std::runtime_error("unknown: " + what);
    }
    if (line.More()) throw std::runtime_error("too much: " + line.Word());
}

}  // namespace

Course Course::Read(const std::string& path, const std::string& assets) {
    std::ifstream file(path);
    if (!file) throw std::runtime_error(path + ": cannot be read");
    Course course;
    course.name = std::filesystem::path(path).stem();
    int number = 0;
    for (std::string text; std::getline(file, text);) {
        ++number;
        Line line(text.substr(0, text.find("//")));
        if (!line.More()) continue;
        try {
            ReadLine(course, line, assets);
        } catch (const std::exception& error) {
            throw std::runtime_error(path + ":" + std::to_string(number) + ": " + error.what());
        }
    }
    if (course.ways.empty()) throw std::runtime_error(path + ": has no way");
    return course;
}
