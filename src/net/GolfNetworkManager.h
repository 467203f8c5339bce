#pragma once

#include <memory>
#include <string>
#include <vector>

#include "config/build/ServerData.h"
#include "engine/objects/Component.h"
#include "engine/objects/TypeInfo.h"
#include "net/link/NetworkManager.h"

namespace golf {
struct req;
struct pang;
}  // namespace golf

class MessageNumbering;
class PingPangHandler;

/// The game's way to its server: connects, comes back when the link breaks, and sends what the features ask for.
///
/// What a broken link means depends on the moment. In a match that the server can resume, the player plays on while the game reconnects
/// silently. Anywhere else the connecting page or an error popup shows. Part of the first scene; stays for the whole game.
class GolfNetworkManager final : public Component {
public:
    /// Connected: a session state has come on the present connection.
    enum class ConnectionEvaluatorState { Connected, Connecting, Disconnected };
    using ConnectionType = NetworkManager::ConnectionType;

    static inline int CLIENT_VERSION = 1;              // what the server is told
    static constexpr int CLIENT_VERSION_ANDROID = 85;  // of development builds

    // Set by the scene
    ServerCategory defaultServerCategory = ServerCategory::Live;
    std::vector<ServerData> serverDataList;

    /// Null before the first scene and in tests of single features.
    static GolfNetworkManager* Instance();

    // --- For every feature ---

    /// To the game server. Dropped without a connection manager.
    static void Send(golf::req request);
    void SendRequest(ConnectionType kind, golf::req request);
    void SendRequest(ConnectionType kind, const std::string& bytes);
    bool IsConnected() const;
    ConnectionEvaluatorState ConnectionState() const { return connectionState; }
    Event<ConnectionEvaluatorState> OnConnectionStateChange;
    /// A connection that had brought a session was torn down.
    Event<> OnConnectionEnded;
    float LastSecondsPassedDisconnected = 0;  // before the present connection

    NetworkManager& GetNetworkManager() const;
    void RegisterToEventByType(std::int32_t type, NetworkEventHandler::Receiver receiver);
    std::uint32_t ClientID = 0;  // the local player's id in the match
    bool IsInMatchmakingAndNotStartedPlaying() const;
    /// Silent reconnection is active, and a match that has begun or the reward page is there to come back to.
    bool IsInReconnectableMatch() const;
    /// What the server missed is being sent and what the client missed is being replayed, right now.
    bool IsRecoveringMessages() const;
    std::string GetGameVersionString() const;

    // --- For the login, the session and the connection screens ---

    bool IsReconnection = false;      // the next session goes on where the last one ended
    bool networkPopupActive = false;  // this manager has opened the error popup

    /// Connects as soon as the old connection is closed, after a short wait that grows with every attempt.
    void TryToLoginToServer(bool resetCounter);
    /// An attempt that hasn't begun to connect yet.
    bool IsTryToLoginWaiting() const { return isTryToLoginWaiting; }
    void DisconnectFromServer(bool showPopup) { DisconnectedFromServer(showPopup, networkError); }
    /// An attempt that waits for its turn goes on, and then connects.
    void DisconnectedFromServer(bool showPopup, const std::string& popupTextId);
    void RebootConnectionFromServer();
    /// Reacts to a broken link, once for each attempt.
    void DisconnectionEventHandling(const std::string& messageType);
    void ShowUiConnectingPopupError(const std::string& textKey = networkError);
    void StopReconnectionTimer() { deadline.Stop(); }
    /// Gives up when a session has begun and the player's own profile doesn't follow.
    void WaitForProfile();
    void SetConnectionState(ConnectionEvaluatorState state);
    /// Plays with another server from now on: the one that the build configuration names.
    void ChangeHost();

    bool IsReconnectEnabled() const;
    void SetReconnectEnabled(bool on);
    MessageNumbering& Numbering() const;

    // --- The heartbeat ---

    /// With every session state.
    void StartTcpPingPangLogic();
    void PangReceived(const golf::pang& pang);
    /// Null before the first session.
    PingPangHandler* GetPingPangHandler() const { return pingPangHandler.Get(); }
    float GetRawRTT() const;  // milliseconds
    float GetRawRTTinSecond() const { return GetRawRTT() * 0.001f; }
    float GetRTTLERP() const;
    /// How long to wait so that all players of a match start together.
    float GetSyncWaitTime() const;
    void UpdateMAXRTT(float milliseconds);

    void OnWake() override;
    void OnDestroy() override;
    void OnPause(bool paused) override;
    void OnQuit() override;

private:
    struct Link;
    static constexpr const char* networkError = "network_error_descr";

    void ChooseServer();
    Routine Attempt();
    Routine Deadline();
    Routine ProfileDeadline();
    void LoginToServer();
    bool ShowBan();
    void LetBotsRest() const;
    void StopListening();

    void OnConnectionSuccess(const OnMessageReceivedEventArgs& event);
    void OnConnectionFail(const OnMessageReceivedEventArgs& event);
    void OnConnectionLost(const OnMessageReceivedEventArgs& event);
    void OnExceptionCatched(const OnMessageReceivedEventArgs& event);
    bool MayAskAgain();
    void OnPingWarning(int unanswered);
    void OnPingTimeout() { DisconnectionEventHandling("ping_timeout"); }

    NotCloned<std::shared_ptr<Link>> link;
    ConnectionEvaluatorState connectionState = ConnectionEvaluatorState::Disconnected;
    Ref<PingPangHandler> pingPangHandler;

    RoutineHandle attempt, deadline, profileDeadline;
    bool isTryToLoginWaiting = false;
    bool exceptionCatched = false;  // the present attempt's end has been dealt with
    int retryCounter = 0;
    double lastApplicationPauseTime = -1, lastDisconnectionTime = 0;  // on the native clock
    double lastAskedAgain = -1e9;                                     // on the real clock
};

using ConnectionEvaluatorState = GolfNetworkManager::ConnectionEvaluatorState;
VALUE_NAMES(ConnectionEvaluatorState, Connected, Connecting, Disconnected)
