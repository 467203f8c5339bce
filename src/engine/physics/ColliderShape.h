#pragma once

// For the .cpp files of this folder only.

#include <BulletCollision/CollisionShapes/btTriangleInfoMap.h>
#include <btBulletDynamicsCommon.h>

#include <memory>
#include <vector>

#include "engine/math/Bounds.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Ray.h"

inline btVector3 ToBullet(const Vector3& v) {
    return {v.x, v.y, v.z};
}
inline btQuaternion ToBullet(const Quaternion& q) {
    return {q.x, q.y, q.z, q.w};
}
inline Vector3 FromBullet(const btVector3& v) {
    return {v.x(), v.y(), v.z()};
}
inline Quaternion FromBullet(const btQuaternion& q) {
    return {q.x(), q.y(), q.z(), q.w()};
}

/// A shape in its final size, shared by everybody who looks the same. Places are given with each question.
struct ColliderShape {
    enum Kind { Box, Sphere, Capsule, Hull, Mesh };

    static std::shared_ptr<const ColliderShape> MakeBox(const Vector3& size);
    static std::shared_ptr<const ColliderShape> MakeSphere(float radius);
    /// `height` from tip to tip.
    static std::shared_ptr<const ColliderShape> MakeCapsule(float radius, float height);
    /// Null when there is nothing to hold on to.
    static std::shared_ptr<const ColliderShape> MakeHull(const std::vector<Vector3>& points);
    static std::shared_ptr<const ColliderShape> MakeMesh(const std::vector<Vector3>& points, const std::vector<int>& indices);

    struct Hit {
        float distance;
        Vector3 point, normal;
    };
    /// Looks for a hit with a smaller distance than `hit` has, and only between `from` and `to` on the ray.
    bool Raycast(const btTransform& pose, const Ray& ray, float from, float to, Hit& hit) const;
    /// The same for a ball whose centre moves along the ray; nothing when it overlaps the shape at its start.
    bool SphereCast(const btTransform& pose, const Ray& ray, float radius, float from, float to, Hit& hit) const;
    /// What a body that moves needn't be stopped at: it touches that already, or sinks into it only a little before the way ends.
    struct Gentle {
        float gap = 0, dip = 0;
    };
    /// The same for a body that moves. Every triangle of a mesh is judged by itself: behind gentle ground there may be a wall.
    bool SweepBall(const btTransform& pose, const Ray& ray, float radius, float from, float to, const Gentle& ignored, Hit& hit) const;
    struct Touch {
        float gap;  // between ball and surface; 0 for what it reaches in the coming step
        Vector3 point, normal;
        float order;  // what comes first
    };
    /// Where a ball that goes a way in the coming step touches a mesh, without the places that it only seems to touch.
    std::vector<Touch> TouchesOfBall(const btTransform& pose, const Vector3& centre, float radius, const Vector3& way) const;
    /// A ball that rests on one place rolls over what lies nearly level beside it: no ground is quite even, and at speed each dent would be
    /// a ramp.
    static bool IsHidden(const Vector3& place, const Vector3& rest, const Vector3& normal) {
        constexpr float flat = 0.0005f, gentle = 0.05f;  // units, and units a unit
        const Vector3 way = place - rest;
        return Vector3::Dot(way, normal) < flat + gentle * way.Length();
    }
    static constexpr float outOfTouch = 1;  // a gap that nothing closes in one step

    /// From a point to the surface; below 0 inside. A mesh has no inside, and tells nothing more exact than "farther than `most`".
    float Distance(const btTransform& pose, const Vector3& point, float most) const;
    /// For the one kind that has no inside of its own: does this closed mesh surround the point?
    bool Surrounds(const btTransform& pose, const Vector3& point) const;

    Bounds BoundsAt(const btTransform& pose) const;
    btCollisionShape* Get() const { return shape.get(); }

    Kind kind = Box;
    Vector3 half;          // of a box
    float radius = 0;      // of a sphere or capsule
    float halfHeight = 0;  // of a capsule, between the centres of its ends

private:
    /// The point of the surface that is nearest to another one.
    Vector3 Nearest(const btTransform& pose, const Vector3& point, float most) const;
    bool RaycastLocal(const Vector3& origin, const Vector3& direction, float from, float to, Hit& hit) const;

    std::vector<Vector3> points;
    std::vector<int> indices;
    std::unique_ptr<btTriangleIndexVertexArray> triangles;
    std::unique_ptr<btTriangleInfoMap> edges;
    std::unique_ptr<btCollisionShape> shape;
};
