#include "engine/physics/ColliderShape.h"

#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>
#include <BulletCollision/CollisionShapes/btShapeHull.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <BulletCollision/NarrowPhaseCollision/btRaycastCallback.h>
#include <BulletCollision/NarrowPhaseCollision/btSubSimplexConvexCast.h>
#include <BulletCollision/NarrowPhaseCollision/btVoronoiSimplexSolver.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

constexpr float smallestSize = 0.0001f;
constexpr float samePlace = 1e-6f;     // squared: a millimetre
constexpr float contactReach = 0.02f;  // how far around a ball the library looks for triangles

/// The nearest point of a triangle, by the regions around it.
Vector3 ClosestOnTriangle(const Vector3& p, const Vector3& a, const Vector3& b, const Vector3& c) {
    Vector3 ab = b - a, ac = c - a, ap = p - a;
    float d1 = Vector3::Dot(ab, ap), d2 = Vector3::Dot(ac, ap);
    if (d1 <= 0 && d2 <= 0) return a;
    Vector3 bp = p - b;
    float d3 = Vector3::Dot(ab, bp), d4 = Vector3::Dot(ac, bp);
    if (d3 >= 0 && d4 <= d3) return b;
    float vc = d1 * d4 - d3 * d2;
    if (vc <= 0 && d1 >= 0 && d3 <= 0) return a + ab * (d1 / (d1 - d3));
    Vector3 cp = p - c;
    float d5 = Vector3::Dot(ab, cp), d6 = Vector3::Dot(ac, cp);
    if (d6 >= 0 && d5 <= d6) return c;
    float vb = d5 * d2 - d1 * d6;
    if (vb <= 0 && d2 >= 0 && d6 <= 0) return a + ac * (d2 / (d2 - d6));
    float va = d3 * d6 - d5 * d4;
    if (va <= 0 && d4 >= d3 && d5 >= d6) return b + (c - b) * ((d4 - d3) / ((d4 - d3) + (d5 - d6)));
    float sum = va + vb + vc;
    return sum > 0 ? a + ab * (vb / sum) + ac * (vc / sum) : a;
}

template <typename Use>
struct ForEachTriangle final : btTriangleCallback {
    explicit ForEachTriangle(Use use) : use(std::move(use)) {}
    void processTriangle(btVector3* triangle, int, int) override {
        use(FromBullet(triangle[0]), FromBullet(triangle[1]), FromBullet(triangle[2]));
    }
    Use use;
};

/// Where a ray enters a ball; nothing when it starts inside.
bool EnterBall(const Vector3& origin, const Vector3& direction, const Vector3& center, float radius, float& distance) {
    Vector3 toOrigin = origin - center;
    float along = Vector3::Dot(toOrigin, direction);
    float outside = toOrigin.SquaredLength() - radius * radius;
    if (outside <= 0 || along > 0) return false;
    float root = along * along - outside;
    if (root < 0) return false;
    distance = -along - std::sqrt(root);
    return true;
}

/// Where a ray enters a round bar without ends; `along` says how far up the bar, from 0 at `a` to 1 at `b`.
bool EnterBar(const Vector3& origin, const Vector3& direction, const Vector3& a, const Vector3& b, float radius, float& distance,
              float& along) {
    Vector3 axis = b - a, toOrigin = origin - a;
    float squared = axis.SquaredLength();
    if (squared < 1e-12f) return false;
    Vector3 across = direction - axis * (Vector3::Dot(direction, axis) / squared);
    Vector3 start = toOrigin - axis * (Vector3::Dot(toOrigin, axis) / squared);
    float p = across.SquaredLength(), q = Vector3::Dot(start, across), outside = start.SquaredLength() - radius * radius;
    float root = q * q - p * outside;
    if (p < 1e-12f || outside <= 0 || q >= 0 || root < 0) return false;
    distance = (-q - std::sqrt(root)) / p;
    along = Vector3::Dot(toOrigin + direction * distance, axis) / squared;
    return true;
}

