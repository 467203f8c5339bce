#pragma once

#include <cstdint>
#include <functional>
#include <memory>

struct Certificates;
class PracticeServer;

/// The practice server's thread, and the port on which it takes in clients over TLS.
class Network {
public:
    /// Port 0 for any free one.
    Network(PracticeServer& server, const Certificates& certificates, std::uint16_t port);
    ~Network();
    Network(const Network&) = delete;

    std::uint16_t Port() const;

    // On the server's thread; from any thread.
    void Post(std::function<void()> action);
    void Later(double seconds, std::function<void()> action);

private:
    struct Io;
    std::unique_ptr<Io> io;
};
