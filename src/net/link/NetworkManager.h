#pragma once

#include <map>
#include <memory>

#include "net/link/Connection.h"
#include "net/link/TaskQueue.h"

namespace golf {
struct req;
}  // namespace golf

/// Owns the connections, at most one of each kind, and hands every server message to the one receiver for its type.
class NetworkManager {
public:
    enum class ConnectionType { Tcp, Udp };

    explicit NetworkManager(TaskQueue& tasks) : tasks(tasks) {}
    NetworkManager(const NetworkManager&) = delete;

    /// Sees every received message before its receiver does, also one that nobody receives.
    std::function<void(const golf::req&)> OnServerMessageReceived;

    void InitializeConnection(ConnectionType kind, std::int32_t port, const std::string& host, bool listen);

    /// A receiver never stands twice in the list of one event.
    template <typename T, typename U>
    void RegisterToEvent(NetworkEventType type, T* receiver, void (U::*method)(const OnMessageReceivedEventArgs&)) {
        eventsHandler.EventOf(type).Once(receiver, method);
    }
    template <typename T, typename U>
    void Unregister(NetworkEventType type, T* receiver, void (U::*method)(const OnMessageReceivedEventArgs&)) {
        eventsHandler.EventOf(type).Remove(receiver, method);
    }
    /// `type` is a golf::req::type_enum. The latest registration for one wins.
    void RegisterToEventByType(std::int32_t type, NetworkEventHandler::Receiver receiver);
    void UnregisterToEventByType(std::int32_t type);

    // Without a connection of the kind these do nothing, or tell that there is none.
    void SendRequest(ConnectionType kind, const golf::req& request);
    void SendRequest(ConnectionType kind, const std::string& bytes);
    bool IsConnected(ConnectionType kind) const;
    NetStatus GetConnectionStatus(ConnectionType kind) const;
    NetStats GetStats(ConnectionType kind) const;
    void UpdateRTT(ConnectionType kind, std::int32_t milliseconds);
    Connection* GetConnection(ConnectionType kind) const;
    void CloseConnections();
    /// The TCP connection is still winding down.
    bool WaitBeforeRetryConnection() const;

    /// Passes a message on as if it had just arrived.
    void OnServerMessageResponse(const golf::req& message);

private:
    Connection& ConnectionOf(ConnectionType kind);
    void ForwardSuccess(const OnMessageReceivedEventArgs& data) { eventsHandler.ConnectionSuccess.Raise(data); }
    void ForwardFail(const OnMessageReceivedEventArgs& data) { eventsHandler.ConnectionFail.Raise(data); }
    void ForwardLost(const OnMessageReceivedEventArgs& data) { eventsHandler.ConnectionLost.Raise(data); }
    void ForwardException(const OnMessageReceivedEventArgs& data) { eventsHandler.ExceptionMessage.Raise(data); }
    void ForwardMessage(const OnMessageReceivedEventArgs& data) { OnServerMessageResponse(*data.response); }
    void ForwardDatagram(const OnMessageReceivedEventArgs& data) { eventsHandler.UdpMessage.Raise(data); }

    TaskQueue& tasks;
    NetworkEventHandler eventsHandler;
    std::map<ConnectionType, std::unique_ptr<Connection>> currentConnections;
};
