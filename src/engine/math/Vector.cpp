/*
 * Turns, blends, measures and smooths vectors. Slerp and RotateTowards treat direction and length
 * apart: both divide the length out, turn through TurnTowards and multiply a new length back in.
 * Angle answers in degrees, while the turning works in radians, with Radians between them.
 * SmoothDamp keeps its motion in the caller's velocity, which must be handed in again on the next
 * call.
 */
#include "engine/math/Vector.h"

#include "engine/math/Quaternion.h"

namespace {

constexpr float nearlyZero = 1e-5f;

/// Some direction at right angles to this one.
Vector3 AnyNormal(const Vector3& direction) {
    // Takes a helper axis that is far from parallel, since the cross product would otherwise
    // shrink towards zero.
    Vector3 other = std::fabs(direction.y) < 0.9f ? Vector3::up : Vector3::right;
    return Vector3::Cross(direction, other).Normalized();
}

/// Turns the direction `from` by so many radians towards `to`; both have length 1.
Vector3 TurnTowards(const Vector3& from, const Vector3& to, float radians) {
    // What is left of `to` without its share along `from` points at right angles to it. Equal or
    // opposite directions leave nothing, and any normal will do.
    Vector3 sideways = to - from * Vector3::Dot(from, to);
    sideways = sideways.Length() > nearlyZero ? sideways.Normalized() : AnyNormal(from);
    return from * std::cos(radians) + sideways * std::sin(radians);
}

float Radians(const Vector3& a, const Vector3& b) {
    return Vector3::Angle(a, b) * Scalar::degreesToRadians;
}

}  // namespace

Vector3 Vector3::Slerp(const Vector3& a, const Vector3& b, float t) {
    t = Scalar::Clamp01(t);
    float lengthA = a.Length(), lengthB = b.Length();
    if (lengthA < nearlyZero || lengthB < nearlyZero) return Lerp(a, b, t);
    Vector3 from = a / lengthA, to = b / lengthB;
    // Halfway from (2, 0, 0) to (0, 4, 0) lies at 45 degrees with length 3.
    return TurnTowards(from, to, Radians(from, to) * t) * Scalar::Lerp(lengthA, lengthB, t);
}

Vector3 Vector3::MoveTowards(const Vector3& from, const Vector3& to, float most) {
    Vector3 way = to - from;
    float distance = way.Length();
    // A negative `most` moves away from the target; the check for zero keeps that case from
    // dividing by zero.
    return distance <= most || distance == 0 ? to : from + way * (most / distance);
}

Vector3 Vector3::RotateTowards(const Vector3& from, const Vector3& to, float mostRadians, float mostLength) {
    float lengthFrom = from.Length(), lengthTo = to.Length();
    if (lengthFrom < nearlyZero || lengthTo < nearlyZero) return MoveTowards(from, to, mostLength);
    Vector3 start = from / lengthFrom, end = to / lengthTo;
    float angle = Radians(start, end);
    // A negative limit turns away, at most until the opposite direction.
    float turn = std::clamp(mostRadians, angle - Scalar::pi, angle);
    // Returns the target direction itself at the end of the turn, free of rounding from sine and
    // cosine.
    Vector3 direction = turn == angle ? end : TurnTowards(start, end, turn);
    return direction * Scalar::MoveTowards(lengthFrom, lengthTo, mostLength);
}

Vector3 Vector3::Project(const Vector3& v, const Vector3& axis) {
    float squared = axis.SquaredLength();
    // Dividing by the squared length lets the axis have any length: (3, 4, 0) on (2, 0, 0) is 6 /
    // 4 = 1.5 times the axis, or (3, 0, 0).
    return squared < 1e-12f ? zero : axis * (Dot(v, axis) / squared);
}

float Vector3::Angle(const Vector3& a, const Vector3& b) {
    if (a.SquaredLength() < 1e-15f || b.SquaredLength() < 1e-15f) return 0;
    // Exact for small angles too, where an arc cosine loses its digits.
    return std::atan2(Cross(a, b).Length(), Dot(a, b)) * Scalar::radiansToDegrees;
}

float Vector3::SignedAngle(const Vector3& a, const Vector3& b, const Vector3& axis) {
    // Positive when the axis points along a cross b: from forward to right about up is +90.
    // Parallel and opposite vectors count as positive, because Sign(0) is 1.
    return Angle(a, b) * Scalar::Sign(Dot(axis, Cross(a, b)));
}

Vector3 Vector3::SmoothDamp(const Vector3& current, const Vector3& target, Vector3& velocity, float smoothTime, float maxSpeed,
                            float deltaTime) {
    // Returns before the velocity is touched, so a paused frame keeps the motion.
    if (deltaTime <= 0) return current;
    smoothTime = std::max(0.0001f, smoothTime);
    float omega = 2 / smoothTime;
    float x = omega * deltaTime;
    float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);

    Vector3 offset = current - target;
    float distance = offset.Length(), furthest = maxSpeed * smoothTime;
    // Limits speed by shortening the pull: with maxSpeed 10 and smoothTime 0.5 the spring sees at
    // most 5 units, and heldTarget is the nearer point it aims for.
    if (distance > furthest) offset = offset * (furthest / distance);
    Vector3 heldTarget = current - offset;
    Vector3 change = (velocity + offset * omega) * deltaTime;
    velocity = (velocity - change * omega) * decay;
    Vector3 next = heldTarget + (offset + change) * decay;

    // Positive once the step has gone beyond the real target. Stopping there and clearing the
    // velocity prevents a swing back.
    bool passed = Dot(target - current, next - target) > 0;
    if (!passed) return next;
    velocity = zero;
    return target;
}

void Vector3::OrthoNormalize(Vector3& normal, Vector3& tangent) {
    // The normal comes first, as removing its share from the tangent is only right at length 1. A
    // zero normal becomes right, and a tangent that is zero or parallel is replaced by any normal.
    normal = normal.Normalized();
    if (normal == zero) normal = right;
    tangent = (tangent - normal * Dot(normal, tangent)).Normalized();
    if (tangent == zero) tangent = AnyNormal(normal);
}
