#include "engine/picture/Mesh.h"

#include <map>

#include "engine/data/Log.h"
#include "engine/picture/Gpu.h"
#include "engine/picture/Shapes.h"
#include "engine/picture/TriangleGrid.h"

Mesh::Mesh(MeshFile file) : MeshFile(std::move(file)), gpu(std::make_unique<OnGpu>()) {}
Mesh::~Mesh() = default;

std::shared_ptr<const Mesh> Mesh::Load(const std::string& name) {
    static std::map<std::string, std::weak_ptr<const Mesh>> loaded;
    std::weak_ptr<const Mesh>& known = loaded[name];
    if (std::shared_ptr<const Mesh> mesh = known.lock()) return mesh;

    std::shared_ptr<const Mesh> mesh = MakeShape(name);
    if (!mesh) {
        std::optional<MeshFile> file = MeshFile::Load(name);
        if (!file) return nullptr;
        mesh = std::make_shared<const Mesh>(std::move(*file));
    }
    known = mesh;
    return mesh;
}

const TriangleGrid& Mesh::Triangles() const {
    if (!grid) grid = std::make_unique<TriangleGrid>(*this);
    return *grid;
}

bool Mesh::AddMorph(std::string name, const MeshFile& pose) {
    if (pose.vertices.size() != vertices.size()) {
        Log::Warning("The pose {} has {} vertices, its mesh {}", name, pose.vertices.size(), vertices.size());
        return false;
    }
    Morph& morph = morphs.emplace_back(Morph{std::move(name), {}, {}});
    for (size_t i = 0; i < vertices.size(); i++) {
        morph.positions.push_back(pose.vertices[i].position - vertices[i].position);
        morph.normals.push_back(pose.vertices[i].normal - vertices[i].normal);
    }
    return true;
}

bool FieldValue<std::shared_ptr<const Mesh>>::Read(const FieldSource& source, std::shared_ptr<const Mesh>& value) {
    value = source.text.empty() ? nullptr : Mesh::Load(std::string(source.text));
    return value || source.text.empty();
}
