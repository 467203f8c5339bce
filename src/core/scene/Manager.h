#pragma once

#include "core/scene/WorldNumber.h"
#include "engine/objects/World.h"

/// Base of the game's managers: `class BoxesManager : public Manager<BoxesManager>`. The last one that woke is the instance.
/// A manager that overrides OnWake or OnDestroy calls the base first. Main thread only.
template <typename T>
class Manager : public Component {
public:
    using Component::Get;

    /// The manager, found among the active objects of the loaded scenes; null when there is none. Never makes one.
    static T* Instance() {
        if (!instance && World::Exists()) instance = Ref<T>(World::Current().FindFirst<T>());
        return instance.Get();
    }
    static T* Get() { return Instance(); }

    /// As Instance, and makes a missing one on an object named after its type. Still null when one was destroyed
    /// and none woke since: a manager that goes with the game must not come back.
    static T* GetOrCreate(bool dontDestroyOnLoad = false) {
        if (Instance() || !World::Exists() || destroyedIn == WorldNumber()) return instance.Get();
        SceneObject& object = SceneObject::Create(TypeOf<T>().name);
        instance = Ref<T>(&object.Add<T>());
        if (dontDestroyOnLoad) object.KeepAcrossScenes();
        return instance.Get();
    }

    void OnWake() override {
        instance = Ref<T>(static_cast<T*>(this));
        destroyedIn = -1;
    }
    void OnDestroy() override {
        instance = nullptr;
        destroyedIn = WorldNumber();
    }

private:
    inline static Ref<T> instance;
    inline static int destroyedIn = -1;
};
