#pragma once

#include <memory>

#include "net/link/Connection.h"
#include "net/link/TaskQueue.h"

namespace golf {
struct req;
}  // namespace golf

class UdpSocket;

/// A faster way for match traffic, beside the TCP connection. The game doesn't open it.
class UdpConnection final : public Connection {
public:
    explicit UdpConnection(TaskQueue& tasks);
    ~UdpConnection() override;

    void ConnectOnly(const std::string& host, std::int32_t port) override;
    void ConnectAndListen(const std::string& host, std::int32_t port) override;
    bool IsConnected() const override { return socket != nullptr; }
    /// One frame, as on TCP, in one datagram.
    void Send(const golf::req& request) override { Send(Frame(request)); }
    void Send(const std::string& bytes) override;
    void CloseConnection() override;

private:
    void Connect(const std::string& host, std::int32_t port, bool listen);

    TaskQueue& tasks;
    std::shared_ptr<int> life = std::make_shared<int>();  // datagrams of a connection that is gone do nothing
    std::unique_ptr<UdpSocket> socket;
};
