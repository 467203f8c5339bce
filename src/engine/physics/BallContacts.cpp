#include "engine/physics/BallContacts.h"

#include <algorithm>

#include "engine/physics/PhysicsRecords.h"

namespace {

bool IsBall(const btCollisionObject& object) {
    return object.getCollisionShape()->getShapeType() == SPHERE_SHAPE_PROXYTYPE;
}

btVector3 VelocityAt(const btCollisionObject& object, const btVector3& place) {
    const btRigidBody* body = btRigidBody::upcast(&object);
    return body ? body->getVelocityInLocalPoint(place - object.getWorldTransform().getOrigin()) : btVector3(0, 0, 0);
}

/// Without the forces of the present step: gravity would let a rolling ball dive into the ground before it.
btVector3 VelocityOfBall(const btCollisionObject& ball) {
    if (ball.getUserIndex() != bodyMark) return {0, 0, 0};
    return ToBullet(static_cast<const BodyRecord*>(ball.getUserPointer())->velocityBefore);
}

}  // namespace

btCollisionAlgorithm* BallOnMesh::Maker::CreateCollisionAlgorithm(btCollisionAlgorithmConstructionInfo& with,
                                                                  const btCollisionObjectWrapper* first,
                                                                  const btCollisionObjectWrapper* second) {
    void* memory = with.m_dispatcher1->allocateCollisionAlgorithm(sizeof(BallOnMesh));
    return new (memory) BallOnMesh(with, first->getCollisionObject(), second->getCollisionObject());
}

BallOnMesh::BallOnMesh(btCollisionAlgorithmConstructionInfo& with, const btCollisionObject* first, const btCollisionObject* second)
    : btCollisionAlgorithm(with), contacts(with.m_manifold), isOwner(!with.m_manifold) {
    if (isOwner) contacts = m_dispatcher->getNewManifold(first, second);
}

BallOnMesh::~BallOnMesh() {
    if (isOwner) m_dispatcher->releaseManifold(contacts);
}

void BallOnMesh::processCollision(const btCollisionObjectWrapper* first, const btCollisionObjectWrapper* second,
                                  const btDispatcherInfo& info, btManifoldResult*) {
    const bool ballIsFirst = first->getCollisionShape()->getShapeType() == SPHERE_SHAPE_PROXYTYPE;
    const btCollisionObjectWrapper &ball = ballIsFirst ? *first : *second, &mesh = ballIsFirst ? *second : *first;
    const btVector3 centre = ball.getWorldTransform().getOrigin();
    const float radius = static_cast<const btSphereShape*>(ball.getCollisionShape())->getRadius();
    const btVector3 velocity = VelocityOfBall(*ball.getCollisionObject()) - VelocityAt(*mesh.getCollisionObject(), centre);
    const auto& shape = *static_cast<const ColliderShape*>(mesh.getCollisionShape()->getUserPointer());

    if (isOwner) contacts->clearManifold();
    for (const ColliderShape::Touch& touch :
         shape.TouchesOfBall(mesh.getWorldTransform(), FromBullet(centre), radius, FromBullet(velocity * info.m_timeStep))) {
        const btVector3 normal = ToBullet(touch.normal), onBall = centre - normal * radius, onMesh = ToBullet(touch.point);
        const btVector3 &onFirst = ballIsFirst ? onBall : onMesh, &onSecond = ballIsFirst ? onMesh : onBall;
        btManifoldPoint point(first->getCollisionObject()->getWorldTransform().invXform(onFirst),
                              second->getCollisionObject()->getWorldTransform().invXform(onSecond), ballIsFirst ? normal : -normal,
                              touch.gap);
        point.m_positionWorldOnA = onFirst;
        point.m_positionWorldOnB = onSecond;
        point.m_index0 = first->m_index;
        point.m_index1 = second->m_index;
        MixMaterials(point, *first->getCollisionObject(), *second->getCollisionObject());
        contacts->addManifoldPoint(point);
    }
}

void MuteHiddenContacts(btDispatcher& dispatcher) {
    struct Found {
        const btCollisionObject* ball;
        btPersistentManifold* from;
        btManifoldPoint* point;
        btVector3 place, normal;
        float distance;  // from the ball's centre
    };
    std::vector<Found> all;
    for (int i = 0; i < dispatcher.getNumManifolds(); i++) {
        btPersistentManifold& manifold = *dispatcher.getManifoldByIndexInternal(i);
        const btCollisionObject &first = *manifold.getBody0(), &second = *manifold.getBody1();
        if (IsBall(first) == IsBall(second)) continue;
        for (int p = 0; p < manifold.getNumContacts(); p++) {
            btManifoldPoint& point = manifold.getContactPoint(p);
            const btCollisionObject& ball = IsBall(first) ? first : second;
            const btVector3 place = IsBall(first) ? point.m_positionWorldOnB : point.m_positionWorldOnA;
            const btVector3 normal = IsBall(first) ? point.m_normalWorldOnB : -point.m_normalWorldOnB;
            all.push_back({&ball, &manifold, &point, place, normal, (ball.getWorldTransform().getOrigin() - place).length()});
        }
    }
    std::ranges::stable_sort(all, {}, &Found::distance);
    for (size_t i = 0; i < all.size(); i++) {
        const bool isHidden = std::any_of(all.begin(), all.begin() + static_cast<ptrdiff_t>(i), [&](const Found& nearer) {
            return nearer.ball == all[i].ball && nearer.from != all[i].from && nearer.point->getDistance() < ColliderShape::outOfTouch &&
                   ColliderShape::IsHidden(FromBullet(all[i].place), FromBullet(nearer.place), FromBullet(nearer.normal));
        });
        if (!isHidden) continue;
        all[i].point->setDistance(ColliderShape::outOfTouch);
        all[i].point->m_appliedImpulse = 0;  // the solver would begin with that of the last step
    }
}