/// Where a ball whose centre moves along a ray touches a triangle first: its face, an edge or a corner. Nothing when it touches it already.
bool TouchTriangle(const Vector3& origin, const Vector3& direction, float radius, const Vector3& a, const Vector3& b, const Vector3& c,
                   ColliderShape::Hit& hit) {
    Vector3 normal = Vector3::Cross(b - a, c - a).Normalized();
    float height = Vector3::Dot(origin - a, normal);
    if (height < 0) {
        normal = -normal;
        height = -height;
    }
    float sinking = -Vector3::Dot(direction, normal);
    if (height >= radius) {
        if (sinking <= 0) return false;
        float distance = (height - radius) / sinking;
        if (distance >= hit.distance) return false;  // edges and corners come later still
        Vector3 point = origin + direction * distance - normal * radius;
        if ((ClosestOnTriangle(point, a, b, c) - point).SquaredLength() < samePlace) {
            hit = {distance, point, normal};
            return true;
        }
    }
    bool found = false;
    auto take = [&](float distance, const Vector3& point) {
        if (distance >= hit.distance) return;
        hit = {distance, point, (origin + direction * distance - point).Normalized()};
        found = true;
    };
    const Vector3 corners[] = {a, b, c};
    float distance = 0, along = 0;
    for (int i = 0; i < 3; i++) {
        const Vector3& from = corners[i];
        const Vector3& to = corners[(i + 1) % 3];
        if (EnterBar(origin, direction, from, to, radius, distance, along) && along >= 0 && along <= 1)
            take(distance, from + (to - from) * along);
        if (EnterBall(origin, direction, from, radius, distance)) take(distance, from);
    }
    return found;
}

bool HitBox(const Vector3& half, const Vector3& origin, const Vector3& direction, ColliderShape::Hit& hit) {
    float enter = -std::numeric_limits<float>::infinity(), leave = std::numeric_limits<float>::infinity();
    const float* o = &origin.x;
    const float* d = &direction.x;
    const float* h = &half.x;
    int side = 0;
    for (int i = 0; i < 3; i++) {
        if (std::fabs(d[i]) < 1e-9f) {
            if (std::fabs(o[i]) > h[i]) return false;
            continue;
        }
        float near = (-std::copysign(h[i], d[i]) - o[i]) / d[i], far = (std::copysign(h[i], d[i]) - o[i]) / d[i];
        if (near > enter) {
            enter = near;
            side = i;
        }
        leave = std::min(leave, far);
    }
    if (enter > leave || enter <= 0) return false;
    Vector3 normal;
    (&normal.x)[side] = -std::copysign(1.0f, d[side]);
    hit = {enter, origin + direction * enter, normal};
    return true;
}

bool HitCapsule(float radius, float halfHeight, const Vector3& origin, const Vector3& direction, ColliderShape::Hit& hit) {
    Vector3 nearest{0, std::clamp(origin.y, -halfHeight, halfHeight), 0};
    if ((origin - nearest).SquaredLength() <= radius * radius) return false;

    float best = std::numeric_limits<float>::infinity(), distance = 0;
    for (float end : {-halfHeight, halfHeight})
        if (EnterBall(origin, direction, {0, end, 0}, radius, distance)) best = std::min(best, distance);

    Vector2 flat{direction.x, direction.z}, start{origin.x, origin.z};
    float a = flat.SquaredLength(), b = Vector2::Dot(start, flat), c = start.SquaredLength() - radius * radius;
    float root = b * b - a * c;
    if (a > 1e-12f && root >= 0) {
        distance = (-b - std::sqrt(root)) / a;
        if (distance > 0 && std::fabs(origin.y + direction.y * distance) <= halfHeight) best = std::min(best, distance);
    }
    if (!std::isfinite(best)) return false;
    Vector3 point = origin + direction * best;
    hit = {best, point, (point - Vector3{0, std::clamp(point.y, -halfHeight, halfHeight), 0}).Normalized()};
    return true;
}

}  // namespace

std::shared_ptr<const ColliderShape> ColliderShape::MakeBox(const Vector3& size) {
    auto made = std::make_shared<ColliderShape>();
    made->kind = Box;
    made->half = {std::max(std::fabs(size.x) / 2, smallestSize), std::max(std::fabs(size.y) / 2, smallestSize),
                  std::max(std::fabs(size.z) / 2, smallestSize)};
    auto box = std::make_unique<btBoxShape>(ToBullet(made->half));
    box->setMargin(std::min({0.01f, made->half.x, made->half.y, made->half.z}));
    made->shape = std::move(box);
    return made;
}

