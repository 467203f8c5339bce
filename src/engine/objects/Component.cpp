/*
 * Brings a component's state in line with its own switch and its object's. Refresh does the work:
 * it wakes the component once, then enters it in the World's lists or takes it out when its
 * activity changes, and calls OnEnable or OnDisable. These hooks run inside Guard, so a
 * std::exception thrown there is reported and the bookkeeping stands.
 */
#include "engine/objects/Component.h"

#include "engine/data/Log.h"
#include "engine/objects/Fault.h"
#include "engine/objects/RoutineScheduler.h"
#include "engine/objects/World.h"

SceneObject& Component::Object() const {
    Expect(object != nullptr, "a component was used before it stood on an object");
    return *object;
}

const std::string& Component::ObjectName() const {
    return Object().name;
}

void Component::SetEnabled(bool on) {
    enabled = on;
    // Before the first wake the switch is only noted; Refresh reads it then.
    if (woken) Refresh();
}

bool Component::IsActiveAndEnabled() const {
    return enabled && !destroyed && object && object->IsActive();
}

const Tracked& Component::Activity() {
    Expect(active, "something should last while a component is active, but it isn't");
    if (!activity) activity = std::make_unique<Tracked>();
    return *activity;
}

void Component::Refresh() {
    if (!woken && !destroyed && object->IsActive()) {
        woken = true;
        Guard("OnWake", *this, [this] { OnWake(); });
    }
    // Asked after OnWake, which may have switched off or destroyed the component.
    bool shouldBeActive = woken && IsActiveAndEnabled();
    if (shouldBeActive == active) return;

    // Set before the hooks run, so that a Refresh called from within OnEnable or OnDisable sees
    // the new state.
    active = shouldBeActive;
    World& world = World::Current();
    if (active) {
        if (type->wantsFrames) world.frames.Add(*this);
        if (type->wantsLateFrames) world.lateFrames.Add(*this);
        if (type->wantsFixedSteps) world.fixedSteps.Add(*this);
        if (!started) world.toStart.push_back(this);
        Guard("OnEnable", *this, [this] { OnEnable(); });
    } else {
        // Ends the subscriptions made with WhileActive, whose handlers hold a reference to this
        // object.
        activity.reset();
        world.frames.Remove(*this);
        world.lateFrames.Remove(*this);
        world.fixedSteps.Remove(*this);
        if (!started) std::erase(world.toStart, this);
        Guard("OnDisable", *this, [this] { OnDisable(); });
    }
}

RoutineHandle Component::Start(Routine routine) {
    // The component's own switch isn't asked, only the object's.
    if (destroyed || !object || !object->IsActive()) {
        Log::Warning("{} can't start a routine: its object {}", type ? type->name : "A component",
                     destroyed || !object ? "is gone" : Format("\"{}\" is switched off", object->name));
        return {};
    }
    return World::Current().routines->Start(*this, std::move(routine));
}

void Component::StopAllRoutines() {
    RoutineScheduler::StopAll(*this);
}

bool Component::Call(std::string_view method, const CallArgument& argument) {
    if (Types::Call(*this, method, argument)) return true;
    Log::Warning("{} has no method {} for this argument", type->name, method);
    return false;
}
