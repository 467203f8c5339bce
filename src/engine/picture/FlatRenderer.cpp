#include "engine/picture/FlatRenderer.h"

#include <utility>

#include "engine/objects/SceneObject.h"
#include "engine/picture/Figure.h"

REGISTER(FlatRenderer, Renderer) {}

void FlatRenderer::Show(Figure& figure, const Camera& eye) {
    vertices.clear();
    indices.clear();
    Build(eye);
    const bool wasShown = std::exchange(isShown, false);
    if (indices.empty()) return figure.SetParts({});
    if (materials.empty()) SetSharedMaterial(Material::Find(UsualMaterial()));
    if (!materials[0]) return figure.SetParts({});
    isShown = true;
    std::shared_ptr<Texture> texture = MainTexture();
    if (wasShown && vertices == shownVertices && indices == shownIndices && materials[0] == shownMaterial && texture == shownTexture)
        return;
    shownVertices = vertices;
    shownIndices = indices;
    shownMaterial = materials[0];
    shownTexture = texture;
    figure.UseTriangles(vertices, indices);
    figure.SetParts({{0, static_cast<uint32_t>(indices.size()), materials[0], std::move(texture), {}}});
}

void FlatRenderer::AddQuad(const Vector3& center, const Vector3& right, const Vector3& up, const Rect& uv, Color32 color) {
    auto first = static_cast<uint32_t>(vertices.size());
    vertices.push_back({center - right - up, {uv.x, uv.YMax()}, color});
    vertices.push_back({center - right + up, {uv.x, uv.y}, color});
    vertices.push_back({center + right + up, {uv.XMax(), uv.y}, color});
    vertices.push_back({center + right - up, {uv.XMax(), uv.YMax()}, color});
    for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u}) indices.push_back(first + corner);
}
