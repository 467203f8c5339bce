#pragma once

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "engine/math/Matrix4.h"
#include "engine/math/Rect.h"
#include "engine/picture/FlatBatch.h"
#include "engine/picture/Gpu.h"

/// One thing as the renderer holds it: triangles with looks, at a place. For this folder alone.
class Figure {
public:
    /// A run of indices with one look.
    struct Part {
        uint32_t firstIndex = 0, indexCount = 0;
        std::shared_ptr<Material> material;
        std::shared_ptr<Texture> texture;  // in place of the material's main one
        std::optional<Rect> clip;          // in the thing's own units
    };

    Figure();
    ~Figure();
    /// Its renderer has gone: it shows nothing and takes nothing any more.
    bool IsStale() const;

    // Triangles: one of these
    void UseMesh(std::shared_ptr<const Mesh> mesh);
    /// The mesh's triangles with vertices of its own.
    void UsePose(std::shared_ptr<const Mesh> mesh, const std::vector<MeshFile::Vertex>& vertices);
    void UseTriangles(std::span<const FlatVertex> vertices, std::span<const uint32_t> indices);
    void ChangeVertices(uint32_t first, std::span<const FlatVertex> vertices);

    void SetParts(std::vector<Part> parts);
    void SetPlace(const Matrix4& place);
    void SetShadows(bool casts, bool receives);
    /// Its place among things that blend: those of a higher order are drawn over it, whatever the distance.
    void SetOrder(int order);
    void SetLayer(int next) { layer = next; }
    static constexpr int onScreen = 32;  // the layer of what lies over all cameras

    /// Shows it from now on, with all that changed. Once before every frame.
    void Show();
    void Hide();
    size_t PartCount() const { return parts.size(); }
    size_t IndexCount() const { return indexCount; }

private:
    friend class Views;
    struct State;
    void Build();

    std::unique_ptr<State> state;
    std::shared_ptr<const Mesh> mesh;
    std::vector<Part> parts;
    Matrix4 place;
    Vector3 middle, half;  // its bounds, in its own units
    int layer = 0, order = 0;
    size_t indexCount = 0;
    bool casts = false, receives = false, isFlat = false;
    bool mustBuild = true;
};
