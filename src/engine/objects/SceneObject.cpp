#include "engine/objects/SceneObject.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/objects/CloneScope.h"
#include "engine/objects/Fault.h"
#include "engine/objects/Graveyard.h"
#include "engine/objects/RoutineScheduler.h"
#include "engine/objects/World.h"

// Birth

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
    SceneObject* object = new SceneObject(std::move(name));
    object->Link(parent, parent ? nullptr : &World::Current().ActiveScene());
    object->RefreshActivity();
    return *object;
}

SceneObject& SceneObject::Clone(const SceneObject& source, SceneObject* parent, Keep place) {
    CloneScope clones;
    SceneObject* copy = source.CopyTree(clones);
    clones.TurnReferences();

    if (place == Keep::World && parent) {
        copy->Link(parent, nullptr);
        copy->SetPosition(source.Position());
        copy->SetRotation(source.Rotation());
    } else {
        copy->Link(parent, parent ? nullptr : &World::Current().ActiveScene());
    }
    copy->RefreshActivity();
    return *copy;
}

SceneObject* SceneObject::CopyTree(CloneScope& clones) const {
    SceneObject* copy = new SceneObject(name);
    clones.Copied(*this, *copy);
    copy->tag = tag;
    copy->layer = layer;
    copy->activeSelf = activeSelf;
    copy->localPosition = localPosition;
    copy->localRotation = localRotation;
    copy->localScale = localScale;

    copy->components.reserve(components.size());
    for (const Component* component : components) {
        Expect(component->type->copyComponent, [&] { return Format("{} can't be cloned: it isn't copyable", component->type->name); });
        Component* copied = component->type->copyComponent(*component);
        clones.Copied(*component, *copied);
        copied->object = copy;
        copy->components.push_back(copied);
    }
    copy->children.reserve(children.size());
    for (const SceneObject* child : children) {
        SceneObject* copied = child->CopyTree(clones);
        copied->parent = copy;
        copy->children.push_back(copied);
    }
    return copy;
}

// Activity

void SceneObject::SetActive(bool on) {
    activeSelf = on;
    RefreshActivity();
}

void SceneObject::RefreshActivity() {
    bool parentActive = parent ? parent->activeInScene : scene != nullptr;
    if ((parentActive && activeSelf && !destroyed) == activeInScene) return;
    MarkActivity(parentActive);  // the whole tree first: look-ups from a wake find those that wake later
    ApplyActivity();
}

void SceneObject::MarkActivity(bool parentActive) {
    bool now = parentActive && activeSelf && !destroyed;
    if (now == activeInScene) return;
    activeInScene = now;
    for (SceneObject* child : children) child->MarkActivity(now);
}

void SceneObject::ApplyActivity() {
    // Each call below may add, move, switch or destroy anything: lists are read anew at every step, and every step may be repeated.
    for (size_t i = 0; i < components.size();) {
        Component* component = components[i];
        if (!activeInScene) component->StopAllRoutines();
        component->Refresh();
        bool stands = i < components.size() && components[i] == component;
        i = stands ? i + 1 : 0;
    }
    uint32_t version;
    do {
        version = childrenVersion;
        for (size_t i = 0; i < children.size() && version == childrenVersion; i++) children[i]->ApplyActivity();
    } while (version != childrenVersion);
}

// Death

void SceneObject::Destroy(float delay) {
    World::Current().DestroyLater(*this, delay);
}

void SceneObject::DestroyNow() {
    if (destroyed) return;
    destroyed = true;
    Ref<SceneObject> self = this;
    RefreshActivity();  // switches everything off first
    if (self) Finish();
}

void SceneObject::Finish() {
    Ref<SceneObject> self = this;  // empty once a call below has ended the parent, and this object with it
    destroyed = true;
    while (!children.empty()) children.back()->Finish();
    auto next = [this] { return std::ranges::find(components, false, &Component::destroyed); };
    for (auto found = next(); found != components.end(); found = next()) {
        Component* component = *found;
        component->destroyed = true;
        component->StopAllRoutines();
        if (component->woken) Guard("OnDestroy", *component, [component] { component->OnDestroy(); });
    }
    if (!self) return;
    while (!children.empty()) children.back()->Finish();  // made meanwhile
    for (Component* component : components) {
        component->MarkGone();
        Graveyard::Bury(*component);
    }
    MarkGone();
    Unlink();
    Graveyard::Bury(*this);
}

