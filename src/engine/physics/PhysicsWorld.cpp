#include "engine/physics/PhysicsWorld.h"

#include <BulletCollision/CollisionDispatch/btInternalEdgeUtility.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/physics/PhysicsRecords.h"
#include "engine/time/Clocks.h"

namespace {

constexpr float restSpeed = 0.1f;       // slower bodies fall asleep ...
constexpr float restSeconds = 0.4f;     // ... after this time
constexpr float gentleImpact = 2;       // slower ones don't bounce
constexpr float teleportSpeed = 100;    // a kinematic body that moves faster was put elsewhere, it hits nobody on the way
constexpr float contactReach = 0.015f;  // nearer things have a contact already; the library finds them within 0.02
constexpr float gentleDip = 0.4f;       // of a ball's radius
constexpr float sameDistance = 1e-5f, sameTurn = 1e-6f;

float Mix(float a, float b, MaterialMix how) {
    switch (how) {
        case MaterialMix::Average: return (a + b) / 2;
        case MaterialMix::Minimum: return std::min(a, b);
        case MaterialMix::Multiply: return a * b;
        case MaterialMix::Maximum: return std::max(a, b);
    }
    return a;
}

/// How fast two objects come together along the contact's normal.
float ApproachSpeed(const btManifoldPoint& point, const btCollisionObject& a, const btCollisionObject& b) {
    auto velocityOf = [](const btCollisionObject& object) {
        const btRigidBody* body = btRigidBody::upcast(&object);
        return body ? body->getLinearVelocity() : btVector3(0, 0, 0);
    };
    return -(velocityOf(a) - velocityOf(b)).dot(point.m_normalWorldOnB);
}

/// Puts both points of a ball's contact under its centre: beside it they would slowly turn the ball off its line.
/// `surface` is where the other shape was touched before its normal was corrected.
void CentreContact(btManifoldPoint& point, const btCollisionObject& ball, const btCollisionObject& other, bool ballIsFirst,
                   const btVector3& surface) {
    btVector3 towardsBall = ballIsFirst ? point.m_normalWorldOnB : -point.m_normalWorldOnB;
    const btVector3& centre = ball.getWorldTransform().getOrigin();
    float radius = static_cast<const btSphereShape*>(ball.getCollisionShape())->getRadius();
    float gap = (centre - surface).dot(towardsBall) - radius;
    // Contacts are found a little ahead. A fast one counts as reached, or the bounce would lose the speed that closes the gap.
    if (gap > 0 && ApproachSpeed(point, ballIsFirst ? ball : other, ballIsFirst ? other : ball) > gentleImpact) gap = 0;
    point.setDistance(gap);

    btVector3 onBall = centre - towardsBall * radius, onOther = onBall - towardsBall * gap;
    (ballIsFirst ? point.m_positionWorldOnA : point.m_positionWorldOnB) = onBall;
    (ballIsFirst ? point.m_positionWorldOnB : point.m_positionWorldOnA) = onOther;
    (ballIsFirst ? point.m_localPointA : point.m_localPointB) = ball.getWorldTransform().invXform(onBall);
    (ballIsFirst ? point.m_localPointB : point.m_localPointA) = other.getWorldTransform().invXform(onOther);
}

bool OnContactAdded(btManifoldPoint& point, const btCollisionObjectWrapper* wrapA, int partA, int indexA,
                    const btCollisionObjectWrapper* wrapB, int partB, int indexB) {
    const btCollisionObject& a = *wrapA->getCollisionObject();
    const btCollisionObject& b = *wrapB->getCollisionObject();
    btVector3 surfaceOfA = point.m_positionWorldOnA, surfaceOfB = point.m_positionWorldOnB;
    btAdjustInternalEdgeContacts(point, wrapB, wrapA, partB, indexB);
    btAdjustInternalEdgeContacts(point, wrapA, wrapB, partA, indexA);
    if (a.getCollisionShape()->getShapeType() == SPHERE_SHAPE_PROXYTYPE)
        CentreContact(point, a, b, true, surfaceOfB);
    else if (b.getCollisionShape()->getShapeType() == SPHERE_SHAPE_PROXYTYPE)
        CentreContact(point, b, a, false, surfaceOfA);

    MixMaterials(point, a, b);
    return true;
}

btTransform PoseOf(const SceneObject& object) {
    return btTransform(ToBullet(object.Rotation()), ToBullet(object.Position()));
}

bool IsNear(const btTransform& a, const btTransform& b) {
    return (a.getOrigin() - b.getOrigin()).length2() < sameDistance * sameDistance &&
           std::fabs(a.getRotation().dot(b.getRotation())) >= 1 - sameTurn;
}

}  // namespace

