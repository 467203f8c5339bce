#include "server/Link.h"

#include "engine/data/Enumeration.h"
#include "engine/data/Log.h"
#include "server/Client.h"
#include "server/PracticeServer.h"

using golf::req;

Link::Link(asio::ip::tcp::socket socket, asio::ssl::context& tls, PracticeServer& server, const std::vector<Fault>& faults)
    : stream(std::move(socket), tls), server(server) {
    for (const Fault& fault : faults) (fault.direction == Fault::ToClient ? toClient : toServer).Add(fault);
}

void Link::Start() {
    std::error_code ignored;
    stream.next_layer().set_option(asio::ip::tcp::no_delay(true), ignored);
    stream.async_handshake(asio::ssl::stream_base::server, [self = shared_from_this()](std::error_code error) {
        if (!error) self->Read();
    });
}

void Link::Read() {
    stream.async_read_some(asio::buffer(incoming), [self = shared_from_this()](std::error_code error, size_t count) {
        if (error) return self->Cut();
        auto steps = self->toServer.Pass({self->incoming.data(), count});
        self->Take({std::make_move_iterator(steps.begin()), std::make_move_iterator(steps.end())});
    });
}

void Link::Take(Steps steps) {
    while (!steps.empty() && !isCut) {
        FaultyStream::Step step = std::move(steps.front());
        steps.pop_front();
        if (step.cut) return Cut();
        if (step.delay > 0) {
            double seconds = std::exchange(step.delay, 0);
            steps.push_front(std::move(step));
            return Later(seconds, [this, steps = std::move(steps)] { Take(steps); });
        }
        TakeBytes(step.bytes);
    }
    if (!isCut) Read();
}

void Link::TakeBytes(std::string_view bytes) {
    try {
        frames.Add(bytes);
        for (std::string_view frame; !isCut && !isClosing && frames.Next(frame);) {
            if (auto message = Envelope::Open(frame)) Handle(*message);
        }
    } catch (const std::exception& fault) {
        Log::Warning("practice server: {}", fault.what());
        Cut();
    }
}

void Link::Handle(const req& message) {
    if (client)
        server.Answer(*client, message);
    else if (message.type == req::create_session)
        client = server.LogIn(shared_from_this(), message.create_session_data.OrDefault());
    else
        Log::Warning("practice server: {} without a session", Name(message.type));
    if (server.CutAfter && server.CutAfter(Fault::ToServer, message)) Cut();
}

void Link::Send(const req& message) {
    if (isCut || isClosing) return;
    for (FaultyStream::Step& step : toClient.Pass(Envelope::Frame(message))) outgoing.push_back(std::move(step));
    if (server.CutAfter && server.CutAfter(Fault::ToClient, message)) outgoing.push_back({.cut = true});
    Write();
}

void Link::Disconnect(golf::disconnect::reason_enum reason) {
    req message;
    message.type = req::disconnect;
    message.disconnect_data = golf::disconnect{.reason = reason};
    Send(message);
    isClosing = true;
    Write();
}

void Link::Write() {
    if (isWriting || isCut) return;
    if (outgoing.empty()) {
        if (!isClosing) return;
        return stream.async_shutdown([self = shared_from_this()](std::error_code) { self->Cut(); });
    }
    FaultyStream::Step& step = outgoing.front();
    isWriting = true;
    auto next = [this] {
        isWriting = false;
        Write();
    };
    if (step.cut) return Cut();
    if (step.delay > 0) return Later(std::exchange(step.delay, 0), next);
    asio::async_write(stream, asio::buffer(step.bytes), [self = shared_from_this(), next](std::error_code error, size_t) {
        if (error || self->isCut) return self->Cut();
        self->outgoing.pop_front();
        next();
    });
}

void Link::Later(double seconds, std::function<void()> action) {
    auto timer = std::make_shared<asio::steady_timer>(stream.get_executor());
    timer->expires_after(std::chrono::microseconds(static_cast<std::int64_t>(seconds * 1e6)));
    timer->async_wait([self = shared_from_this(), timer, action = std::move(action)](std::error_code) { action(); });
}

void Link::Cut() {
    isCut = true;
    std::error_code ignored;
    stream.next_layer().close(ignored);
}