SceneObject::~SceneObject() = default;

// Tree

void SceneObject::Link(SceneObject* newParent, Scene* newScene) {
    parent = newParent;
    scene = newParent ? nullptr : newScene;
    if (parent) {
        parent->children.push_back(this);
        parent->ChildrenChanged();
    } else if (scene) {
        scene->roots.push_back(this);
    }
    PlaceChanged();
}

void SceneObject::Unlink() {
    if (parent) {
        std::erase(parent->children, this);
        parent->ChildrenChanged();
    } else if (scene) {
        std::erase(scene->roots, this);
    }
    parent = nullptr;
    scene = nullptr;
}

void SceneObject::SetParent(SceneObject* newParent, Keep place) {
    if (destroyed || newParent == parent) return;
    Expect(!newParent || !newParent->IsChildOf(*this), "an object can't stand below itself");

    WorldPlace before = place == Keep::World ? Place() : WorldPlace{};
    Scene* newScene = newParent ? nullptr : GetScene();
    Unlink();
    Link(newParent, newScene);
    if (place == Keep::World) {
        SetPosition(before.position);
        SetRotation(before.rotation);
        Vector3 scale = parent ? parent->Scale() : Vector3::one;
        auto part = [](float whole, float outer) { return outer == 0 ? 0 : whole / outer; };
        SetLocalScale({part(before.scale.x, scale.x), part(before.scale.y, scale.y), part(before.scale.z, scale.z)});
    }
    RefreshActivity();
}

SceneObject* SceneObject::Child(int index) const {
    return index >= 0 && index < ChildCount() ? children[static_cast<size_t>(index)] : nullptr;
}

