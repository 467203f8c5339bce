#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Graphic.h"
#include "engine/picture/FlatBatch.h"

class Pressable;

/// Turns what stands on one canvas into as few draw calls as its order allows, and only when something changed.
class CanvasPainter {
public:
    void Draw(Canvas& canvas);
    void Hide() { batch.SetVisible(false); }
    int DrawCalls() const { return drawCalls; }
    /// How often the triangles were put together.
    static uint64_t PaintedCount();
    /// For whoever measures canvases without a renderer: as if somebody looked.
    static inline bool alwaysPaints = false;

private:
    /// What an element inherits from those around it.
    struct Surroundings {
        Matrix4 toCanvas;
        Color tint;
        std::optional<Rect> clip;
        std::shared_ptr<Material> material;  // for graphics without one of their own
        bool usable = true;
        float scale = 1;  // how large it is seen, compared with the canvas
    };
    using Triangles = std::span<const uint32_t>;  // three corners each

    /// Triangles with one look. A later graphic joins an earlier layer when nothing in between lies under it.
    struct Layer {
        std::shared_ptr<Texture> texture;
        std::shared_ptr<Material> material;
        std::vector<FlatVertex> vertices;
        std::vector<uint32_t> indices;
        std::vector<Rect> places;
        uint64_t cells = 0;  // the parts of the canvas that it touches, as a quick first answer

        void Add(Triangles triangles, const std::vector<FlatVertex>& from);
        /// Only what lies in the window.
        void AddWithin(const Rect& window, Triangles triangles, const std::vector<FlatVertex>& from);
    };

    void Scan(const SceneObject& object);
    void Mix(uint64_t value);
    void Mix(float value);

    void Paint(const SceneObject& object, const Surroundings& around);
    static void Press(const Pressable& pressable, const RectPlace& place, Surroundings& around);
    void PaintGraphic(Graphic& graphic, const RectPlace& place, const Surroundings& around);
    const CanvasMesh& MeshOf(Graphic& graphic, const RectPlace& place, float scale) const;
    Layer& LayerFor(const std::shared_ptr<Texture>& texture, const std::shared_ptr<Material>& material, const Rect& place);
    uint64_t CellsOf(const Rect& place) const;
    void HandOver();

    const SceneObject* root = nullptr;  // while it is painted
    FlatBatch batch;
    uint64_t signature = 0, signatureThen = 0;
    bool isPainted = false;        // as the signature says
    bool hasIndependents = false;  // groups that may be seen inside invisible ones
    std::vector<Layer> layers;
    size_t layerCount = 0;  // the others are kept for their memory
    Rect area;
    bool isOnScreen = false;
    bool coversScreen = false;  // with a solid picture: whatever was painted before it is left out
    float pixelsPerUnit = 1;
    int drawCalls = 0;
    Matrix4 placeThen;
    int orderThen = 0, layerThen = -1;
    std::optional<CanvasSpace> spaceThen;
};