std::shared_ptr<const ColliderShape> ColliderShape::MakeSphere(float radius) {
    auto made = std::make_shared<ColliderShape>();
    made->kind = Sphere;
    made->radius = std::max(std::fabs(radius), smallestSize);
    made->shape = std::make_unique<btSphereShape>(made->radius);
    return made;
}

std::shared_ptr<const ColliderShape> ColliderShape::MakeCapsule(float radius, float height) {
    auto made = std::make_shared<ColliderShape>();
    made->kind = Capsule;
    made->radius = std::max(std::fabs(radius), smallestSize);
    made->halfHeight = std::max(0.0f, std::fabs(height) / 2 - made->radius);
    made->shape = std::make_unique<btCapsuleShape>(made->radius, made->halfHeight * 2);
    return made;
}

std::shared_ptr<const ColliderShape> ColliderShape::MakeHull(const std::vector<Vector3>& points) {
    if (points.size() < 4) return nullptr;
    btConvexHullShape all;
    for (const Vector3& point : points) all.addPoint(ToBullet(point), false);
    all.recalcLocalAabb();
    all.setMargin(0);
    btShapeHull tight(&all);
    tight.buildHull(0);

    auto made = std::make_shared<ColliderShape>();
    made->kind = Hull;
    std::unique_ptr<btConvexHullShape> hull;
    if (points.size() > 100 && tight.numVertices() >= 4) {
        hull = std::make_unique<btConvexHullShape>(&tight.getVertexPointer()->getX(), tight.numVertices());
    } else {
        hull = std::make_unique<btConvexHullShape>();
        for (const Vector3& point : points) hull->addPoint(ToBullet(point), false);
        hull->optimizeConvexHull();
        hull->recalcLocalAabb();
    }
    hull->setMargin(0.001f);
    made->shape = std::move(hull);
    return made;
}

std::shared_ptr<const ColliderShape> ColliderShape::MakeMesh(const std::vector<Vector3>& points, const std::vector<int>& indices) {
    if (indices.size() < 3) return nullptr;
    auto made = std::make_shared<ColliderShape>();
    made->kind = Mesh;
    made->points = points;
    made->indices = indices;
    made->triangles = std::make_unique<btTriangleIndexVertexArray>(static_cast<int>(indices.size() / 3), made->indices.data(),
                                                                   static_cast<int>(3 * sizeof(int)), static_cast<int>(points.size()),
                                                                   &made->points[0].x, static_cast<int>(sizeof(Vector3)));
    auto mesh = std::make_unique<btBvhTriangleMeshShape>(made->triangles.get(), true);
    mesh->setMargin(contactReach);
    made->edges = std::make_unique<btTriangleInfoMap>();
    btGenerateInternalEdgeInfo(mesh.get(), made->edges.get());
    mesh->setUserPointer(made.get());
    made->shape = std::move(mesh);
    return made;
}

bool ColliderShape::Raycast(const btTransform& pose, const Ray& ray, float from, float to, Hit& hit) const {
    btMatrix3x3 back = pose.getBasis().transpose();
    Vector3 origin = FromBullet(back * (ToBullet(ray.origin) - pose.getOrigin()));
    Vector3 direction = FromBullet(back * ToBullet(ray.direction));
    Hit found{};
    if (!RaycastLocal(origin, direction, from, std::min(to, hit.distance), found)) return false;
    if (found.distance > to || found.distance >= hit.distance) return false;
    hit = {found.distance, ray.At(found.distance), FromBullet(pose.getBasis() * ToBullet(found.normal))};
    return true;
}

