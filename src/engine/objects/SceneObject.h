#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"
#include "engine/objects/Component.h"
#include "engine/objects/TypeInfo.h"

class Scene;

/// How a change of parent treats the place.
enum class Keep { Local, World };

/// A named place in a scene, with ordered children and components.
/// Pointers and references to scene objects live no longer than a call; everything else holds a Ref.
class SceneObject final : public Tracked {
public:
    /// A new, active object in the active scene, or below a parent.
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    /// A deep copy with the values that the template has now. References inside the tree point into the copy; the name stays.
    /// Wakes before the call returns, if the copy is active there.
    static SceneObject& Clone(const SceneObject& source, SceneObject* parent = nullptr, Keep place = Keep::Local);
    /// Clones the whole object of a component and gives the component of the copy.
    template <std::derived_from<Component> T>
    static T& Clone(const T& source, SceneObject* parent = nullptr, Keep place = Keep::Local);

    std::string name;
    std::string tag = "Untagged";
    int layer = 0;

    // Activity
    /// Its own flag, whatever the ancestors do.
    bool IsActiveSelf() const { return activeSelf; }
    /// It and all its ancestors are active, in a loaded scene.
    bool IsActive() const { return activeInScene; }
    void SetActive(bool on);
    /// At the end of this frame, or after so many scaled seconds. Until then it works as before.
    void Destroy(float delay = 0);
    /// Before the call returns: deepest first, last child first. References are empty at once.
    void DestroyNow();
    bool IsDestroyed() const { return destroyed; }

    // Tree
    SceneObject* Parent() const { return parent; }
    void SetParent(SceneObject* parent, Keep place = Keep::World);
    const std::vector<SceneObject*>& Children() const { return children; }
    int ChildCount() const { return static_cast<int>(children.size()); }
    SceneObject* Child(int index) const;
    /// Changes whenever a direct child came, went or changed its place among the others: lets layout notice it cheaply.
    uint32_t ChildrenVersion() const { return childrenVersion; }
    /// Changes with the children of any object at all.
    static uint32_t AnyChildrenVersion() { return anyChildrenVersion; }
    /// A child by name, or a descendant by path "content/list/row". A direct child only, unless a path says more. Also inactive ones.
    SceneObject* Find(std::string_view path) const;
    /// Any descendant of this name: direct children come first, then depth first.
    SceneObject* FindDeep(std::string_view name) const;
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetAsFirstSibling() { SetSiblingIndex(0); }
    void SetAsLastSibling() { SetSiblingIndex(1 << 30); }
    bool IsChildOf(const SceneObject& ancestor) const;  // true for itself
    SceneObject& Root();
    Scene* GetScene() const;
    void SetLayerInChildren(int layer);
    /// Stays when other scenes are loaded.
    void KeepAcrossScenes();

    // Components
    template <std::derived_from<Component> T>
    T& Add() {
        return static_cast<T&>(Add(TypeOf<T>()));
    }
    Component& Add(const TypeInfo& type);
    /// By registered name, null (and a log line) when there is no such type.
    Component* Add(std::string_view typeName);
    /// Destroys only the component, at the end of the frame or at once.
    static void Remove(Component& component);
    static void RemoveNow(Component& component);
    const std::vector<Component*>& Components() const { return components; }

    template <typename T>
    T* Get() const;
    template <typename T>
    T& GetOrAdd();
    template <typename T>
    std::vector<T*> GetAll() const;
    template <typename T>
    T* GetInParents(bool withInactive = false) const;
    template <typename T>
    T* GetInChildren(bool withInactive = false) const;
    template <typename T>
    std::vector<T*> GetAllInChildren(bool withInactive = false) const;

    // Calls by name
    /// Calls the method on every component that has it; false when none has.
    bool Send(std::string_view method, const CallArgument& argument = {});
    /// The same on this object and all active descendants.
    void Broadcast(std::string_view method, const CallArgument& argument = {});

    // Place
    const Vector3& LocalPosition() const { return localPosition; }
    const Quaternion& LocalRotation() const { return localRotation; }
    const Vector3& LocalScale() const { return localScale; }
    void SetLocalPosition(const Vector3& position);
    void SetLocalRotation(const Quaternion& rotation);
    void SetLocalScale(const Vector3& scale);
    Vector3 LocalEulerAngles() const { return localRotation.EulerAngles(); }
    void SetLocalEulerAngles(const Vector3& degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }

