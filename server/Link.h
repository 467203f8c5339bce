#pragma once

#include <array>
#include <asio.hpp>
#include <asio/ssl.hpp>
#include <deque>
#include <memory>

#include "protocol/Envelope.h"
#include "protocol/Session.h"
#include "server/Faults.h"

class Client;
class PracticeServer;

/// One TLS connection from a client, with the faults that a test put on it. Lives as long as something is going on.
class Link : public std::enable_shared_from_this<Link> {
public:
    Link(asio::ip::tcp::socket socket, asio::ssl::context& tls, PracticeServer& server, const std::vector<Fault>& faults);

    void Start();
    void Send(const golf::req& message);
    void Disconnect(golf::disconnect::reason_enum reason);
    /// Ends it at once, without a word to the other side.
    void Cut();

private:
    using Steps = std::deque<FaultyStream::Step>;

    void Read();
    void Take(Steps steps);
    void TakeBytes(std::string_view bytes);
    void Handle(const golf::req& message);
    void Write();
    void Later(double seconds, std::function<void()> action);

    asio::ssl::stream<asio::ip::tcp::socket> stream;
    PracticeServer& server;
    Client* client = nullptr;  // once it has logged in

    FaultyStream toClient, toServer;
    FrameReader frames;
    std::array<char, 16384> incoming;
    Steps outgoing;
    bool isWriting = false, isClosing = false, isCut = false;
};
