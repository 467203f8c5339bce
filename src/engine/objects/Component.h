#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/CallByName.h"
#include "engine/objects/Event.h"
#include "engine/objects/Ref.h"
#include "engine/objects/Routine.h"

class SceneObject;
class World;
struct TypeInfo;

/// A piece of behaviour on a scene object. Copyable, so that templates can be cloned: what a clone must not share goes into NotCloned<>.
///
/// The engine calls the functions below at fixed points of its life. A type that doesn't override a per-frame call costs nothing per frame.
/// In all of them the component may switch off or destroy itself, its object or its parents.
class Component : public Tracked {
public:
    /// Once, when the object is active for the first time, inside the call that created or activated it. Fields are set; also runs
    /// while the component itself is switched off. All wakes of one load come before any OnStart.
    virtual void OnWake() {}
    /// Each time the component and all its ancestors become active; right after OnWake the first time.
    virtual void OnEnable() {}
    /// Once, before the first OnFixedStep or OnFrame.
    virtual void OnStart() {}
    /// Every fixed step, before physics moves the bodies. FrameTime::Delta() is the length of the step.
    virtual void OnFixedStep() {}
    /// Every frame, before waits are resumed and clips are evaluated.
    virtual void OnFrame() {}
    /// Every frame, after all OnFrame calls, waits and clips.
    virtual void OnLateFrame() {}
    /// Each time the component or an ancestor is switched off, and before OnDestroy. Other objects may be switched and moved here.
    virtual void OnDisable() {}
    /// Once, if it ever woke. The object, its parent and its other components can still be read.
    virtual void OnDestroy() {}

    /// The application went to the background or came back; never called at start-up.
    virtual void OnPause(bool /*paused*/) {}
    virtual void OnFocus(bool /*focused*/) {}
    virtual void OnQuit() {}

    SceneObject& Object() const;
    const std::string& ObjectName() const;

    /// Its own switch, whatever the object does.
    bool IsEnabled() const { return enabled; }
    void SetEnabled(bool on);
    /// Switched on, and the object active with all its ancestors.
    bool IsActiveAndEnabled() const;

    /// The nearest in component order on the same object; also finds subclasses and interfaces. Null when there is none.
    template <typename T>
    T* Get() const;
    /// On this object or one of its ancestors.
    template <typename T>
    T* GetInParents(bool withInactive = false) const;
    /// On this object or its descendants, depth first.
    template <typename T>
    T* GetInChildren(bool withInactive = false) const;

    /// Runs the routine at once up to its first wait. It ends when the object is deactivated or destroyed (not when only this component
    /// is switched off). On an inactive object nothing happens.
    RoutineHandle Start(Routine routine);
    void StopAllRoutines();

    /// Calls a registered method of this component; false when it has none of that name.
    bool Call(std::string_view method, const CallArgument& argument = {});

    const TypeInfo& Type() const { return *type; }

    /// Lives until it is switched off: see Event::WhileActive. An error while it isn't active.
    const Tracked& Activity();
    /// Ends what it hears while active, before it is switched off.
    void StopHearing() { activity.reset(); }

protected:
    Component() = default;
    Component(const Component& other) : Tracked(other), type(other.type), enabled(other.enabled) {}
    Component& operator=(const Component&) = delete;

private:
    friend class SceneObject;
    friend class World;
    friend class RoutineScheduler;

    /// Wakes, enables or disables it, whatever its flags and its object ask for.
    void Refresh();

    SceneObject* object = nullptr;
    const TypeInfo* type = nullptr;
    RunningRoutine* routines = nullptr;
    std::unique_ptr<Tracked> activity;
    bool enabled = true;
    bool woken = false, started = false, active = false, destroyed = false;
    int frameSlot = -1, lateSlot = -1, fixedSlot = -1;
};
