/*
 * Holds the effects that alter a graphic's triangles or that texts draw themselves. Setters store
 * their value and mark the graphics on the same object for rebuilding; the effect shows once they
 * are built anew. Shadow adds a copy behind the mesh, while TextGradient recolours the vertices in
 * place.
 */
#include "engine/canvas/Effects.h"

#include <algorithm>

#include "engine/objects/TypeInfo.h"

namespace {

/// The same triangles in one colour, shifted, behind what is there.
void AddBehind(CanvasMesh& mesh, Vector2 offset, const Color& color) {
    Color32 shade = ToColor32(color);
    CanvasMesh both = mesh;
    uint32_t count = static_cast<uint32_t>(mesh.vertices.size()), indexCount = static_cast<uint32_t>(mesh.indices.size());
    for (CanvasVertex& vertex : both.vertices) {
        vertex.position += offset;
        // The shade's opacity follows each vertex: 200 at an alpha of 0.5 becomes 100.
        shade.a = static_cast<uint8_t>(static_cast<float>(vertex.color.a) * color.a);
        vertex.color = shade;
    }
    both.vertices.insert(both.vertices.end(), mesh.vertices.begin(), mesh.vertices.end());
    // The shifted copy keeps the first indices and so is drawn first, underneath. The originals
    // move up by the vertex count: with 4 vertices, index 2 becomes 6. Runs move by the index
    // count in the same way.
    for (uint32_t index : mesh.indices) both.indices.push_back(count + index);
    for (const CanvasMesh::Run& run : mesh.runs) both.runs.push_back({run.texture, indexCount + run.firstIndex});
    mesh = std::move(both);
}

}  // namespace

void MeshEffect::MarkForRebuild() {
    for (Graphic* graphic : Object().GetAll<Graphic>()) graphic->MarkForRebuild();
}

REGISTER(Outline) {
    Field("colour", &Outline::SetColor);
    Field("width", &Outline::SetWidth);
}
void Outline::SetColor(const Color& value) {
    color = value;
    MarkForRebuild();
}
void Outline::SetWidth(float units) {
    width = std::max(units, 0.0f);
    MarkForRebuild();
}
REGISTER(Shadow) {
    Field("colour", &Shadow::SetColor);
    Field("offset", &Shadow::SetOffset);
}
void Shadow::SetColor(const Color& value) {
    color = value;
    MarkForRebuild();
}
void Shadow::SetOffset(Vector2 units) {
    offset = units;
    MarkForRebuild();
}
void Shadow::Change(CanvasMesh& mesh) {
    AddBehind(mesh, offset, color);
}

REGISTER(TextGradient) {
    Field("top", &TextGradient::SetTop);
    Field("bottom", &TextGradient::SetBottom);
}
void TextGradient::SetTop(const Color& value) {
    SetColors(value, bottom);
}
void TextGradient::SetBottom(const Color& value) {
    SetColors(top, value);
}
void TextGradient::SetColors(const Color& newTop, const Color& newBottom) {
    top = newTop;
    bottom = newBottom;
    MarkForRebuild();
}
Color32 TextGradient::At(float height, Color32 color) const {
    return ToColor32(Color(color) * Color::Lerp(bottom, top, height));
}
void TextGradient::Change(CanvasMesh& mesh) {
    // The search for the lowest and highest vertex needs at least one.
    if (mesh.vertices.empty()) return;
    auto [low, high] = std::ranges::minmax(mesh.vertices, {}, [](const CanvasVertex& vertex) { return vertex.position.y; });
    // Heights are relative to this mesh: between 10 and 30, a vertex at 20 gets the even mix.
    for (CanvasVertex& vertex : mesh.vertices)
        vertex.color = At(Scalar::InverseLerp(low.position.y, high.position.y, vertex.position.y), vertex.color);
}