ColliderRecord* ColliderOf(const btCollisionObject* object, int index) {
    if (object->getUserIndex() == standingMark) return static_cast<ColliderRecord*>(object->getUserPointer());
    const auto& solids = static_cast<BodyRecord*>(object->getUserPointer())->solids;
    size_t place = object->getCollisionShape()->isCompound() && index >= 0 ? static_cast<size_t>(index) : 0;
    return place < solids.size() ? solids[place] : nullptr;
}

void MixMaterials(btManifoldPoint& point, const btCollisionObject& first, const btCollisionObject& second) {
    static const PhysicsMaterial plain;
    auto materialOf = [](const btCollisionObject& object, int index) -> const PhysicsMaterial& {
        ColliderRecord* record = ColliderOf(&object, index);
        return record && record->collider && record->collider->material ? *record->collider->material : plain;
    };
    const PhysicsMaterial &a = materialOf(first, point.m_index0), &b = materialOf(second, point.m_index1);
    point.m_combinedFriction = Mix(a.friction, b.friction, std::max(a.frictionMix, b.frictionMix));
    point.m_combinedRestitution = Mix(a.bounciness, b.bounciness, std::max(a.bounceMix, b.bounceMix));
}

PhysicsWorld::PhysicsWorld() : library(std::make_unique<Library>()) {
    std::ranges::fill(layersHit, ~0u);
    gContactAddedCallback = OnContactAdded;
    gDeactivationTime = restSeconds;

    // A ball that was stopped right before something fast has to find a contact there in the next step, however small it is.
    library->dispatcher.setDispatcherFlags(library->dispatcher.getDispatcherFlags() &
                                           ~btCollisionDispatcher::CD_USE_RELATIVE_CONTACT_BREAKING_THRESHOLD);
    library->dispatcher.registerCollisionCreateFunc(SPHERE_SHAPE_PROXYTYPE, TRIANGLE_MESH_SHAPE_PROXYTYPE, &library->makeBallOnMesh);
    library->dispatcher.registerCollisionCreateFunc(TRIANGLE_MESH_SHAPE_PROXYTYPE, SPHERE_SHAPE_PROXYTYPE, &library->makeBallOnMesh);
    library->space.owner = this;
    btDiscreteDynamicsWorld& space = library->space;
    space.getPairCache()->setOverlapFilterCallback(&library->filter);
    space.setGravity({0, 0, 0});  // gravity and drag are ours, see Prepare
    space.setForceUpdateAllAabbs(false);
    // The same shot must end at the same place, whatever happened before it.
    space.getDispatchInfo().m_deterministicOverlappingPairs = true;
    btContactSolverInfo& solving = space.getSolverInfo();
    solving.m_splitImpulse = true;  // pushing things apart must not make them hop
    solving.m_splitImpulsePenetrationThreshold = 0;
    SetBounceThreshold(gentleImpact);
}

PhysicsWorld::~PhysicsWorld() {
    for (const auto& body : bodies)
        if (body->isInserted) library->space.removeRigidBody(body->rigid.get());
    for (const auto& collider : colliders)
        if (collider->solid) library->space.removeCollisionObject(collider->solid.get());
}

void PhysicsWorld::SetBounceThreshold(float speed) {
    library->space.getSolverInfo().m_restitutionVelocityThreshold = std::max(0.0f, speed);
}

// Components come and go

void PhysicsWorld::Add(Collider& collider) {
    auto record = std::make_shared<ColliderRecord>();
    record->collider = &collider;
    record->object = &collider.Object();
    record->serial = ++lastSerial;
    *collider.record = record;
    colliders.push_back(record);
    unattached.push_back(record);
}

void PhysicsWorld::Remove(Collider& collider) {
    std::shared_ptr<ColliderRecord> record = std::move(*collider.record);
    if (!record) return;
    Detach(*record);
    record->collider = nullptr;
    std::erase(colliders, record);
}

