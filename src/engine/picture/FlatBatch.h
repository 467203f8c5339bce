#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Matrix4.h"
#include "engine/math/Rect.h"
#include "engine/math/Vector.h"

class Material;
class Texture;

struct FlatVertex {
    Vector3 position;
    Vector2 uv;
    Color32 color;  // straight opacity; multiplied with the texture

    bool operator==(const FlatVertex&) const = default;
};

/// Many flat, coloured, textured triangles that are drawn together: text, images, everything a canvas shows.
/// Hand over what changed, when it changed; a frame without a change costs one look at a number.
/// Triangles are seen from both sides, are drawn in the order of the indices, and blend over what lies behind them.
class FlatBatch {
public:
    /// A run of indices with one look: one draw call.
    struct Section {
        uint32_t firstIndex = 0, indexCount = 0;
        std::shared_ptr<Texture> texture;    // white when empty; becomes "_MainTex" of the material
        std::shared_ptr<Material> material;  // the plain "flat" one when empty; may be shared, nothing in it is changed
        std::optional<Rect> clip;            // in the units of the positions; nothing is drawn outside
    };

    FlatBatch();
    ~FlatBatch();
    FlatBatch(const FlatBatch&) = delete;

    void SetGeometry(std::vector<FlatVertex> vertices, std::vector<uint32_t> indices, std::vector<Section> sections);
    /// Same triangles, other places or colours: cheaper than new geometry.
    void SetVertices(uint32_t first, std::span<const FlatVertex> vertices);
    /// Same triangles, other looks or clips.
    void SetSections(std::vector<Section> sections);

    void SetVisible(bool on);
    /// Hides whatever lies behind it on the whole screen.
    void SetCovers(bool covers) { coversScreen = covers; }
    /// Over the pictures of all cameras. Positions are pixels of the screen, from its lower left corner; a higher order lies on top.
    void ShowOnScreen(int order);
    /// In the world, seen by every camera that sees the layer. `place` brings the positions into the world. Things with a higher order are
    /// drawn over those with a lower one; within order 0 the nearer lies on top. Solid things in front hide it either way.
    void ShowInWorld(const Matrix4& place, int layer, int order);

private:
    friend class Picture;
    /// Null while there is nothing to see.
    const class Figure* Show();

    std::vector<FlatVertex> vertices;
    std::vector<uint32_t> indices;
    std::vector<Section> sections;
    Matrix4 place;
    int layer = 0, order = 0;
    bool visible = true, coversScreen = false;
    bool newGeometry = true, newSections = true;
    uint32_t firstNewVertex = 0, endNewVertex = 0;
    std::unique_ptr<Figure> figure;
};
