#pragma once

#include <functional>
#include <string>

class TaskQueue;

namespace Orv_ServicesUtils {

/// Fetches small pictures one after the other, away from the main thread.
class HttpImageDownloader {
public:
    /// Runs on the main thread. Lost when the task queue is emptied before: at the end of a server connection.
    using Callback = std::function<void(bool success, std::string bytes)>;

    /// Starts the worker; later calls do nothing.
    static void Initialize(TaskQueue& tasks);
    /// From any thread. The callback may be empty.
    static void AddRequest(std::string url, Callback callback);
    /// Ends the worker and forgets what waits; for the end of the game.
    static void Stop();
};

}  // namespace Orv_ServicesUtils
