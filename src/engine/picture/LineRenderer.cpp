#include "engine/picture/LineRenderer.h"

#include "engine/objects/SceneObject.h"

REGISTER(LineRenderer, Strip) {
    Field("points", &LineRenderer::points);
    Field("inWorld", &LineRenderer::inWorld);
    Field("isClosed", &LineRenderer::isClosed);
}

void LineRenderer::Build(const Camera& eye) {
    std::vector<Vector3> band = points;
    if (!inWorld)
        for (Vector3& point : band) point = Object().ToWorldPoint(point);
    if (isClosed && !band.empty()) band.push_back(band.front());
    BuildBand(band, eye);
}
