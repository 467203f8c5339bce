#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/physics/Contact.h"
#include "engine/picture/LineRenderer.h"

class RigidBody;

/// Tells of every impact of the ball that it lies beside.
class Sensor final : public Component, public ContactReceiver {
public:
    Event<const Contact&> CollisionEnter;
    void OnContactBegin(const Contact& contact) override { CollisionEnter.Raise(contact); }
};

/// Tells when the first body below its object begins to move, and when it comes to rest.
class RigidbodyDiagnostics final : public Component {
public:
    Event<RigidBody&> StartMoving, StopMoving;
    void OnWake() override;
    void OnFrame() override;

private:
    Ref<RigidBody> rigidbody;
    bool wasSleeping = true;
};

/// Draws the present way of a ball, where it touched something, and where it is going.
class BallTrace final : public Component {
public:
    static constexpr float width = 0.03f;  // metres

    void Begin(RigidBody& ball);
    void Mark(const Contact& contact);

    void OnFrame() override;

private:
    LineRenderer& Draw(const char* name, const Color& color);

    Ref<RigidBody> ball;
    Ref<LineRenderer> way, speed;
    std::vector<Ref<SceneObject>> marks;
};