bool ColliderShape::RaycastLocal(const Vector3& origin, const Vector3& direction, float from, float to, Hit& hit) const {
    switch (kind) {
        case Box: return HitBox(half, origin, direction, hit);
        case Capsule: return HitCapsule(radius, halfHeight, origin, direction, hit);
        case Sphere:
            if (!EnterBall(origin, direction, {}, radius, hit.distance)) return false;
            hit.normal = (origin + direction * hit.distance).Normalized();
            return true;
        case Hull: {
            if (Distance(btTransform::getIdentity(), origin, 0) <= 0) return false;
            btSphereShape point(0);
            btVoronoiSimplexSolver solver;
            btSubsimplexConvexCast cast(&point, static_cast<const btConvexShape*>(shape.get()), &solver);
            btConvexCast::CastResult result;
            btTransform start(btQuaternion::getIdentity(), ToBullet(origin + direction * from));
            btTransform end(btQuaternion::getIdentity(), ToBullet(origin + direction * to));
            btTransform none = btTransform::getIdentity();
            if (!cast.calcTimeOfImpact(start, end, none, none, result) || result.m_normal.length2() < 1e-8f) return false;
            hit.distance = from + (to - from) * result.m_fraction;
            hit.normal = FromBullet(result.m_normal.normalized());
            return true;
        }
        case Mesh: break;
    }

    struct Nearest final : btTriangleRaycastCallback {
        using btTriangleRaycastCallback::btTriangleRaycastCallback;
        btScalar reportHit(const btVector3& n, btScalar fraction, int, int) override {
            normal = n;
            found = true;
            return fraction;
        }
        btVector3 normal;
        bool found = false;
    };
    btVector3 start = ToBullet(origin + direction * from), end = ToBullet(origin + direction * to);
    Nearest nearest(start, end, btTriangleRaycastCallback::kF_FilterBackfaces);
    static_cast<btBvhTriangleMeshShape*>(shape.get())->performRaycast(&nearest, start, end);
    if (!nearest.found) return false;
    hit.distance = from + (to - from) * nearest.m_hitFraction;
    hit.normal = FromBullet(nearest.normal.normalized());
    return true;
}

bool ColliderShape::SphereCast(const btTransform& pose, const Ray& ray, float ballRadius, float from, float to, Hit& hit) const {
    // A ball that lies on something touches it already, by a hair: that still counts as ahead of it.
    const float hair = std::min(0.01f, ballRadius * 0.1f);
    float gap = Distance(pose, ray.origin, ballRadius) - ballRadius;
    if (gap < -hair) return false;
    if (gap <= 0) {
        Vector3 nearest = Nearest(pose, ray.origin, ballRadius);
        Vector3 normal = (ray.origin - nearest).Normalized();
        if (Vector3::Dot(normal, ray.direction) >= 0 || hit.distance <= 0) return false;
        hit = {0, nearest, normal};
        return true;
    }
    return SweepBall(pose, ray, ballRadius, from, to, {}, hit);
}

bool ColliderShape::SweepBall(const btTransform& pose, const Ray& ray, float ballRadius, float from, float to, const Gentle& ignored,
                              Hit& hit) const {
    const auto isGentle = [&](const Vector3& direction, const Hit& found) {
        return -Vector3::Dot(direction, found.normal) * (to - found.distance) < ignored.dip;
    };
    if (kind == Mesh) {
        btMatrix3x3 back = pose.getBasis().transpose();
        Vector3 origin = FromBullet(back * (ToBullet(ray.origin) - pose.getOrigin()));
        Vector3 direction = FromBullet(back * ToBullet(ray.direction));
        Hit nearest{std::min(to, hit.distance), {}, {}};
        bool found = false;
        ForEachTriangle look([&](const Vector3& a, const Vector3& b, const Vector3& c) {
            if (ignored.gap > 0 && Vector3::Distance(ClosestOnTriangle(origin, a, b, c), origin) < ballRadius + ignored.gap) return;
            Hit next{nearest.distance, {}, {}};
            if (!TouchTriangle(origin, direction, ballRadius, a, b, c, next) || isGentle(direction, next)) return;
            nearest = next;
            found = true;
        });
        btVector3 start = ToBullet(origin + direction * from), end = ToBullet(origin + direction * std::min(to, hit.distance));
        btVector3 lowest = start, highest = start, reach(ballRadius, ballRadius, ballRadius);
        lowest.setMin(end);
        highest.setMax(end);
        static_cast<btBvhTriangleMeshShape*>(shape.get())->processAllTriangles(&look, lowest - reach, highest + reach);
        if (found)
            hit = {nearest.distance, FromBullet(pose * ToBullet(nearest.point)), FromBullet(pose.getBasis() * ToBullet(nearest.normal))};
        return found;
    }
    if (ignored.gap > 0 && Distance(pose, ray.origin, 0) < ballRadius + ignored.gap) return false;

    struct Nearest final : btCollisionWorld::ConvexResultCallback {
        btScalar addSingleResult(btCollisionWorld::LocalConvexResult& result, bool) override {
            m_closestHitFraction = result.m_hitFraction;
            normal = result.m_hitNormalLocal;
            point = result.m_hitPointLocal;
            return m_closestHitFraction;
        }
        btVector3 normal, point;
    };
    btSphereShape ball(ballRadius);
    btTransform start(btQuaternion::getIdentity(), ToBullet(ray.At(from))), end(btQuaternion::getIdentity(), ToBullet(ray.At(to)));
    btCollisionObject object;
    object.setCollisionShape(shape.get());
    object.setWorldTransform(pose);
    Nearest nearest;
    btCollisionWorld::objectQuerySingle(&ball, start, end, &object, shape.get(), pose, nearest, 0);
    if (!nearest.hasHit()) return false;
    const Hit found{from + (to - from) * nearest.m_closestHitFraction, FromBullet(nearest.point), FromBullet(nearest.normal.normalized())};
    if (found.distance >= hit.distance || isGentle(ray.direction, found)) return false;
    hit = found;
    return true;
}

