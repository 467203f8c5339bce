#include "engine/picture/Figure.h"

#include <filament/Engine.h>
#include <filament/MaterialInstance.h>
#include <filament/RenderableManager.h>
#include <filament/TransformManager.h>
#include <utils/EntityManager.h>

#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "engine/picture/CardFigure.h"
#include "engine/picture/CardMath.h"
#include "engine/picture/Views.h"

using filament::RenderableManager;

namespace {

template <typename Descriptor, typename T>
Descriptor Copy(std::span<const T> data) {
    void* copy = std::malloc(data.size_bytes());
    std::memcpy(copy, data.data(), data.size_bytes());
    return Descriptor(copy, data.size_bytes(), [](void* buffer, size_t, void*) { std::free(buffer); });
}

/// Room for what is there now and some more, so that things that grow don't get a new buffer every time.
size_t RoomFor(size_t count) {
    return std::max<size_t>(64, count + count / 2);
}

}  // namespace

Figure::Figure() : state(std::make_unique<State>()) {
    state->entity = utils::EntityManager::get().create();
}

Figure::~Figure() {
    Hide();
    if (!IsStale()) Gpu::Current()->engine.destroy(state->entity);
    utils::EntityManager::get().destroy(state->entity);
}

bool Figure::IsStale() const {
    return state->generation != Gpu::Generation();
}

// Triangles

void Figure::UseMesh(std::shared_ptr<const Mesh> next) {
    mesh = std::move(next);
    middle = (mesh->lowest + mesh->highest) * 0.5f;
    half = (mesh->highest - mesh->lowest) * 0.5f;
    state->vertices.Reset();
    isFlat = false;
    mustBuild = true;
}

void Figure::UsePose(std::shared_ptr<const Mesh> next, const std::vector<MeshFile::Vertex>& vertices) {
    Gpu& gpu = *Gpu::Current();
    if (mesh != next || !state->vertices.Get()) {
        UseMesh(std::move(next));
        state->vertices.Reset(gpu.MakeVertexBuffer(vertices.size()));
    }
    gpu.Fill(*state->vertices.Get(), vertices);

    Vector3 low = vertices.front().position, high = low;
    for (const MeshFile::Vertex& vertex : vertices) {
        low = Vector3::Min(low, vertex.position);
        high = Vector3::Max(high, vertex.position);
    }
    middle = (low + high) * 0.5f;
    half = (high - low) * 0.5f;
    mustBuild = true;
}

void Figure::UseTriangles(std::span<const FlatVertex> vertices, std::span<const uint32_t> indices) {
    using filament::VertexAttribute, filament::VertexBuffer, filament::IndexBuffer;
    filament::Engine& engine = Gpu::Current()->engine;
    isFlat = true;
    if (vertices.empty() || indices.empty()) return;
    if (!state->vertices.Get() || state->vertexRoom < vertices.size()) {
        state->vertexRoom = RoomFor(vertices.size());
        state->vertices.Reset(
            VertexBuffer::Builder()
                .vertexCount(static_cast<uint32_t>(state->vertexRoom))
                .bufferCount(1)
                .attribute(VertexAttribute::POSITION, 0, VertexBuffer::AttributeType::FLOAT3, offsetof(FlatVertex, position),
                           sizeof(FlatVertex))
                .attribute(VertexAttribute::UV0, 0, VertexBuffer::AttributeType::FLOAT2, offsetof(FlatVertex, uv), sizeof(FlatVertex))
                .attribute(VertexAttribute::COLOR, 0, VertexBuffer::AttributeType::UBYTE4, offsetof(FlatVertex, color), sizeof(FlatVertex))
                .normalized(VertexAttribute::COLOR)
                .build(engine));
        mustBuild = true;
    }
    if (!state->indices.Get() || state->indexRoom < indices.size()) {
        state->indexRoom = RoomFor(indices.size());
        state->indices.Reset(IndexBuffer::Builder()
                                 .indexCount(static_cast<uint32_t>(state->indexRoom))
                                 .bufferType(IndexBuffer::IndexType::UINT)
                                 .build(engine));
        mustBuild = true;
    }
    ChangeVertices(0, vertices);
    state->indices.Get()->setBuffer(engine, Copy<IndexBuffer::BufferDescriptor>(indices));
}

void Figure::ChangeVertices(uint32_t first, std::span<const FlatVertex> vertices) {
    if (vertices.empty()) return;
    Gpu::Current()->views->Changed(uint64_t{1} << layer);
    state->vertices.Get()->setBufferAt(Gpu::Current()->engine, 0, Copy<filament::VertexBuffer::BufferDescriptor>(vertices),
                                       first * static_cast<uint32_t>(sizeof(FlatVertex)));
    middle = vertices[vertices.size() / 2].position;  // only tells what lies behind what
}

