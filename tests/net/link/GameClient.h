#pragma once

#include <chrono>
#include <functional>
#include <thread>

#include "engine/storage/TemporaryPlayerFolder.h"
#include "engine/web/TlsStream.h"
#include "net/link/MessageNumbering.h"
#include "protocol/Boxes.h"
#include "protocol/Message.h"
#include "protocol/Session.h"
#include "server/PracticeServer.h"

/// No match runs.
class NoMatch : public MatchForRecovery {
public:
    bool IsStandardGameplay() const override { return false; }
    bool IsPlayingStandard() const override { return false; }
    bool IsAgainstBotsOnly() const override { return true; }
    bool IsOtherPlayer(std::uint32_t) const override { return false; }
    double SecondsSinceStart() const override { return 0; }
    void ReduceSuddenDeath(double) override {}
};

/// The least that plays the client's part: logs in as a guest, and comes back silently whenever the link breaks.
class GameClient {
public:
    explicit GameClient(const PracticeServer& server) : port(server.Port()) {
        TlsStream::TrustAlso(server.RootCertificate());
        network.RegisterToEvent(NetworkEventType::ConnectionSuccess, this, &GameClient::OpenSession);
        network.RegisterToEvent(NetworkEventType::ConnectionLost, this, &GameClient::Lost);
        network.RegisterToEventByType(golf::req::session_state,
                                      [this](const golf::req& message) { ApplySession(*message.session_state_data); });
        network.RegisterToEventByType(golf::req::pang, [this](const golf::req& message) {
            numbering.ClearConfirmedClientRequests(message.pang_data->last_client_msg);
        });
    }

    void Connect() { network.InitializeConnection(NetworkManager::ConnectionType::Tcp, port, "localhost", true); }
    void Send(golf::req request) { numbering.SendRequest(NetworkManager::ConnectionType::Tcp, std::move(request)); }
    void Ping() {
        golf::req request = golf::Message<golf::req::ping>({.last_server_msg = static_cast<std::int32_t>(numbering.ServerMsgId())});
        Send(request);
    }

    /// Runs frames until this holds; false after some seconds.
    bool Until(const std::function<bool()>& condition, double seconds = 20) {
        auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end) return false;
            tasks.ServeFrame();
            if (tasks.QueueCount() == 0) std::this_thread::sleep_for(std::chrono::microseconds(100));
        }
        return true;
    }

    TaskQueue tasks;
    NetworkManager network{tasks};
    NoMatch match;
    MessageNumbering numbering{network, match};
    std::string userId, token;
    int sessions = 0;
    bool comesBack = true;

private:
    void OpenSession(const OnMessageReceivedEventArgs&) {
        golf::req request =
            golf::Message<golf::req::create_session>({.authentication_token = token,
                                                      .is_reconnection = sessions > 0,
                                                      .last_server_msg = static_cast<std::int32_t>(numbering.ServerMsgId())});
        Send(request);
    }
    void ApplySession(const golf::session_state& state) {
        sessions++;
        userId = state.user_id;
        token = state.authentication_token;
        numbering.isConnected = numbering.reconnectEnabled = true;
        numbering.OnSilentReconnection(state.replay_buffer, state.last_client_msg);
    }
    void Lost(const OnMessageReceivedEventArgs&) {
        numbering.isConnected = false;
        if (comesBack) Connect();
    }

    std::int32_t port;
};