void PhysicsWorld::Reshape(Collider& collider) {
    std::shared_ptr<ColliderRecord>& record = *collider.record;
    Detach(*record);
    record->shape = nullptr;
    unattached.push_back(record);
}

void PhysicsWorld::Add(RigidBody& body) {
    auto record = std::make_shared<BodyRecord>();
    record->body = &body;
    record->object = &body.Object();
    *body.record = record;
    bodies.push_back(record);
    for (const auto& collider : colliders)
        if (collider->attached && collider->object->IsChildOf(*record->object)) {
            Detach(*collider);
            unattached.push_back(collider);
        }
}

void PhysicsWorld::Remove(RigidBody& body) {
    std::shared_ptr<BodyRecord> record = std::move(*body.record);
    if (!record) return;
    for (const auto& collider : colliders)
        if (collider->body == record.get()) {
            WakeNear(collider->bounds);
            Detach(*collider);
            unattached.push_back(collider);
        }
    if (record->isInserted) library->space.removeRigidBody(record->rigid.get());
    std::erase(bodies, record);
}

void PhysicsWorld::Attach(ColliderRecord& record) {
    if (!record.collider || record.attached) return;
    record.attached = true;
    record.trigger = record.collider->trigger;
    record.scale = record.object->Scale();
    record.shape = record.collider->MakeShape(record.scale);
    RigidBody* body = nullptr;
    for (SceneObject* object = record.object; object && !body; object = object->Parent()) {
        body = object->Get<RigidBody>();
        if (body && !*body->record) body = nullptr;
    }
    record.body = body ? body->record->get() : nullptr;
    record.parent = record.object->Parent();
    record.placeVersion = 0;
    Refresh(record);
    if (!record.IsSolid()) return;
    if (record.body) {
        record.body->solids.push_back(&record);
        record.body->shapeIsOld = true;
        return;
    }
    record.solid = std::make_unique<btCollisionObject>();
    record.solid->setCollisionShape(record.shape->Get());
    record.solid->setWorldTransform(record.pose);
    record.solid->setUserPointer(&record);
    record.solid->setUserIndex(standingMark);
    record.solid->setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK);
    library->space.addCollisionObject(record.solid.get(), static_cast<int>(1u << record.layer), static_cast<int>(layersHit[record.layer]));
}

void PhysicsWorld::Detach(ColliderRecord& record) {
    record.attached = false;
    if (record.body) {
        if (std::erase(record.body->solids, &record) > 0) record.body->shapeIsOld = true;
        record.body = nullptr;
    }
    if (!record.solid) return;
    library->space.removeCollisionObject(record.solid.get());
    record.solid = nullptr;
    WakeNear(record.bounds);
}

void PhysicsWorld::WakeNear(const Bounds& place) {
    constexpr Vector3 reach{0.1f, 0.1f, 0.1f};
    Bounds around{place.lowest - reach, place.highest + reach};
    for (const auto& body : bodies)
        for (const ColliderRecord* solid : body->solids)
            if (body->rigid && !body->isKinematic && solid->bounds.Overlaps(around)) body->rigid->activate(true);
}

// Code has moved something

void PhysicsWorld::Sync() {
    for (const auto& body : bodies)
        if (body->placeVersion != body->object->PlaceVersion()) TakePlace(*body);
    for (const auto& collider : colliders)
        if (collider->placeVersion != collider->object->PlaceVersion() || collider->layer != collider->object->layer) Refresh(*collider);
    for (const auto& collider : std::exchange(unattached, {})) Attach(*collider);
    for (const auto& body : bodies)
        if (body->shapeIsOld) Rebuild(*body);
}

void PhysicsWorld::TakePlace(BodyRecord& record) {
    record.pose = record.before = PoseOf(*record.object);
    record.placeVersion = record.object->PlaceVersion();
    for (ColliderRecord* collider : record.solids) collider->placeVersion = 0;
    if (!record.rigid) return;
    record.rigid->setWorldTransform(record.pose);
    if (!record.isKinematic) record.rigid->setInterpolationWorldTransform(record.pose);
    record.rigid->activate(true);
    if (record.isInserted) library->space.updateSingleAabb(record.rigid.get());
}

