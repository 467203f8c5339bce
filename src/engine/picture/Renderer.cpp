#include "engine/picture/Renderer.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/picture/Figure.h"
#include "engine/picture/Stage.h"

REGISTER(Renderer) {
    FIELDS(sortingOrder, castShadows, receiveShadows);
    Field("materials", &Renderer::SetSharedMaterials);
}

Renderer::Renderer() = default;
Renderer::~Renderer() = default;

Renderer::Renderer(const Renderer& other)
    : Component(other),
      sortingOrder(other.sortingOrder),
      castShadows(other.castShadows),
      receiveShadows(other.receiveShadows),
      materials(other.materials),
      isOwn(other.isOwn) {
    for (size_t i = 0; i < isOwn.size(); i++)
        if (isOwn[i]) materials[i] = materials[i]->Copy();
}

void Renderer::OnEnable() {
    Stage::Current().renderers.push_back(this);
}

void Renderer::OnDisable() {
    std::erase(Stage::Current().renderers, this);
    if (figure) figure->Hide();
}

void Renderer::SetSharedMaterials(std::vector<std::shared_ptr<Material>> shared) {
    materials = std::move(shared);
    isOwn.clear();
    materialsVersion++;
}

std::shared_ptr<Material> Renderer::SharedMaterial(int index) const {
    auto at = static_cast<size_t>(index);
    return at < materials.size() ? materials[at] : nullptr;
}

void Renderer::SetSharedMaterial(std::shared_ptr<Material> shared, int index) {
    auto at = static_cast<size_t>(index);
    if (at >= materials.size()) materials.resize(at + 1);
    materials[at] = std::move(shared);
    if (at < isOwn.size()) isOwn[at] = false;
    materialsVersion++;
}

std::shared_ptr<Material> Renderer::OwnMaterial(int index) {
    auto at = static_cast<size_t>(index);
    if (at >= materials.size() || !materials[at]) return nullptr;
    isOwn.resize(materials.size());
    if (!isOwn[at]) {
        materials[at] = materials[at]->Copy();
        isOwn[at] = true;
        materialsVersion++;
    }
    return materials[at];
}

std::vector<std::shared_ptr<Material>> Renderer::OwnMaterials() {
    for (size_t i = 0; i < materials.size(); i++) OwnMaterial(static_cast<int>(i));
    return materials;
}
