#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "protocol/Request.h"
#include "protocol/Session.h"
#include "server/Faults.h"

struct Certificates;
class Client;
class Link;

/// Whom links tell what comes in. On the server's thread.
class Reception {
public:
    /// Faults of every connection that opens from now on.
    std::vector<Fault> faults;
    /// Asked after every message in either direction; true cuts the connection right behind it.
    std::function<bool(Fault::Direction, const golf::req&)> CutAfter;
    /// May change the bytes of a message on its way to a client.
    std::function<void(const golf::req&, std::string& frame)> Spoil;
    /// Nothing gets through in either direction any more, and no link ends: as when a phone is out of reach.
    bool isSilent = false;
    /// Bytes of the messages on the newest link that were answered, and of those that were sent. From any thread.
    std::atomic<std::int32_t> bytesHeard = 0, bytesSaid = 0;
    const Link* newestLink = nullptr;

    /// Null for one who may not come in.
    virtual Client* LogIn(const std::shared_ptr<Link>& link, const golf::create_session& request) = 0;
    virtual void Answer(Client& client, const golf::req& request) = 0;
    virtual void LinkLost(Client& client, const Link& link) = 0;

protected:
    ~Reception() = default;
};

/// The practice server's thread, and the port on which it takes in clients over TLS.
class Network {
public:
    /// Port 0 for any free one.
    Network(Reception& reception, const Certificates& certificates, std::uint16_t port);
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
