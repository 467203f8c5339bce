#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Routine.h"

/// Resumes waiting routines, in the order in which they were started.
class RoutineScheduler {
public:
    enum Phase { Frame, FrameEnd, FixedStep, phaseCount };

    RoutineHandle Start(Component& owner, Routine routine);
    void Run(Phase phase);
    static void StopAll(Component& owner);
    static void Stop(RunningRoutine& routine);
    size_t Count() const { return slots.size(); }

private:
    /// What decides whether it is time, beside each other in memory.
    struct Slot {
        WaitKind kind;
        uint64_t since;  // frame in which the wait began
        double until;
        std::shared_ptr<RunningRoutine> routine;
    };

    struct Moment {
        uint64_t frame;
        double seconds, realSeconds;
    };

    static Phase PhaseOf(WaitKind kind);
    static bool IsDue(const Slot& slot, const Moment& now);
    void SetWait(Slot& slot, uint64_t frame);
    static void Resume(RunningRoutine& routine);
    static void End(RunningRoutine& routine);

    std::vector<Slot> slots;
    int waiting[phaseCount] = {};
};
