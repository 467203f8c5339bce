#include "engine/web/UdpSocket.h"

#include <array>
#include <asio.hpp>
#include <thread>

#include "engine/data/Log.h"

using asio::ip::udp;

class UdpSocket::Worker {
public:
    Worker(const std::string& address, std::uint16_t port, std::function<void(std::string_view)> received)
        : received(std::move(received)), socket(io) {
        std::error_code error;
        auto parsed = asio::ip::make_address(address, error);
        if (!error) socket.connect({parsed, port}, error);
        if (error) {
            Log::Warning("udp: no way to {}:{}: {}", address, port, error.message());
            return;
        }
        Receive();
        thread = std::thread([this] { io.run(); });
    }
    ~Worker() {
        io.stop();
        if (thread.joinable()) thread.join();
    }

    bool Send(std::string_view bytes) {
        std::error_code error;
        socket.send(asio::buffer(bytes), 0, error);
        return !error;
    }

private:
    void Receive() {
        socket.async_receive(asio::buffer(datagram), [this](std::error_code error, size_t size) {
            if (error == asio::error::operation_aborted) return;
            if (!error) received({datagram.data(), size});
            Receive();  // an error only says that nobody took an earlier datagram
        });
    }

    std::function<void(std::string_view)> received;
    asio::io_context io;
    udp::socket socket;
    std::array<char, 65536> datagram;
    std::thread thread;
};

UdpSocket::UdpSocket(std::string address, std::uint16_t port, std::function<void(std::string_view)> received)
    : worker(std::make_unique<Worker>(address, port, std::move(received))) {}
UdpSocket::~UdpSocket() = default;

bool UdpSocket::Send(std::string_view bytes) {
    return worker->Send(bytes);
}

std::string UdpSocket::AddressOf(const std::string& host) {
    asio::io_context io;
    std::error_code error;
    auto found = udp::resolver(io).resolve(host, "0", error);
    return error || found.empty() ? "" : found.begin()->endpoint().address().to_string();
}
