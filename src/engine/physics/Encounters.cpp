// Who met whom in the last step, and who is told.

#include <algorithm>

#include "engine/objects/Fault.h"
#include "engine/physics/PhysicsRecords.h"

namespace {

/// A ball takes the short way; other shapes are rare.
bool AreTouching(btCollisionWorld& space, const ColliderRecord& trigger, const ColliderRecord& visitor) {
    if (visitor.shape->kind == ColliderShape::Sphere) {
        Vector3 centre = FromBullet(visitor.pose.getOrigin());
        float radius = visitor.shape->radius;
        // The radius doubles as the farthest distance of interest, because a mesh tells nothing
        // more exact beyond it. With radius 0.5, a centre 0.3 from the surface counts (0.3 <=
        // 0.5), and so does one inside a box, where the distance is below 0. A mesh has no inside,
        // so a ball deep within a closed one, clear of its walls, is found only by Surrounds.
        return trigger.shape->Distance(trigger.pose, centre, radius) <= radius ||
               (trigger.shape->kind == ColliderShape::Mesh && trigger.shape->Surrounds(trigger.pose, centre));
    }
    struct Any final : btCollisionWorld::ContactResultCallback {
        btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper*, int, int, const btCollisionObjectWrapper*, int,
                                 int) override {
            // Bullet can also report points that still have a gap, so only a distance of 0 or less
            // counts. One such point among several is enough.
            found |= point.getDistance() <= 0;
            return 0;
        }
        bool found = false;
    };
    // These two stand in for the colliders during this one test and are never added to the world.
    // They only borrow the shapes.
    btCollisionObject first, second;
    first.setCollisionShape(trigger.shape->Get());
    first.setWorldTransform(trigger.pose);
    second.setCollisionShape(visitor.shape->Get());
    second.setWorldTransform(visitor.pose);
    Any any;
    space.contactPairTest(&first, &second, any);
    // A visitor wholly inside a closed mesh may meet none of its triangles, so its origin decides
    // then.
    return any.found ||
           (trigger.shape->kind == ColliderShape::Mesh && trigger.shape->Surrounds(trigger.pose, FromBullet(visitor.pose.getOrigin())));
}

/// Whether anybody wants to know of its triggers.
bool IsHeard(const Ref<Collider>& collider) {
    const auto hears = [](const SceneObject& place) {
        return std::ranges::any_of(place.Components(), [](Component* one) { return dynamic_cast<TriggerReceiver*>(one) != nullptr; });
    };
    // Asks the same two objects that Tell calls, or a receiver on the body's object would be
    // missed.
    return collider && (hears(collider->Object()) || (collider->Body() && hears(collider->Body()->Object())));
}

/// Calls all components of the interface on the collider's object and on its body's, as long as both colliders are there.
template <typename Receiver, typename Call>
void Tell(const char* what, const Ref<Collider>& own, const Ref<Collider>& other, Call call) {
    if (!own || !other) return;
    Ref<SceneObject> places[2] = {&own->Object(), nullptr};
    RigidBody* body = own->Body();
    // A collider that sits on its body's own object would otherwise be told twice.
    if (body && &body->Object() != places[0].Get()) places[1] = &body->Object();
    for (const Ref<SceneObject>& place : places) {
        if (!place) continue;
        // Gathered before the first call, because a receiver may change the component list that is
        // being walked. The raw pointer is used only after the reference beside it was tested.
        std::vector<std::pair<Ref<Component>, Receiver*>> receivers;
        for (Component* component : place->Components())
            if (auto* receiver = dynamic_cast<Receiver*>(component)) receivers.emplace_back(component, receiver);
        for (const auto& [component, receiver] : receivers)
            if (component && own && other) Guard(what, *component, [&call, receiver = receiver] { call(*receiver); });
    }
}

}  // namespace

// Visitors come from the solids of bodies, so two standing colliders never make a visit. Pairs are
// appended; the caller empties the list first.
void PhysicsWorld::FindVisits(std::vector<Visit>& now) {
    for (const auto& body : bodies)
        for (ColliderRecord* visitor : body->solids)
            for (const auto& trigger : colliders) {
                if (!trigger->trigger || !trigger->shape || trigger->body == body.get()) continue;
                // The shift binds tighter than the `&`: with a mask of 6 (binary 110), trigger
                // layer 2 gives 6 >> 2 = 1 and goes on, layer 3 gives 0 and is skipped. The bounds
                // are compared here to spare the exact test for distant pairs.
                if (!(layersHit[visitor->layer] >> trigger->layer & 1u) || !trigger->bounds.Overlaps(visitor->bounds)) continue;
                // Looking closely at anything but a ball is dear: an obstacle that moves through water is none of the water's business.
                if (visitor->shape->kind != ColliderShape::Sphere && !IsHeard(trigger->collider) && !IsHeard(visitor->collider)) continue;
                if (AreTouching(library->space, *trigger, *visitor))
                    now.push_back({trigger->serial, visitor->serial, trigger->collider, visitor->collider});
            }
}

