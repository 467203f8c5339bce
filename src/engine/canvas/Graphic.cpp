/*
 * Collects the triangles of canvas graphics and keeps the colour and material they are drawn with.
 * Use opens a run for a texture, and indices added after it belong to that run until another one
 * starts. The colour and material setters raise version, which marks a mesh built earlier as out
 * of date.
 */
#include "engine/canvas/Graphic.h"

#include "engine/objects/TypeInfo.h"
#include "engine/picture/Material.h"
#include "engine/picture/Texture.h"

REGISTER(Graphic) {
    Field("colour", &Graphic::SetColor);
    Field("opacity", &Graphic::SetAlpha);
    Field("touchable", &Graphic::SetTouchable);
    Field("material", &Graphic::SetMaterialNamed);
}
REGISTER(TouchArea, Graphic) {}

void CanvasMesh::Clear() {
    vertices.clear();
    indices.clear();
    runs.clear();
}

void CanvasMesh::Use(const std::shared_ptr<Texture>& texture) {
    // A run stores no end: it reaches to firstIndex of the next one. Going back to an earlier
    // texture opens a new run, which keeps the drawing order.
    if (runs.empty() || runs.back().texture != texture) runs.push_back({texture, static_cast<uint32_t>(indices.size())});
}

void CanvasMesh::AddTriangle(uint32_t a, uint32_t b, uint32_t c) {
    indices.insert(indices.end(), {a, b, c});
}

void CanvasMesh::AddQuad(const Rect& place, const Rect& area, Color32 color) {
    // Indices count over the whole mesh: behind 4 vertices the triangles are 4 5 6 and 4 6 7.
    uint32_t first = static_cast<uint32_t>(vertices.size());
    vertices.push_back({{place.XMin(), place.YMin()}, {area.x, area.y + area.height}, color});
    vertices.push_back({{place.XMin(), place.YMax()}, {area.x, area.y}, color});
    vertices.push_back({{place.XMax(), place.YMax()}, {area.x + area.width, area.y}, color});
    vertices.push_back({{place.XMax(), place.YMin()}, {area.x + area.width, area.y + area.height}, color});
    AddTriangle(first, first + 1, first + 2);
    AddTriangle(first, first + 2, first + 3);
}

void Graphic::SetColor(const Color& value) {
    if (color == value) return;
    color = value;
    version++;
}

void Graphic::SetMaterial(std::shared_ptr<Material> value) {
    material = std::move(value);
    // The new material may be shared, so OwnMaterial has to copy again.
    ownsMaterial = false;
    version++;
}
void Graphic::SetMaterialNamed(const std::string& name) {
    SetMaterial(name.empty() ? nullptr : Material::Find(std::string_view(name)));
}

const std::shared_ptr<Material>& Graphic::OwnMaterial() {
    if (material && !*ownsMaterial) {
        material = material->Copy();
        ownsMaterial = true;
        version++;
    }
    return material;
}

Color32 Graphic::Tint() const {
    return ToColor32(color);
}
