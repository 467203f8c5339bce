/*
 * Runs HTTP requests through libcurl on one worker thread. Http::Send() puts an order into an
 * HttpTransfer, which the caller's HttpRequest and the worker share; the worker sets it up, drives
 * it and fills in its answer. The atomic stage decides who may touch what: the answer can be read
 * once the stage is Done, and a request can be cancelled only while it is Running. Callbacks don't
 * run on the worker, but in whichever thread calls Http::DeliverFinished().
 */
#include "engine/web/Http.h"

#include <curl/curl.h>
#include <fcntl.h>
#include <openssl/ssl.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstring>
#include <filesystem>
#include <mutex>
#include <optional>
#include <thread>

#include "engine/data/Log.h"
#include "engine/data/Utf8.h"

namespace {

// The way is Running, Finishing, Done. Cancelling leads from Running to Cancelled, and a request
// that can't be sent goes from Running straight to Done. Finishing shuts out a late cancel while
// the worker completes the answer.
enum class Stage { Running, Finishing, Done, Cancelled };

constexpr float firstProgress = 0.02f, lastProgress = 0.99f;  // between the first and the last byte of a body
// 262,144 bytes, counted over all answers of a chain of redirects together.
constexpr size_t mostHeaderBytes = 256 << 10;

struct Answer {
    HttpFailure failure = HttpFailure::None;
    int status = 0;
    int64_t declaredLength = -1;
    std::string body, error;
    std::vector<std::pair<std::string, std::string>> headers;
};

// The path may be set in one thread while the worker reads it, so readers get a copy made under
// the lock.
std::mutex trustLock;
std::string trustedFile;

std::string TrustedFile() {
    std::lock_guard lock(trustLock);
    return trustedFile;
}

/// The file of a download: written beside its place, and moved there at the end.
class PartFile {
public:
    bool Open(const std::string& wantedPath) {
        static std::atomic<int> count = 0;
        path = wantedPath;
        // The process number and the counter keep two downloads to the same path apart, in this
        // game and between two running games.
        part = path + ".part" + std::to_string(getpid()) + "-" + std::to_string(count++);
        std::error_code ignored;
        // A failure here needs no check of its own: opening the file then fails too, and errno
        // tells why.
        std::filesystem::create_directories(std::filesystem::path(path).parent_path(), ignored);
        file = open(part.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
        return file >= 0;
    }
    ~PartFile() {
        if (file < 0) return;
        close(file);
        // A download that wasn't kept leaves nothing behind, whichever way it ended.
        if (!kept) unlink(part.c_str());
    }

    bool IsOpen() const { return file >= 0; }

    // The system may take fewer bytes than offered or be interrupted by a signal, so this goes on
    // until all are written or a real error comes.
    bool Write(std::string_view bytes) {
        while (!bytes.empty()) {
            ssize_t written = write(file, bytes.data(), bytes.size());
            if (written < 0 && errno == EINTR) continue;
            if (written <= 0) return false;
            bytes.remove_prefix(static_cast<size_t>(written));
        }
        return true;
    }

    // The data is forced to the disk before the renaming, so that after a power cut the final name
    // doesn't stand for half a file. The renaming replaces an older file in one step.
    bool Keep() { return kept = fdatasync(file) == 0 && rename(part.c_str(), path.c_str()) == 0; }

private:
    std::string path, part;
    int file = -1;
    bool kept = false;
};

std::string_view SchemeOf(std::string_view url) {
    // Without a colon, find() gives npos, and the whole text counts as the scheme.
    return url.substr(0, std::min(url.find(':'), url.size()));
}
bool HasScheme(std::string_view url, std::string_view scheme) {
    return Utf8::EqualIgnoringCase(SchemeOf(url), scheme);
}

/// A proxy can't reach this machine's own servers.
bool IsLoopback(const std::string& url) {
    CURLU* parts = curl_url();
    char* host = nullptr;
    curl_url_set(parts, CURLUPART_URL, url.c_str(), 0);
    // The host is only compared when curl could read it from the address; otherwise the pointer is
    // still null. An IPv6 host comes in its brackets.
    bool loopback = curl_url_get(parts, CURLUPART_HOST, &host, 0) == CURLUE_OK &&
                    (!strcmp(host, "localhost") || !strcmp(host, "[::1]") || !strncmp(host, "127.", 4));
    curl_free(host);
    curl_url_cleanup(parts);
    return loopback;
}

// An answer such as 404 is no failure here: curl reports success, and the status tells the rest.
// Where this code broke off the transfer itself, Finish() prefers its own reason to this one.
HttpFailure FailureOf(CURLcode result) {
    switch (result) {
        case CURLE_OK: return HttpFailure::None;
        case CURLE_URL_MALFORMAT:
        case CURLE_UNSUPPORTED_PROTOCOL: return HttpFailure::BadAddress;
        case CURLE_COULDNT_RESOLVE_HOST:
        case CURLE_COULDNT_RESOLVE_PROXY:
        case CURLE_COULDNT_CONNECT: return HttpFailure::NotConnected;
        case CURLE_PEER_FAILED_VERIFICATION:
        case CURLE_SSL_CACERT_BADFILE:
        case CURLE_SSL_ISSUER_ERROR: return HttpFailure::Untrusted;
        case CURLE_OPERATION_TIMEDOUT: return HttpFailure::TimedOut;
        case CURLE_FILESIZE_EXCEEDED: return HttpFailure::TooLarge;
        default: return HttpFailure::Broken;
    }
}

}  // namespace

/// One request as the worker sees it.
class HttpTransfer {
public:
    // Counted from here on; MoveOn() takes it off the count when the transfer is over.
    explicit HttpTransfer(HttpOrder wanted) : order(std::move(wanted)) { underway++; }
    // The handle goes before the header list that it points to. By now the worker must have taken
    // the handle out of the multi handle.
    ~HttpTransfer() {
        curl_easy_cleanup(easy);
        curl_slist_free_all(headerList);
    }
    HttpTransfer(const HttpTransfer&) = delete;