std::vector<ColliderShape::Touch> ColliderShape::TouchesOfBall(const btTransform& pose, const Vector3& worldCentre, float ballRadius,
                                                               const Vector3& worldWay) const {
    constexpr float slowWay = 0.04f;  // a slower ball may come to touch: the solver lets it close the gap, and nothing bounces
    constexpr float touching = 0.001f;
    const btMatrix3x3 back = pose.getBasis().transpose();
    const Vector3 centre = FromBullet(back * (ToBullet(worldCentre) - pose.getOrigin())), way = FromBullet(back * ToBullet(worldWay));
    const float length = way.Length();
    std::vector<Touch> found;
    ForEachTriangle look([&](const Vector3& a, const Vector3& b, const Vector3& c) {
        const Vector3 nearest = ClosestOnTriangle(centre, a, b, c), out = centre - nearest;
        const float distance = out.Length(), gap = distance - ballRadius;
        if (gap > contactReach) return;
        const Vector3 normal = distance > smallestSize ? out / distance : Vector3::Cross(b - a, c - a).Normalized();
        Hit hit{length, {}, {}};
        if (gap > touching && length > slowWay && TouchTriangle(centre, way / length, ballRadius, a, b, c, hit))
            found.push_back({0, hit.point, hit.normal, ballRadius + hit.distance});
        else if (gap <= touching || -Vector3::Dot(way, normal) <= slowWay)
            found.push_back({gap, nearest, normal, distance});  // otherwise it passes by
    });
    const float around = ballRadius + contactReach;
    const btVector3 middle = ToBullet(centre), reach(around, around, around);
    static_cast<btBvhTriangleMeshShape*>(shape.get())->processAllTriangles(&look, middle - reach, middle + reach);

    std::ranges::stable_sort(found, {}, &Touch::order);
    std::vector<Touch> real;
    for (const Touch& touch : found) {
        const auto hides = [&](const Touch& nearer) { return IsHidden(touch.point, nearer.point, nearer.normal); };
        if (std::ranges::none_of(real, hides)) real.push_back(touch);
    }
    for (Touch& touch : real) {
        touch.point = FromBullet(pose * ToBullet(touch.point));
        touch.normal = FromBullet(pose.getBasis() * ToBullet(touch.normal));
    }
    return real;
}

