#include "engine/physics/Collider.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <future>
#include <map>
#include <memory>
#include <mutex>
#include <tuple>

#include "engine/data/Log.h"
#include "engine/physics/ColliderShape.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/storage/MeshFile.h"

REGISTER(Collider) {
    FIELDS(material);
    Field("trigger", &Collider::SetTrigger);
    Field("center", &Collider::SetCenter);
}
REGISTER(BoxCollider, Collider) {
    Field("size", &BoxCollider::SetSize);
}
REGISTER(SphereCollider, Collider) {
    Field("radius", &SphereCollider::SetRadius);
}
REGISTER(CapsuleCollider, Collider) {
    Field("radius", &CapsuleCollider::SetRadius);
    Field("height", &CapsuleCollider::SetHeight);
}
REGISTER(MeshCollider, Collider) {
    Field("mesh", &MeshCollider::SetMesh);
    Field("part", &MeshCollider::SetPart);
    Field("convex", &MeshCollider::SetConvex);
}
REGISTER(PhysicsMaterial) {
    FIELDS(friction, bounciness, frictionMix, bounceMix);
}

void Collider::OnEnable() {
    PhysicsWorld::Current().Add(*this);
}
void Collider::OnDisable() {
    PhysicsWorld::Current().Remove(*this);
}

void Collider::SetTrigger(bool on) {
    if (trigger == on) return;
    trigger = on;
    ShapeChanged();
}

void Collider::SetCenter(const Vector3& local) {
    if (center == local) return;
    center = local;
    ShapeChanged();
}

void Collider::ShapeChanged() {
    if (*record) PhysicsWorld::Current().Reshape(*this);
}

RigidBody* Collider::Body() const {
    return *record ? PhysicsWorld::Current().BodyOf(*this) : nullptr;
}
Bounds Collider::WorldBounds() const {
    return *record ? PhysicsWorld::Current().BoundsOf(*this) : Bounds{};
}

void BoxCollider::SetSize(const Vector3& newSize) {
    if (size == newSize) return;
    size = newSize;
    ShapeChanged();
}

std::shared_ptr<const ColliderShape> BoxCollider::MakeShape(const Vector3& scale) const {
    return ColliderShape::MakeBox(Vector3::Scale(size, scale));
}

void SphereCollider::SetRadius(float newRadius) {
    if (radius == newRadius) return;
    radius = newRadius;
    ShapeChanged();
}

std::shared_ptr<const ColliderShape> SphereCollider::MakeShape(const Vector3& scale) const {
    return ColliderShape::MakeSphere(radius * std::max({std::fabs(scale.x), std::fabs(scale.y), std::fabs(scale.z)}));
}

void CapsuleCollider::SetRadius(float newRadius) {
    if (radius == newRadius) return;
    radius = newRadius;
    ShapeChanged();
}

void CapsuleCollider::SetHeight(float newHeight) {
    if (height == newHeight) return;
    height = newHeight;
    ShapeChanged();
}

std::shared_ptr<const ColliderShape> CapsuleCollider::MakeShape(const Vector3& scale) const {
    return ColliderShape::MakeCapsule(radius * std::max(std::fabs(scale.x), std::fabs(scale.z)), height * std::fabs(scale.y));
}

void MeshCollider::SetMesh(const std::string& path) {
    mesh = path;
    triangles = nullptr;
    ShapeChanged();
}

void MeshCollider::SetPart(const std::string& name) {
    part = name;
    ShapeChanged();
}

void MeshCollider::SetConvex(bool on) {
    convex = on;
    ShapeChanged();
}

void MeshCollider::SetTriangles(std::vector<Vector3> points, std::vector<int> indices) {
    for (int index : indices) Expect(index >= 0 && static_cast<size_t>(index) < points.size(), "a triangle names a point that isn't there");
    triangles = std::make_shared<Triangles>(Triangles{std::move(points), std::move(indices)});
    ShapeChanged();
}

