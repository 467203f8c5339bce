#include "net/link/OnUdpHandshake.h"

#include "protocol/Session.h"

CALLBACK_HANDLER(OnUdpHandshake)

OnUdpHandshake::OnUdpHandshake() {
    RegisterEvent(golf::req::udp_handshake, &OnUdpHandshake::Received);
}

namespace {
void SendHandshake(MessageNumbering& sender, NetworkManager::ConnectionType kind, golf::udp_handshake handshake) {
    golf::req request;
    request.type = golf::req::udp_handshake;
    request.udp_handshake_field = std::move(handshake);
    sender.SendRequest(kind, std::move(request));
}
}  // namespace

void OnUdpHandshake::Send(MessageNumbering& sender, NetworkManager::ConnectionType kind, const std::string& token) {
    SendHandshake(sender, kind, {.token = token});
}

void OnUdpHandshake::Send(MessageNumbering& sender, NetworkManager::ConnectionType kind, const std::string& address, std::int32_t port) {
    SendHandshake(sender, kind, {.ipAddress = address, .port = port});
}
