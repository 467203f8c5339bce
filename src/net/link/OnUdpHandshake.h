#pragma once

#include "net/link/BaseCallbackHandler.h"
#include "net/link/MessageNumbering.h"

namespace golf {
struct req;
}  // namespace golf

/// Tells the server where the client's datagrams come from.
class OnUdpHandshake final : public BaseCallbackHandler {
public:
    OnUdpHandshake();

    static void Send(MessageNumbering& sender, NetworkManager::ConnectionType kind, const std::string& token);
    static void Send(MessageNumbering& sender, NetworkManager::ConnectionType kind, const std::string& address, std::int32_t port);

private:
    void Received(const golf::req&) {}  // the server's answer needs no reaction
};
