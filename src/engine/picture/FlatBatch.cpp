#include "engine/picture/FlatBatch.h"

#include <algorithm>

#include "engine/data/Expect.h"
#include "engine/picture/Figure.h"
#include "engine/picture/Picture.h"
#include "engine/picture/Stage.h"

FlatBatch::FlatBatch() {
    Stage::Current().batches.push_back(this);
    if (World::Exists()) Picture::Current();  // from now on there is something to draw
}
FlatBatch::~FlatBatch() {
    std::erase(Stage::Current().batches, this);
}

void FlatBatch::SetGeometry(std::vector<FlatVertex> nextVertices, std::vector<uint32_t> nextIndices, std::vector<Section> nextSections) {
    vertices = std::move(nextVertices);
    indices = std::move(nextIndices);
    newGeometry = true;
    SetSections(std::move(nextSections));
}

void FlatBatch::SetVertices(uint32_t first, std::span<const FlatVertex> changed) {
    Expect(first + changed.size() <= vertices.size(), "there are not that many vertices");
    std::copy(changed.begin(), changed.end(), vertices.begin() + first);
    firstNewVertex = firstNewVertex == endNewVertex ? first : std::min(firstNewVertex, first);
    endNewVertex = std::max(endNewVertex, first + static_cast<uint32_t>(changed.size()));
}

void FlatBatch::SetSections(std::vector<Section> next) {
    sections = std::move(next);
    for (const Section& section : sections)
        Expect(size_t{section.firstIndex} + section.indexCount <= indices.size(), "a section lies beyond the indices");
    newSections = true;
}

void FlatBatch::SetVisible(bool on) {
    visible = on;
}

void FlatBatch::ShowOnScreen(int nextOrder) {
    place = {};
    layer = Figure::onScreen;
    order = nextOrder;
}

void FlatBatch::ShowInWorld(const Matrix4& nextPlace, int nextLayer, int nextOrder) {
    place = nextPlace;
    layer = nextLayer;
    order = nextOrder;
}

const Figure* FlatBatch::Show() {
    if (!visible || indices.empty()) {
        if (figure) figure->Hide();
        return nullptr;
    }
    if (!figure || figure->IsStale()) {
        figure = std::make_unique<Figure>();
        newGeometry = newSections = true;
    }
    if (newGeometry)
        figure->UseTriangles(vertices, indices);
    else if (firstNewVertex < endNewVertex)
        figure->ChangeVertices(firstNewVertex, std::span(vertices).subspan(firstNewVertex, endNewVertex - firstNewVertex));
    if (newSections) {
        static const std::shared_ptr<Material> plain = Material::Create("flat");
        std::vector<Figure::Part> parts;
        for (const Section& section : sections)
            if (section.indexCount > 0)
                parts.push_back(
                    {section.firstIndex, section.indexCount, section.material ? section.material : plain, section.texture, section.clip});
        figure->SetParts(std::move(parts));
    }
    newGeometry = newSections = false;
    firstNewVertex = endNewVertex = 0;
    figure->SetPlace(place);
    figure->SetLayer(layer);
    // All of a canvas lies flat at one distance: the order of the screen starts above 0 so that it is never sorted by it.
    figure->SetOrder(layer == Figure::onScreen ? order + (1 << 20) : order);
    figure->Show();
    return figure.get();
}