namespace {

/// Scaled points; a mirrored mesh keeps its fronts outside.
std::shared_ptr<const ColliderShape> Build(std::vector<Vector3> points, std::vector<int> indices, const Vector3& scale, bool convex) {
    for (Vector3& point : points) point = Vector3::Scale(point, scale);
    if (scale.x * scale.y * scale.z < 0)
        for (size_t i = 0; i + 2 < indices.size(); i += 3) std::swap(indices[i + 1], indices[i + 2]);
    return convex ? ColliderShape::MakeHull(points) : ColliderShape::MakeMesh(points, indices);
}

/// The points and triangles of one part, or of all.
std::shared_ptr<const ColliderShape> Build(const MeshFile& file, std::string_view part, const Vector3& scale, bool convex) {
    std::vector<int> places(file.vertices.size(), -1), indices;
    std::vector<Vector3> points;
    for (const MeshFile::Part& piece : file.parts) {
        if (!part.empty() && piece.name != part) continue;
        for (uint32_t i = piece.firstIndex; i < piece.firstIndex + piece.indexCount; i++) {
            int& place = places[file.indices[i]];
            if (place < 0) {
                place = static_cast<int>(points.size());
                points.push_back(file.vertices[file.indices[i]].position);
            }
            indices.push_back(place);
        }
    }
    return Build(std::move(points), std::move(indices), scale, convex);
}

using MeshKey = std::tuple<std::string, std::string, bool, float, float, float>;  // file, part, convex, scale
std::map<MeshKey, std::weak_ptr<const ColliderShape>> builtMeshes;
std::map<MeshKey, std::future<std::shared_ptr<const ColliderShape>>> builtAhead;

/// A course's file has the triangles of all its colliders, which are built side by side: it is read once for them.
std::shared_ptr<const MeshFile> ReadShared(const std::string& name) {
    static std::mutex guard;
    static std::map<std::string, std::weak_ptr<const MeshFile>> inUse;
    std::lock_guard lock(guard);
    std::weak_ptr<const MeshFile>& known = inUse[name];
    if (std::shared_ptr<const MeshFile> file = known.lock()) return file;
    std::optional<MeshFile> read = MeshFile::Load(name);
    std::shared_ptr<const MeshFile> file = read ? std::make_shared<const MeshFile>(std::move(*read)) : nullptr;
    known = file;
    return file;
}

std::shared_ptr<const ColliderShape> BuildFromFile(const MeshKey& key) {
    const auto& [mesh, part, convex, x, y, z] = key;
    const std::shared_ptr<const MeshFile> file = ReadShared(mesh);
    std::shared_ptr<const ColliderShape> made = file ? Build(*file, part, {x, y, z}, convex) : nullptr;
    if (file && !made) Log::Warning("{}: no triangles in part \"{}\" for a collider", mesh, part);
    return made;
}

}  // namespace

std::shared_ptr<const ColliderShape> MeshCollider::MakeShape(const Vector3& scale) const {
    if (triangles) return Build(triangles->points, triangles->indices, scale, convex);
    if (mesh.empty()) return nullptr;

    const MeshKey key{mesh, part, convex, scale.x, scale.y, scale.z};
    std::weak_ptr<const ColliderShape>& built = builtMeshes[key];
    if (std::shared_ptr<const ColliderShape> same = built.lock()) return same;
    auto ahead = builtAhead.extract(key);
    std::shared_ptr<const ColliderShape> made = ahead ? ahead.mapped().get() : BuildFromFile(key);
    built = made;
    return made;
}

void MeshCollider::BuildAhead() const {
    const Vector3& scale = Object().Scale();
    const MeshKey key{mesh, part, convex, scale.x, scale.y, scale.z};
    if (triangles || mesh.empty() || builtAhead.contains(key) || builtMeshes[key].lock()) return;
    builtAhead[key] = std::async(std::launch::async, BuildFromFile, key);
}

bool MeshCollider::IsBuildingAhead() {
    return std::ranges::any_of(
        builtAhead, [](const auto& shape) { return shape.second.wait_for(std::chrono::seconds(0)) != std::future_status::ready; });
}