void PhysicsWorld::Refresh(ColliderRecord& record) {
    bool moved = record.placeVersion != record.object->PlaceVersion();
    record.placeVersion = record.object->PlaceVersion();
    if (record.layer != record.object->layer) {
        Expect(record.object->layer >= 0 && record.object->layer < 32, "there are 32 layers");
        record.layer = record.object->layer;
        if (record.body) record.body->shapeIsOld = true;
        if (record.solid) {
            library->space.removeCollisionObject(record.solid.get());
            library->space.addCollisionObject(record.solid.get(), static_cast<int>(1u << record.layer),
                                              static_cast<int>(layersHit[record.layer]));
        }
    }
    btTransform place = PoseOf(*record.object);
    if (!moved || !record.shape) return;
    if (record.parent != record.object->Parent() || (record.body && !record.object->IsChildOf(*record.body->object))) {
        Reshape(*record.collider);  // it may belong to another body now
        return;
    }
    if (!(record.scale == record.object->Scale()) && (record.scale - record.object->Scale()).SquaredLength() > 1e-10f) {
        Reshape(*record.collider);
        return;
    }

    btTransform centre(btQuaternion::getIdentity(), ToBullet(Vector3::Scale(record.collider->center, record.scale)));
    if (!record.body) {
        if (record.solid) WakeNear(record.bounds);
        record.pose = place * centre;
        record.bounds = record.shape->BoundsAt(record.pose);
        if (record.solid) {
            record.solid->setWorldTransform(record.pose);
            library->space.updateSingleAabb(record.solid.get());
            WakeNear(record.bounds);
        }
        return;
    }
    btTransform inBody = record.object == record.body->object ? centre : PoseOf(*record.body->object).inverse() * place * centre;
    if (!IsNear(inBody, record.inBody)) {
        record.inBody = inBody;
        record.body->shapeIsOld = true;
    }
    record.pose = record.body->pose * record.inBody;
    record.bounds = record.shape->BoundsAt(record.pose);
    if (record.body->isKinematic && record.IsSolid()) WakeNear(record.bounds);
}

/// Makes the library's body anew from its colliders.
void PhysicsWorld::Rebuild(BodyRecord& record) {
    record.shapeIsOld = false;
    if (record.isInserted) library->space.removeRigidBody(record.rigid.get());
    record.isInserted = false;
    record.shapes = nullptr;
    record.onlyShape = nullptr;
    if (record.solids.empty()) {
        record.rigid = nullptr;  // physics can't feel it, but it still moves: see TakeResult
        return;
    }

    btCollisionShape* shape = nullptr;
    if (record.solids.size() == 1 && IsNear(record.solids[0]->inBody, btTransform::getIdentity())) {
        record.onlyShape = record.solids[0]->shape;
        shape = record.onlyShape->Get();
    } else {
        record.shapes = std::make_unique<btCompoundShape>(false);
        for (ColliderRecord* collider : record.solids) record.shapes->addChildShape(collider->inBody, collider->shape->Get());
        shape = record.shapes.get();
    }
    btVector3 velocity = ToBullet(record.body->velocity);
    record.rigid = std::make_unique<btRigidBody>(1.0f, nullptr, shape, btVector3(1, 1, 1));
    record.rigid->setWorldTransform(record.pose);
    record.rigid->setInterpolationWorldTransform(record.pose);
    record.rigid->setLinearVelocity(velocity);
    record.rigid->setUserPointer(&record);
    record.rigid->setUserIndex(bodyMark);
    record.rigid->setSleepingThresholds(restSpeed, restSpeed);
    record.rigid->setDamping(0, 0);
    record.rigid->setFlags(BT_DISABLE_WORLD_GRAVITY);
    record.mass = 0;
    Reinsert(record);
}