    static inline std::atomic<int> underway = 0;  // all that aren't over
    const HttpOrder order;
    std::atomic<Stage> stage = Stage::Running;
    std::atomic<float> progress = 0;
    Answer answer;  // belongs to the worker until the stage is Done

    // Acquiring goes with the exchange in MoveOn(): whoever sees Done also sees the complete
    // answer.
    bool Is(Stage wanted) const { return stage.load(std::memory_order_acquire) == wanted; }
    bool IsOver() const { return Is(Stage::Done) || Is(Stage::Cancelled); }
    // If several threads try at once, one of them wins the exchange, and only that one counts the
    // transfer off and wakes those in HttpRequest::Wait().
    bool MoveOn(Stage from, Stage to) {
        bool moved = stage.compare_exchange_strong(from, to);
        if (moved && IsOver()) underway--;
        if (moved) stage.notify_all();
        return moved;
    }

    // Only for a transfer that the worker hasn't got yet, as it writes to the answer without
    // claiming it first. The stage changes last and so publishes the rest.
    void Fail(HttpFailure failure, std::string_view why) {
        answer.failure = failure;
        answer.error = why;
        progress = 1;
        MoveOn(Stage::Running, Stage::Done);
    }

    /// Opens the file, if one is wanted. False when the request can't be sent at all.
    bool Prepare() {
        for (const auto& [name, value] : order.headers) {
            // A line break inside a header would start another header, and a zero byte would cut
            // it short. The length is given because the zero byte is itself one of the three
            // characters sought.
            if ((name + value).find_first_of(std::string_view("\r\n\0", 3)) == std::string::npos) continue;
            Fail(HttpFailure::Broken, "a header with a line break");
            return false;
        }
        if (order.toFile.empty() || file.emplace().Open(order.toFile)) return true;
        // errno still holds what opening the file left; nothing may come in between.
        Fail(HttpFailure::FileNotWritten, strerror(errno));
        return false;
    }

    CURL* Handle() const { return easy; }

