#include "engine/picture/GroundLight.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/SceneObject.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Stage.h"
#include "engine/picture/TriangleGrid.h"
#include "engine/storage/GameFiles.h"

REGISTER(GroundLight) {
    FIELDS(picture);
}

void GroundLight::OnWake() {
    if (const MeshRenderer* renderer = Get<MeshRenderer>()) mesh = renderer->GetMesh();
    if (mesh) mesh->Triangles();  // sorted now: the frame that first shows the course has enough to do
    pixels =
        std::async(std::launch::async, [file = picture] { return Image::FromPng(GameFiles::Read(file).value_or("")).value_or(Image()); });
}

void GroundLight::OnEnable() {
    Stage::Current().grounds.push_back(this);
}
void GroundLight::OnDisable() {
    std::erase(Stage::Current().grounds, this);
}

/// All else has its light in its vertices.
bool GroundLight::IsGround(uint32_t index) const {
    const auto holds = [index](const MeshFile::Part& part) {
        return index >= part.firstIndex && index < part.firstIndex + part.indexCount &&
               (part.material == "course" || part.material == "ice");
    };
    return std::ranges::any_of(mesh->parts, holds);
}

ReceivedLight GroundLight::At(Vector2 uv) const {
    const Image& image = pixels.get();
    if (image.pixels.empty()) return {};
    const int x = std::clamp(static_cast<int>(uv.x * static_cast<float>(image.width)), 0, image.width - 1);
    const int y = std::clamp(static_cast<int>(uv.y * static_cast<float>(image.height)), 0, image.height - 1);
    const Color32& point = image.At(x, y);
    return {static_cast<float>(point.r) / 255, static_cast<float>(point.g) / 255};
}

ReceivedLight GroundLight::AtCorner(uint32_t index) const {
    if (!mesh) return {};
    const MeshFile::Vertex& vertex = mesh->vertices[mesh->indices[index]];
    return IsGround(index) ? At(vertex.uv) : ReceivedLight{static_cast<float>(vertex.color.a) / 255, 1};
}

std::optional<ReceivedLight> GroundLight::On(const Vector3& place) const {
    constexpr float deepest = 40, above = 0.3f;  // a ball that rolls through a hollow lies a little lower than the ground
    float highest = -1e9f;
    Vector2 uv;
    for (const uint32_t first : mesh->Triangles().Near(place - Vector3::up * deepest, place + Vector3::up * above)) {
        const auto corner = [&](uint32_t i) -> const MeshFile::Vertex& { return mesh->vertices[mesh->indices[first + i]]; };
        const Vector3 a = corner(0).position, b = corner(1).position - a, c = corner(2).position - a, p = place - a;
        const float area = b.x * c.z - b.z * c.x;
        if (std::fabs(area) < 1e-7f) continue;
        const float u = (p.x * c.z - p.z * c.x) / area, v = (b.x * p.z - b.z * p.x) / area, height = a.y + b.y * u + c.y * v;
        if (u < 0 || v < 0 || u + v > 1 || height <= highest || height > place.y + above || !IsGround(first)) continue;
        highest = height;
        uv = corner(0).uv * (1 - u - v) + corner(1).uv * u + corner(2).uv * v;
    }
    return highest > -1e8f ? std::optional(At(uv)) : std::nullopt;
}

std::optional<ReceivedLight> GroundLight::Below(const Vector3& place) {
    for (const GroundLight* ground : Stage::Current().grounds)
        if (ground->mesh)
            if (const auto light = ground->On(ground->Object().ToLocalPoint(place))) return light;
    return std::nullopt;
}
