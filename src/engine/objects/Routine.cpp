#include "engine/objects/Routine.h"

#include <algorithm>

#include "engine/objects/Fault.h"
#include "engine/objects/RoutineScheduler.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clocks.h"

WaitAwaiter NextFrame() {
    return {WaitKind::Frame};
}
WaitAwaiter Seconds(float seconds) {
    return {WaitKind::Seconds, FrameTime::Now() + seconds};
}
WaitAwaiter RealSeconds(float seconds) {
    return {WaitKind::RealSeconds, RealTime::Now() + seconds};
}
WaitAwaiter EndOfFrame() {
    return {WaitKind::EndOfFrame};
}
WaitAwaiter NextFixedStep() {
    return {WaitKind::FixedStep};
}

RunningRoutine::RunningRoutine() = default;
RunningRoutine::~RunningRoutine() = default;

void RoutineHandle::Stop() {
    if (IsRunning()) RoutineScheduler::Stop(*routine);
}

ConditionAwaiter RoutineHandle::operator co_await() const {
    return {[handle = *this] { return !handle.IsRunning(); }};
}

RoutineHandle RoutineScheduler::Start(Component& owner, Routine routine) {
    auto running = std::make_shared<RunningRoutine>();
    running->owner = &owner;
    running->nextOfOwner = owner.routines;
    owner.routines = running.get();
    running->resume = routine.frame;
    routine.frame.promise().running = running.get();
    running->whole = std::make_unique<Routine>(std::move(routine));

    size_t slot = slots.size();  // taken now: what this one starts stands behind it
    slots.push_back({WaitKind::Frame, FrameTime::Frame(), 0, running});
    waiting[Frame]++;
    Resume(*running);
    if (!running->ended) SetWait(slots[slot], FrameTime::Frame());
    return RoutineHandle(std::move(running));
}

RoutineScheduler::Phase RoutineScheduler::PhaseOf(WaitKind kind) {
    return kind == WaitKind::EndOfFrame ? FrameEnd : kind == WaitKind::FixedStep ? FixedStep : Frame;
}

bool RoutineScheduler::IsDue(const Slot& slot, const Moment& now) {
    switch (slot.kind) {
        case WaitKind::EndOfFrame:
        case WaitKind::FixedStep: return true;
        case WaitKind::Frame: return now.frame > slot.since;
        case WaitKind::Seconds: return now.seconds >= slot.until && now.frame > slot.since;
        case WaitKind::RealSeconds: return now.realSeconds >= slot.until && now.frame > slot.since;
        case WaitKind::Until: break;
    }
    if (now.frame <= slot.since) return false;
    RunningRoutine& routine = *slot.routine;
    bool met = false;
    routine.running = true;  // keeps the condition, should it stop its own routine
    Guard("a condition that is waited for", *routine.owner, [&] { met = routine.condition(); });
    routine.running = false;
    if (routine.stopped) End(routine);
    return met;
}

void RoutineScheduler::Run(Phase phase) {
    if (waiting[phase] == 0) return;

    // Slots stay where they are until the end of this pass, though the list may grow: what starts meanwhile waits for the next one.
    Moment now{FrameTime::Frame(), FrameTime::Now(), RealTime::Now()};
    size_t count = slots.size();
    bool anyEnded = false;
    for (size_t i = 0; i < count; i++) {
        RunningRoutine& routine = *slots[i].routine;
        if (!routine.ended && PhaseOf(slots[i].kind) == phase && IsDue(slots[i], now) && !routine.ended) {
            Resume(routine);
            if (!routine.ended) SetWait(slots[i], now.frame);
        }
        anyEnded |= routine.ended;
    }
    if (!anyEnded) return;
    std::erase_if(slots, [this](const Slot& slot) {
        if (slot.routine->ended) waiting[PhaseOf(slot.kind)]--;
        return slot.routine->ended;
    });
}

void RoutineScheduler::SetWait(Slot& slot, uint64_t frame) {
    const RunningRoutine& routine = *slot.routine;
    if (routine.kind != slot.kind) {
        waiting[PhaseOf(slot.kind)]--;
        waiting[PhaseOf(routine.kind)]++;
        slot.kind = routine.kind;
    }
    slot.since = frame;
    slot.until = routine.until;
}

void RoutineScheduler::Resume(RunningRoutine& routine) {
    routine.running = true;
    routine.resume.resume();
    routine.running = false;

    std::coroutine_handle<Routine::promise_type> whole = routine.whole->frame;
    if (whole.done() && whole.promise().fault) {
        std::exception_ptr fault = whole.promise().fault;
        Guard("a routine", *routine.owner, [&] { std::rethrow_exception(fault); });
    }
    if (whole.done() || routine.stopped) End(routine);
}

void RoutineScheduler::Stop(RunningRoutine& routine) {
    routine.stopped = true;
    if (!routine.running) End(routine);  // a running one ends at its next wait
}

void RoutineScheduler::StopAll(Component& owner) {
    RunningRoutine* routine = owner.routines;
    while (routine) {
        RunningRoutine* next = routine->nextOfOwner;
        Stop(*routine);
        routine = next;
    }
}

void RoutineScheduler::End(RunningRoutine& routine) {
    if (routine.ended) return;
    routine.ended = true;
    for (RunningRoutine** link = &routine.owner->routines; *link; link = &(*link)->nextOfOwner) {
        if (*link != &routine) continue;
        *link = routine.nextOfOwner;
        break;
    }
    routine.condition = nullptr;
    routine.whole.reset();  // frees what the routine holds
}
