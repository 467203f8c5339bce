#include "net/link/UdpConnection.h"

#include "engine/data/Log.h"
#include "engine/web/UdpSocket.h"

UdpConnection::UdpConnection(TaskQueue& tasks) : tasks(tasks) {}
UdpConnection::~UdpConnection() = default;

void UdpConnection::ConnectOnly(const std::string& host, std::int32_t port) {
    Connect(host, port, false);
}
void UdpConnection::ConnectAndListen(const std::string& host, std::int32_t port) {
    Connect(host, port, true);
}

void UdpConnection::Connect(const std::string& host, std::int32_t port, bool listen) {
    std::string address = UdpSocket::AddressOf(host);
    if (address.empty()) return Log::Warning("Unable to retrieve address from specified host name.");
    socket = std::make_unique<UdpSocket>(address, static_cast<std::uint16_t>(port), [this, listen](std::string_view bytes) {
        if (!listen) return;
        tasks.ScheduleTask([this, alive = std::weak_ptr(life), datagram = std::string(bytes)] {
            if (alive.expired()) return;
            netStats.bytesReceived += static_cast<std::int32_t>(datagram.size());
            EventsHandler.UdpMessage.Raise({.byteArray = datagram});
        });
    });
    netStats.address = address;
    netStats.port = port;
    netStatus = NetStatus::Connected;
    EventsHandler.ConnectionSuccess.Raise({.message = "udp"});
}

void UdpConnection::Send(const std::string& bytes) {
    if (!socket) return;
    netStats.bytesSent += static_cast<std::int32_t>(bytes.size());
    if (!socket->Send(bytes)) Log::Debug("udp: a datagram of {} bytes was not sent", bytes.size());
}

void UdpConnection::CloseConnection() {
    if (!socket) return;
    netStatus = NetStatus::NotConnected;
    socket.reset();
}
