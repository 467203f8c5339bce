#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math/Bounds.h"
#include "engine/math/Ray.h"
#include "engine/objects/World.h"

class Collider;
class RigidBody;
struct BodyRecord;
struct ColliderRecord;
struct Contact;
enum class Triggers;

/// Joins scene objects and the physics library: takes over what code has moved, steps, writes back, and tells who met whom.
class PhysicsWorld final : public System {
public:
    PhysicsWorld();
    ~PhysicsWorld() override;
    static PhysicsWorld& Current() { return World::Current().Get<PhysicsWorld>(); }

    // From the components
    void Add(Collider& collider);
    void Remove(Collider& collider);
    void Reshape(Collider& collider);
    void Add(RigidBody& body);
    void Remove(RigidBody& body);
    void Teleport(RigidBody& body);
    RigidBody* BodyOf(const Collider& collider);
    Bounds BoundsOf(const Collider& collider);
    Vector3 PositionOf(const RigidBody& body);
    /// What a torque does to the turning speed in a second.
    Vector3 TurnedBy(const RigidBody& body, const Vector3& torque);

    /// Takes over everything that was moved, switched or reshaped since the last time.
    void Sync();
    /// Colliders that the layers and the trigger rule allow, in the order in which they were switched on.
    template <typename Use>
    void ForEach(uint32_t layers, Triggers triggers, Use use);

    void OnInput() override;
    void OnPhysics(float step) override;

    Vector3 gravity{0, -9.81f, 0};
    bool simulating = true;
    uint32_t layersHit[32];  // for each layer, those that it bumps into
    void LayersChanged();
    void SetBounceThreshold(float speed);

private:
    struct Library;
    struct Visit;
    struct Touch;

    void Attach(ColliderRecord& collider);
    void Detach(ColliderRecord& collider);
    void Refresh(ColliderRecord& collider);
    void TakePlace(BodyRecord& body);
    void Rebuild(BodyRecord& body);
    void Reinsert(BodyRecord& body);
    /// Somebody may have slept on what was here, or is hit by what came.
    void WakeNear(const Bounds& place);

    void Prepare(BodyRecord& body, float step);
    /// The part of its way in this step that a fast ball can go before it meets something.
    float FreePart(const BodyRecord& body, float step) const;
    void TakeResult(BodyRecord& body);
    void Show(BodyRecord& body, float part);
    void ShowBetweenSteps();

    void FindVisits(std::vector<Visit>& now);
    void TellTriggers();
    void FindTouches(std::vector<Touch>& now);
    void TellContacts();

    std::unique_ptr<Library> library;
    std::vector<std::shared_ptr<ColliderRecord>> colliders;
    std::vector<std::shared_ptr<BodyRecord>> bodies;
    std::vector<std::shared_ptr<ColliderRecord>> unattached;
    std::vector<Visit> visits;
    std::vector<Touch> touches;
    uint64_t lastSerial = 0;
    double frameNow = 0, lastStep = 0;
};
