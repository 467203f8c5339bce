#include "engine/picture/MeshRenderer.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/picture/Figure.h"
#include "engine/picture/Texture.h"

REGISTER(MeshRenderer, Renderer) {
    Field("mesh", &MeshRenderer::SetMesh);
    FIELDS(part, light, morphs, joints);
}

void MeshRenderer::OnWake() {
    if (mesh && !morphs.empty()) {
        auto own = std::make_shared<Mesh>(static_cast<const MeshFile&>(*mesh));
        for (const std::string& pose : morphs)
            if (std::shared_ptr<const Mesh> other = Mesh::Load(pose)) own->AddMorph(pose, *other);
        mesh = own;
    }
    TakeNamedMaterials();
    if (!light) return;
    light->DecodeAhead();
    for (int i = 0; i < int(materials.size()); ++i)
        if (materials[size_t(i)]->HasProperty("_Light")) OwnMaterial(i)->SetTexture("_Light", light);
}

void MeshRenderer::SetMesh(std::shared_ptr<const Mesh> next) {
    mesh = std::move(next);
    poseChanged = true;
    TakeNamedMaterials();
}

void MeshRenderer::TakeNamedMaterials() {
    if (!mesh || !materials.empty()) return;
    std::vector<std::shared_ptr<Material>> named;
    for (const MeshFile::Part& part : mesh->parts) named.push_back(Material::Find(part.material.empty() ? "prop" : part.material));
    SetSharedMaterials(std::move(named));
}

// Poses

float MeshRenderer::MorphWeight(int pose) const {
    auto at = static_cast<size_t>(pose);
    return at < weights.size() ? weights[at] : 0;
}

void MeshRenderer::SetMorphWeight(int pose, float weight) {
    if (MorphWeight(pose) == weight) return;
    auto at = static_cast<size_t>(pose);
    if (at >= weights.size()) weights.resize(at + 1);
    weights[at] = weight;
    poseChanged = true;
}

void MeshRenderer::SetJoints(std::vector<Ref<SceneObject>> next) {
    joints = std::move(next);
    poseChanged = true;
}

bool MeshRenderer::HasPose() const {
    bool isHeld = !mesh->joints.empty() && joints.size() >= mesh->joints.size();
    return isHeld || std::any_of(weights.begin(), weights.end(), [](float weight) { return weight != 0; });
}

uint64_t MeshRenderer::JointsVersion() const {
    uint64_t sum = 0;
    for (const Ref<SceneObject>& joint : joints)
        if (joint) sum = sum * 31 + joint->PlaceVersion();
    return sum;
}

std::vector<MeshFile::Vertex> MeshRenderer::Posed() const {
    std::vector<MeshFile::Vertex> vertices = mesh->vertices;
    for (size_t pose = 0; pose < std::min(weights.size(), mesh->morphs.size()); pose++) {
        float share = weights[pose] / 100;
        if (share == 0) continue;
        for (size_t i = 0; i < vertices.size(); i++) {
            vertices[i].position += mesh->morphs[pose].positions[i] * share;
            vertices[i].normal = (vertices[i].normal + mesh->morphs[pose].normals[i] * share).Normalized();
        }
    }
    if (mesh->joints.empty() || joints.size() < mesh->joints.size()) return vertices;

    Matrix4 toMesh = Matrix4::Place(Object().Position(), Object().Rotation(), Object().Scale()).Inverse();
    std::vector<Matrix4> moves;
    for (size_t i = 0; i < mesh->joints.size(); i++) {
        if (!joints[i]) return vertices;
        const SceneObject& joint = *joints[i];
        moves.push_back(toMesh * Matrix4::Place(joint.Position(), joint.Rotation(), joint.Scale()) * mesh->joints[i].fromMesh);
    }
    for (size_t i = 0; i < vertices.size(); i++) {
        const Mesh::Grip& grip = mesh->grips[i];
        Vector3 position, normal;
        for (size_t k = 0; k < 4; k++) {
            if (grip.share[k] == 0) continue;
            position += moves[grip.joint[k]].Point(vertices[i].position) * grip.share[k];
            normal += moves[grip.joint[k]].Direction(vertices[i].normal) * grip.share[k];
        }
        vertices[i].position = position;
        vertices[i].normal = normal.Normalized();
    }
    return vertices;
}

// Drawing

void MeshRenderer::Show(Figure& figure, const Camera&) {
    if (!mesh) return figure.SetParts({});
    uint64_t jointsVersion = joints.empty() ? 0 : JointsVersion() * 31 + Object().PlaceVersion();
    bool isNew = shownMesh != mesh.get();
    if (isNew || poseChanged || jointsVersion != shownJoints) {
        if (HasPose())
            figure.UsePose(mesh, Posed());
        else
            figure.UseMesh(mesh);
        poseChanged = false;
        shownJoints = jointsVersion;
        shownMesh = mesh.get();
    }
    if (isNew || shownMaterials != materialsVersion) {
        std::vector<Figure::Part> parts;
        for (size_t i = 0; i < mesh->parts.size(); i++) {
            if (materials.empty()) break;
            if (!part.empty() && mesh->parts[i].name != part) continue;
            const std::shared_ptr<Material>& material = materials[std::min(i, materials.size() - 1)];
            if (material) parts.push_back({mesh->parts[i].firstIndex, mesh->parts[i].indexCount, material, nullptr, {}});
        }
        figure.SetParts(std::move(parts));
        shownMaterials = materialsVersion;
    }
    figure.SetPlace(Matrix4::Place(Object().Position(), Object().Rotation(), Object().Scale()));
}
