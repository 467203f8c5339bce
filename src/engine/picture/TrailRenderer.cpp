#include "engine/picture/TrailRenderer.h"

#include "engine/objects/SceneObject.h"
#include "engine/time/Clocks.h"

REGISTER(TrailRenderer, Strip) {
    FIELDS(time, minVertexDistance, emitting);
    METHODS(Clear);
}

void TrailRenderer::OnDisable() {
    Strip::OnDisable();
    Clear();
}

void TrailRenderer::OnLateFrame() {
    double now = FrameTime::Now();
    while (!way.empty() && now - way.back().when > time) way.pop_back();
    const Vector3& place = Object().Position();
    if (emitting && (way.empty() || Vector3::Distance(way.front().place, place) >= minVertexDistance)) way.push_front({place, now});
}

void TrailRenderer::Build(const Camera& eye) {
    std::vector<Vector3> band;
    if (emitting && !way.empty()) band.push_back(Object().Position());
    for (const Point& point : way)
        if (band.empty() || point.place != band.back()) band.push_back(point.place);
    BuildBand(band, eye);
}
