#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/canvas/CanvasElement.h"
#include "engine/math/Color.h"

class Material;
class Texture;

/// One corner of a triangle on a canvas, around the pivot of its rectangle.
struct CanvasVertex {
    Vector2 position, uv;
    Color32 color;
};

/// The triangles of a graphic, in drawing order. Each run of them shows one texture.
struct CanvasMesh {
    struct Run {
        std::shared_ptr<Texture> texture;  // white when empty
        uint32_t firstIndex = 0;
    };
    std::vector<CanvasVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Run> runs;

    void Clear();
    /// What is added from now on shows this texture.
    void Use(const std::shared_ptr<Texture>& texture);
    /// Both rectangles are lower left corner and size; v counts downwards, so the area on the texture goes from its upper to its lower
    /// edge.
    void AddQuad(const Rect& place, const Rect& area, Color32 color);
    void AddTriangle(uint32_t a, uint32_t b, uint32_t c);
};

/// Anything that is drawn on a canvas.
class Graphic : public CanvasElement {
public:
    const Color& GetColor() const { return color; }
    void SetColor(const Color& value);
    void SetAlpha(float alpha) { SetColor(color.WithAlpha(alpha)); }

    /// Whether a tap on its rectangle ends here. Images do, texts don't.
    bool IsTouchable() const { return touchable; }
    void SetTouchable(bool on) { touchable = on; }

    // Materials
    /// Null shows it plainly.
    const std::shared_ptr<Material>& GetMaterial() const { return material; }
    void SetMaterial(std::shared_ptr<Material> value);
    void SetMaterialNamed(const std::string& name);
    /// A copy that belongs to this graphic alone, made at the first call: `image->OwnMaterial()->SetFloat("_EffectAmount", 1)`.
    /// Null when it has no material.
    const std::shared_ptr<Material>& OwnMaterial();

    /// Draw it anew, although no setter was called.
    void MarkForRebuild() { version++; }

    /// Puts the triangles into an empty mesh. `pixelsPerUnit` says how sharp it will be seen. Runs only when something changed.
    virtual void BuildMesh(CanvasMesh& mesh, float pixelsPerUnit) = 0;

protected:
    /// The colour that the mesh is built with; opacity of the groups comes on top.
    Color32 Tint() const;
    uint32_t version = 1;

private:
    friend class CanvasPainter;
    Color color;
    std::shared_ptr<Material> material;
    NotCloned<bool> ownsMaterial;  // a clone makes its own copy when it asks for one
    bool touchable = true;

    struct Drawn {
        CanvasMesh mesh;
        uint32_t version = 0, shape = 0;
        float pixelsPerUnit = 0;
    };
    NotCloned<std::shared_ptr<Drawn>> drawn;
};

/// An invisible area that takes taps, or keeps them from what lies behind.
class TouchArea final : public Graphic {
public:
    void BuildMesh(CanvasMesh&, float) override {}
};
