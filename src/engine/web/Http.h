#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

enum class HttpMethod { Get, Head, Post };

/// Why a request brought no answer. An answer such as 404 is an answer: see HttpRequest::Status().
enum class HttpFailure { None, BadAddress, NotConnected, Untrusted, TimedOut, Stalled, TooLarge, FileNotWritten, Broken, Cancelled };

struct HttpOrder {
    std::string url;
    HttpMethod method = HttpMethod::Get;
    std::vector<std::pair<std::string, std::string>> headers = {};  // nothing else is sent beside what the protocol needs
    std::string body = {};
    /// Where the body goes instead of memory. The file appears, or is replaced, only once all of it is there and the status is below 400.
    std::string toFile = {};

    size_t mostBytes = size_t{64} << 20;
    float connectSeconds = 15;
    float stallSeconds = 20;      // without a single byte, once connected
    float totalSeconds = 0;       // 0 for no limit
    bool followRedirects = true;  // never from https to http; the headers above go along
    bool reuseConnection = true;
    bool allowFiles = false;  // also takes file:// addresses, which answer with 200 or 404
};

class HttpTransfer;

/// A request on its way. Letting go of the last pointer cancels it, unless a function waits for its end.
class HttpRequest {
public:
    ~HttpRequest();

    bool IsDone() const;
    /// 0 until the first byte of the body, then more than 0.01, and exactly 1 once the request is done, however it ended.
    float Progress() const;
    /// The request is done at once, and no file appears. Nothing happens when its end came first.
    void Cancel();
    /// Blocks until the request is done: for worker threads only.
    void Wait() const;

    // The answer; nothing of it before the request is done.
    HttpFailure Failure() const;
    /// An answer came, with a status from 200 to 299.
    bool Succeeded() const;
    int Status() const;  // 0 without an answer
    const std::string& Body() const;
    /// What went wrong, for the log; empty after any answer.
    const std::string& Error() const;
    /// The first header of that name, whatever its case; empty when there is none.
    std::string_view Header(std::string_view name) const;
    int64_t DeclaredLength() const;  // -1 when the server doesn't say

private:
    friend class Http;
    explicit HttpRequest(std::shared_ptr<HttpTransfer> transfer) : transfer(std::move(transfer)) {}

    std::shared_ptr<HttpTransfer> transfer;
};

/// Requests to web servers, all on one thread of their own. Certificates and host names are always checked.
class Http {
public:
    using WhenDone = std::function<void(const HttpRequest&)>;

    /// Never blocks. `whenDone` runs on the main thread, inside DeliverFinished().
    static std::shared_ptr<HttpRequest> Send(HttpOrder order, WhenDone whenDone = {});
    static std::shared_ptr<HttpRequest> Get(std::string_view url, WhenDone whenDone = {});

    /// Requests that aren't done yet.
    static int Underway();
    /// Called once a frame by the main thread.
    static void DeliverFinished();

    /// Also trusts the roots in this PEM file, beside the system's own; empty for none. For servers of one's own.
    static void TrustAlso(std::string_view pemFile);

    /// Cancels everything and ends the thread. The next request starts it again.
    static void Stop();
};