    // Called in the worker's thread, just before the transfer joins the multi handle.
    void SetUp() {
        easy = curl_easy_init();
        bool secure = HasScheme(order.url, "https");
        Set(CURLOPT_URL, order.url.c_str());
        Set(CURLOPT_PROTOCOLS_STR, order.allowFiles ? "http,https,file" : "http,https");
        // A request that began with https can't be led on to plain http, and no redirect can lead
        // to a local file.
        Set(CURLOPT_REDIR_PROTOCOLS_STR, secure ? "https" : "http,https");
        Set(CURLOPT_FOLLOWLOCATION, order.followRedirects ? 1L : 0L);
        Set(CURLOPT_MAXREDIRS, 10L);
        // Keeps curl from using signals for its timeouts, which don't go well with threads.
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_CONNECTTIMEOUT_MS, static_cast<long>(order.connectSeconds * 1000));
        Set(CURLOPT_TIMEOUT_MS, static_cast<long>(order.totalSeconds * 1000));
        // This catches an answer that declares its length; TakeBody() counts the bytes of those
        // that don't.
        Set(CURLOPT_MAXFILESIZE_LARGE, static_cast<curl_off_t>(order.mostBytes));
        Set(CURLOPT_ERRORBUFFER, errorText);
        // An empty name also switches off a proxy that the environment variables ask for.
        if (IsLoopback(order.url)) Set(CURLOPT_PROXY, "");
        if (!order.reuseConnection) {
            Set(CURLOPT_FRESH_CONNECT, 1L);
            Set(CURLOPT_FORBID_REUSE, 1L);
        }
        if (order.method == HttpMethod::Head) Set(CURLOPT_NOBODY, 1L);
        if (order.method == HttpMethod::Post) {
            Set(CURLOPT_POST, 1L);
            // With the size given, the body may contain zero bytes. curl doesn't copy it, so it
            // must stay where it is in the order until the transfer ends.
            Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(order.body.size()));
            Set(CURLOPT_POSTFIELDS, order.body.data());
        }
        SetHeaders();

        Set(CURLOPT_PRIVATE, this);
        Set(CURLOPT_HEADERDATA, this);
        Set(
            CURLOPT_HEADERFUNCTION, +[](char* text, size_t, size_t size, HttpTransfer* me) {
                return me->TakeHeader({text, size}) ? size : 0;
            });
        Set(CURLOPT_WRITEDATA, this);
        Set(
            CURLOPT_WRITEFUNCTION, +[](char* bytes, size_t, size_t size, HttpTransfer* me) {
                return me->TakeBody({bytes, size}) ? size : 0;
            });
        // curl calls the progress function only when this is 0, and both cancelling and the watch
        // for stalls depend on it.
        Set(CURLOPT_NOPROGRESS, 0L);
        Set(CURLOPT_XFERINFODATA, this);
        Set(
            CURLOPT_XFERINFOFUNCTION,
            +[](HttpTransfer* me, curl_off_t, curl_off_t down, curl_off_t, curl_off_t up) { return me->MayGoOn(down + up) ? 0 : 1; });
        // Adds the file to the certificates that curl trusts anyway, instead of replacing them.
        if (!TrustedFile().empty())
            Set(
                CURLOPT_SSL_CTX_FUNCTION, +[](CURL*, SSL_CTX* context, void*) { return AddTrust(context); });
    }

    void Finish(CURLcode result) {
        // From here on a cancel comes too late. If one came first, the answer stays unused and the
        // file is thrown away.
        if (!MoveOn(Stage::Running, Stage::Finishing)) return Abandon();
        // When a callback stopped the transfer, curl knows only that it was stopped, so the noted
        // reason goes first.
        answer.failure = ownReason != HttpFailure::None ? ownReason : FailureOf(result);
        answer.declaredLength = DeclaredLength();
        long status = 0;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
        // Local files have no status. A read file counts as 200 and one that can't be read as 404,
        // so that callers can treat both kinds of address alike.
        if (HasScheme(order.url, "file") && (result == CURLE_OK || result == CURLE_FILE_COULDNT_READ_FILE)) {
            status = result == CURLE_OK ? 200 : 404;
            answer.failure = HttpFailure::None;
        }
        answer.status = static_cast<int>(status);
        // With a status of 400 or more the body is an error page, which must not take the place of
        // the wanted file.
        if (answer.failure == HttpFailure::None && file && status < 400 && !file->Keep()) answer.failure = HttpFailure::FileNotWritten;
        if (answer.failure != HttpFailure::None) {
            answer.error = errorText[0] && ownReason == HttpFailure::None ? errorText : "";
            if (answer.error.empty())
                answer.error = answer.failure == HttpFailure::Stalled ? "no more bytes came" : curl_easy_strerror(result);
            // Half a body is not handed out; the status and the headers remain.
            answer.body.clear();
        }
        // Comes before Done, so that whoever sees the end finds no part file any more.
        file.reset();
        progress = 1;
        MoveOn(Stage::Finishing, Stage::Done);
    }

    /// After it was cancelled: nothing may remain of the file.
    void Abandon() {
        // Does nothing after a cancel. When the worker is ending, it cancels a transfer that still
        // runs, so that nobody waits for it in vain.
        MoveOn(Stage::Running, Stage::Cancelled);
        file.reset();
    }

