/*
 * Queues actions under a lock and posts Drain to the main thread to run them. Invoke returns
 * without waiting, whereas InvokeAndWait blocks on a Waiter that the queued action shares. The
 * Waiter's state decides under its lock whether the action runs or the caller gives up.
 */
#include "core/events/MainThreadDispatcher.h"

#include <chrono>
#include <condition_variable>
#include <memory>
#include <stdexcept>

#include "core/events/ActionQueue.h"
#include "engine/objects/World.h"

namespace Corvalen::Core {

namespace {

ActionQueue& Actions() {
    static ActionQueue actions;
    return actions;
}

/// Asks for one more pass in the next frame, also when an action of this one throws.
void Drain() {
    struct Again {
        bool isDone = false;
        ~Again() {
            if (!isDone) MainThread::Post(Drain);
        }
    } again;
    Actions().RunAll();
    again.isDone = true;
}

/// One blocked caller. It gives up only while its action has not begun.
struct Waiter {
    enum State { Queued, Running, Done, GivenUp };

    std::mutex guard;
    std::condition_variable changed;
    State state = Queued;
    std::exception_ptr failure;

    void Run(const MainThreadDispatcher::Action& action) {
        {
            std::scoped_lock lock(guard);
            if (state == GivenUp) return;
            state = Running;
        }
        try {
            action();
        } catch (...) {
            // Kept for Wait to rethrow on the calling thread; nothing escapes into Drain, so the
            // pass goes on.
            failure = std::current_exception();
        }
        std::scoped_lock lock(guard);
        state = Done;
        changed.notify_one();
    }

    void Wait() {
        using namespace std::chrono_literals;
        std::unique_lock lock(guard);
        while (!changed.wait_for(lock, 20ms, [this] { return state == Done; })) {
            // The wait wakes every 20 ms to check that the world still exists. A running action is
            // waited for even then, since it may use the caller's locals.
            if (state != Queued || World::Exists()) continue;
            state = GivenUp;
            throw std::runtime_error("the game ended before its main thread came to this action");
        }
        if (failure) std::rethrow_exception(failure);
    }
};

}  // namespace

bool MainThreadDispatcher::IsMainThread() {
    return MainThread::IsCurrent();
}

void MainThreadDispatcher::Invoke(Action action, bool runImmediately) {
    if (runImmediately && IsMainThread()) return action();
    // Queued before the post: a Drain that ran first would find nothing and leave the action
    // behind.
    Actions().Add(std::move(action));
    MainThread::Post(Drain);
}

void MainThreadDispatcher::InvokeAndWait(Action action) {
    if (IsMainThread()) return action();
    // Shared, because a caller that gives up leaves while the queued action still refers to the
    // waiter.
    auto waiter = std::make_shared<Waiter>();
    Invoke([waiter, action = std::move(action)] { waiter->Run(action); }, false);
    waiter->Wait();
}

}  // namespace Corvalen::Core
