#include "engine/web/TlsStream.h"

#include <netdb.h>

#include <asio.hpp>
#include <asio/ssl.hpp>
#include <deque>
#include <mutex>
#include <optional>
#include <thread>

namespace {

using asio::ip::tcp;
using std::chrono::duration;
using std::chrono::steady_clock;

constexpr double FlushSeconds = 1;  // for what waits when the stream is closed
constexpr size_t ReadSize = 64 << 10;

/// What all streams trust. Reading the system's roots takes longer than a handshake, so it happens once.
class Trust {
public:
    std::shared_ptr<asio::ssl::context> Context() {
        std::lock_guard guard(lock);
        if (!context) context = Make();
        return context;
    }
    void Add(std::string_view pemFile) {
        std::lock_guard guard(lock);
        ownRoots = pemFile;
        context.reset();
    }

private:
    std::shared_ptr<asio::ssl::context> Make() const {
        auto made = std::make_shared<asio::ssl::context>(asio::ssl::context::tls_client);
        made->set_options(asio::ssl::context::no_tlsv1 | asio::ssl::context::no_tlsv1_1);
        made->set_default_verify_paths();
        if (!ownRoots.empty()) made->load_verify_file(ownRoots);
        return made;
    }

    std::mutex lock;
    std::string ownRoots;
    std::shared_ptr<asio::ssl::context> context;
};

Trust& TheTrust() {
    static Trust trust;
    return trust;
}

steady_clock::duration Time(double seconds) {
    return std::chrono::duration_cast<steady_clock::duration>(duration<double>(seconds));
}

/// The system's look-up of a host can't be interrupted, so it runs on a thread that nobody waits for.
class HostSearch : public std::enable_shared_from_this<HostSearch> {
public:
    using WhenFound = std::function<void(std::vector<tcp::endpoint>)>;

    void Start(std::string host, std::uint16_t port, WhenFound whenFound) {
        answer = std::move(whenFound);
        std::thread([self = shared_from_this(), host = std::move(host), port] {
            auto found = LookUp(host, port);
            std::lock_guard guard(self->lock);
            if (self->answer) self->answer(std::move(found));
        }).detach();
    }
    /// No answer comes any more.
    void Forget() {
        std::lock_guard guard(lock);
        answer = nullptr;
    }

private:
    static std::vector<tcp::endpoint> LookUp(const std::string& host, std::uint16_t port) {
        addrinfo hints{};
        hints.ai_socktype = SOCK_STREAM;
        addrinfo* first = nullptr;
        std::vector<tcp::endpoint> found;
        if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &first) != 0) return found;
        for (addrinfo* next = first; next; next = next->ai_next) {
            tcp::endpoint endpoint;
            if (next->ai_addrlen > endpoint.capacity()) continue;
            std::memcpy(endpoint.data(), next->ai_addr, next->ai_addrlen);
            endpoint.resize(next->ai_addrlen);
            found.push_back(endpoint);
        }
        freeaddrinfo(first);
        return found;
    }

    std::mutex lock;
    WhenFound answer;  // guarded by lock
};

}  // namespace

/// Everything below the constructor runs on the session's own thread, except the four functions that post to it.
class TlsStream::Session {
public:
    explicit Session(Events events) : events(std::move(events)), thread([this] { io.run(); }) {}

    ~Session() {
        io.stop();
        thread.join();
        search->Forget();
    }

    void Connect(std::string toHost, std::uint16_t port, Limits newLimits) {
        asio::post(io, [this, toHost = std::move(toHost), port, newLimits] {
            host = toHost;
            limits = newLimits;
            Search(port);
        });
    }
    void Send(std::string bytes) {
        asio::post(io, [this, bytes = std::move(bytes)]() mutable { Queue(std::move(bytes)); });
    }
    void Close() {
        asio::post(io, [this] { Finish(); });
    }
    void Fail(std::string fault) {
        asio::post(io, [this, fault = std::move(fault)] { End(fault); });
    }

private:
    void Search(std::uint16_t port) {
        if (isOver) return;
        try {
            tls = TheTrust().Context();
        } catch (const std::system_error& fault) {
            return End(std::string("trusted roots: ") + fault.what());
        }
        StartLimit(limits.connectSeconds, "no connection within the time limit");
        search->Start(host, port,
                      [this](std::vector<tcp::endpoint> found) { asio::post(io, [this, found = std::move(found)] { Reach(found); }); });
    }

