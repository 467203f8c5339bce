#pragma once

#include "engine/math/Matrix4.h"
#include "engine/objects/Ref.h"
#include "engine/picture/Mesh.h"
#include "engine/picture/Renderer.h"

/// Shows a mesh at the place of its object. Each part of the mesh has its own material; without materials of its own it takes those that
/// the mesh names.
class MeshRenderer final : public Renderer {
public:
    std::string part;                // shows only the parts of this name; all when empty
    std::shared_ptr<Texture> light;  // falls on all parts whose material takes it, as found out when the mesh was made

    const std::shared_ptr<const Mesh>& GetMesh() const { return mesh; }
    void SetMesh(std::shared_ptr<const Mesh> mesh);

    /// How far the mesh goes towards its poses, 0 to 100 each.
    float MorphWeight(int pose) const;
    void SetMorphWeight(int pose, float weight);

    /// The objects that move the joints of the mesh, in their order; the mesh keeps its plain pose while one is missing.
    void SetJoints(std::vector<Ref<SceneObject>> joints);

    void OnWake() override;

protected:
    void Show(Figure& figure, const Camera& eye) override;
    void ShowAnew() override { shownMesh = nullptr; }

private:
    bool HasPose() const;
    uint64_t JointsVersion() const;
    std::vector<MeshFile::Vertex> Posed() const;
    void TakeNamedMaterials();

    std::shared_ptr<const Mesh> mesh;
    std::vector<float> weights;
    std::vector<Ref<SceneObject>> joints;
    std::vector<std::string> morphs;  // meshes with the poses
    bool poseChanged = false;
    uint64_t shownJoints = 0;
    uint32_t shownMaterials = 0;
    const Mesh* shownMesh = nullptr;
    template <typename T>
    friend class Registration;
};
