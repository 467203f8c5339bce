#include "engine/picture/Strip.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"

REGISTER(Strip, FlatRenderer) {
    FIELDS(widthMultiplier, width, colors, textureMode);
    Field("startColor", &Strip::SetStartColor);
    Field("endColor", &Strip::SetEndColor);
    Field("startWidth", &Strip::SetStartWidth);
    Field("endWidth", &Strip::SetEndWidth);
}

void Strip::BuildBand(const std::vector<Vector3>& points, const Camera& eye) {
    if (points.size() < 2) return;
    std::vector<float> way{0};
    for (size_t i = 1; i < points.size(); i++) way.push_back(way.back() + Vector3::Distance(points[i - 1], points[i]));
    float length = way.back();
    if (length <= 0) return;

    const Vector3 from = eye.Object().Position(), ahead = eye.Object().Forward();
    Vector3 side;
    for (size_t i = 0; i < points.size(); i++) {
        Vector3 along = points[std::min(i + 1, points.size() - 1)] - points[i > 0 ? i - 1 : 0];
        Vector3 across = Vector3::Cross(eye.orthographic ? ahead : points[i] - from, along).Normalized();
        if (across != Vector3::zero)
            side = Vector3::Dot(across, side) < 0 && i > 0 ? -across : across;  // keeps its side where the line turns back

        float share = way[i] / length;
        float u = textureMode == LineTexture::Stretch            ? share
                  : textureMode == LineTexture::Tile             ? way[i]
                  : textureMode == LineTexture::RepeatPerSegment ? static_cast<float>(i)
                                                                 : static_cast<float>(i) / static_cast<float>(points.size() - 1);
        Color32 color = ToColor32(colors.At(share));
        Vector3 half = side * (width.At(share) * widthMultiplier / 2);
        vertices.push_back({points[i] + half, {u, 0}, color});
        vertices.push_back({points[i] - half, {u, 1}, color});
        if (i == 0) continue;
        auto last = static_cast<uint32_t>(vertices.size()) - 1;
        for (uint32_t back : {3u, 2u, 1u, 1u, 2u, 0u}) indices.push_back(last - back);
    }
}
