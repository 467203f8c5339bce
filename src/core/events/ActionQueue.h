#pragma once

#include <deque>
#include <functional>
#include <mutex>

/// Actions that any thread hands over and one thread runs. The lock is never held while an action runs.
class ActionQueue {
public:
    using Action = std::function<void()>;

    void Add(Action action);

    /// Runs the oldest action until none is left, those added meanwhile included.
    /// An action that throws ends the pass; the others run in the next one.
    void RunAll();

    /// Drops what has not run yet.
    void Clear();

private:
    std::mutex guard;
    std::deque<Action> actions;
};