// Compares the visits of the last step with those of this one: exits are told first, then enters
// and stays.
void PhysicsWorld::TellTriggers() {
    std::vector<Visit> before = std::move(visits);
    visits.clear();
    FindVisits(visits);
    std::vector<Visit> now = visits;  // receivers may switch anything

    auto tell = [](const char* what, const Visit& visit, void (TriggerReceiver::*call)(Collider&)) {
        Tell<TriggerReceiver>(what, visit.trigger, visit.visitor, [&](TriggerReceiver& receiver) { (receiver.*call)(*visit.visitor); });
        Tell<TriggerReceiver>(what, visit.visitor, visit.trigger, [&](TriggerReceiver& receiver) { (receiver.*call)(*visit.trigger); });
    };
    // A visit still counts only while both colliders have a record with the serial noted when it
    // was found. This is why switching one off ends the visit without an exit call.
    auto isOn = [](const Visit& visit) {
        auto same = [](const Ref<Collider>& collider, uint64_t serial) {
            return collider && *collider->record && (*collider->record)->serial == serial;
        };
        return same(visit.trigger, visit.triggerSerial) && same(visit.visitor, visit.visitorSerial);
    };
    for (const Visit& visit : before)
        if (std::ranges::find(now, visit) == now.end() && isOn(visit)) tell("OnTriggerExit", visit, &TriggerReceiver::OnTriggerExit);
    for (const Visit& visit : now) {
        // Asked again for each visit, since a receiver called earlier in this step may have
        // switched one of the two off.
        if (!isOn(visit)) continue;
        bool isNew = std::ranges::find(before, visit) == before.end();
        if (isNew)
            tell("OnTriggerEnter", visit, &TriggerReceiver::OnTriggerEnter);
        else
            tell("OnTriggerStay", visit, &TriggerReceiver::OnTriggerStay);
    }
}

void PhysicsWorld::FindTouches(std::vector<Touch>& now) {
    auto velocityOf = [](const ColliderRecord& collider) { return collider.body ? collider.body->velocityBefore : Vector3{}; };
    for (int i = 0; i < library->dispatcher.getNumManifolds(); i++) {
        const btPersistentManifold& manifold = *library->dispatcher.getManifoldByIndexInternal(i);
        const btCollisionObject* a = manifold.getBody0();
        const btCollisionObject* b = manifold.getBody1();
        if (!a->isActive() && !b->isActive()) continue;
        for (int p = 0; p < manifold.getNumContacts(); p++) {
            const btManifoldPoint& point = manifold.getContactPoint(p);
            // Bullet keeps points that are close but apart. A gap of 0.01 with no impulse is
            // skipped; the same gap with an impulse of 2 counts, because the solver pushed there.
            if (point.getDistance() > 0 && point.m_appliedImpulse <= 0) continue;
            ColliderRecord* first = ColliderOf(a, point.m_index0);
            ColliderRecord* second = ColliderOf(b, point.m_index1);
            if (!first || !second || !first->collider || !second->collider) continue;
            // The normal points from the second towards the first, so this sum is what the first
            // received. Normal (0, 1, 0) with 3 and friction along (1, 0, 0) with 0.5 give (0.5,
            // 3, 0).
            Vector3 impulse =
                FromBullet(point.m_normalWorldOnB * point.m_appliedImpulse + point.m_lateralFrictionDir1 * point.m_appliedImpulseLateral1 +
                           point.m_lateralFrictionDir2 * point.m_appliedImpulseLateral2);
            Touch touch{first->serial, second->serial, {}, {}, {}, {}, impulse, {}, {}};
            auto known = std::ranges::find(now, touch);
            if (known != now.end()) {
                // A pair that touches at several points stays one touch: impulses add up, while
                // point and normal remain those of the first point found.
                known->impulse += impulse;
                continue;
            }
            touch.first = first->collider;
            touch.second = second->collider;
            touch.point = FromBullet(point.m_positionWorldOnB);
            touch.normal = FromBullet(point.m_normalWorldOnB);
            touch.firstVelocity = velocityOf(*first);
            touch.secondVelocity = velocityOf(*second);
            now.push_back(touch);
        }
    }
}

void PhysicsWorld::TellContacts() {
    std::vector<Touch> before = std::move(touches);
    touches.clear();
    FindTouches(touches);
    // A copy to walk through, while the member keeps the touches for the comparison in the next
    // step.
    std::vector<Touch> now = touches;

    for (const Touch& touch : now) {
        bool isNew = std::ranges::find(before, touch) == before.end();
        auto tell = [&](const Ref<Collider>& own, const Ref<Collider>& other, float side, const Vector3& velocity) {
            Tell<ContactReceiver>("A contact", own, other, [&](ContactReceiver& receiver) {
                Contact contact{*own, *other, touch.point, touch.normal * side, touch.impulse * side, velocity};
                if (isNew)
                    receiver.OnContactBegin(contact);
                else
                    receiver.OnContactStay(contact);
            });
        };
        // The second collider gets the mirrored view: normal (0, 1, 0) and impulse (0, 3, 0)
        // become (0, -1, 0) and (0, -3, 0), each side with its own velocity.
        tell(touch.first, touch.second, 1, touch.firstVelocity);
        tell(touch.second, touch.first, -1, touch.secondVelocity);
    }
}
