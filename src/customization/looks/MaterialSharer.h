#pragma once

#include <vector>

#include "engine/picture/Renderer.h"

/// Other renderers show this one's very materials, whatever is painted on them later.
class MaterialSharer final : public Component {
public:
    std::vector<Ref<Renderer>> RendererToShareWith;

    void OnMaterialChanged();
    void OnStart() override { OnMaterialChanged(); }
};
