#include "gameplay/aim/GuidelinePath.h"

#include "engine/math/Quaternion.h"
#include "engine/objects/TypeInfo.h"
#include "engine/physics/Physics.h"

namespace {

/// The part of a stretch that has ground below, and a little more.
float LengthWithGround(const Ray& way, float length, const GuidelinePath::Rules& rules) {
    constexpr float step = 0.5f;
    for (float at = 0; at < length; at += step)
        if (!Physics::Raycast({way.At(at), -Vector3::up}, rules.groundDepth, rules.layers, Triggers::Ignore))
            return std::min(length, at + rules.beyondEdge);
    return length;
}

/// Walls stop the ball at its rim and not at its middle. The ground rises to the line itself.
RayHit NextTurn(const Ray& way, float length, const GuidelinePath::Rules& rules) {
    RayHit wall = Physics::SphereCast(way, rules.ballRadius, length, rules.layers, Triggers::Ignore);
    if (!wall || wall.normal.y > rules.slopeFrom) return Physics::Raycast(way, length, rules.layers, Triggers::Ignore);
    wall.point = way.At(wall.distance);
    return wall;
}

Vector3 OffTheWall(const Vector3& direction, const Vector3& normal, float turn) {
    const Vector3 reflected = Vector3::Reflect(direction, normal);
    const float side = Vector3::Cross(direction, reflected).y;
    if (side == 0) return reflected;
    return Quaternion::AngleAxis(side > 0 ? turn : -turn, Vector3::up) * reflected;
}

Vector3 UpTheSlope(const Vector3& direction, Vector3 normal, const GuidelinePath::Rules& rules) {
    if (rules.keepsHeading) normal = Vector3::ProjectOnPlane(normal, Vector3::Cross(Vector3::up, direction)).Normalized();
    const Vector3 along = Vector3::ProjectOnPlane(direction, normal);
    return Vector3::RotateTowards(along, Vector3::Reflect(direction, normal), rules.slopeBounce * Scalar::degreesToRadians, 0);
}

}  // namespace

REGISTER(GuidelinePath::Rules) {
    FIELDS(mostTurns, ballRadius, slopeFrom, slopeLift, slopeBounce, keepsHeading, bounces, wallTurn, groundDepth, beyondEdge);
}

GuidelinePath::GuidelinePath(const Vector3& start, const Vector3& direction, float length, const Rules& rules)
    : points{start}, wantedLength(length) {
    Ray way{start, direction.Normalized()};
    if (way.direction == Vector3::zero) return;
    for (int turns = 0; length > 0 && turns <= rules.mostTurns; ++turns) {
        const RayHit hit = NextTurn(way, length, rules);
        if (!hit) {
            points.push_back(way.At(turns == 0 ? length : LengthWithGround(way, length, rules)));
            return;
        }
        const bool isSlope = hit.normal.y > rules.slopeFrom;
        if (!isSlope && !rules.bounces) {
            points.push_back(hit.point);
            return;
        }
        length -= hit.distance;
        const Vector3 onwards =
            isSlope ? UpTheSlope(way.direction, hit.normal, rules) : OffTheWall(way.direction, hit.normal, rules.wallTurn);
        length *= onwards.Length();
        way = {hit.point + (isSlope ? hit.normal * rules.slopeLift : Vector3{}), onwards.Normalized()};
        points.push_back(way.origin);
    }
}
