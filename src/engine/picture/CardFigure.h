#pragma once

#include <filament/IndexBuffer.h>
#include <filament/VertexBuffer.h>
#include <utils/Entity.h>

#include "engine/picture/Figure.h"

/// The renderer's side of a figure: only for files that know the renderer.
struct Figure::State {
    unsigned generation = Gpu::Generation();
    utils::Entity entity;
    OnCard<filament::VertexBuffer> vertices;
    OnCard<filament::IndexBuffer> indices;
    size_t vertexRoom = 0, indexRoom = 0;
    std::vector<Gpu::Look> looks;                        // of the parts that don't show their material as it is
    std::vector<filament::MaterialInstance*> instances;  // of all parts
    uint64_t scenes = 0;                                 // one bit for each scene that it is in
};
