#pragma once

#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <type_traits>
#include <utility>

class Component;
class Routine;
class RoutineScheduler;

enum class WaitKind : uint8_t { Frame, Seconds, RealSeconds, Until, EndOfFrame, FixedStep };

/// One started routine: shared by the scheduler and every handle to it.
struct RunningRoutine {
    std::coroutine_handle<> resume;   // the innermost routine that is suspended
    WaitKind kind = WaitKind::Frame;  // what it waits for
    double until = 0;                 // on the clock of that kind
    std::function<bool()> condition;
    Component* owner = nullptr;  // null once it has ended
    RunningRoutine* nextOfOwner = nullptr;
    std::unique_ptr<Routine> whole;
    bool running = false;  // right now, further up the stack
    bool stopped = false;
    bool ended = false;

    RunningRoutine();
    ~RunningRoutine();
};

/// A function that waits in between. Runs when a component starts it, or when another routine awaits it.
class [[nodiscard]] Routine {
public:
    struct promise_type {
        RunningRoutine* running = nullptr;
        std::coroutine_handle<> caller;
        std::exception_ptr fault;

        Routine get_return_object() { return Routine(std::coroutine_handle<promise_type>::from_promise(*this)); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        struct Final {
            bool await_ready() noexcept { return false; }
            std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> done) noexcept {
                return done.promise().caller ? done.promise().caller : std::noop_coroutine();
            }
            void await_resume() noexcept {}
        };
        Final final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { fault = std::current_exception(); }
    };

    Routine(Routine&& other) noexcept : frame(std::exchange(other.frame, {})) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(frame, other.frame);
        return *this;
    }
    ~Routine() {
        if (frame) frame.destroy();
    }

    /// Awaited by another routine, it runs to its end as a part of it.
    bool await_ready() const noexcept { return !frame || frame.done(); }
    std::coroutine_handle<> await_suspend(std::coroutine_handle<promise_type> outer) {
        frame.promise().running = outer.promise().running;
        frame.promise().caller = outer;
        return frame;
    }
    void await_resume() {
        if (frame && frame.promise().fault) std::rethrow_exception(frame.promise().fault);
    }

private:
    friend class RoutineScheduler;
    explicit Routine(std::coroutine_handle<promise_type> frame) : frame(frame) {}
    std::coroutine_handle<promise_type> frame;
};

/// Suspends the routine that awaits it until the wait is over.
struct WaitAwaiter {
    WaitKind kind;
    double until = 0;

    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<Routine::promise_type> routine) const {
        RunningRoutine& running = *routine.promise().running;
        running.resume = routine;
        running.kind = kind;
        running.until = until;
    }
    void await_resume() const noexcept {}
};

struct ConditionAwaiter {
    std::function<bool()> condition;

    bool await_ready() const noexcept { return false; }
    void await_suspend(std::coroutine_handle<Routine::promise_type> routine) {
        WaitAwaiter{WaitKind::Until}.await_suspend(routine);
        routine.promise().running->condition = std::move(condition);
    }
    void await_resume() const noexcept {}
};

/// Until the next frame, after its frame calls.
WaitAwaiter NextFrame();
/// Scaled seconds; 0 still waits one frame.
WaitAwaiter Seconds(float seconds);
/// Unscaled seconds, resumed once a frame.
WaitAwaiter RealSeconds(float seconds);
/// Tested once a frame, for the first time in the next one. A closure whose captures own something (a Ref, a string) gets a name first:
/// our compiler frees it twice when it stands inside the co_await expression.
template <typename Condition>
ConditionAwaiter Until(Condition&& condition) {
    static_assert(std::is_lvalue_reference_v<Condition> || std::is_trivially_destructible_v<Condition>,
                  "give this condition a name before the co_await: auto isDone = [popup] { ... }; co_await Until(isDone);");
    return {std::forward<Condition>(condition)};
}
/// After everything of this frame was drawn.
WaitAwaiter EndOfFrame();
/// After the next physics step.
WaitAwaiter NextFixedStep();

/// Holds on to a started routine. Copies mean the same one; a clone of the owner holds none.
class RoutineHandle {
public:
    RoutineHandle() = default;
    explicit RoutineHandle(std::shared_ptr<RunningRoutine> routine) : routine(std::move(routine)) {}

    bool IsRunning() const { return routine && !routine->ended && !routine->stopped; }
    explicit operator bool() const { return IsRunning(); }
    /// Ends it for good; nothing happens when it has ended already. Called from inside the routine, it ends at its next wait.
    void Stop();

    /// `co_await handle` waits until the routine has ended, however it did.
    ConditionAwaiter operator co_await() const;

private:
    std::shared_ptr<RunningRoutine> routine;
};

/// A routine outlives the call that started it, so nothing that it was given may be a reference. What comes first in a member function is
/// the object itself; a closure isn't one that lives long enough.
template <typename First, typename... Rest>
struct std::coroutine_traits<Routine, First, Rest...> {
    static constexpr bool isClosure = requires { &std::remove_cvref_t<First>::operator(); };
    static_assert(!isClosure, "what a lambda captures is gone after the first wait: make the routine a member function");
    static_assert((!std::is_reference_v<Rest> && ...), "a routine takes its parameters by value: a reference is gone after the first wait");
    using promise_type = Routine::promise_type;
};
