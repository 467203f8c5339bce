#pragma once

#include "engine/picture/FlatRenderer.h"
#include "engine/picture/Texture.h"

/// A flat picture that stands in the world, facing back along its object's forward direction.
class PictureRenderer : public FlatRenderer {
public:
    std::shared_ptr<Texture> texture;
    Rect area{0, 0, 1, 1};  // the part of the texture that is shown, 0..1, y downwards from the upper edge
    Vector2 size{1, 1};     // in the object's units
    Vector2 pivot{0.5f, 0.5f};
    Color color = Color::white;
    bool flipX = false, flipY = false;
    bool facesCamera = false;

protected:
    void Build(const Camera& eye) override;
    std::shared_ptr<Texture> MainTexture() const override { return texture; }
    const char* UsualMaterial() const override { return "picture"; }
};
