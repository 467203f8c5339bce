#include "net/link/OnUdpHandshake.h"

#include "protocol/Message.h"
#include "protocol/Session.h"

CALLBACK_HANDLER(OnUdpHandshake)

OnUdpHandshake::OnUdpHandshake() {
    RegisterEvent<golf::req::udp_handshake>(&OnUdpHandshake::Received);
}

namespace {
void SendHandshake(MessageNumbering& sender, NetworkManager::ConnectionType kind, golf::udp_handshake handshake) {
    sender.SendRequest(kind, golf::Message<golf::req::udp_handshake>(std::move(handshake)));
}
}  // namespace

void OnUdpHandshake::Send(MessageNumbering& sender, NetworkManager::ConnectionType kind, const std::string& token) {
    SendHandshake(sender, kind, {.token = token});
}

void OnUdpHandshake::Send(MessageNumbering& sender, NetworkManager::ConnectionType kind, const std::string& address, std::int32_t port) {
    SendHandshake(sender, kind, {.ipAddress = address, .port = port});
}
