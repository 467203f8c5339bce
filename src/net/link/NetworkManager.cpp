#include "net/link/NetworkManager.h"

#include "engine/data/Enumeration.h"
#include "engine/data/Log.h"
#include "net/link/TcpConnection.h"
#include "net/link/UdpConnection.h"
#include "protocol/Message.h"

void NetworkManager::InitializeConnection(ConnectionType kind, std::int32_t port, const std::string& host, bool listen) {
    Connection& connection = ConnectionOf(kind);
    if (listen)
        connection.ConnectAndListen(host, port);
    else
        connection.ConnectOnly(host, port);
}

Connection& NetworkManager::ConnectionOf(ConnectionType kind) {
    std::unique_ptr<Connection>& connection = currentConnections[kind];
    if (connection) return *connection;
    if (kind == ConnectionType::Tcp)
        connection = std::make_unique<TcpConnection>(tasks);
    else
        connection = std::make_unique<UdpConnection>(tasks);

    NetworkEventHandler& events = connection->EventsHandler;
    events.ConnectionSuccess.Add(this, &NetworkManager::ForwardSuccess);
    events.ConnectionFail.Add(this, &NetworkManager::ForwardFail);
    events.ConnectionLost.Add(this, &NetworkManager::ForwardLost);
    events.ExceptionMessage.Add(this, &NetworkManager::ForwardException);
    events.GenericMessage.Add(this, &NetworkManager::ForwardMessage);
    events.UdpMessage.Add(this, &NetworkManager::ForwardDatagram);
    return *connection;
}

void NetworkManager::RegisterToEventByType(std::int32_t type, NetworkEventHandler::Receiver receiver) {
    NetworkEventHandler::Receiver& place = eventsHandler.MessageReceived[type];
    if (place)
        Log::Error("Two handlers receive the message {}: the first one hears no more", Name(static_cast<golf::req::type_enum>(type)));
    place = std::move(receiver);
}

void NetworkManager::UnregisterToEventByType(std::int32_t type) {
    eventsHandler.MessageReceived.erase(type);
}

void NetworkManager::SendRequest(ConnectionType kind, const golf::req& request) {
    if (Connection* connection = GetConnection(kind)) connection->Send(request);
}

void NetworkManager::SendRequest(ConnectionType kind, const std::string& bytes) {
    if (Connection* connection = GetConnection(kind)) connection->Send(bytes);
}

bool NetworkManager::IsConnected(ConnectionType kind) const {
    Connection* connection = GetConnection(kind);
    return connection && connection->IsConnected();
}

NetStatus NetworkManager::GetConnectionStatus(ConnectionType kind) const {
    Connection* connection = GetConnection(kind);
    return connection ? connection->Status() : NetStatus::NotConnected;
}

NetStats NetworkManager::GetStats(ConnectionType kind) const {
    Connection* connection = GetConnection(kind);
    return connection ? connection->GetNetStats() : NetStats();
}

void NetworkManager::UpdateRTT(ConnectionType kind, std::int32_t milliseconds) {
    if (Connection* connection = GetConnection(kind)) connection->SetRtt(milliseconds);
}

Connection* NetworkManager::GetConnection(ConnectionType kind) const {
    auto found = currentConnections.find(kind);
    return found == currentConnections.end() ? nullptr : found->second.get();
}

void NetworkManager::CloseConnections() {
    for (auto& [kind, connection] : currentConnections) connection->CloseConnection();
}

bool NetworkManager::WaitBeforeRetryConnection() const {
    auto* connection = static_cast<TcpConnection*>(GetConnection(ConnectionType::Tcp));
    return connection && connection->WaitBeforeRetryConnection();
}

void NetworkManager::OnServerMessageResponse(const golf::req& message) {
    if (OnServerMessageReceived) OnServerMessageReceived(message);
    eventsHandler.OnMessageReceived(message);
}