SceneObject* SceneObject::Find(std::string_view path) const {
    size_t slash = path.find('/');
    std::string_view first = path.substr(0, slash);
    for (SceneObject* child : children) {
        if (child->name != first) continue;
        if (slash == std::string_view::npos) return child;
        if (SceneObject* found = child->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

SceneObject* SceneObject::FindDeep(std::string_view wanted) const {
    for (SceneObject* child : children)
        if (child->name == wanted) return child;
    for (SceneObject* child : children)
        if (SceneObject* found = child->FindDeep(wanted)) return found;
    return nullptr;
}

int SceneObject::SiblingIndex() const {
    const std::vector<SceneObject*>& siblings = parent ? parent->children : scene ? scene->roots : children;
    auto here = std::ranges::find(siblings, this);
    return here == siblings.end() ? 0 : static_cast<int>(here - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (!parent && !scene) return;
    std::vector<SceneObject*>& siblings = parent ? parent->children : scene->roots;
    int last = static_cast<int>(siblings.size()) - 1;
    int from = SiblingIndex(), to = std::clamp(index, 0, last);
    if (from == to) return;
    siblings.erase(siblings.begin() + from);
    siblings.insert(siblings.begin() + to, this);
    if (parent) parent->ChildrenChanged();
}

bool SceneObject::IsChildOf(const SceneObject& ancestor) const {
    for (const SceneObject* object = this; object; object = object->parent)
        if (object == &ancestor) return true;
    return false;
}

SceneObject& SceneObject::Root() {
    SceneObject* root = this;
    while (root->parent) root = root->parent;
    return *root;
}

Scene* SceneObject::GetScene() const {
    const SceneObject* root = this;
    while (root->parent) root = root->parent;
    return root->scene;
}

void SceneObject::SetLayerInChildren(int newLayer) {
    layer = newLayer;
    for (SceneObject* child : children) child->SetLayerInChildren(newLayer);
}

void SceneObject::KeepAcrossScenes() {
    SceneObject& root = Root();
    Scene& persistent = World::Current().PersistentScene();
    if (!root.scene || root.scene == &persistent) return;
    root.Unlink();
    root.Link(nullptr, &persistent);
}

// Components

Component& SceneObject::Add(const TypeInfo& type) {
    Expect(type.makeComponent, [&] { return Format("{} is no component that can be made", type.name); });
    Component* component = type.makeComponent();
    component->type = &type;
    component->object = this;
    components.push_back(component);
    if (activeInScene) component->Refresh();
    return *component;
}

Component* SceneObject::Add(std::string_view typeName) {
    const TypeInfo* type = Types::Find(typeName);
    if (type && type->makeComponent) return &Add(*type);
    Log::Warning("No component type \"{}\" is registered, wanted on \"{}\"", typeName, name);
    return nullptr;
}

void SceneObject::Remove(Component& component) {
    World::Current().DestroyLater(component);
}

void SceneObject::RemoveNow(Component& component) {
    if (component.destroyed) return;
    component.destroyed = true;
    Ref<Component> self = &component;
    component.StopAllRoutines();
    component.Refresh();
    if (component.woken) Guard("OnDestroy", component, [&] { component.OnDestroy(); });
    if (!self) return;  // it ended its object, and itself with it
    std::erase(component.object->components, &component);
    component.MarkGone();
    Graveyard::Bury(component);
}

// Calls by name

bool SceneObject::Send(std::string_view method, const CallArgument& argument) {
    bool received = false;
    for (size_t i = 0; i < components.size(); i++) received |= Types::Call(*components[i], method, argument);
    return received;
}

void SceneObject::Broadcast(std::string_view method, const CallArgument& argument) {
    if (!activeInScene) return;
    Send(method, argument);
    std::vector<Ref<SceneObject>> now(children.begin(), children.end());
    for (const Ref<SceneObject>& child : now)
        if (child) child->Broadcast(method, argument);
}

// Place

const SceneObject::WorldPlace& SceneObject::Place() const {
    if (!worldPlaceIsOld) return worldPlace;
    if (parent) {
        const WorldPlace& outer = parent->Place();
        worldPlace.position = outer.position + outer.rotation * Vector3::Scale(outer.scale, localPosition);
        worldPlace.rotation = outer.rotation * localRotation;
        worldPlace.scale = Vector3::Scale(outer.scale, localScale);
    } else {
        worldPlace = {localPosition, localRotation, localScale};
    }
    worldPlaceIsOld = false;
    return worldPlace;
}

void SceneObject::PlaceChanged() {
    placeVersion++;
    if (worldPlaceIsOld) return;  // then those below are old too
    worldPlaceIsOld = true;
    for (SceneObject* child : children) child->PlaceChanged();
}

void SceneObject::SetLocalPosition(const Vector3& position) {
    if (position == localPosition) return;
    localPosition = position;
    PlaceChanged();
}

void SceneObject::SetLocalRotation(const Quaternion& rotation) {
    if (rotation == localRotation) return;
    localRotation = rotation;
    PlaceChanged();
}

void SceneObject::SetLocalScale(const Vector3& scale) {
    if (scale == localScale) return;
    localScale = scale;
    PlaceChanged();
}

void SceneObject::SetPosition(const Vector3& position) {
    SetLocalPosition(parent ? parent->ToLocalPoint(position) : position);
}

void SceneObject::SetRotation(const Quaternion& rotation) {
    SetLocalRotation(parent ? (parent->Rotation().Inverse() * rotation).Normalized() : rotation);
}

void SceneObject::SetForward(const Vector3& direction) {
    if (direction.SquaredLength() > 0) SetRotation(Quaternion::LookRotation(direction));
}

void SceneObject::LookAt(const Vector3& point, const Vector3& up) {
    Vector3 direction = point - Position();
    if (direction.SquaredLength() > 0) SetRotation(Quaternion::LookRotation(direction, up));
}

Vector3 SceneObject::ToWorldPoint(const Vector3& local) const {
    return Position() + ToWorldVector(local);
}

Vector3 SceneObject::ToLocalPoint(const Vector3& world) const {
    Vector3 turned = Rotation().Inverse() * (world - Position());
    const Vector3& scale = Scale();
    auto part = [](float whole, float outer) { return outer == 0 ? 0 : whole / outer; };
    return {part(turned.x, scale.x), part(turned.y, scale.y), part(turned.z, scale.z)};
}