/// After a change that the library only takes in when a body is added.
void PhysicsWorld::Reinsert(BodyRecord& record) {
    btRigidBody& rigid = *record.rigid;
    if (record.isInserted) library->space.removeRigidBody(&rigid);
    record.isKinematic = record.body->kinematic;
    record.isFrozen = record.body->freezeRotation;
    record.mass = record.body->mass;

    btVector3 inertia(0, 0, 0);
    float mass = record.isKinematic ? 0 : std::max(record.mass, 1e-6f);
    if (!record.isKinematic && !rigid.getCollisionShape()->isConcave()) rigid.getCollisionShape()->calculateLocalInertia(mass, inertia);
    int flags = btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK;
    if (record.isKinematic) flags |= btCollisionObject::CF_KINEMATIC_OBJECT;
    rigid.setCollisionFlags(flags);
    rigid.setMassProps(mass, inertia);
    if (record.isKinematic) rigid.setCollisionFlags(flags);  // without mass it would count as standing
    rigid.setAngularFactor(record.isFrozen ? 0.0f : 1.0f);
    rigid.updateInertiaTensor();
    rigid.forceActivationState(ACTIVE_TAG);

    record.layer = record.solids[0]->layer;
    library->space.addRigidBody(&rigid, static_cast<int>(1u << record.layer), static_cast<int>(layersHit[record.layer]));
    record.isInserted = true;
}

void PhysicsWorld::LayersChanged() {
    for (const auto& body : bodies) body->shapeIsOld = true;
    for (const auto& collider : colliders)
        if (collider->solid) {
            btBroadphaseProxy* proxy = collider->solid->getBroadphaseHandle();
            proxy->m_collisionFilterMask = static_cast<int>(layersHit[collider->layer]);
        }
}

void PhysicsWorld::Teleport(RigidBody& body) {
    // Also when the object stands there already, because it was only drawn on its way.
    TakePlace(**body.record);
}

RigidBody* PhysicsWorld::BodyOf(const Collider& collider) {
    if (!(*collider.record)->attached) Sync();
    const ColliderRecord& record = **collider.record;
    return record.body ? record.body->body : nullptr;
}

Bounds PhysicsWorld::BoundsOf(const Collider& collider) {
    Sync();
    return (*collider.record)->bounds;
}

Vector3 PhysicsWorld::PositionOf(const RigidBody& body) {
    const BodyRecord& record = **body.record;
    return record.placeVersion == record.object->PlaceVersion() ? FromBullet(record.pose.getOrigin()) : record.object->Position();
}

Vector3 PhysicsWorld::TurnedBy(const RigidBody& body, const Vector3& torque) {
    Sync();
    const BodyRecord& record = **body.record;
    return record.rigid ? FromBullet(record.rigid->getInvInertiaTensorWorld() * ToBullet(torque)) : torque / body.mass;
}

// Steps

void PhysicsWorld::OnInput() {
    frameNow = FrameTime::Now();
    if (frameNow - lastStep < FrameTime::FixedStep()) ShowBetweenSteps();  // no step comes in this frame
}

void PhysicsWorld::OnPhysics(float step) {
    lastStep = FrameTime::Now();
    if (!simulating) {
        for (const auto& body : bodies) body->before = body->pose;
        return;
    }
    Sync();
    for (const auto& body : bodies) Prepare(*body, step);
    library->space.stepSimulation(step, 0);
    for (const auto& body : bodies) TakeResult(*body);
    if (frameNow - lastStep < step) ShowBetweenSteps();

    TellTriggers();
    TellContacts();
}

void PhysicsWorld::Prepare(BodyRecord& record, float step) {
    RigidBody& body = *record.body;
    record.velocityBefore = body.velocity;
    record.before = record.pose;
    if (record.rigid && (record.isKinematic != body.kinematic || record.isFrozen != body.freezeRotation || record.mass != body.mass))
        Reinsert(record);

    if (body.kinematic) {
        if (!record.rigid) return;
        const btTransform& last = record.rigid->getInterpolationWorldTransform();
        if ((record.pose.getOrigin() - last.getOrigin()).length() > teleportSpeed * step)
            record.rigid->setInterpolationWorldTransform(record.pose);
        return;
    }

    bool asleep = record.rigid && !record.rigid->isActive();
    bool pushed = !(body.push == Vector3::zero && body.acceleration == Vector3::zero && body.turn == Vector3::zero &&
                    body.spinning == Vector3::zero && body.velocity == Vector3::zero && body.angularVelocity == Vector3::zero);
    if (asleep && !pushed) return;
    if (asleep) record.rigid->activate(true);

    Vector3 pull = body.acceleration + (body.useGravity ? gravity : Vector3{});
    body.velocity = (body.velocity + body.push + pull * step) * std::max(0.0f, 1 - body.drag * step);
    body.angularVelocity = (body.angularVelocity + body.turn + body.spinning * step) * std::max(0.0f, 1 - body.angularDrag * step);
    if (record.isFrozen) body.angularVelocity = {};
    body.push = body.turn = body.acceleration = body.spinning = {};

    if (!record.rigid) return;
    record.rigid->setLinearVelocity(ToBullet(body.velocity));
    record.rigid->setAngularVelocity(ToBullet(body.angularVelocity));
}