private:
    template <typename T>
    void Set(CURLoption option, T value) {
        curl_easy_setopt(easy, option, value);
    }

    void SetHeaders() {
        // What curl would add by itself is switched off by a name without a value.
        for (const char* own : {"Accept", "Content-Type", "Expect"}) {
            bool given = std::any_of(order.headers.begin(), order.headers.end(),
                                     [&](const auto& header) { return Utf8::EqualIgnoringCase(header.first, own); });
            // A name with a bare colon, such as "Expect:", tells curl to leave that header out.
            if (!given) headerList = curl_slist_append(headerList, (std::string(own) + ":").c_str());
        }
        for (const auto& [name, value] : order.headers)
            headerList = curl_slist_append(headerList, value.empty() ? (name + ";").c_str() : (name + ": " + value).c_str());
        Set(CURLOPT_HTTPHEADER, headerList);
    }

    static CURLcode AddTrust(SSL_CTX* context) {
        // If the file can't be loaded, the connection fails, and FailureOf() makes that Untrusted.
        return X509_STORE_load_file(SSL_CTX_get_cert_store(context), TrustedFile().c_str()) == 1 ? CURLE_OK : CURLE_SSL_CACERT_BADFILE;
    }

    // Notes why the transfer is being broken off, and returns the false that the callbacks pass
    // on.
    bool Stop(HttpFailure reason) {
        ownReason = reason;
        return false;
    }

    bool TakeHeader(std::string_view line) {
        headerBytes += line.size();
        if (headerBytes > mostHeaderBytes) return Stop(HttpFailure::TooLarge);
        if (line.starts_with("HTTP/")) answer.headers.clear();  // of an answer that led on to this one
        size_t colon = line.find(':');
        // Values are stored without the space and line end around them; the blank line after the
        // last header has no colon and is passed over.
        if (colon != std::string_view::npos) answer.headers.emplace_back(line.substr(0, colon), Utf8::Trimmed(line.substr(colon + 1)));
        return true;
    }

    bool TakeBody(std::string_view bytes) {
        bodyBytes += bytes.size();
        if (bodyBytes > order.mostBytes) return Stop(HttpFailure::TooLarge);
        ShowProgress();
        if (!file) {
            answer.body += bytes;
            return true;
        }
        // The bytes of a download go straight to the disk, and the answer's body stays empty.
        return file->Write(bytes) || Stop(HttpFailure::FileNotWritten);
    }

    /// Always grows with the bytes, so that whoever watches it can tell a slow transfer from a dead one.
    void ShowProgress() {
        curl_off_t declared = DeclaredLength();
        constexpr float halfWay = 1 << 20;  // bytes, when nobody knows how many there will be
        auto bytes = static_cast<float>(bodyBytes);
        // One of four declared megabytes gives 0.02 + 0.97 * 0.25, about 0.26. With no declared
        // length, the first 1,048,576 bytes lead to the middle, about 0.5, and more bytes come
        // ever closer to the end.
        float part = declared > 0 ? bytes / static_cast<float>(declared) : bytes / (bytes + halfWay);
        progress = firstProgress + (lastProgress - firstProgress) * std::min(part, 1.0f);
    }

    curl_off_t DeclaredLength() const {
        // Stays -1 as long as the length isn't known.
        curl_off_t length = -1;
        curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &length);
        return length;
    }

    bool MayGoOn(curl_off_t bytes) {
        // This is where a cancel reaches curl: the progress function then asks it to break off.
        if (!Is(Stage::Running)) return false;
        // curl's own time in microseconds: a test that turns the game's clocks doesn't speed up the network.
        curl_off_t now = 0, connected = 0;
        curl_easy_getinfo(easy, CURLINFO_TOTAL_TIME_T, &now);
        curl_easy_getinfo(easy, CURLINFO_PRETRANSFER_TIME_T, &connected);
        // Until the connection is ready the clock of the stall is set anew at each look, so a slow
        // connection counts against the connection time alone.
        if (bytes != lastBytes || connected == 0) {
            lastBytes = bytes;
            lastChange = now;
        }
        // With a limit of 5 seconds and the last byte at 2,000,000 microseconds, the first look
        // after 7,000,000 ends the transfer. A limit of 0 switches this off.
        bool stalled = order.stallSeconds > 0 && static_cast<float>(now - lastChange) > order.stallSeconds * 1e6f;
        return !stalled || Stop(HttpFailure::Stalled);
    }

    CURL* easy = nullptr;
    curl_slist* headerList = nullptr;
    std::optional<PartFile> file;
    size_t bodyBytes = 0, headerBytes = 0;
    curl_off_t lastBytes = 0, lastChange = 0;
    HttpFailure ownReason = HttpFailure::None;
    // curl writes here through a pointer, so the buffer has to last as long as the handle.
    char errorText[CURL_ERROR_SIZE] = "";
};

