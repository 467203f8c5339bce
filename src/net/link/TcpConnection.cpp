#include "net/link/TcpConnection.h"

#include <future>

#include "engine/data/Enumeration.h"
#include "engine/data/Log.h"
#include "engine/web/TlsStream.h"
#include "protocol/Message.h"

TcpConnection::TcpConnection(TaskQueue& tasks) : tasks(tasks) {}
TcpConnection::~TcpConnection() = default;

void TcpConnection::ConnectOnly(const std::string& host, std::int32_t port) {
    if (stream) return ClientConnectedCallback();
    auto connected = std::make_shared<std::promise<void>>();
    isListening = false;
    Start(host, port, [connected] { connected->set_value(); });
    connected->get_future().wait();
    ClientConnectedCallback();
}

void TcpConnection::ConnectAndListen(const std::string& host, std::int32_t port) {
    if (stream) return ClientConnectedCallback();
    isListening = true;
    Start(host, port, [this] { Schedule([this] { ClientConnectedCallback(); }); });
}

/// `whenConnected` runs on the stream's thread once it is known whether the connection came about.
void TcpConnection::Start(const std::string& toHost, std::int32_t toPort, std::function<void()> whenConnected) {
    host = toHost;
    port = toPort;
    netStatus = NetStatus::Connecting;
    frames = {};
    delivered.clear();
    stream = std::make_unique<TlsStream>(TlsStream::Events{
        .opened =
            [this, whenConnected] {
                isOpen = true;
                whenConnected();
            },
        .received = [this](std::string_view bytes) { Read(bytes); },
        .ended = [this] { ReadEnd(); },
        .closed =
            [this, whenConnected](const std::string& fault) {
                if (!isOpen) whenConnected();
                Closed(fault);
            },
    });
    stream->Connect(host, static_cast<std::uint16_t>(port));
}

template <typename F>
void TcpConnection::Schedule(F step) {
    tasks.ScheduleTask([alive = std::weak_ptr(life), step = std::move(step)] {
        if (!alive.expired()) step();
    });
}

void TcpConnection::Read(std::string_view bytes) {
    if (!isListening) return;
    try {
        frames.Add(bytes);
        for (std::string_view frame; frames.Next(frame);) Deliver(frame);
    } catch (const DamagedMessage& fault) {
        stream->Fail(fault.what());  // out of step: nothing that follows could be understood
    }
}

void TcpConnection::Deliver(std::string_view frame) {
    try {
        golf::Optional<golf::req> opened = Open(frame);
        if (!opened) return;
        auto message = std::make_shared<const golf::req>(std::move(*opened));
        while (!delivered.empty() && delivered.front().use_count() == 1) delivered.pop_front();
        delivered.push_back(message);
        Schedule([this, message = std::move(message), bytes = static_cast<std::int32_t>(LengthBytes + frame.size())] {
            netStats.bytesReceived += bytes;
            Receive(message);
        });
    } catch (const DamagedMessage& fault) {
        // A newer server may say more than this game knows. Whoever ends the link for it each time meets the same message again and again.
        Log::Warning("game server: a message can't be read: {}", fault.what());
        Schedule([this] { EventsHandler.ExceptionMessage.Raise({.message = unreadable}); });
    }
}

/// A server that says no more takes nothing either: waiting for a write to fail would only lose time.
void TcpConnection::ReadEnd() {
    stream->Fail(frames.IsInsideFrame() ? "the last frame was cut off" : "the server has closed the connection");
}

void TcpConnection::Closed(const std::string& fault) {
    isOpen = false;
    if (!fault.empty()) Log::Info("game server: {}", fault);
    Schedule([this] { OnThreadEnded(); });
}

void TcpConnection::ClientConnectedCallback() {
    if (!IsConnected()) return EventsHandler.ConnectionFail.Raise({.message = "tcp"});
    netStatus = NetStatus::Connected;
    netStats.address = host;
    netStats.port = port;
    EventsHandler.ConnectionSuccess.Raise({.message = "tcp"});
}

void TcpConnection::Receive(std::shared_ptr<const golf::req> message) {
    if (netStatus == NetStatus::ClosingConnection) return;  // the next session brings it again
    EventsHandler.GenericMessage.Raise({.response = std::move(message)});
}

void TcpConnection::OnThreadEnded() {
    stream.reset();
    netStatus = NetStatus::NotConnected;
    tasks.ResetQueue();
    EventsHandler.ConnectionLost.Raise({});
}

void TcpConnection::CatchExceptionEvent(const std::string& motivation, const std::string& messageType) {
    Log::Warning("game server: {} ({})", motivation, messageType);
    EventsHandler.ExceptionMessage.Raise({.message = messageType});
}

void TcpConnection::Send(const golf::req& request) {
    if (!IsConnected()) return;
    std::string frame;
    try {
        frame = Frame(request);
    } catch (const std::exception& fault) {
        return CatchExceptionEvent(std::string("sending: ") + fault.what(), Name(request.type));
    }
    netStats.bytesSent += static_cast<std::int32_t>(frame.size());
    stream->Send(std::move(frame));
}

void TcpConnection::CloseConnection() {
    if (!stream || netStatus == NetStatus::ClosingConnection) return;
    netStatus = NetStatus::ClosingConnection;
    stream->Close();
}
