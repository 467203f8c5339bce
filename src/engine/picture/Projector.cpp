#include "engine/picture/Projector.h"

#include <algorithm>

#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Stage.h"
#include "engine/picture/TriangleGrid.h"

REGISTER(Projector, FlatRenderer) {
    Field("nearClip", &Projector::nearClip);
    Field("farClip", &Projector::farClip);
    Field("orthographic", &Projector::orthographic);
    Field("orthographicSize", &Projector::orthographicSize);
    Field("fieldOfView", &Projector::fieldOfView);
    Field("aspectRatio", &Projector::aspectRatio);
    Field("ignoreLayers", &Projector::ignoreLayers);
    Field("color", &Projector::color);
}

namespace {

struct Corner {
    Vector3 place;    // in the world
    Vector3 picture;  // -1..1 within the picture in all three directions
};

/// Cuts off what lies beyond one side of the picture.
std::vector<Corner> Cut(const std::vector<Corner>& shape, float Vector3::*axis, float sign) {
    std::vector<Corner> kept;
    for (size_t i = 0; i < shape.size(); i++) {
        const Corner &a = shape[i], &b = shape[(i + 1) % shape.size()];
        float insideA = 1 - a.picture.*axis * sign, insideB = 1 - b.picture.*axis * sign;
        if (insideA >= 0) kept.push_back(a);
        if ((insideA >= 0) != (insideB >= 0)) {
            float share = insideA / (insideA - insideB);
            kept.push_back({Vector3::LerpUnclamped(a.place, b.place, share), Vector3::LerpUnclamped(a.picture, b.picture, share)});
        }
    }
    return kept;
}

}  // namespace

void Projector::Build(const Camera& eye) {
    if (farClip <= nearClip) return;
    float size = orthographicSize;
    Matrix4 lens = orthographic ? Matrix4::Orthographic(-size * aspectRatio, size * aspectRatio, -size, size, nearClip, farClip)
                                : Matrix4::Perspective(fieldOfView, aspectRatio, std::max(nearClip, 0.01f), farClip);
    Matrix4 toPicture = lens * Matrix4::Place(Object().Position(), Object().Rotation()).Inverse();
    for (Renderer* renderer : Stage::Current().renderers) {
        auto* ground = dynamic_cast<MeshRenderer*>(renderer);
        if (ground && ground->GetMesh() && ground->receiveShadows && !(ignoreLayers >> ground->Object().layer & 1))
            CastOn(*ground, toPicture, eye);
    }
}

void Projector::CastOn(const MeshRenderer& ground, const Matrix4& toPicture, const Camera& eye) {
    const Mesh& mesh = *ground.GetMesh();
    Matrix4 toWorld = Matrix4::Place(ground.Object().Position(), ground.Object().Rotation(), ground.Object().Scale());
    Matrix4 fromPicture = (toPicture * toWorld).Inverse();
    Vector3 low = fromPicture.Project({-1, -1, -1}), high = low;
    for (int i = 1; i < 8; i++) {
        Vector3 corner = fromPicture.Project({i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f});
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y), std::min(low.z, corner.z)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y), std::max(high.z, corner.z)};
    }

    const Vector3 from = eye.Object().Position(), along = Object().Forward();
    for (uint32_t first : mesh.Triangles().Near(low, high)) {
        std::vector<Corner> shape;
        for (uint32_t i = first; i < first + 3; i++) {
            Vector3 place = toWorld.Point(mesh.vertices[mesh.indices[i]].position);
            shape.push_back({place, toPicture.Project(place)});
        }
        Vector3 normal = Vector3::Cross(shape[1].place - shape[0].place, shape[2].place - shape[0].place).Normalized();
        if (Vector3::Dot(normal, along) > -0.05f) continue;  // turned away
        for (float Vector3::*axis : {&Vector3::x, &Vector3::y, &Vector3::z}) shape = Cut(Cut(shape, axis, 1), axis, -1);
        if (shape.size() < 3) continue;

        auto start = static_cast<uint32_t>(vertices.size());
        for (const Corner& corner : shape) {
            // Before the ground at any distance; all neighbours the same way, so that no gaps open between them.
            Vector3 lifted = corner.place - along * 0.004f;
            lifted += (from - lifted) * 0.001f;
            Color faded = color.WithAlpha(color.a * (0.5f - corner.picture.z * 0.5f));
            vertices.push_back({lifted, {corner.picture.x * 0.5f + 0.5f, 0.5f - corner.picture.y * 0.5f}, ToColor32(faded)});
        }
        for (uint32_t i = 2; i < shape.size(); i++) indices.insert(indices.end(), {start, start + i - 1, start + i});
    }
}
