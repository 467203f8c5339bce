#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <future>

#include "engine/web/TlsStream.h"
#include "net/link/GameClient.h"

namespace {

/// The fault with which a stream ends that was told to connect and to send this much.
std::string EndOf(int port, size_t bytes, TlsStream::Limits limits) {
    std::promise<std::string> ended;
    TlsStream stream({.opened = [] {},
                      .received = [](std::string_view) {},
                      .ended = [] {},
                      .closed = [&](const std::string& fault) { ended.set_value(fault); }});
    stream.Connect("localhost", static_cast<std::uint16_t>(port), limits);
    if (bytes > 0) stream.Send(std::string(bytes, 'x'));
    return ended.get_future().get();
}

TEST(TlsStream, GivesUpInTime) {
    TemporaryPlayerFolder folder;
    PracticeServer server({.folder = folder.Path()});
    TlsStream::TrustAlso(server.RootCertificate());
    server.Run([&] { server.faults = {{.kind = Fault::Delay, .direction = Fault::ToServer, .at = 0, .seconds = 60}}; });
    int silent = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    ASSERT_EQ(bind(silent, reinterpret_cast<sockaddr*>(&address), size), 0);
    ASSERT_EQ(listen(silent, 1), 0);
    getsockname(silent, reinterpret_cast<sockaddr*>(&address), &size);

    EXPECT_EQ(EndOf(ntohs(address.sin_port), 0, {.connectSeconds = 0.05}), "no connection within the time limit");
    EXPECT_EQ(EndOf(server.Port(), 30 << 20, {.writeSeconds = 0.05}), "writing took too long");
    EXPECT_EQ(EndOf(server.Port(), 2000, {.mostUnsent = 1000}), "the other side takes nothing");
    close(silent);
}

}  // namespace
