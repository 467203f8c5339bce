#include "engine/physics/Physics.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/PhysicsRecords.h"

namespace {

/// The stretch of a ray that runs through a box made wider on all sides; false when it misses or the stretch is behind or too far.
bool Clip(const Ray& ray, float length, const Bounds& bounds, float wider, float& from, float& to) {
    from = 0;
    to = length;
    const float* origin = &ray.origin.x;
    const float* direction = &ray.direction.x;
    const float* lowest = &bounds.lowest.x;
    const float* highest = &bounds.highest.x;
    for (int i = 0; i < 3; i++) {
        float low = lowest[i] - wider, high = highest[i] + wider;
        if (std::fabs(direction[i]) < 1e-9f) {
            if (origin[i] < low || origin[i] > high) return false;
            continue;
        }
        float a = (low - origin[i]) / direction[i], b = (high - origin[i]) / direction[i];
        from = std::max(from, std::min(a, b));
        to = std::min(to, std::max(a, b));
    }
    return from <= to;
}

/// A little room around the stretch, for flat boxes and rounding.
constexpr float slack = 0.01f;

bool IsSound(const Ray& ray, float length) {
    auto finite = [](const Vector3& v) { return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z); };
    return finite(ray.origin) && finite(ray.direction) && ray.direction.SquaredLength() > 0.5f && length > 0;
}

RayHit ToHit(const ColliderRecord& record, const ColliderShape::Hit& hit) {
    return {record.collider, hit.point, hit.normal, hit.distance};
}

/// Asks every collider on the way for a hit nearer than the best one so far.
template <typename Ask>
RayHit FindNearest(const Ray& ray, float length, float wider, uint32_t layers, Triggers triggers, Ask ask) {
    if (!IsSound(ray, length)) return {};
    PhysicsWorld& world = PhysicsWorld::Current();
    world.Sync();
    ColliderShape::Hit nearest{length, {}, {}};
    const ColliderRecord* found = nullptr;
    world.ForEach(layers, triggers, [&](const ColliderRecord& record) {
        float from, to;
        if (!Clip(ray, nearest.distance, record.bounds, wider + slack, from, to)) return;
        if (ask(record, from, std::min(to + slack, length), nearest)) found = &record;
    });
    return found ? ToHit(*found, nearest) : RayHit{};
}

}  // namespace

RayHit Physics::Raycast(const Ray& ray, float length, uint32_t layers, Triggers triggers) {
    return FindNearest(ray, length, 0, layers, triggers,
                       [&](const ColliderRecord& record, float from, float to, ColliderShape::Hit& nearest) {
                           return record.shape->Raycast(record.pose, ray, from, to, nearest);
                       });
}

RayHit Physics::SphereCast(const Ray& ray, float radius, float length, uint32_t layers, Triggers triggers) {
    if (!(radius > 0)) return {};
    return FindNearest(ray, length, radius, layers, triggers,
                       [&](const ColliderRecord& record, float from, float to, ColliderShape::Hit& nearest) {
                           return record.shape->SphereCast(record.pose, ray, radius, from, to, nearest);
                       });
}

int Physics::RaycastAll(const Ray& ray, std::span<RayHit> hits, float length, uint32_t layers, Triggers triggers) {
    size_t count = 0;
    if (IsSound(ray, length)) {
        PhysicsWorld& world = PhysicsWorld::Current();
        world.Sync();
        world.ForEach(layers, triggers, [&](const ColliderRecord& record) {
            float from, to;
            ColliderShape::Hit hit{length, {}, {}};
            if (count == hits.size() || !Clip(ray, length, record.bounds, slack, from, to)) return;
            if (record.shape->Raycast(record.pose, ray, from, std::min(to + slack, length), hit)) hits[count++] = ToHit(record, hit);
        });
    }
    std::fill(hits.begin() + static_cast<ptrdiff_t>(count), hits.end(), RayHit{});
    return static_cast<int>(count);
}

std::vector<Collider*> Physics::OverlapSphere(const Vector3& center, float radius, uint32_t layers, Triggers triggers) {
    std::vector<Collider*> found;
    PhysicsWorld& world = PhysicsWorld::Current();
    world.Sync();
    Vector3 reach{radius, radius, radius};
    Bounds around{center - reach, center + reach};
    world.ForEach(layers, triggers, [&](const ColliderRecord& record) {
        if (record.bounds.Overlaps(around) && record.shape->Distance(record.pose, center, radius) <= radius)
            found.push_back(record.collider);
    });
    return found;
}

bool Physics::IsSphereTouching(const Vector3& center, float radius, uint32_t layers, Triggers triggers) {
    return !OverlapSphere(center, radius, layers, triggers).empty();
}

const Vector3& Physics::Gravity() {
    return PhysicsWorld::Current().gravity;
}
void Physics::SetSimulating(bool on) {
    PhysicsWorld::Current().simulating = on;
}
void Physics::SetBounceThreshold(float speed) {
    PhysicsWorld::Current().SetBounceThreshold(speed);
}

void Physics::SetLayersCollide(int first, int second, bool collide) {
    Expect(first >= 0 && first < 32 && second >= 0 && second < 32, "there are 32 layers");
    PhysicsWorld& world = PhysicsWorld::Current();
    for (auto [from, to] : {std::pair(first, second), std::pair(second, first)})
        world.layersHit[from] = collide ? world.layersHit[from] | 1u << to : world.layersHit[from] & ~(1u << to);
    world.LayersChanged();
}

bool Physics::DoLayersCollide(int first, int second) {
    return PhysicsWorld::Current().layersHit[first] >> second & 1u;
}