// Looks and place

void Figure::SetParts(std::vector<Part> next) {
    if (next.empty() && parts.empty()) return;
    Gpu::Current()->views->Changed(uint64_t{1} << layer);
    if (next.size() != parts.size()) mustBuild = true;
    parts = std::move(next);
    indexCount = 0;
    for (const Part& part : parts) indexCount += part.indexCount;
    if (mustBuild) return;
    RenderableManager& things = Gpu::Current()->engine.getRenderableManager();
    auto thing = things.getInstance(state->entity);
    for (size_t i = 0; i < parts.size(); i++)
        things.setGeometryAt(thing, i, RenderableManager::PrimitiveType::TRIANGLES, parts[i].firstIndex, parts[i].indexCount);
}

void Figure::SetPlace(const Matrix4& next) {
    if (next == place) return;
    Gpu::Current()->views->Changed(uint64_t{1} << layer);
    place = next;
    if (mustBuild) return;
    filament::TransformManager& places = Gpu::Current()->engine.getTransformManager();
    places.setTransform(places.getInstance(state->entity), ToCard(place));
}

void Figure::SetShadows(bool nextCasts, bool nextReceives) {
    if (casts == nextCasts && receives == nextReceives) return;
    casts = nextCasts;
    receives = nextReceives;
    mustBuild = true;
}

void Figure::SetOrder(int next) {
    if (next == order) return;
    Gpu::Current()->views->Changed(uint64_t{1} << layer);
    if ((next == 0) != (order == 0)) mustBuild = true;
    order = next;
}

void Figure::Hide() {
    if (!IsStale()) Gpu::Current()->views->Remove(*this);
}

void Figure::Show() {
    Gpu& gpu = *Gpu::Current();
    if (state->looks.size() != parts.size()) state->looks = std::vector<Gpu::Look>(parts.size());
    state->instances.resize(parts.size());
    RenderableManager& things = gpu.engine.getRenderableManager();
    for (size_t i = 0; i < parts.size(); i++) {
        const Part& part = parts[i];
        filament::MaterialInstance* instance =
            part.texture || part.clip ? state->looks[i].Refresh(gpu, *part.material, part.texture) : gpu.Of(*part.material);
        if (part.texture && !part.clip) instance->unsetScissor();  // it may have had a clip before
        if (state->instances[i] != instance && !mustBuild) things.setMaterialInstanceAt(things.getInstance(state->entity), i, instance);
        state->instances[i] = instance;
    }
    if (mustBuild) Build();
    gpu.views->Place(*this);
}

void Figure::Build() {
    filament::Engine& engine = Gpu::Current()->engine;
    engine.getRenderableManager().destroy(state->entity);
    mustBuild = parts.empty();
    if (parts.empty()) return;
    Gpu::Current()->views->Changed(uint64_t{1} << layer);

    filament::VertexBuffer* vertices = state->vertices.Get();
    filament::IndexBuffer* indices = state->indices.Get();
    if (!isFlat) {
        Gpu::Geometry shared = Gpu::Current()->Of(*mesh);
        indices = shared.indices;
        if (!vertices) vertices = shared.vertices;
    }

    RenderableManager::Builder builder(parts.size());
    builder.boundingBox({{middle.x, middle.y, middle.z}, {std::max(half.x, 1e-3f), std::max(half.y, 1e-3f), std::max(half.z, 1e-3f)}});
    builder.culling(!isFlat && order == 0).castShadows(casts && !isFlat).receiveShadows(receives && !isFlat);
    if (layer > onScreen)
        builder.priority(7);  // backgrounds come last, where nothing solid hides them
    else if (isFlat)
        builder.priority(5);  // trails and splashes after the water that they are seen on: its middle may be nearer than they are
    for (size_t i = 0; i < parts.size(); i++) {
        builder.geometry(i, RenderableManager::PrimitiveType::TRIANGLES, vertices, indices, parts[i].firstIndex, parts[i].indexCount);
        builder.material(i, state->instances[i]);
        builder.blendOrder(i, static_cast<uint16_t>(i));
    }
    builder.build(engine, state->entity);

    filament::TransformManager& places = engine.getTransformManager();
    if (places.hasComponent(state->entity))
        places.setTransform(places.getInstance(state->entity), ToCard(place));
    else
        places.create(state->entity, {}, ToCard(place));
}
