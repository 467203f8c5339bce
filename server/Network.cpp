#include "server/Network.h"

#include <array>
#include <asio.hpp>
#include <asio/ssl.hpp>
#include <deque>
#include <thread>

#include "engine/data/Enumeration.h"
#include "engine/data/Log.h"
#include "protocol/Envelope.h"
#include "protocol/Message.h"
#include "server/Certificates.h"
#include "server/Link.h"

using asio::ip::tcp;
using golf::req;

static std::chrono::microseconds Microseconds(double seconds) {
    return std::chrono::microseconds(static_cast<std::int64_t>(seconds * 1e6));
}

// One client

/// With the faults that a test put on the connection.
class TlsLink final : public Link, public std::enable_shared_from_this<TlsLink> {
public:
    TlsLink(tcp::socket socket, asio::ssl::context& tls, Reception& reception);

    void Start();
    void Send(const req& message) override;
    void Disconnect(golf::disconnect::reason_enum reason) override;
    void Cut() override;

private:
    using Steps = std::deque<FaultyStream::Step>;

    void Read();
    void Take(Steps steps);
    void TakeBytes(std::string_view bytes);
    void Handle(const req& message);
    void Count(std::atomic<std::int32_t>& bytes, size_t more) const;
    void Write();
    void Later(double seconds, std::function<void()> action);

    asio::ssl::stream<tcp::socket> stream;
    Reception& reception;
    Client* client = nullptr;  // once it has logged in

    FaultyStream toClient, toServer;
    FrameReader frames;
    std::array<char, 16384> incoming;
    Steps outgoing;
    bool isWriting = false, isClosing = false, isCut = false;
};

TlsLink::TlsLink(tcp::socket socket, asio::ssl::context& tls, Reception& reception) : stream(std::move(socket), tls), reception(reception) {
    for (const Fault& fault : reception.faults) (fault.direction == Fault::ToClient ? toClient : toServer).Add(fault);
}

void TlsLink::Start() {
    reception.newestLink = this;
    reception.bytesHeard = reception.bytesSaid = 0;
    std::error_code ignored;
    stream.next_layer().set_option(tcp::no_delay(true), ignored);
    stream.async_handshake(asio::ssl::stream_base::server, [self = shared_from_this()](std::error_code error) {
        if (!error) self->Read();
    });
}

void TlsLink::Read() {
    stream.async_read_some(asio::buffer(incoming), [self = shared_from_this()](std::error_code error, size_t count) {
        if (error) return self->Cut();
        auto steps = self->toServer.Pass({self->incoming.data(), count});
        self->Take({std::make_move_iterator(steps.begin()), std::make_move_iterator(steps.end())});
    });
}

void TlsLink::Take(Steps steps) {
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

void TlsLink::TakeBytes(std::string_view bytes) {
    try {
        frames.Add(bytes);
        for (std::string_view frame; !isCut && !isClosing && frames.Next(frame);) {
            if (auto message = Envelope::Open(frame)) Handle(*message);
            Count(reception.bytesHeard, Envelope::LengthBytes + frame.size());
        }
    } catch (const std::exception& fault) {
        Log::Warning("practice server: {}", fault.what());
        Cut();
    }
}

void TlsLink::Handle(const req& message) {
    if (reception.isSilent) return;
    if (client)
        reception.Answer(*client, message);
    else if (message.type == req::create_session)
        client = reception.LogIn(shared_from_this(), message.create_session_data.OrDefault());
    else
        Log::Warning("practice server: {} without a session", Name(message.type));
    if (reception.CutAfter && reception.CutAfter(Fault::ToServer, message)) Cut();
}

void TlsLink::Send(const req& message) {
    if (isCut || isClosing || reception.isSilent) return;
    std::string frame = Envelope::Frame(message);
    Count(reception.bytesSaid, frame.size());
    if (reception.Spoil) reception.Spoil(message, frame);
    for (FaultyStream::Step& step : toClient.Pass(frame)) outgoing.push_back(std::move(step));
    if (reception.CutAfter && reception.CutAfter(Fault::ToClient, message)) outgoing.push_back({.cut = true});
    Write();
}

void TlsLink::Count(std::atomic<std::int32_t>& bytes, size_t more) const {
    if (reception.newestLink == this) bytes += static_cast<std::int32_t>(more);
}

void TlsLink::Disconnect(golf::disconnect::reason_enum reason) {
    req message = golf::Message<req::disconnect>({.reason = reason});
    Send(message);
    isClosing = true;
    Write();
}

void TlsLink::Write() {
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

void TlsLink::Later(double seconds, std::function<void()> action) {
    auto timer = std::make_shared<asio::steady_timer>(stream.get_executor(), Microseconds(seconds));
    timer->async_wait([self = shared_from_this(), timer, action = std::move(action)](std::error_code) { action(); });
}

void TlsLink::Cut() {
    if (!isCut && client) reception.LinkLost(*client, *this);
    isCut = true;
    std::error_code ignored;
    stream.next_layer().close(ignored);
}

// All of them

struct Network::Io {
    Io(Reception& reception, const Certificates& certificates, std::uint16_t port)
        : reception(reception), tls(asio::ssl::context::tls_server), acceptor(context, {asio::ip::address_v4::loopback(), port}) {
        tls.use_certificate_chain_file(certificates.certificate);
        tls.use_private_key_file(certificates.key, asio::ssl::context::pem);
        Accept();
        thread = std::thread([this] { context.run(); });
    }
    ~Io() {
        context.stop();
        thread.join();
    }

    void Accept() {
        acceptor.async_accept([this](std::error_code error, tcp::socket socket) {
            if (!error) std::make_shared<TlsLink>(std::move(socket), tls, reception)->Start();
            if (acceptor.is_open()) Accept();
        });
    }

    Reception& reception;
    asio::io_context context;
    asio::ssl::context tls;
    tcp::acceptor acceptor;
    std::thread thread;
};

Network::Network(Reception& reception, const Certificates& certificates, std::uint16_t port)
    : io(std::make_unique<Io>(reception, certificates, port)) {}
Network::~Network() = default;

std::uint16_t Network::Port() const {
    return io->acceptor.local_endpoint().port();
}
void Network::Post(std::function<void()> action) {
    asio::post(io->context, std::move(action));
}

void Network::Later(double seconds, std::function<void()> action) {
    auto timer = std::make_shared<asio::steady_timer>(io->context, Microseconds(seconds));
    timer->async_wait([timer, action = std::move(action)](std::error_code) { action(); });
}
