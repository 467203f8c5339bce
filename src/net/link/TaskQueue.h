#pragma once

#include <deque>
#include <functional>
#include <mutex>

using Task = std::function<void()>;

/// What other threads hand to the main thread: it runs once a frame, for a short moment.
class TaskQueue {
public:
    /// From any thread.
    void ScheduleTask(Task task);
    /// Drops everything that waits, whoever scheduled it. From any thread.
    void ResetQueue();
    size_t QueueCount() const;

    /// Runs the oldest tasks: at least one, more only within the same millisecond. Never waits for another thread.
    void ServeFrame();

private:
    bool Take(Task& task);

    mutable std::mutex lock;
    std::deque<Task> tasks;          // guarded by lock
    size_t remainingItemsCount = 0;  // left in the queue when the last task was taken
};