float ColliderShape::Distance(const btTransform& pose, const Vector3& worldPoint, float most) const {
    Vector3 point = FromBullet(pose.getBasis().transpose() * (ToBullet(worldPoint) - pose.getOrigin()));
    switch (kind) {
        case Sphere: return point.Length() - radius;
        case Capsule: return (point - Vector3{0, std::clamp(point.y, -halfHeight, halfHeight), 0}).Length() - radius;
        case Box: {
            Vector3 q{std::fabs(point.x) - half.x, std::fabs(point.y) - half.y, std::fabs(point.z) - half.z};
            Vector3 outside{std::max(q.x, 0.0f), std::max(q.y, 0.0f), std::max(q.z, 0.0f)};
            return outside.Length() + std::min(std::max({q.x, q.y, q.z}), 0.0f);
        }
        case Hull: {
            btGjkEpaSolver2::sResults results;
            return btGjkEpaSolver2::SignedDistance(ToBullet(point), 0, static_cast<const btConvexShape*>(shape.get()),
                                                   btTransform::getIdentity(), results);
        }
        case Mesh: break;
    }
    float nearest = most * most * 1.0001f + 1e-12f;
    ForEachTriangle look([&](const Vector3& a, const Vector3& b, const Vector3& c) {
        nearest = std::min(nearest, (ClosestOnTriangle(point, a, b, c) - point).SquaredLength());
    });
    btVector3 reach(most, most, most);
    static_cast<btBvhTriangleMeshShape*>(shape.get())->processAllTriangles(&look, ToBullet(point) - reach, ToBullet(point) + reach);
    return std::sqrt(nearest);
}

Vector3 ColliderShape::Nearest(const btTransform& pose, const Vector3& worldPoint, float most) const {
    Vector3 point = FromBullet(pose.getBasis().transpose() * (ToBullet(worldPoint) - pose.getOrigin())), nearest = point;
    if (kind == Mesh) {
        float squared = std::numeric_limits<float>::infinity();
        ForEachTriangle look([&](const Vector3& a, const Vector3& b, const Vector3& c) {
            Vector3 candidate = ClosestOnTriangle(point, a, b, c);
            if ((candidate - point).SquaredLength() >= squared) return;
            squared = (candidate - point).SquaredLength();
            nearest = candidate;
        });
        btVector3 reach(most, most, most);
        static_cast<btBvhTriangleMeshShape*>(shape.get())->processAllTriangles(&look, ToBullet(point) - reach, ToBullet(point) + reach);
    } else {
        // Downhill on the distance, which every other kind knows exactly
        constexpr float tiny = 0.001f;
        btTransform here = btTransform::getIdentity();
        float distance = Distance(here, point, most);
        Vector3 slope{Distance(here, point + Vector3{tiny, 0, 0}, most) - distance,
                      Distance(here, point + Vector3{0, tiny, 0}, most) - distance,
                      Distance(here, point + Vector3{0, 0, tiny}, most) - distance};
        nearest = point - slope.Normalized() * distance;
    }
    return FromBullet(pose * ToBullet(nearest));
}

bool ColliderShape::Surrounds(const btTransform& pose, const Vector3& worldPoint) const {
    if (kind != Mesh) return Distance(pose, worldPoint, 0) <= 0;
    // Upwards from inside a closed mesh one leaves it once more often than one enters it.
    btVector3 point = pose.inverse() * ToBullet(worldPoint) + btVector3(0.000137f, 0, 0.000071f);  // an edge right above would count twice
    int crossings = 0;
    ForEachTriangle count([&](const Vector3& a, const Vector3& b, const Vector3& c) {
        auto side = [&](const Vector3& from, const Vector3& to) {
            return (to.x - from.x) * (point.z() - from.z) - (to.z - from.z) * (point.x() - from.x);
        };
        float ab = side(a, b), bc = side(b, c), ca = side(c, a);
        if (!((ab >= 0 && bc >= 0 && ca >= 0) || (ab < 0 && bc < 0 && ca < 0))) return;
        float area = ab + bc + ca;
        if (area == 0) return;
        float height = (a.y * bc + b.y * ca + c.y * ab) / area;
        if (height > point.y()) crossings++;
    });
    btVector3 lowest, highest;
    shape->getAabb(btTransform::getIdentity(), lowest, highest);
    btVector3 top(point.x(), highest.y() + 1, point.z());
    static_cast<btBvhTriangleMeshShape*>(shape.get())->processAllTriangles(&count, point, top);
    return crossings % 2 == 1;
}

Bounds ColliderShape::BoundsAt(const btTransform& pose) const {
    btVector3 lowest, highest;
    shape->getAabb(pose, lowest, highest);
    return {FromBullet(lowest), FromBullet(highest)};
}
