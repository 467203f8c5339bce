#pragma once

#include "engine/picture/FlatRenderer.h"

/// Throws a picture along its object's forward direction onto the meshes there, such as the soft shadow of a ball. It fades towards the far
/// end.
class Projector final : public FlatRenderer {
public:
    float nearClip = 0, farClip = 5;
    bool orthographic = true;
    float orthographicSize = 0.5f;  // half of the height of the picture
    float fieldOfView = 30;
    float aspectRatio = 1;
    uint32_t ignoreLayers = 0;  // one bit for each
    Color color = Color::white;

protected:
    void Build(const Camera& eye) override;
    const char* UsualMaterial() const override { return "shadow"; }

private:
    void CastOn(const class MeshRenderer& ground, const Matrix4& toPicture, const Camera& eye);
};
