#pragma once

#include <memory>
#include <string>

#include "engine/math/Bounds.h"
#include "engine/objects/Component.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/PhysicsMaterial.h"

class RigidBody;
struct ColliderShape;
struct ColliderRecord;

/// Gives its object a solid shape, or a volume that notices who is inside.
///
/// It belongs to the nearest RigidBody on its object or above. Without one it stands still: code may put it elsewhere, but an obstacle that
/// should push a ball along needs a kinematic body.
class Collider : public Component {
public:
    Ref<PhysicsMaterial> material;

    bool IsTrigger() const { return trigger; }
    void SetTrigger(bool on);
    const Vector3& Center() const { return center; }
    void SetCenter(const Vector3& local);

    /// The body that it is a part of, null when it stands still.
    RigidBody* Body() const;
    /// In the world, as of now; empty while it is switched off.
    Bounds WorldBounds() const;

    void OnEnable() override;
    void OnDisable() override;

protected:
    Collider() = default;
    Collider(const Collider&) = default;
    /// Makes the shape for an object of this scale; null when there is nothing to make it from.
    virtual std::shared_ptr<const ColliderShape> MakeShape(const Vector3& scale) const = 0;
    void ShapeChanged();

private:
    friend class PhysicsWorld;
    bool trigger = false;
    Vector3 center;
    NotCloned<std::shared_ptr<ColliderRecord>> record;  // while it is switched on
};

class BoxCollider final : public Collider {
public:
    const Vector3& Size() const { return size; }
    void SetSize(const Vector3& size);

private:
    std::shared_ptr<const ColliderShape> MakeShape(const Vector3& scale) const override;
    Vector3 size{1, 1, 1};
};

class SphereCollider final : public Collider {
public:
    float Radius() const { return radius; }
    void SetRadius(float radius);

private:
    std::shared_ptr<const ColliderShape> MakeShape(const Vector3& scale) const override;
    float radius = 0.5f;
};

class CapsuleCollider final : public Collider {
public:
    void SetRadius(float radius);
    /// From tip to tip, along the object's y.
    void SetHeight(float height);

private:
    std::shared_ptr<const ColliderShape> MakeShape(const Vector3& scale) const override;
    float radius = 0.5f, height = 2;
};

/// Triangles from a .collider file. They are solid from both sides, but rays only hit their front.
class MeshCollider final : public Collider {
public:
    /// Below the game's folder: "courses/forest_brook.collider".
    void SetMesh(const std::string& path);
    /// One named part of the file; empty for all of it.
    void SetPart(const std::string& name);
    /// The tight hull around all points instead of the triangles. Needed where physics moves the body; a kinematic one may keep its
    /// triangles.
    void SetConvex(bool on);
    /// Begins to build the shape on another thread, also for one that never wakes; without this it is built when it is switched on.
    void BuildAhead() const;
    static bool IsBuildingAhead();
    /// Triangles made by code; three indices each, facing along cross(b - a, c - a).
    void SetTriangles(std::vector<Vector3> points, std::vector<int> indices);

private:
    std::shared_ptr<const ColliderShape> MakeShape(const Vector3& scale) const override;

    struct Triangles {
        std::vector<Vector3> points;
        std::vector<int> indices;
    };
    std::string mesh, part;
    bool convex = false;
    std::shared_ptr<const Triangles> triangles;
};
