#include "core/events/ActionQueue.h"

void ActionQueue::Add(Action action) {
    std::scoped_lock lock(guard);
    actions.push_back(std::move(action));
}

void ActionQueue::RunAll() {
    while (true) {
        Action next;
        {
            std::scoped_lock lock(guard);
            if (actions.empty()) return;
            next = std::move(actions.front());
            actions.pop_front();
        }
        next();
    }
}

void ActionQueue::Clear() {
    std::deque<Action> dropped;  // outlives the lock: what an action holds may add actions when it goes
    std::scoped_lock lock(guard);
    dropped.swap(actions);
}