    void Reach(const std::vector<tcp::endpoint>& found) {
        if (isOver) return;
        if (found.empty()) return End("the host " + host + " is not known");
        stream.emplace(io, *tls);
        stream->set_verify_mode(asio::ssl::verify_peer);
        stream->set_verify_callback(asio::ssl::host_name_verification(host));
        SSL_set_tlsext_host_name(stream->native_handle(), host.c_str());
        asio::async_connect(stream->next_layer(), found, [this](std::error_code error, const tcp::endpoint&) {
            if (isOver) return;
            if (error) return End("connecting: " + error.message());
            stream->next_layer().set_option(tcp::no_delay(true), error);
            stream->async_handshake(asio::ssl::stream_base::client, [this](std::error_code error) { Open(error); });
        });
    }

    void Open(std::error_code error) {
        if (isOver) return;
        if (error) return End("handshake: " + error.message());
        limit.cancel();
        isOpen = true;
        events.opened();
        Read();
        Write();
    }

    void Read() {
        stream->async_read_some(asio::buffer(incoming), [this](std::error_code error, size_t count) {
            if (isOver) return;
            if (count > 0) events.received({incoming.data(), count});
            if (!error) return Read();
            if (!writeFault.empty()) return End(writeFault);
            if (error == asio::error::eof || error == asio::ssl::error::stream_truncated) return events.ended();
            End("reading: " + error.message());
        });
    }

    void Queue(std::string bytes) {
        if (isOver || isFinishing || bytes.empty()) return;
        unsent += bytes.size();
        if (unsent > limits.mostUnsent) return End("the other side takes nothing");
        outgoing.push_back(std::move(bytes));
        if (isOpen) Write();
    }

    void Write() {
        if (isWriting) return;
        if (outgoing.empty()) {
            if (isFinishing) SayGoodbye();
            return;
        }
        isWriting = true;
        if (!isFinishing) StartLimit(limits.writeSeconds, "writing took too long");
        stream->async_write_some(asio::buffer(outgoing.front()) + written,
                                 [this](std::error_code error, size_t count) { Written(error, count); });
    }

    void Written(std::error_code error, size_t count) {
        if (isOver) return;
        if (error) {  // it ends once all is read that the other side had said before
            writeFault = "writing: " + error.message();
            return;
        }
        isWriting = false;
        if (!isFinishing) limit.cancel();
        written += count;
        unsent -= count;
        if (written == outgoing.front().size()) {
            outgoing.pop_front();
            written = 0;
        }
        Write();
    }

    void Finish() {
        if (isOver || isFinishing) return;
        if (!isOpen) return End("");
        isFinishing = true;
        StartLimit(FlushSeconds, "");
        Write();
    }

    /// Tells the other side that nothing was cut off, without waiting for its answer.
    void SayGoodbye() {
        stream->async_shutdown([](std::error_code) {});
        asio::post(io, [this] { End(""); });
    }

    void StartLimit(double seconds, std::string fault) {
        limit.expires_after(Time(seconds));
        limit.async_wait([this, fault = std::move(fault)](std::error_code error) {
            if (!error && limit.expiry() <= steady_clock::now()) End(fault);
        });
    }

    void End(const std::string& fault) {
        if (isOver) return;
        isOver = true;
        isOpen = false;
        search->Forget();
        limit.cancel();
        std::error_code ignored;
        if (stream) stream->next_layer().close(ignored);
        events.closed(fault);
    }

    const Events events;
    std::string host;
    Limits limits;

    asio::io_context io;
    asio::executor_work_guard<asio::io_context::executor_type> keepRunning{io.get_executor()};
    std::shared_ptr<asio::ssl::context> tls;
    std::shared_ptr<HostSearch> search = std::make_shared<HostSearch>();
    std::optional<asio::ssl::stream<tcp::socket>> stream;
    asio::steady_timer limit{io};
    std::array<char, ReadSize> incoming;
    std::deque<std::string> outgoing;
    size_t written = 0;  // of the first one in `outgoing`
    size_t unsent = 0;
    std::string writeFault;  // none while it takes what is written
    bool isOpen = false, isWriting = false, isFinishing = false, isOver = false;
    std::thread thread;
};

TlsStream::TlsStream(Events events) : session(std::make_unique<Session>(std::move(events))) {}
TlsStream::~TlsStream() = default;

void TlsStream::Connect(std::string host, std::uint16_t port, Limits limits) {
    session->Connect(std::move(host), port, limits);
}
void TlsStream::Send(std::string bytes) {
    session->Send(std::move(bytes));
}
void TlsStream::Close() {
    session->Close();
}
void TlsStream::Fail(std::string fault) {
    session->Fail(std::move(fault));
}

void TlsStream::TrustAlso(std::string_view pemFile) {
    TheTrust().Add(pemFile);
}
