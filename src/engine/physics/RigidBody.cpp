#include "engine/physics/RigidBody.h"

#include <cmath>

#include "engine/data/Log.h"
#include "engine/physics/PhysicsWorld.h"

REGISTER(RigidBody) {
    FIELDS(mass, drag, angularDrag, useGravity, freezeRotation, interpolate, continuous);
    Field("kinematic", &RigidBody::SetKinematic);
}

namespace {
/// One wrong number would spread to everything that the body touches.
bool IsSound(const Vector3& value, const char* what, const RigidBody& body) {
    if (std::isfinite(value.x) && std::isfinite(value.y) && std::isfinite(value.z)) return true;
    Log::Error("{}: refused a {} that isn't a number", body.ObjectName(), what);
    return false;
}
}  // namespace

void RigidBody::OnEnable() {
    PhysicsWorld::Current().Add(*this);
}
void RigidBody::OnDisable() {
    PhysicsWorld::Current().Remove(*this);
    push = turn = acceleration = spinning = {};
}

void RigidBody::SetKinematic(bool on) {
    kinematic = on;
    if (on) velocity = angularVelocity = push = turn = acceleration = spinning = {};
}

void RigidBody::SetVelocity(const Vector3& unitsPerSecond) {
    if (!kinematic && IsSound(unitsPerSecond, "velocity", *this)) velocity = unitsPerSecond;
}

Vector3 RigidBody::Position() const {
    return *record ? PhysicsWorld::Current().PositionOf(*this) : Object().Position();
}

void RigidBody::SetPosition(const Vector3& position) {
    if (!IsSound(position, "position", *this)) return;
    Object().SetPosition(position);
    if (*record) PhysicsWorld::Current().Teleport(*this);
}

void RigidBody::AddForce(const Vector3& force, ForceMode mode) {
    if (kinematic || !*record || !IsSound(force, "force", *this)) return;
    switch (mode) {
        case ForceMode::Force: acceleration += force / mass; break;
        case ForceMode::Acceleration: acceleration += force; break;
        case ForceMode::Impulse: push += force / mass; break;
        case ForceMode::VelocityChange: push += force; break;
    }
}

void RigidBody::AddTorque(const Vector3& torque, ForceMode mode) {
    if (kinematic || !*record || !IsSound(torque, "torque", *this)) return;
    switch (mode) {
        case ForceMode::Force: spinning += PhysicsWorld::Current().TurnedBy(*this, torque); break;
        case ForceMode::Acceleration: spinning += torque; break;
        case ForceMode::Impulse: turn += PhysicsWorld::Current().TurnedBy(*this, torque); break;
        case ForceMode::VelocityChange: turn += torque; break;
    }
}
