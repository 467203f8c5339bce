#include "content/packs/ZODownloader.h"

#include <random>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/time/Clocks.h"
#include "engine/web/Http.h"

namespace Corvalen::ZODownloader {

namespace {

constexpr int usualAttempts = 3;
constexpr float startSeconds = 12, stallSeconds = 7;
constexpr float started = 0.01f;  // of the progress
constexpr size_t mostBytes = size_t{256} << 20;

bool IsWebAddress(const std::string& address) {
    return address.starts_with("https://") || address.starts_with("http://");
}
bool IsAddress(const std::string& address) {
    return IsWebAddress(address) || address.starts_with("file://");
}

std::shared_ptr<HttpRequest> Ask(const std::string& localPath, const std::string& address) {
    HttpOrder order;
    order.url = address;
    order.headers = {{"Cache-Control", "max-age=0, no-cache, no-store"}, {"Pragma", "no-cache"}};
    order.toFile = localPath;
    order.mostBytes = mostBytes;
    order.allowFiles = true;
    return Http::Send(std::move(order));
}

/// What ends the download without another attempt.
bool IsFinal(const HttpRequest& request) {
    return request.Failure() == HttpFailure::FileNotWritten || request.Failure() == HttpFailure::TooLarge;
}

}  // namespace

bool IsPaused(const std::shared_ptr<FileOperation>& operation) {
    return operation && operation->paused;
}

Routine WaitWhileIsPaused(std::shared_ptr<FileOperation> operation) {
    while (IsPaused(operation)) co_await NextFrame();
}

std::string NoCache(const std::string& address) {
    static Random source(std::random_device{}());  // of its own: the game's chances don't depend on the network
    return address + "?p=" + std::to_string(source.Whole(0, 999'999'999));
}

std::optional<ErrorReason> GetHttpError(const HttpRequest* finished) {
    if (!finished) return ErrorReason::NetworkError;
    if (finished->Failure() == HttpFailure::FileNotWritten) return ErrorReason::IOException;
    if (finished->Failure() == HttpFailure::TooLarge) return ErrorReason::InternalError;
    const int status = finished->Status();
    if (status >= 400 && status <= 499) return ErrorReason::InternalError;
    if (finished->Failure() != HttpFailure::None || status == 0 || status >= 500) return ErrorReason::NetworkError;
    return std::nullopt;
}

Routine WaitForDownloadedFile(std::string localPath, std::string remotePath, Ended callback, std::function<void()> failAction,
                              std::shared_ptr<FileOperation> operation, int attempts) {
    while (IsPaused(operation)) co_await NextFrame();
    if (localPath.empty() || remotePath.empty()) {
        callback(ErrorReason::InternalError);
        co_return;
    }
    if (attempts < 1) attempts = usualAttempts;

    std::optional<ErrorReason> error = ErrorReason::InternalError;
    bool isOver = !IsAddress(remotePath);
    for (int attempt = 0; attempt < attempts && !isOver; ++attempt) {
        const std::shared_ptr<HttpRequest> request = Ask(localPath, IsWebAddress(remotePath) ? NoCache(remotePath) : remotePath);
        error.reset();
        float best = 0;
        double still = 0;
        while (!request->IsDone() && !error) {
            co_await NextFrame();
            const float progress = request->Progress();
            if (operation) operation->progress = progress;
            if (progress > best) {
                best = progress;
                still = 0;
            } else {
                still += FrameTime::RealDelta();
            }
            if (operation && operation->aborted)
                error = ErrorReason::Aborted;
            else if (!request->IsDone() && still >= (best > started ? stallSeconds : startSeconds))
                error = ErrorReason::Timeout;
        }
        if (error) {
            request->Cancel();
            isOver = true;
        } else {
            error = GetHttpError(request.get());
            if (operation) operation->status = request->Status();
            isOver = !error || IsFinal(*request);
        }
    }
    if (error) {
        Log::Info("{} wasn't downloaded: {}.", remotePath, Name(*error));
        if (failAction) failAction();
        while (*error != ErrorReason::Aborted && IsPaused(operation)) co_await NextFrame();
    }
    callback(error);
}

}  // namespace Corvalen::ZODownloader
