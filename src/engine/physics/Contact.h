#pragma once

#include "engine/math/Vector.h"

class Collider;
class RigidBody;

/// Two solid colliders touch.
struct Contact {
    Collider& own;
    Collider& other;
    Vector3 point;           // the first one where they touch
    Vector3 normal;          // from the other one towards the receiver: up for a ball that lies on the ground
    Vector3 impulse;         // all that the step did to the receiver through this pair
    Vector3 velocityBefore;  // of the receiver's body, before the step
};

/// A component that hears when its object touches something solid.
///
/// Called after bodies were moved and after all triggers, in every fixed step; the receivers are the components on the collider's object
/// and on its body's object, also those that are switched off. The body's velocity is what the impact left; writing it replaces that.
/// Anything may be switched off, moved or destroyed. At least one of the two is moved by physics: kinematic bodies and standing colliders
/// have no contacts with each other, and a body that sleeps has none at all.
class ContactReceiver {
public:
    virtual ~ContactReceiver() = default;
    /// They didn't touch in the step before.
    virtual void OnContactBegin(const Contact&) {}
    virtual void OnContactStay(const Contact&) {}
};

/// A component that hears who is inside a trigger: on the trigger's side about the visitor, on the visitor's side about the trigger.
///
/// Called in every fixed step after bodies were moved; the receivers are those of ContactReceiver. The visitor is a solid collider of any
/// body: a kinematic, a sleeping or a just teleported one too. Each pair is reported on its own. Switching one of the two off ends the
/// visit without a call; switched on again inside, it enters again.
class TriggerReceiver {
public:
    virtual ~TriggerReceiver() = default;
    virtual void OnTriggerEnter(Collider& /*other*/) {}
    /// In every step after the one in which it entered.
    virtual void OnTriggerStay(Collider& /*other*/) {}
    virtual void OnTriggerExit(Collider& /*other*/) {}
};
