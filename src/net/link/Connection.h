#pragma once

#include <string>

#include "net/link/NetworkEventHandler.h"
#include "protocol/Envelope.h"

namespace golf {
struct req;
}  // namespace golf

enum class NetStatus { Initializing, Connecting, Connected, ClosingConnection, NotConnected };

struct NetStats {
    std::string address;
    std::int32_t port = 0;
    std::int32_t bytesSent = 0, bytesReceived = 0;
    std::int32_t currentRtt = 0;  // milliseconds
};

/// One way to the game server. Everything here is called on the main thread, and every event comes there.
class Connection : public Envelope {
public:
    virtual ~Connection() = default;

    /// Connects without listening for messages.
    virtual void ConnectOnly(const std::string& host, std::int32_t port) = 0;
    virtual void ConnectAndListen(const std::string& host, std::int32_t port) = 0;
    virtual bool IsConnected() const = 0;
    /// Does nothing while not connected.
    virtual void Send(const golf::req& request) = 0;
    virtual void Send(const std::string& bytes) = 0;
    virtual void CloseConnection() = 0;

    NetStatus Status() const { return netStatus; }
    const NetStats& GetNetStats() const { return netStats; }
    void SetRtt(std::int32_t milliseconds) { netStats.currentRtt = milliseconds; }

    /// What an exception event says of a message that came and couldn't be read; the link goes on.
    static constexpr const char* unreadable = "unreadable";
    NetworkEventHandler EventsHandler;

protected:
    NetStatus netStatus = NetStatus::Initializing;
    NetStats netStats;
};