namespace {

/// The thread that all requests run on.
class Worker {
public:
    ~Worker() { Stop(); }

    // Starts the thread with the first transfer, and again with the first one after Stop().
    void Add(std::shared_ptr<HttpTransfer> transfer) {
        std::lock_guard lock(mutex);
        if (!multi) {
            // Static, so that curl's global set-up happens once even if the worker is started
            // again.
            static const CURLcode once = curl_global_init(CURL_GLOBAL_DEFAULT);
            (void)once;
            multi = curl_multi_init();
            stopping = false;
            thread = std::thread([this] { Run(); });
        }
        fresh.push_back(std::move(transfer));
        // Ends the worker's poll, which may otherwise sleep for up to a minute.
        curl_multi_wakeup(multi);
    }

    void Wake() {
        std::lock_guard lock(mutex);
        if (multi) curl_multi_wakeup(multi);
    }

    void Stop() {
        {
            std::lock_guard lock(mutex);
            if (!multi) return;
            stopping = true;
            curl_multi_wakeup(multi);
        }
        // The lock is free again here, because the thread needs it in TakeFresh() to see that it
        // should end.
        thread.join();
        std::lock_guard lock(mutex);
        for (const auto& transfer : fresh) transfer->Abandon();  // came when the thread was ending
        fresh.clear();
        // The null lets the next Add() start a new thread.
        curl_multi_cleanup(std::exchange(multi, nullptr));
    }

private:
    // Each round takes in new transfers, moves all of them on, completes those that ended and
    // sleeps until there is network activity, a wake-up or the end of the wait.
    void Run() {
        while (TakeFresh()) {
            int left = 0;
            curl_multi_perform(multi, &left);
            CollectFinished();
            // Short enough to notice a stalled transfer in time; without transfers nothing needs to be noticed.
            constexpr int betweenLooks = 100, idle = 60'000;
            curl_multi_poll(multi, nullptr, 0, running.empty() ? idle : betweenLooks, nullptr);
        }
        for (const auto& transfer : running) {
            // A handle has to leave the multi handle before either of them is cleaned up.
            curl_multi_remove_handle(multi, transfer->Handle());
            transfer->Abandon();
        }
        running.clear();
    }

    /// False when it is time to end.
    bool TakeFresh() {
        std::vector<std::shared_ptr<HttpTransfer>> taken;
        bool goOn;
        {
            std::lock_guard lock(mutex);
            // Swapping keeps the lock short: the setting up below happens without it, and Add()
            // doesn't have to wait.
            taken.swap(fresh);
            goOn = !stopping;
        }
        for (auto& transfer : taken) {
            transfer->SetUp();
            curl_multi_add_handle(multi, transfer->Handle());
            running.push_back(std::move(transfer));
        }
        return goOn;
    }

    void CollectFinished() {
        int left = 0;
        while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
            if (message->msg != CURLMSG_DONE) continue;
            // The message belongs to curl and is void once its handle is removed, so its contents
            // are copied first.
            CURLcode result = message->data.result;
            CURL* easy = message->easy_handle;
            auto found = std::find_if(running.begin(), running.end(), [&](const auto& transfer) { return transfer->Handle() == easy; });
            // This pointer keeps the transfer alive until its handle is removed below, even if the
            // caller has dropped the request.
            std::shared_ptr<HttpTransfer> transfer = std::move(*found);
            running.erase(found);
            transfer->Finish(result);
            curl_multi_remove_handle(multi, easy);
        }
    }

    std::mutex mutex;
    std::thread thread;
    std::vector<std::shared_ptr<HttpTransfer>> fresh;
    bool stopping = false;
    CURLM* multi = nullptr;
    std::vector<std::shared_ptr<HttpTransfer>> running;  // the thread's own
};

Worker& TheWorker() {
    static Worker worker;
    return worker;
}