    const Vector3& Position() const { return Place().position; }
    const Quaternion& Rotation() const { return Place().rotation; }
    /// Exact unless a turned child sits in an unevenly scaled parent.
    const Vector3& Scale() const { return Place().scale; }
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);
    Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
    void SetEulerAngles(const Vector3& degrees) { SetRotation(Quaternion::Euler(degrees)); }

    Vector3 Forward() const { return Rotation() * Vector3::forward; }
    Vector3 Up() const { return Rotation() * Vector3::up; }
    Vector3 Right() const { return Rotation() * Vector3::right; }
    /// Turns it so that its forward points there; a zero vector changes nothing.
    void SetForward(const Vector3& direction);
    void LookAt(const Vector3& point, const Vector3& up = Vector3::up);

    Vector3 ToWorldPoint(const Vector3& local) const;
    Vector3 ToLocalPoint(const Vector3& world) const;
    Vector3 ToWorldDirection(const Vector3& local) const { return Rotation() * local; }
    Vector3 ToLocalDirection(const Vector3& world) const { return Rotation().Inverse() * world; }
    /// With rotation and scale, without translation.
    Vector3 ToWorldVector(const Vector3& local) const { return Rotation() * Vector3::Scale(Scale(), local); }

    /// Changes whenever the place in the world may have changed: lets physics, pictures and layout notice it cheaply.
    uint32_t PlaceVersion() const { return placeVersion; }

private:
    friend class Component;
    friend class World;
    friend class Scene;
    friend class SceneLoader;
    friend class LayoutBuilder;

    struct WorldPlace {
        Vector3 position;
        Quaternion rotation;
        Vector3 scale{1, 1, 1};
    };

    explicit SceneObject(std::string name) : name(std::move(name)) {}
    SceneObject(const SceneObject& other) = delete;
    ~SceneObject() override;

    SceneObject* CopyTree(class CloneScope& clones) const;
    template <typename T>
    static T* As(Component* component);
    void ChildrenChanged() { childrenVersion++, anyChildrenVersion++; }
    void Link(SceneObject* newParent, Scene* newScene);
    void Unlink();

    void RefreshActivity();
    void MarkActivity(bool parentActive);
    void ApplyActivity();
    void Finish();

    const WorldPlace& Place() const;
    void PlaceChanged();

    SceneObject* parent = nullptr;
    Scene* scene = nullptr;  // only roots; null for templates that stand in no scene
    std::vector<SceneObject*> children;
    std::vector<Component*> components;
    uint32_t childrenVersion = 0;
    static inline uint32_t anyChildrenVersion = 0;
    bool activeSelf = true, activeInScene = false, destroyed = false;

    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale{1, 1, 1};
    mutable WorldPlace worldPlace;
    mutable bool worldPlaceIsOld = true;
    uint32_t placeVersion = 1;
};

// Look-ups

/// As dynamic_cast, which takes long: for a type without subclasses one comparison tells.
template <typename T>
T* SceneObject::As(Component* component) {
    if constexpr (std::is_final_v<T> && std::derived_from<T, Component>)
        return typeid(*component) == typeid(T) ? static_cast<T*>(component) : nullptr;
    else
        return dynamic_cast<T*>(component);
}

template <typename T>
T* SceneObject::Get() const {
    for (Component* component : components)
        if (T* found = As<T>(component)) return found;
    return nullptr;
}

template <typename T>
T& SceneObject::GetOrAdd() {
    T* found = Get<T>();
    return found ? *found : Add<T>();
}

template <typename T>
std::vector<T*> SceneObject::GetAll() const {
    std::vector<T*> all;
    for (Component* component : components)
        if (T* found = As<T>(component)) all.push_back(found);
    return all;
}

template <typename T>
T* SceneObject::GetInParents(bool withInactive) const {
    for (const SceneObject* object = this; object; object = object->parent) {
        if (!withInactive && !object->activeInScene) continue;
        if (T* found = object->Get<T>()) return found;
    }
    return nullptr;
}

template <typename T>
T* SceneObject::GetInChildren(bool withInactive) const {
    if (!withInactive && !activeInScene) return nullptr;
    if (T* found = Get<T>()) return found;
    for (SceneObject* child : children)
        if (T* found = child->GetInChildren<T>(withInactive)) return found;
    return nullptr;
}

template <typename T>
std::vector<T*> SceneObject::GetAllInChildren(bool withInactive) const {
    std::vector<T*> all;
    auto visit = [&](auto& self, const SceneObject& object) -> void {
        if (!withInactive && !object.activeInScene) return;
        for (Component* component : object.components)
            if (T* found = As<T>(component)) all.push_back(found);
        for (SceneObject* child : object.children) self(self, *child);
    };
    visit(visit, *this);
    return all;
}

template <std::derived_from<Component> T>
T& SceneObject::Clone(const T& source, SceneObject* parent, Keep place) {
    size_t index = 0;
    const SceneObject& object = source.Object();
    while (object.components[index] != &source) index++;
    return static_cast<T&>(*Clone(object, parent, place).components[index]);
}

template <typename T>
T* Component::Get() const {
    return Object().Get<T>();
}
template <typename T>
T* Component::GetInParents(bool withInactive) const {
    return Object().GetInParents<T>(withInactive);
}
template <typename T>
T* Component::GetInChildren(bool withInactive) const {
    return Object().GetInChildren<T>(withInactive);
}
