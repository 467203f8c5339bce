// Turns the text of a hole into what is seen, what is hit, its scene and its graph:   make_course_<land> ASSETS OUTPUT HOLE.txt READ.d
// They land in courses/ and graphs/ there, and READ.d tells the build what the hole was made of: its text and its kinds of ground.
// Without a hole it builds the loose things (sails, flag, chests ...) into meshes/.

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <regex>
#include <stdexcept>

#include "Finish.h"
#include "Ground.h"
#include "Land.h"
#include "Light.h"
#include "SceneWriter.h"
#include "Things.h"
#include "engine/math/Quaternion.h"

namespace {

void Write(const std::string& path, const std::string& bytes) {
    std::ofstream file(path, std::ios::binary);
    if (!(file << bytes).flush()) throw std::runtime_error("cannot write " + path);
}

/// Where the sun of a land stands: its scene says so.
Vector3 ToSun(const std::string& scene) {
    std::ifstream file(scene);
    const std::string text(std::istreambuf_iterator<char>(file), {});
    std::smatch turn;
    if (!std::regex_search(text, turn, std::regex(R"(name="Sun" rotation="(\S+) (\S+) )"))) throw std::runtime_error(scene + " has no sun");
    return -(Quaternion::Euler(std::stof(turn[1]), std::stof(turn[2]), 0) * Vector3::forward);
}

/// A mesh of these parts alone, with those of the vertices that they use. Each is there once.
MeshFile MeshOf(const std::vector<MeshFile::Part>& parts, const MeshFile& whole) {
    MeshFile mesh;
    std::map<std::string_view, uint32_t> places;  // by the vertex's bytes
    for (const MeshFile::Part& part : parts) {
        mesh.parts.push_back({part.name, part.material, uint32_t(mesh.indices.size()), part.indexCount});
        for (uint32_t i = part.firstIndex; i < part.firstIndex + part.indexCount; ++i) {
            const MeshFile::Vertex& vertex = whole.vertices[whole.indices[i]];
            const std::string_view bytes(reinterpret_cast<const char*>(&vertex), sizeof vertex);
            const auto [place, isNew] = places.try_emplace(bytes, uint32_t(mesh.vertices.size()));
            mesh.indices.push_back(place->second);
            if (isNew) mesh.vertices.push_back(vertex);
        }
    }
    mesh.Measure();
    return mesh;
}

/// What is hit: nobody asks for more than the places of its corners.
MeshFile Hit(const MeshBuilder& collider) {
    MeshFile mesh = collider.Finish();
    for (MeshFile::Vertex& vertex : mesh.vertices) vertex = {vertex.position, {}, {}, {}};
    return mesh;
}

/// Without the digits that nobody sees: they are a third of what travels.
void Round(MeshFile& mesh) {
    const auto round = [](Vector3 v) {
        return Vector3{std::round(v.x * 1024) / 1024, std::round(v.y * 1024) / 1024, std::round(v.z * 1024) / 1024};
    };
    for (MeshFile::Vertex& vertex : mesh.vertices) {
        vertex.position = round(vertex.position);
        vertex.normal = round(vertex.normal * 0.25f) * 4;
    }
}

/// What may become see-through goes into files of its own; the rest of the course stays together.
MeshFile WithoutCovers(const MeshFile& seen, const std::string& path) {
    std::vector<MeshFile::Part> rest;
    for (const MeshFile::Part& part : seen.parts)
        if (part.name.starts_with(coverPrefix))
            Write(path + "_" + part.name + ".mesh", MeshOf({part}, seen).ToBytes());
        else
            rest.push_back(part);
    return MeshOf(rest, seen);
}

void BuildHole(const std::string& assets, const std::string& folder, const std::string& text, const std::string& read) {
    const Course course = Course::Read(text, assets);
    const Palette colors(assets, TheLand().name);
    const Terrain terrain(course);
    MeshBuilder look(MeshBuilder::For::Seen), collider;
    Ground ground(course, terrain);
    ground.BuildCollider(collider);
    ground.BuildLook(look, colors);
    GrowPlants(look, course, terrain, colors);
    PlaceThings(look, collider, course, terrain, colors);
    const std::string path = folder + "/courses/" + course.name;
    MeshFile seen = look.Finish();
    const Light light(ToSun(assets + "/scenes/" + TheLand().name + ".xml"), ground.Columns(), ground.Rows());
    Write(path + ".png", light.Shine(seen, Finish(course, terrain)).ToPng());
    Round(seen);
    Write(path + ".mesh", WithoutCovers(seen, folder + "/meshes/" + course.name).ToBytes());
    Write(path + ".collider", Hit(collider).ToBytes());
    Write(path + ".xml", WriteScene(course, terrain));
    for (const LooseThing& thing : BuildMovingThings(course, colors))
        Write(folder + "/meshes/" + thing.name + ".mesh", thing.look.Finish().ToBytes());
    Write(folder + "/graphs/" + course.name + ".xml", WriteGraph(course, terrain));
    std::string rule = path + ".mesh: " + text;
    for (const std::string& ground : course.grounds) rule += " " + ground;
    Write(read, rule + "\n");
}

void BuildThings(const std::string& assets, const std::string& folder) {
    for (const LooseThing& thing : BuildLooseThings(Palette(assets, TheLand().name))) {
        const std::string path = folder + "/meshes/" + thing.name;
        Write(path + ".mesh", thing.look.Finish().ToBytes());
        Write(path + ".collider", thing.collider.Finish().ToBytes());
    }
}

}  // namespace

int main(int count, char** arguments) try {
    if (count == 3)
        BuildThings(arguments[1], arguments[2]);
    else if (count == 5)
        BuildHole(arguments[1], arguments[2], arguments[3], arguments[4]);
    else
        throw std::runtime_error("make_course_<land> ASSETS OUTPUT [HOLE.txt READ.d]");
} catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
}
