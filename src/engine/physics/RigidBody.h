#pragma once

#include <memory>

#include "engine/data/Enumeration.h"
#include "engine/objects/Component.h"
#include "engine/objects/SceneObject.h"

struct BodyRecord;

enum class ForceMode {
    Force,           // as long as it is applied in every step; heavy bodies feel it less
    Impulse,         // one push; heavy bodies feel it less
    VelocityChange,  // one push, whatever the mass
    Acceleration,    // as long as it is applied, whatever the mass
};
VALUE_NAMES(ForceMode, Force, Impulse, VelocityChange, Acceleration)

/// Lets physics move its object, with all colliders on it and below it. Setting the object's place teleports the body; its velocity stays.
class RigidBody final : public Component {
public:
    // All of these may be changed at any time.
    float mass = 1;
    float drag = 0;  // v *= max(0, 1 - drag * step)
    float angularDrag = 0.05f;
    bool useGravity = true;
    bool freezeRotation = false;
    bool interpolate = false;  // the object moves smoothly between steps, one step late
    bool continuous = false;   // never passes through anything, however fast; for balls: one sphere in the body's middle

    /// Moved by code alone: pushes others, feels nothing. Its velocity reads as zero and can't be set.
    bool IsKinematic() const { return kinematic; }
    void SetKinematic(bool on);

    const Vector3& Velocity() const { return velocity; }
    void SetVelocity(const Vector3& unitsPerSecond);
    /// Radians a second around each axis.
    const Vector3& AngularVelocity() const { return angularVelocity; }

    /// Where physics has it, also while the object is drawn between two steps.
    Vector3 Position() const;
    void SetPosition(const Vector3& position);

    /// Collected until the next step; the velocity shows it after that. A body that is switched off feels nothing.
    void AddForce(const Vector3& force, ForceMode mode = ForceMode::Force);
    void AddTorque(const Vector3& torque, ForceMode mode = ForceMode::Force);

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class PhysicsWorld;
    bool kinematic = false;
    Vector3 velocity, angularVelocity;
    Vector3 push, turn;              // velocity changes
    Vector3 acceleration, spinning;  // for the length of the next step
    NotCloned<std::shared_ptr<BodyRecord>> record;
};
