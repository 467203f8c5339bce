#pragma once

#include <limits>
#include <span>
#include <vector>

#include "engine/data/Enumeration.h"
#include "engine/math/Ray.h"
#include "engine/objects/Ref.h"
#include "engine/physics/Collider.h"

/// Whether a query also finds volumes that nothing bumps into.
enum class Triggers { Include, Ignore };
VALUE_NAMES(Triggers, Include, Ignore)

struct RayHit {
    Ref<Collider> collider;
    Vector3 point, normal;
    float distance = 0;

    explicit operator bool() const { return static_cast<bool>(collider); }
};

/// The physics of the world: its settings, and questions about what is where.
///
/// Queries see every object where it is now, also when it was moved a moment ago. They never find a collider that they start inside of,
/// and meshes only from their front. Layers are bit masks, see Layers::Mask.
class Physics {
public:
    static constexpr uint32_t everyLayer = ~0u;
    static constexpr float unlimited = std::numeric_limits<float>::infinity();

    /// The nearest hit.
    static RayHit Raycast(const Ray& ray, float length = unlimited, uint32_t layers = everyLayer, Triggers triggers = Triggers::Include);
    /// One hit for each collider on the way, in no order, as many as fit. Gives their number; the rest of the buffer is emptied.
    static int RaycastAll(const Ray& ray, std::span<RayHit> hits, float length = unlimited, uint32_t layers = everyLayer,
                          Triggers triggers = Triggers::Include);
    /// The nearest thing that a moving ball would touch; `distance` is how far its centre gets.
    static RayHit SphereCast(const Ray& ray, float radius, float length = unlimited, uint32_t layers = everyLayer,
                             Triggers triggers = Triggers::Include);
    static bool IsSphereTouching(const Vector3& center, float radius, uint32_t layers = everyLayer, Triggers triggers = Triggers::Include);
    /// In the order in which the colliders were switched on.
    static std::vector<Collider*> OverlapSphere(const Vector3& center, float radius, uint32_t layers = everyLayer,
                                                Triggers triggers = Triggers::Include);

    static const Vector3& Gravity();
    /// Off: bodies stand still and nobody hears of contacts and triggers. Queries and fixed steps go on.
    static void SetSimulating(bool on);
    /// Do colliders of these layers bump into each other and set off each other's triggers? At first all do.
    static void SetLayersCollide(int first, int second, bool collide);
    static bool DoLayersCollide(int first, int second);
    /// Slower impacts don't bounce, so that things come to rest.
    static void SetBounceThreshold(float speed);
};