struct Waiting {
    std::shared_ptr<HttpRequest> request;
    Http::WhenDone whenDone;
};
// Each entry holds its request. So one with a callback runs on when the caller drops it, while one
// without is cancelled when its last owner lets go.
std::mutex waitingLock;
std::vector<Waiting> waiting;

// Looks into the transfer's answer only when it is Done. Before that, readers get an empty answer
// with status 0, for which Succeeded() is false.
const Answer& AnswerOf(const HttpTransfer& transfer) {
    static const Answer none, cancelled{.failure = HttpFailure::Cancelled, .error = "cancelled"};
    return transfer.Is(Stage::Done) ? transfer.answer : transfer.Is(Stage::Cancelled) ? cancelled : none;
}

}  // namespace

HttpRequest::~HttpRequest() {
    Cancel();
}

bool HttpRequest::IsDone() const {
    return transfer->IsOver();
}
float HttpRequest::Progress() const {
    return IsDone() ? 1 : transfer->progress.load();
}

void HttpRequest::Cancel() {
    // The wake-up lets the worker drop the connection and the file at once instead of at its next
    // look.
    if (transfer->MoveOn(Stage::Running, Stage::Cancelled)) TheWorker().Wake();
}

void HttpRequest::Wait() const {
    while (!IsDone()) {
        Stage now = transfer->stage;
        // Sleeps until the stage differs from the one just seen. Finishing is not the end yet, so
        // the loop goes round again.
        if (now == Stage::Running || now == Stage::Finishing) transfer->stage.wait(now);
    }
}

HttpFailure HttpRequest::Failure() const {
    return AnswerOf(*transfer).failure;
}
int HttpRequest::Status() const {
    return AnswerOf(*transfer).status;
}
bool HttpRequest::Succeeded() const {
    return Failure() == HttpFailure::None && Status() >= 200 && Status() < 300;
}
const std::string& HttpRequest::Body() const {
    return AnswerOf(*transfer).body;
}
const std::string& HttpRequest::Error() const {
    return AnswerOf(*transfer).error;
}
int64_t HttpRequest::DeclaredLength() const {
    return AnswerOf(*transfer).declaredLength;
}

// Gives the first header of that name. The view points into the stored answer and is valid only as
// long as that is.
std::string_view HttpRequest::Header(std::string_view name) const {
    for (const auto& [given, value] : AnswerOf(*transfer).headers)
        if (Utf8::EqualIgnoringCase(given, name)) return value;
    return {};
}

std::shared_ptr<HttpRequest> Http::Send(HttpOrder order, WhenDone whenDone) {
    auto transfer = std::make_shared<HttpTransfer>(std::move(order));
    std::shared_ptr<HttpRequest> request(new HttpRequest(transfer));
    // A request that can't be sent is already Done here and never reaches the worker. Its callback
    // still waits for DeliverFinished(), so it doesn't run inside this call.
    if (transfer->Prepare()) TheWorker().Add(transfer);
    if (whenDone) {
        std::lock_guard lock(waitingLock);
        waiting.push_back({request, std::move(whenDone)});
    }
    return request;
}

std::shared_ptr<HttpRequest> Http::Get(std::string_view url, WhenDone whenDone) {
    return Send({.url = std::string(url)}, std::move(whenDone));
}

int Http::Underway() {
    return HttpTransfer::underway;
}

void Http::DeliverFinished() {
    std::vector<Waiting> finished;
    {
        std::lock_guard lock(waitingLock);
        // Moves the finished ones to the end without changing their order, so callbacks come in
        // the order of sending.
        auto done = std::stable_partition(waiting.begin(), waiting.end(), [](const Waiting& one) { return !one.request->IsDone(); });
        std::move(done, waiting.end(), std::back_inserter(finished));
        waiting.erase(done, waiting.end());
    }
    // The lock is free by now, so a callback may send further requests; their own callbacks wait
    // for a later call.
    for (const Waiting& one : finished) {
        try {
            one.whenDone(*one.request);
        } catch (const std::exception& fault) {
            // One failing callback must not keep the others from their turn, as they are no longer
            // on the waiting list.
            Log::Error("What follows a request failed: {}", fault.what());
        }
    }
}

void Http::TrustAlso(std::string_view pemFile) {
    std::lock_guard lock(trustLock);
    // There is one such file at a time: another call replaces it.
    trustedFile = pemFile;
}

void Http::Stop() {
    // Requests still running end as cancelled, and a later Send() starts the worker again.
    TheWorker().Stop();
}
