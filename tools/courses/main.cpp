// Turns the text of a hole into what is seen, what is hit, its scene and its graph:   make_course PALETTE.txt HOLE.txt ASSETS_FOLDER
// They land in courses/ and graphs/ there. With a dash for HOLE.txt it builds the loose things (sails, flag, chests ...) into meshes/.

#include <fstream>
#include <iostream>
#include <stdexcept>

#include "Ground.h"
#include "SceneWriter.h"
#include "Things.h"

namespace {

void Write(const std::string& path, const std::string& bytes) {
    std::ofstream file(path, std::ios::binary);
    if (!(file << bytes).flush()) throw std::runtime_error("cannot write " + path);
}

void BuildHole(const std::string& palette, const std::string& text, const std::string& folder) {
    const Course course = Course::Read(text);
    const Palette colors(palette, course.land);
    const Terrain terrain(course);
    MeshBuilder look, collider;
    Ground ground(course, terrain);
    ground.BuildCollider(collider);
    ground.BuildLook(look, colors);
    GrowPlants(look, course, terrain, colors);
    PlaceThings(look, collider, course, terrain, colors);
    const std::string path = folder + "/courses/" + course.name;
    Write(path + ".mesh", look.Finish().ToBytes());
    Write(path + ".collider", collider.Finish().ToBytes());
    Write(path + ".xml", WriteScene(course, terrain));
    Write(folder + "/graphs/" + course.name + ".xml", WriteGraph(course, terrain));
}

void BuildThings(const std::string& palette, const std::string& folder) {
    for (const LooseThing& thing : BuildLooseThings(Palette(palette, "forest"))) {
        const std::string path = folder + "/meshes/" + thing.name;
        Write(path + ".mesh", thing.look.Finish().ToBytes());
        Write(path + ".collider", thing.collider.Finish().ToBytes());
    }
}

}  // namespace

int main(int count, char** arguments) try {
    if (count != 4) throw std::runtime_error("make_course PALETTE.txt HOLE.txt|- ASSETS_FOLDER");
    if (std::string(arguments[2]) == "-")
        BuildThings(arguments[1], arguments[3]);
    else
        BuildHole(arguments[1], arguments[2], arguments[3]);
} catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
}
