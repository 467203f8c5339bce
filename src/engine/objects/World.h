#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/objects/SceneObject.h"

/// A part of the engine that works at its place in every frame: physics, animation, layout, drawing.
class System {
public:
    virtual ~System() = default;
    virtual void OnInput() {}                  // before anything else of the frame
    virtual void OnPhysics(float /*step*/) {}  // in every fixed step, after the components' OnFixedStep
    virtual void OnAnimation() {}              // after frame calls and waits, before late calls
    virtual void OnLayout() {}                 // after late calls
    virtual void OnDrawing() {}                // last, before end-of-frame waits
};

/// A set of objects that was loaded together.
class Scene {
public:
    std::string name;
    const std::vector<SceneObject*>& Roots() const { return roots; }

private:
    friend class SceneObject;
    friend class SceneLoader;
    friend class World;
    std::vector<SceneObject*> roots;
};

/// The running game: its scenes, its systems and its frames. One at a time, used by the main thread alone.
class World {
public:
    World();
    ~World();
    World(const World&) = delete;

    static World& Current();
    static bool Exists();

    // Frames
    /// One whole frame, as long as the real clock says.
    void RunFrame();
    /// One whole frame of exactly this length.
    void RunFrame(float seconds);  // for captures: the real clock plays no part
    bool IsQuitting() const { return quitting; }
    /// Ends the loop that runs the frames, after telling every component.
    void Quit();
    void SetPaused(bool paused);
    void SetFocused(bool focused);
    bool IsPaused() const { return paused; }
    bool IsFocused() const { return focused; }
    Event<bool> Paused;
    Event<bool> Focused;
    Event<> Quitting;

    /// The system of that type; made, and working from then on, when first asked for.
    template <std::derived_from<System> T>
    T& Get() {
        std::unique_ptr<System>& system = systems[typeid(T)];
        if (!system) {
            system = std::make_unique<T>();
            systemOrder.push_back(system.get());
        }
        return static_cast<T&>(*system);
    }
    template <std::derived_from<System> T>
    bool Has() const {
        return systems.contains(typeid(T));
    }

    // Scenes
    /// The one that new objects go to.
    Scene& ActiveScene() { return *activeScene; }
    /// Objects that survive the loading of scenes.
    Scene& PersistentScene() { return *scenes.front(); }
    const std::vector<std::unique_ptr<Scene>>& Scenes() const { return scenes; }
    Scene* FindScene(std::string_view name) const;

    /// The first of a type (or interface) in the loaded scenes, in hierarchy order.
    template <typename T>
    T* FindFirst(bool withInactive = false) const {
        for (const auto& scene : scenes)
            for (SceneObject* root : scene->Roots())
                if (T* found = root->GetInChildren<T>(withInactive)) return found;
        return nullptr;
    }
    template <typename T>
    std::vector<T*> FindAll(bool withInactive = false) const {
        std::vector<T*> all;
        for (const auto& scene : scenes)
            for (SceneObject* root : scene->Roots())
                for (T* found : root->GetAllInChildren<T>(withInactive)) all.push_back(found);
        return all;
    }
    /// By name, or by path from a root: "Canvas/Header". Active ones only.
    SceneObject* Find(std::string_view path) const;

private:
    friend class Component;
    friend class SceneObject;
    friend class SceneLoader;
    friend class RoutineScheduler;

    /// The components of one per-frame call, in the order in which they were switched on.
    struct CallList {
        std::vector<Component*> components;  // null where one was taken out
        int Component::*slot;
        int holes = 0;

        void Add(Component& component);
        void Remove(Component& component);
        template <typename Call>
        void Run(Call call);
    };

    Scene& AddScene(std::string name);
    void CloseScene(Scene& scene);
    void RunPhases();
    void StartPending();
    template <typename Call>
    void RunSystems(Call call);
    void DestroyLater(SceneObject& object, float delay);
    void DestroyLater(Component& component);
    void DestroyDue();
    template <typename Call>
    void TellEverybody(std::string_view what, Call call);

    std::vector<std::unique_ptr<Scene>> scenes;
    Scene* activeScene = nullptr;
    std::unordered_map<std::type_index, std::unique_ptr<System>> systems;
    std::vector<System*> systemOrder;

    CallList frames, lateFrames, fixedSteps;
    std::vector<Component*> toStart;
    std::unique_ptr<class RoutineScheduler> routines;

    struct Doomed {
        Ref<SceneObject> object;
        Ref<Component> component;
        double when;
    };
    std::vector<Doomed> doomed;
    bool paused = false, focused = true, quitting = false;
};

/// Loads scenes by name, from layouts in the scenes folder or from content packs that are open.
class Scenes {
public:
    enum class Mode { Single, Additive };

    /// A scene that is loaded at the start of one of the next frames; its objects wake before `IsDone` turns true.
    class Loading {
    public:
        bool IsDone() const;
        bool HasFailed() const;
        float Progress() const;

        struct State;

    private:
        friend class SceneLoader;
        std::shared_ptr<State> state;
    };
    static Loading Load(std::string name, Mode mode = Mode::Single);
    /// At once; false when there is no such scene.
    static bool LoadNow(const std::string& name, Mode mode = Mode::Single);
    /// Destroys the scene's objects at once, or in the next frame when one of them is just ending. The last content scene stays, empty.
    static bool Unload(std::string_view name);
    static bool IsLoaded(std::string_view name);

    /// Where the layout of a scene comes from, when it isn't in the scenes folder: content packs add themselves here.
    using Source = std::function<Ref<SceneObject>(const std::string& scene)>;
    static void AddSource(Tracked* owner, Source source);
    static void RemoveSource(const Tracked* owner);
};

/// Work that other threads hand to the game.
class MainThread {
public:
    /// Runs at the start of the next frame. From any thread.
    static void Post(std::function<void()> action);
    static bool IsCurrent();

private:
    friend class World;
    static void Adopt();
    static void RunPosted();
};
