#include "net/link/TaskQueue.h"

#include <cmath>

#include "engine/time/Clocks.h"

namespace {
constexpr double MAX_EXECUTE_TIME_PER_FRAME = 0.008;  // compared with whole milliseconds: the first one that passes ends the frame's share
}

void TaskQueue::ScheduleTask(Task task) {
    std::lock_guard guard(lock);
    tasks.push_back(std::move(task));
}

void TaskQueue::ResetQueue() {
    std::deque<Task> dropped;
    std::lock_guard guard(lock);
    dropped.swap(tasks);
}

size_t TaskQueue::QueueCount() const {
    std::lock_guard guard(lock);
    return tasks.size();
}

void TaskQueue::ServeFrame() {
    double start = RealTime::Now();
    do {
        Task task;
        if (Take(task)) task();
    } while (remainingItemsCount > 0 && std::floor((RealTime::Now() - start) * 1000) < MAX_EXECUTE_TIME_PER_FRAME);
}

bool TaskQueue::Take(Task& task) {
    remainingItemsCount = 0;
    std::unique_lock guard(lock, std::try_to_lock);
    if (!guard || tasks.empty()) return false;
    task = std::move(tasks.front());
    tasks.pop_front();
    remainingItemsCount = tasks.size();
    return true;
}
