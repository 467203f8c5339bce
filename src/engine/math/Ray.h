#pragma once

#include <optional>

#include "engine/math/Vector.h"

struct Ray {
    Vector3 origin, direction;  // the direction has length 1
    Vector3 At(float distance) const { return origin + direction * distance; }
};

struct Plane {
    Vector3 normal = Vector3::up;
    float distance = 0;  // of the origin, along the normal

    static Plane Through(const Vector3& point, const Vector3& normal) { return {normal, -Vector3::Dot(normal, point)}; }
    /// Distance along the ray, nothing when it is parallel or points away.
    std::optional<float> Hit(const Ray& ray) const {
        float speed = Vector3::Dot(normal, ray.direction);
        if (std::fabs(speed) < 1e-7f) return std::nullopt;
        float along = -(Vector3::Dot(normal, ray.origin) + distance) / speed;
        return along > 0 ? std::optional(along) : std::nullopt;
    }
};
