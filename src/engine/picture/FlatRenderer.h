#pragma once

#include "engine/picture/FlatBatch.h"
#include "engine/picture/Renderer.h"

/// Things without thickness that are put together anew for every frame: sprites, lines, trails, particles. They blend and cast no shadow.
class FlatRenderer : public Renderer {
protected:
    FlatRenderer() = default;
    FlatRenderer(const FlatRenderer& other) : Renderer(other) {}  // what was put together belongs to one frame

    /// Adds triangles to the lists below, in world places.
    virtual void Build(const Camera& eye) = 0;
    virtual std::shared_ptr<Texture> MainTexture() const { return nullptr; }
    /// The material when the designer chose none.
    virtual const char* UsualMaterial() const { return "puff"; }

    void AddQuad(const Vector3& center, const Vector3& right, const Vector3& up, const Rect& uv, Color32 color);

    std::vector<FlatVertex> vertices;
    std::vector<uint32_t> indices;

private:
    void Show(Figure& figure, const Camera& eye) final;
    void ShowAnew() final { isShown = false; }

    // What the figure has: the same once more isn't a change, for which the picture would be drawn again.
    std::vector<FlatVertex> shownVertices;
    std::vector<uint32_t> shownIndices;
    std::shared_ptr<Material> shownMaterial;
    std::shared_ptr<Texture> shownTexture;
    bool isShown = false;
};
