#include "engine/picture/Projector.h"

#include <algorithm>
#include <array>
#include <span>

#include "engine/objects/SceneObject.h"
#include "engine/picture/Camera.h"
#include "engine/picture/GroundLight.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Stage.h"
#include "engine/picture/TriangleGrid.h"

REGISTER(Projector, FlatRenderer) {
    FIELDS(nearClip, farClip, orthographic, orthographicSize, fieldOfView, aspectRatio, ignoreLayers, color, leftInShade);
}

namespace {

struct Corner {
    Vector3 place;    // in the world
    Vector3 picture;  // -1..1 within the picture in all three directions
    float sun = 1;    // that reaches it

    static Corner Between(const Corner& a, const Corner& b, float share) {
        return {Vector3::LerpUnclamped(a.place, b.place, share), Vector3::LerpUnclamped(a.picture, b.picture, share),
                a.sun + (b.sun - a.sun) * share};
    }
};

/// A triangle with up to six corners cut off.
struct Shape {
    std::array<Corner, 9> corners;
    size_t count = 0;

    void Add(const Corner& corner) { corners[count++] = corner; }
};

/// Cuts off what lies beyond one side of the picture.
Shape Cut(const Shape& shape, float Vector3::*axis, float sign) {
    Shape kept;
    for (size_t i = 0; i < shape.count; i++) {
        const Corner &a = shape.corners[i], &b = shape.corners[(i + 1) % shape.count];
        const float insideA = 1 - a.picture.*axis * sign, insideB = 1 - b.picture.*axis * sign;
        if (insideA >= 0) kept.Add(a);
        if ((insideA >= 0) != (insideB >= 0)) kept.Add(Corner::Between(a, b, insideA / (insideA - insideB)));
    }
    return kept;
}

Matrix4 PlaceOf(const MeshRenderer& ground) {
    return Matrix4::Place(ground.Object().Position(), ground.Object().Rotation(), ground.Object().Scale());
}

}  // namespace

std::vector<Projector::Ground> Projector::GroundsBelow() const {
    std::vector<Ground> below;
    for (const Renderer* renderer : Stage::Current().renderers) {
        if (!renderer->receiveShadows || ignoreLayers >> renderer->Object().layer & 1) continue;
        const auto* ground = dynamic_cast<const MeshRenderer*>(renderer);
        if (ground && ground->GetMesh()) below.push_back({ground, ground->GetMesh().get(), ground->Object().PlaceVersion()});
    }
    return below;
}

void Projector::Build(const Camera& eye) {
    if (farClip <= nearClip) return;
    const float size = orthographicSize;
    const Matrix4 lens = orthographic ? Matrix4::Orthographic(-size * aspectRatio, size * aspectRatio, -size, size, nearClip, farClip)
                                      : Matrix4::Perspective(fieldOfView, aspectRatio, std::max(nearClip, 0.01f), farClip);
    const Matrix4 next = lens * Matrix4::Place(Object().Position(), Object().Rotation()).Inverse();
    std::vector<Ground> below = GroundsBelow();
    if (!(next == toPicture) || !(color == castColor) || below != grounds) {
        toPicture = next;
        castColor = color;
        grounds = std::move(below);
        cast.clear();
        castIndices.clear();
        for (const Ground& ground : grounds) CastOn(*ground.renderer);
    }

    // Before the ground at any distance; all neighbours the same way, so that no gaps open between them.
    const Vector3 from = eye.Object().Position();
    vertices = cast;
    indices = castIndices;
    for (FlatVertex& vertex : vertices) vertex.position += (from - vertex.position) * 0.001f;
}

void Projector::CastOn(const MeshRenderer& ground) {
    const Mesh& mesh = *ground.GetMesh();
    const Matrix4 toWorld = PlaceOf(ground), fromPicture = (toPicture * toWorld).Inverse();
    Vector3 low = fromPicture.Project({-1, -1, -1}), high = low;
    for (int i = 1; i < 8; i++) {
        const Vector3 corner = fromPicture.Project({i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f});
        low = Vector3::Min(low, corner);
        high = Vector3::Max(high, corner);
    }

    const GroundLight* light = ground.Get<GroundLight>();
    const Vector3 along = Object().Forward();
    for (const uint32_t first : mesh.Triangles().Near(low, high)) {
        Shape shape;
        for (uint32_t i = first; i < first + 3; i++) {
            const Vector3 place = toWorld.Point(mesh.vertices[mesh.indices[i]].position);
            shape.Add({place, toPicture.Project(place), 1});
        }
        const std::array<Corner, 9>& corners = shape.corners;
        const Vector3 normal = Vector3::Cross(corners[1].place - corners[0].place, corners[2].place - corners[0].place).Normalized();
        if (Vector3::Dot(normal, along) > -0.05f) continue;  // turned away
        if (light)
            for (uint32_t i = 0; i < 3; i++) shape.corners[i].sun = light->AtCorner(first + i).sun;
        for (float Vector3::*axis : {&Vector3::x, &Vector3::y, &Vector3::z}) shape = Cut(Cut(shape, axis, 1), axis, -1);
        if (shape.count < 3) continue;

        const auto start = static_cast<uint32_t>(cast.size());
        for (const Corner& corner : std::span(corners).first(shape.count)) {
            const float strength = (0.5f - corner.picture.z * 0.5f) * Scalar::Lerp(leftInShade, 1, corner.sun);
            cast.push_back({corner.place - along * 0.004f,
                            {corner.picture.x * 0.5f + 0.5f, 0.5f - corner.picture.y * 0.5f},
                            ToColor32(color.WithAlpha(color.a * strength))});
        }
        for (uint32_t i = 2; i < shape.count; i++) castIndices.insert(castIndices.end(), {start, start + i - 1, start + i});
    }
}
