#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

/// A TLS connection to a server. A thread of its own owns the session, so no call here ever waits for the network.
/// The certificate and the host name are always checked.
class TlsStream {
public:
    struct Limits {
        double connectSeconds = 10;  // finding the host, connecting and the handshake together
        double writeSeconds = 10;    // without the other side taking a single byte
        size_t mostUnsent = 32 << 20;
    };

    /// What happens, told on the stream's own thread. `closed` comes exactly once and last, also when no connection came about.
    /// Functions of the stream may be called from inside, except its destructor.
    struct Events {
        std::function<void()> opened;
        std::function<void(std::string_view bytes)> received;
        std::function<void()> ended;                           // the other side will send nothing more; writing may still work for a while
        std::function<void(const std::string& fault)> closed;  // no fault after Close()
    };

    explicit TlsStream(Events events);
    /// Gives up at once whatever is going on. No event comes after it.
    ~TlsStream();
    TlsStream(const TlsStream&) = delete;

    /// Once for each stream.
    void Connect(std::string host, std::uint16_t port, Limits limits);
    void Connect(std::string host, std::uint16_t port) { Connect(std::move(host), port, Limits()); }
    /// Bytes go out in the order of the calls. Does nothing once the stream is closed.
    void Send(std::string bytes);
    /// Sends what is waiting, for a moment at most, and closes. Also ends an attempt to connect.
    void Close();
    /// Closes with a fault: for a reader who can make no sense of what arrives.
    void Fail(std::string fault);

    /// Also trusts the roots in this PEM file, beside the system's own, for streams opened from now on; empty for none.
    static void TrustAlso(std::string_view pemFile);

private:
    class Session;
    std::unique_ptr<Session> session;
};