float PhysicsWorld::FreePart(const BodyRecord& record, float step) const {
    Vector3 velocity = FromBullet(record.rigid->getLinearVelocity());
    float length = velocity.Length() * step, radius = record.onlyShape->radius;
    if (length < radius / 2) return 1;  // the usual contacts are enough

    Ray way{FromBullet(record.rigid->getWorldTransform().getOrigin()), velocity.Normalized()};
    Vector3 end = way.At(length), reach{radius, radius, radius};
    Bounds around{Vector3::Min(way.origin, end) - reach, Vector3::Max(way.origin, end) + reach};
    ColliderShape::Hit nearest{length, {}, {}};
    bool found = false;
    for (const auto& collider : colliders) {
        if (!collider->IsSolid() || collider->body == &record || !collider->bounds.Overlaps(around)) continue;
        if (!(layersHit[record.layer] >> collider->layer & 1u)) continue;
        found |= collider->shape->SweepBall(collider->pose, way, radius, 0, length, {contactReach, radius * gentleDip}, nearest);
    }
    return found ? std::max(0.0f, nearest.distance - contactReach / 3) / length : 1;
}

void PhysicsWorld::Library::Space::integrateTransforms(btScalar step) {
    for (int i = 0; i < m_nonStaticRigidBodies.size(); i++) {
        btRigidBody& rigid = *m_nonStaticRigidBodies[i];
        if (!rigid.isActive() || rigid.isStaticOrKinematicObject()) continue;
        const BodyRecord& record = *static_cast<BodyRecord*>(rigid.getUserPointer());
        btTransform next;
        rigid.predictIntegratedTransform(record.IsSwept() ? step * owner->FreePart(record, step) : step, next);
        rigid.proceedToTransform(next);
    }
}

void PhysicsWorld::TakeResult(BodyRecord& record) {
    RigidBody& body = *record.body;
    if (body.kinematic) return;
    if (record.rigid) {
        record.pose = record.rigid->getWorldTransform();
        body.velocity = FromBullet(record.rigid->getLinearVelocity());
        body.angularVelocity = FromBullet(record.rigid->getAngularVelocity());
    } else {
        record.pose.getOrigin() += ToBullet(body.velocity * FrameTime::FixedStep());
    }
    if (record.pose == record.before) return;
    if (!body.interpolate) Show(record, 1);
    for (ColliderRecord* collider : record.solids) {
        collider->pose = record.pose * collider->inBody;
        collider->bounds = collider->shape->BoundsAt(collider->pose);
    }
}

/// Puts the object where the body is, or was a part of a step ago.
void PhysicsWorld::Show(BodyRecord& record, float part) {
    Vector3 position = Vector3::LerpUnclamped(FromBullet(record.before.getOrigin()), FromBullet(record.pose.getOrigin()), part);
    record.object->SetPosition(position);
    if (!record.isFrozen)
        record.object->SetRotation(Quaternion::Slerp(FromBullet(record.before.getRotation()), FromBullet(record.pose.getRotation()), part));
    record.object->Position();  // read, so that the next change by code shows in the version
    record.placeVersion = record.object->PlaceVersion();
    for (ColliderRecord* collider : record.solids) {
        collider->object->Position();
        collider->placeVersion = collider->object->PlaceVersion();
    }
}

void PhysicsWorld::ShowBetweenSteps() {
    float part = std::clamp(static_cast<float>((frameNow - lastStep) / FrameTime::FixedStep()), 0.0f, 1.0f);
    for (const auto& body : bodies) {
        if (!body->body->interpolate || body->body->kinematic || body->placeVersion != body->object->PlaceVersion()) continue;
        if (!(body->pose == body->before)) Show(*body, part);
    }
}
