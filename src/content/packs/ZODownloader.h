#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/data/Enumeration.h"
#include "engine/objects/Routine.h"

class HttpRequest;

/// Brings one file from a server onto the disk.
namespace Corvalen::ZODownloader {

enum class ErrorReason { NetworkError, InternalError, InsufficientSpace, Aborted, Timeout, IOException, IsOffline, Damaged };
VALUE_NAMES(ErrorReason, NetworkError, InternalError, InsufficientSpace, Aborted, Timeout, IOException, IsOffline, Damaged)

/// How whoever asked for a file and the download talk while it runs.
struct FileOperation {
    float progress = 0;  // 0..1
    int status = 0;      // of the server's last answer
    bool aborted = false;
    bool paused = false;  // holds it before it starts, and before it reports a failure
};

using Ended = std::function<void(std::optional<ErrorReason>)>;  // no reason: the file is there

/// Ends with exactly one call of `callback`; `failAction` runs before that after a failure. The local file appears, or is replaced, only
/// when all of it came. Attempts below 1 mean the usual 3.
Routine WaitForDownloadedFile(std::string localPath, std::string remotePath, Ended callback, std::function<void()> failAction,
                              std::shared_ptr<FileOperation> operation, int attempts);

Routine WaitWhileIsPaused(std::shared_ptr<FileOperation> operation);
bool IsPaused(const std::shared_ptr<FileOperation>& operation);
/// The address with something at its end that no cache on the way has seen.
std::string NoCache(const std::string& address);
std::optional<ErrorReason> GetHttpError(const HttpRequest* finished);

}  // namespace Corvalen::ZODownloader
