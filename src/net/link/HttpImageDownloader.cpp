#include "net/link/HttpImageDownloader.h"

#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>

#include "engine/web/Http.h"
#include "net/link/TaskQueue.h"

namespace Orv_ServicesUtils {

namespace {

constexpr float httpTimeoutSeconds = 3;
constexpr std::chrono::milliseconds sleepMilliseconds{50};  // after every turn
constexpr size_t LargestPicture = 4 << 20;

struct Request {
    std::string URL;
    HttpImageDownloader::Callback callback;
};

std::mutex queueLock;
std::deque<Request> requests;  // guarded by queueLock
std::condition_variable_any awake;
std::jthread worker;

std::optional<Request> TryDequeueRequest() {
    std::unique_lock guard(queueLock, std::try_to_lock);
    if (!guard || requests.empty()) return std::nullopt;
    Request request = std::move(requests.front());
    requests.pop_front();
    return request;
}

std::string GetBytes(const std::string& url) {
    auto answer = Http::Send({.url = url, .mostBytes = LargestPicture, .totalSeconds = httpTimeoutSeconds, .reuseConnection = false});
    answer->Wait();
    return answer->Failure() == HttpFailure::None && answer->Status() < 400 ? answer->Body() : "";
}

void Download(TaskQueue& tasks, const Request& request) {
    std::string bytes = GetBytes(request.URL);
    if (!request.callback) return;
    tasks.ScheduleTask([callback = request.callback, bytes = std::move(bytes)] { callback(!bytes.empty(), bytes); });
}

}  // namespace

void HttpImageDownloader::Initialize(TaskQueue& tasks) {
    if (worker.joinable()) return;
    worker = std::jthread([&tasks](std::stop_token stop) {
        while (!stop.stop_requested()) {
            if (auto request = TryDequeueRequest()) Download(tasks, *request);
            std::unique_lock guard(queueLock);
            awake.wait_for(guard, stop, sleepMilliseconds, [] { return false; });
        }
    });
}

void HttpImageDownloader::AddRequest(std::string url, Callback callback) {
    std::lock_guard guard(queueLock);
    requests.push_back({std::move(url), std::move(callback)});
}

void HttpImageDownloader::Stop() {
    worker = {};
    std::lock_guard guard(queueLock);
    requests.clear();
}

}  // namespace Orv_ServicesUtils
