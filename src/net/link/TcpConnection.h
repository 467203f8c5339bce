#pragma once

#include <atomic>
#include <deque>
#include <memory>

#include "net/link/Connection.h"
#include "net/link/TaskQueue.h"

namespace golf {
struct req;
}  // namespace golf

class TlsStream;

/// The TLS connection to the game server. Its stream's thread reads and decodes; what it learns reaches the main thread as tasks,
/// in this order: the result of connecting, messages as they came, the end of the connection.
class TcpConnection final : public Connection {
public:
    explicit TcpConnection(TaskQueue& tasks);
    ~TcpConnection() override;

    /// Waits for the result, up to the time limit of a connect.
    void ConnectOnly(const std::string& host, std::int32_t port) override;
    /// While an earlier connection isn't over yet, only reports how that one stands.
    void ConnectAndListen(const std::string& host, std::int32_t port) override;
    bool IsConnected() const override { return stream && isOpen && netStatus != NetStatus::ClosingConnection; }
    void Send(const golf::req& request) override;
    void Send(const std::string&) override {}
    /// Also ends an attempt to connect. ConnectionLost follows.
    void CloseConnection() override;
    /// An earlier connection is still winding down.
    bool WaitBeforeRetryConnection() const { return stream && netStatus == NetStatus::ClosingConnection; }

private:
    // On the stream's thread.
    void Read(std::string_view bytes);
    void Deliver(std::string_view frame);
    void ReadEnd();
    void Closed(const std::string& fault);
    template <typename F>
    void Schedule(F step);

    // On the main thread.
    void Start(const std::string& host, std::int32_t port, std::function<void()> whenConnected);
    void ClientConnectedCallback();
    void Receive(std::shared_ptr<const golf::req> message);
    void OnThreadEnded();
    void CatchExceptionEvent(const std::string& motivation, const std::string& messageType);

    TaskQueue& tasks;
    std::shared_ptr<int> life = std::make_shared<int>();  // tasks of a connection that is gone do nothing
    std::string host;
    std::int32_t port = 0;

    std::atomic<bool> isOpen = false;
    bool isListening = true;
    // The stream's thread only.
    FrameReader frames;
    std::deque<std::shared_ptr<const golf::req>> delivered;  // freed here, once the main thread is through with them: that takes a while
    std::unique_ptr<TlsStream> stream;
};
