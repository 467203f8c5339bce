#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

/// Datagrams to and from one address; what others send is never seen.
class UdpSocket {
public:
    /// `received` runs on the socket's own thread.
    UdpSocket(std::string address, std::uint16_t port, std::function<void(std::string_view bytes)> received);
    ~UdpSocket();
    UdpSocket(const UdpSocket&) = delete;

    /// False when the system didn't take the datagram.
    bool Send(std::string_view bytes);

    /// The first address of a host, as text; empty when it has none. Blocks.
    static std::string AddressOf(const std::string& host);

private:
    class Worker;
    std::unique_ptr<Worker> worker;
};
