#pragma once

#include <atomic>
#include <functional>

#include "core/events/MainThreadDispatcher.h"
#include "core/scene/WorldNumber.h"
#include "engine/data/Log.h"
#include "engine/objects/World.h"

namespace Corvalen::Core {

/// The object "Singletons", which survives scene loads.
class SingletonSceneObject {
public:
    static SceneObject& Object();
};

/// Keeps the one instance of a type. Any thread may ask for it; it is made and destroyed on the main thread.
template <typename T>
class SingletonObjectHelper {
public:
    /// Makes the instance when there is none.
    inline static std::function<T*()> Supplier = [] { return &SingletonSceneObject::Object().Add<T>(); };

    /// Null once the instance was destroyed: it is never made again in the same game.
    /// A worker thread that comes first waits until the main thread has made it.
    static T* Instance() {
        if (T* present = instance.load()) return present;
        T* made = nullptr;
        MainThreadDispatcher::InvokeAndWait([&made] { made = Create(); });
        return made;
    }

    static bool WasDestroyed() { return destroyedIn.load() != NotDestroyed && destroyedIn.load() == WorldNumber(); }

    static void LogMultipleInstances() {
        Log::Error("[SingletonObject] Something went really wrong  - there should never be more than 1 {} singleton!", TypeOf<T>().name);
    }

    /// What the component calls when it wakes and when it is destroyed.
    static void Woken(T& object) {
        T* present = instance.load();
        if (!present) {
            object.Object().KeepAcrossScenes();
            instance = &object;
        } else if (present != &object) {
            LogMultipleInstances();
            SceneObject::Remove(object);
        }
    }
    static void Destroyed(T& object) {
        if (instance.load() != &object) return;
        instance = nullptr;
        destroyedIn = WorldNumber();
    }

private:
    static constexpr int NotDestroyed = -1;

    static T* Create() {
        if (WasDestroyed()) {
            Log::Warning("[SingletonObject] Instance '{}' already destroyed on application quit. Won't create again - returning null.",
                         TypeOf<T>().name);
            return nullptr;
        }
        if (T* present = instance.load()) return present;
        std::vector<T*> existing = World::Current().FindAll<T>(true);
        if (existing.empty()) {
            T* made = Supplier ? Supplier() : nullptr;
            if (made) made->Object().KeepAcrossScenes();
            instance = made;
            return made;
        }
        if (existing.size() > 1) LogMultipleInstances();
        for (size_t i = 1; i < existing.size(); ++i) SceneObject::Remove(*existing[i]);
        existing.front()->Object().KeepAcrossScenes();
        instance = existing.front();
        return existing.front();
    }

    inline static std::atomic<T*> instance = nullptr;
    inline static std::atomic<int> destroyedIn = NotDestroyed;
};

/// Base of the library's singletons: `class ApplicationEvents : public SingletonComponent<ApplicationEvents>`.
/// Made on first use; a second instance that wakes is destroyed.
template <typename T>
class SingletonComponent : public Component {
public:
    static T* Instance() { return SingletonObjectHelper<T>::Instance(); }
    static T* GetInstance() { return Instance(); }

    void OnWake() override {
        if (T* self = dynamic_cast<T*>(this)) return SingletonObjectHelper<T>::Woken(*self);
        Log::Error(
            "[SingletonComponent] Developer error  - SingletonComponent template argument type should be its own type! "
            "Make sure you have {0} : SingletonComponent<{0}>",
            TypeOf<T>().name);
    }
    void OnDestroy() override {
        if (T* self = dynamic_cast<T*>(this)) SingletonObjectHelper<T>::Destroyed(*self);
    }
};

}  // namespace Corvalen::Core
