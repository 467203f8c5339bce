#include "customization/looks/MaterialSharer.h"

#include "engine/objects/TypeInfo.h"

REGISTER(MaterialSharer) {
    FIELDS(RendererToShareWith);
}

void MaterialSharer::OnMaterialChanged() {
    Renderer* own = Get<Renderer>();
    if (!own) return;
    const std::vector<std::shared_ptr<Material>> materials = own->OwnMaterials();
    for (const Ref<Renderer>& renderer : RendererToShareWith)
        if (renderer) renderer->SetSharedMaterials(materials);
}
