#pragma once

#include <vector>

#include "engine/picture/FlatRenderer.h"

/// Throws a picture along its object's forward direction onto the meshes there, such as the soft shadow of a ball. It fades towards the far
/// end, and where the ground lies in the shade already.
class Projector final : public FlatRenderer {
public:
    float nearClip = 0, farClip = 5;
    bool orthographic = true;
    float orthographicSize = 0.5f;  // half of the height of the picture
    float fieldOfView = 30;
    float aspectRatio = 1;
    uint32_t ignoreLayers = 0;  // one bit for each
    Color color = Color::white;
    float leftInShade = 0.5f;  // the part of it that is seen where no sun comes

protected:
    void Build(const Camera& eye) override;
    const char* UsualMaterial() const override { return "shadow"; }

private:
    /// A mesh that it falls on, as it was when the triangles were cut.
    struct Ground {
        const class MeshRenderer* renderer;
        const class Mesh* mesh;
        uint64_t place;
        bool operator==(const Ground&) const = default;
    };
    std::vector<Ground> GroundsBelow() const;
    void CastOn(const MeshRenderer& ground);

    // Kept as long as neither it nor what it falls on changes
    Matrix4 toPicture;
    Color castColor;
    std::vector<Ground> grounds;
    std::vector<FlatVertex> cast;
    std::vector<uint32_t> castIndices;
};
