#include "engine/objects/Routine.h"

#include <algorithm>

#include "engine/objects/Fault.h"
#include "engine/objects/RoutineScheduler.h"
#include "engine/objects/SceneObject.h"
#include "engine/time/Clocks.h"

WaitAwaiter NextFrame() { return {{WaitKind::Frame}}; }
WaitAwaiter Seconds(float seconds) { return {{WaitKind::Seconds, FrameTime::Now() + seconds}}; }
WaitAwaiter RealSeconds(float seconds) { return {{WaitKind::RealSeconds, RealTime::Now() + seconds}}; }
WaitAwaiter Until(std::function<bool()> condition) { return {{WaitKind::Until, 0, std::move(condition)}}; }
WaitAwaiter EndOfFrame() { return {{WaitKind::EndOfFrame}}; }
WaitAwaiter NextFixedStep() { return {{WaitKind::FixedStep}}; }

RunningRoutine::RunningRoutine() = default;
RunningRoutine::~RunningRoutine() = default;

void RoutineHandle::Stop() {
    if (IsRunning()) RoutineScheduler::Stop(*routine);
}

WaitAwaiter RoutineHandle::operator co_await() const {
    return Until([handle = *this] { return !handle.IsRunning(); });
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
    if (!running->ended) SetWait(slots[slot]);
    return RoutineHandle(std::move(running));
}

RoutineScheduler::Phase RoutineScheduler::PhaseOf(WaitKind kind) {
    return kind == WaitKind::EndOfFrame ? FrameEnd : kind == WaitKind::FixedStep ? FixedStep : Frame;
}

bool RoutineScheduler::IsDue(const Slot& slot) {
    switch (slot.kind) {
        case WaitKind::EndOfFrame:
        case WaitKind::FixedStep: return true;
        case WaitKind::Frame: return FrameTime::Frame() > slot.since;
        case WaitKind::Seconds: return FrameTime::Now() >= slot.until && FrameTime::Frame() > slot.since;
        case WaitKind::RealSeconds: return FrameTime::Frame() > slot.since && RealTime::Now() >= slot.until;
        case WaitKind::Until: break;
    }
    if (FrameTime::Frame() <= slot.since) return false;
    std::shared_ptr<RunningRoutine> routine = slot.routine;  // the condition may start or stop others
    bool met = false;
    Guard("a condition that is waited for", *routine->owner, [&] { met = routine->wait.condition(); });
    return met;
}

void RoutineScheduler::Run(Phase phase) {
    if (waiting[phase] == 0) return;

    size_t count = slots.size();  // what starts meanwhile waits for the next time
    bool anyEnded = false;
    for (size_t i = 0; i < count; i++) {
        if (slots[i].routine->ended) {
            anyEnded = true;
            continue;
        }
        if (PhaseOf(slots[i].kind) != phase || !IsDue(slots[i])) continue;

        std::shared_ptr<RunningRoutine> routine = slots[i].routine;
        if (!routine->ended) Resume(*routine);
        if (routine->ended) {
            anyEnded = true;
            continue;
        }
        SetWait(slots[i]);
    }
    if (!anyEnded) return;
    std::erase_if(slots, [this](const Slot& slot) {
        if (slot.routine->ended) waiting[PhaseOf(slot.kind)]--;
        return slot.routine->ended;
    });
}

void RoutineScheduler::SetWait(Slot& slot) {
    const Wait& wait = slot.routine->wait;
    waiting[PhaseOf(slot.kind)]--;
    waiting[PhaseOf(wait.kind)]++;
    slot.kind = wait.kind;
    slot.since = FrameTime::Frame();
    slot.until = wait.until;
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
    routine.wait.condition = nullptr;
    routine.whole.reset();  // frees what the routine holds
}
