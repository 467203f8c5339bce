#include "engine/picture/LineRenderer.h"

#include "engine/objects/SceneObject.h"

REGISTER(LineRenderer, Strip) {
    FIELDS(points, inWorld, isClosed);
}

void LineRenderer::Build(const Camera& eye) {
    std::vector<Vector3> band = points;
    if (!inWorld)
        for (Vector3& point : band) point = Object().ToWorldPoint(point);
    if (isClosed && !band.empty()) band.push_back(band.front());
    BuildBand(band, eye);
}
