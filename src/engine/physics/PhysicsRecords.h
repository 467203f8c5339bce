#pragma once

// For the .cpp files of this folder only.

#include "engine/physics/BallContacts.h"
#include "engine/physics/Collider.h"
#include "engine/physics/ColliderShape.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/RigidBody.h"

/// A collider while it is switched on.
struct ColliderRecord {
    Collider* collider;  // null once it was switched off
    SceneObject* object;
    SceneObject* parent = nullptr;  // of the object, when the body was looked for
    uint64_t serial;                // a new one each time it is switched on
    std::shared_ptr<const ColliderShape> shape;
    Vector3 scale;
    btTransform pose = btTransform::getIdentity();
    btTransform inBody = btTransform::getIdentity();
    Bounds bounds;
    uint32_t placeVersion = 0;
    int layer = 0;
    bool trigger = false, attached = false;
    BodyRecord* body = nullptr;
    std::unique_ptr<btCollisionObject> solid;  // of a solid collider without a body

    bool IsSolid() const { return collider && shape && !trigger; }
};

/// A body while it is switched on.
struct BodyRecord {
    RigidBody* body;
    SceneObject* object;
    std::vector<ColliderRecord*> solids;
    std::shared_ptr<const ColliderShape> onlyShape;  // keeps the shape of a body with a single, centred collider
    std::unique_ptr<btCompoundShape> shapes;
    std::unique_ptr<btRigidBody> rigid;
    uint32_t placeVersion = 0;
    int layer = 0;
    bool shapeIsOld = true, isInserted = false, isKinematic = false, isFrozen = false;
    float mass = 0;
    btTransform pose = btTransform::getIdentity(), before = btTransform::getIdentity();
    Vector3 velocityBefore;

    /// Fast balls look where they go.
    bool IsSwept() const { return body->continuous && !isKinematic && onlyShape && onlyShape->kind == ColliderShape::Sphere; }
};

struct PhysicsWorld::Library {
    /// Pairs that physics can do nothing about are none.
    struct OneMustMove final : btOverlapFilterCallback {
        bool needBroadphaseCollision(btBroadphaseProxy* a, btBroadphaseProxy* b) const override {
            if (!(a->m_collisionFilterGroup & b->m_collisionFilterMask) || !(b->m_collisionFilterGroup & a->m_collisionFilterMask))
                return false;
            return !static_cast<btCollisionObject*>(a->m_clientObject)->isStaticOrKinematicObject() ||
                   !static_cast<btCollisionObject*>(b->m_clientObject)->isStaticOrKinematicObject();
        }
    };
    struct Space final : btDiscreteDynamicsWorld {
        using btDiscreteDynamicsWorld::btDiscreteDynamicsWorld;
        void createPredictiveContacts(btScalar) override {}  // they would swallow the bounce of a fast ball
        void integrateTransforms(btScalar step) override;
        void solveConstraints(btContactSolverInfo& how) override {
            MuteHiddenContacts(*getDispatcher());
            btDiscreteDynamicsWorld::solveConstraints(how);
        }
        const PhysicsWorld* owner = nullptr;
    };

    btDefaultCollisionConfiguration configuration;
    BallOnMesh::Maker makeBallOnMesh;
    btCollisionDispatcher dispatcher{&configuration};
    btDbvtBroadphase broadphase;
    btSequentialImpulseConstraintSolver solver;
    OneMustMove filter;
    Space space{&dispatcher, &broadphase, &solver, &configuration};
};

/// A solid collider that is inside a trigger.
struct PhysicsWorld::Visit {
    uint64_t triggerSerial, visitorSerial;
    Ref<Collider> trigger, visitor;
    bool operator==(const Visit& o) const { return triggerSerial == o.triggerSerial && visitorSerial == o.visitorSerial; }
};

/// Two solid colliders that pressed against each other in the last step.
struct PhysicsWorld::Touch {
    uint64_t firstSerial, secondSerial;
    Ref<Collider> first, second;
    Vector3 point, normal, impulse;  // for the first one
    Vector3 firstVelocity, secondVelocity;
    bool operator==(const Touch& o) const { return firstSerial == o.firstSerial && secondSerial == o.secondSerial; }
};

/// The collider that a contact of the library belongs to. Bodies and standing colliders carry different marks.
enum : int { bodyMark = 1, standingMark = 2 };
ColliderRecord* ColliderOf(const btCollisionObject* object, int index);

/// Friction and bounce of a contact, from what its two sides are made of.
void MixMaterials(btManifoldPoint& point, const btCollisionObject& first, const btCollisionObject& second);

template <typename Use>
void PhysicsWorld::ForEach(uint32_t layers, Triggers triggers, Use use) {
    for (size_t i = 0; i < colliders.size(); i++) {
        ColliderRecord& record = *colliders[i];
        if (!record.shape || !(layers >> record.layer & 1u) || (record.trigger && triggers == Triggers::Ignore)) continue;
        use(record);
    }
}
