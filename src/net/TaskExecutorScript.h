#pragma once

#include "core/scene/Manager.h"
#include "net/link/TaskQueue.h"

/// The task queue as part of the first scene: runs tasks from other threads once a frame.
/// A thread that schedules tasks gets the queue from the main thread before it starts.
class TaskExecutorScript final : public Manager<TaskExecutorScript> {
public:
    void ScheduleTask(Task task) { queue->ScheduleTask(std::move(task)); }
    TaskQueue& Queue() { return *queue; }

    void OnFrame() override { queue->ServeFrame(); }

private:
    NotCloned<TaskQueue> queue;
};
