#include "net/GolfNetworkManager.h"

#include <array>

#include "config/ConfigurationHandlers.h"
#include "config/ConfigurationManager.h"
#include "config/build/BuildConfigurationHandling.h"
#include "config/document/CellText.h"
#include "config/document/ConfigurationParser.h"
#include "config/handlers/GeneralConfigHandler.h"
#include "config/player/PlayerData.h"
#include "core/platform/PluginsUtils.h"
#include "core/text/Translation.h"
#include "engine/data/Log.h"
#include "engine/data/Numbers.h"
#include "engine/device/Device.h"
#include "engine/time/Clocks.h"
#include "net/GameStatus.h"
#include "net/Question.h"
#include "net/TaskExecutorScript.h"
#include "net/heartbeat/Heartbeat.h"
#include "net/heartbeat/PingPangHandler.h"
#include "net/link/BaseCallbackHandler.h"
#include "net/link/MessageNumbering.h"
#include "net/link/OnUdpHandshake.h"
#include "net/screens/UIConnectingPage.h"
#include "net/screens/UINetworkPopup.h"
#include "net/session/OnSessionState.h"
#include "protocol/Message.h"
#include "ui/screens/UIManager.h"

REGISTER(ServerData) {
    FIELDS(Category, DefaultForSet1, DefaultForSet2, DefaultForSet3, DisplayName, Id, Url, ServerPort, LocalPort);
}

REGISTER(GolfNetworkManager) {
    FIELDS(defaultServerCategory, serverDataList);
}

namespace {

constexpr int maxRetryCounter = 20;
constexpr std::array retryTimer{0.5f, 0.75f, 1.0f, 1.25f, 1.5f};  // seconds before each attempt; the last one before all that follow
constexpr float ReconnectionTimerLimit = 15;                      // seconds, outside a match that can be resumed

Ref<GolfNetworkManager> instance;

const GeneralConfigHandler& Configured() {
    return *ConfigurationHandlers::Current().GeneralConfigs;
}

/// "host:port", as a player's own server is written; "host:port:port" where it has a web server with players' pictures, too.
ServerData ServerAt(const std::string& address) {
    ServerData server;
    server.Category = ServerCategory::Custom;
    const std::vector<std::string> parts = CellText::Split(address, ':');
    const auto port = [&](size_t part) { return part < parts.size() ? Numbers::ParseInt(parts[part]).value_or(0) : 0; };
    server.Url = server.DisplayName = parts.front();
    server.ServerPort = port(1);
    server.LocalPort = port(2);
    return server;
}

/// The match that runs at the moment, for the numbering of messages.
class PresentMatch final : public MatchForRecovery {
public:
    bool IsStandardGameplay() const override { return Game() && Game()->SelectedGameplayType == GameplayTypes::standard; }
    bool IsPlayingStandard() const override { return Game() && Game()->CurrentGameState() == GameStateTypes::PlayingStandard; }
    bool IsAgainstBotsOnly() const override { return Game() && Game()->IsMatchWithAllBots; }
    bool IsOtherPlayer(std::uint32_t matchId) const override { return Game() && Game()->IsOtherPlayer(matchId); }
    double SecondsSinceStart() const override { return Game() ? RealTime::Now() - Game()->StartMatchTime : 0; }
    void ReduceSuddenDeath(double seconds) override {
        if (Game()) Game()->AdjustSuddenDeathWithDelay(static_cast<float>(seconds));
    }

private:
    static GameStatus* Game() { return GameStatus::Instance(); }
};

}  // namespace

struct GolfNetworkManager::Link {
    explicit Link(TaskQueue& tasks) : network(tasks) {}

    NetworkManager network;
    PresentMatch match;
    MessageNumbering numbering{network, match};
    CallbackHandlers handlers;
};

GolfNetworkManager* GolfNetworkManager::Instance() {
    return instance.Get();
}

void GolfNetworkManager::OnWake() {
    instance = this;
    CLIENT_VERSION =
        PluginsUtils::IsDevelopmentBuild() ? CLIENT_VERSION_ANDROID : Numbers::ParseInt(PluginsUtils::GetVersionCode()).value_or(1);
    VersionMatrix::SetClientVersion(CLIENT_VERSION);
    link = std::make_shared<Link>(TaskExecutorScript::GetOrCreate(true)->Queue());
    Numbering().OnSentAgain = &Question::OnSentAgain;
    BuildConfigurationHandling::SetupConfigs(serverDataList);
    ChooseServer();
}

void GolfNetworkManager::OnDestroy() {
    *link = nullptr;
    instance = nullptr;
}

// The server

void GolfNetworkManager::ChooseServer() {
    const BuildConfigurationData& choice = *BuildConfigurationHandling::ServerData;
    if (choice.IsUsingCustomData() && !choice.GetCustomValue().empty()) return ServerData::SetCurrent(ServerAt(choice.GetCustomValue()));

    if (const auto chosen = Parse<ServerCategory>(choice.GetCurrentKey().value_or(""))) defaultServerCategory = *chosen;
    for (const ServerData& server : serverDataList)
        if (server.Category == defaultServerCategory) return ServerData::SetCurrent(server);
    Log::Error("The scene has no server of the category {}", Name(defaultServerCategory));
}

void GolfNetworkManager::ChangeHost() {
    DisconnectFromServer(false);
    if (GameStatus* game = GameStatus::Instance()) game->ResetAll();
    ChooseServer();
    TryToLoginToServer(true);
}

std::string GolfNetworkManager::GetGameVersionString() const {
    const ConfigurationManager* configuration = ConfigurationManager::Instance();
    const ServerData& server = ServerData::Current();
    return Format("{} - {} - ({}-M{}) - {}{} - {} - (CFG:{})", PluginsUtils::GetVersionString(), CLIENT_VERSION,
                  PluginsUtils::GetVersionType(), ConfigurationManager::GetClientVersionId(CLIENT_VERSION), server.DisplayName, server.Id,
                  Device::Facts().processor, configuration ? configuration->GetUsedConfigurationVersion() : 0);
}

// Sending

NetworkManager& GolfNetworkManager::GetNetworkManager() const {
    return (*link)->network;
}
MessageNumbering& GolfNetworkManager::Numbering() const {
    return (*link)->numbering;
}

void GolfNetworkManager::Send(golf::req request) {
    if (instance) instance->SendRequest(ConnectionType::Tcp, std::move(request));
}
void GolfNetworkManager::SendRequest(ConnectionType kind, golf::req request) {
    Numbering().SendRequest(kind, std::move(request));
}
void GolfNetworkManager::SendRequest(ConnectionType kind, const std::string& bytes) {
    GetNetworkManager().SendRequest(kind, bytes);
}

void GolfNetworkManager::RegisterToEventByType(std::int32_t type, NetworkEventHandler::Receiver receiver) {
    GetNetworkManager().RegisterToEventByType(type, std::move(receiver));
}

bool GolfNetworkManager::IsConnected() const {
    return GetNetworkManager().IsConnected(ConnectionType::Tcp);
}
bool GolfNetworkManager::IsReconnectEnabled() const {
    return Numbering().reconnectEnabled;
}
void GolfNetworkManager::SetReconnectEnabled(bool on) {
    Numbering().reconnectEnabled = on;
}
bool GolfNetworkManager::IsRecoveringMessages() const {
    return Numbering().IsRecoveringMessages();
}

bool GolfNetworkManager::IsInReconnectableMatch() const {
    const GameStatus* game = GameStatus::Instance();
    if (!IsReconnectEnabled() || !game) return false;
    const bool isAppearing = game->IsStartedPlaying && game->HasMatchBegun;  // the player has paid for it
    return game->IsPlayingMatches() || game->IsInReward() || isAppearing;
}

bool GolfNetworkManager::IsInMatchmakingAndNotStartedPlaying() const {
    const GameStatus* game = GameStatus::Instance();
    return game && !game->IsStartedPlaying && UIManager::Instance && UIManager::Instance->FindShown("UIMatchmaking");
}

// Connecting

void GolfNetworkManager::TryToLoginToServer(bool resetCounter) {
    if (GameStatus* game = GameStatus::Instance()) game->SessionStateArrived = game->UserInfoArrived = false;
    if (resetCounter) retryCounter = 0;
    if (ShowBan() || isTryToLoginWaiting) return;
    if (!IsInReconnectableMatch()) {
        if (GameStatus* game = GameStatus::Instance()) game->ChangeState(GameStateTypes::Login);
        UIConnectingPage::ShowConnectingMessage();
    }
    attempt.Stop();  // one that a pause or the deadline has given up may still wait for its turn
    isTryToLoginWaiting = true;
    attempt = Start(Attempt());
}

bool GolfNetworkManager::ShowBan() {
    const PlayerData* player = PlayerData::Instance();
    if (!player || !player->LoginData.banned) return false;
    if (!UIManager::Instance) return true;
    const LoginData& login = player->LoginData;
    UIManager::Instance->HideAll<UIPopup>();
    UIManager::Instance->Show<UINetworkPopup>()->SetupForBanned(!login.bannedDisplayName.empty() ? login.bannedDisplayName
                                                                : !login.username.empty()        ? login.username
                                                                                                 : player->ObjectName());
    return true;
}

Routine GolfNetworkManager::Attempt() {
    while (GetNetworkManager().GetConnectionStatus(ConnectionType::Tcp) != NetStatus::NotConnected) co_await NextFrame();
    SetConnectionState(ConnectionEvaluatorState::Connecting);
    if (IsReconnectEnabled()) deadline.Stop();
    if (!deadline) deadline = Start(Deadline());
    if (retryCounter > maxRetryCounter) {
        isTryToLoginWaiting = false;
        DisconnectFromServer(true);
        co_return;
    }
    const size_t next = std::min(static_cast<size_t>(retryCounter), retryTimer.size() - 1);
    co_await RealSeconds(retryTimer[next]);
    retryCounter++;
    isTryToLoginWaiting = exceptionCatched = false;
    LoginToServer();
}

void GolfNetworkManager::LoginToServer() {
    NetworkManager& network = GetNetworkManager();
    (*link)->handlers.CreateAll(network);
    network.RegisterToEvent(NetworkEventType::ConnectionSuccess, this, &GolfNetworkManager::OnConnectionSuccess);
    network.RegisterToEvent(NetworkEventType::ConnectionFail, this, &GolfNetworkManager::OnConnectionFail);
    network.RegisterToEvent(NetworkEventType::ConnectionLost, this, &GolfNetworkManager::OnConnectionLost);
    network.RegisterToEvent(NetworkEventType::ExceptionCatched, this, &GolfNetworkManager::OnExceptionCatched);
    network.InitializeConnection(ConnectionType::Tcp, ServerData::Current().ServerPort, ServerData::Current().Url, true);
}

void GolfNetworkManager::StopListening() {
    NetworkManager& network = GetNetworkManager();
    network.Unregister(NetworkEventType::ConnectionSuccess, this, &GolfNetworkManager::OnConnectionSuccess);
    network.Unregister(NetworkEventType::ConnectionFail, this, &GolfNetworkManager::OnConnectionFail);
    network.Unregister(NetworkEventType::ConnectionLost, this, &GolfNetworkManager::OnConnectionLost);
    network.Unregister(NetworkEventType::ExceptionCatched, this, &GolfNetworkManager::OnExceptionCatched);
}

void GolfNetworkManager::OnConnectionSuccess(const OnMessageReceivedEventArgs& event) {
    if (event.message == "udp") {
        const NetStats stats = GetNetworkManager().GetStats(ConnectionType::Udp);
        OnUdpHandshake::Send(Numbering(), ConnectionType::Udp, stats.address, stats.port);
        if (pingPangHandler) pingPangHandler->StartUdpPingPangLogic();
        return;
    }
    retryCounter = 0;
    OnSessionState::CreateSession(IsReconnection);
}

void GolfNetworkManager::OnConnectionFail(const OnMessageReceivedEventArgs&) {
    SetConnectionState(ConnectionEvaluatorState::Disconnected);
    if (IsInReconnectableMatch())
        LetBotsRest();  // the end of this connection follows, and with it the next attempt
    else
        DisconnectFromServer(true);
}

void GolfNetworkManager::OnConnectionLost(const OnMessageReceivedEventArgs&) {
    SetConnectionState(ConnectionEvaluatorState::Disconnected);
    if (IsInReconnectableMatch()) {
        LetBotsRest();
        return TryToLoginToServer(false);
    }
    if (IsInMatchmakingAndNotStartedPlaying()) {
        GameStatus::Instance()->LeaveMatchmaking();
        UIManager::Instance->HideAll<UIPage>();
        UIManager::Instance->Show("UIMain");
    }
    DisconnectFromServer(true);
}

void GolfNetworkManager::OnExceptionCatched(const OnMessageReceivedEventArgs& event) {
    if (event.message != Connection::unreadable || MayAskAgain()) DisconnectionEventHandling("catch exception");
}

/// A match would wait for ever for a message that was damaged on its way, such as its start: a new session brings it again. One that this
/// game doesn't know would only be met again.
bool GolfNetworkManager::MayAskAgain() {
    constexpr double pause = 600;  // seconds
    const GameStatus* game = GameStatus::Instance();
    if (!game || !game->IsStartedPlaying || RealTime::Now() - lastAskedAgain < pause) return false;
    lastAskedAgain = RealTime::Now();
    return true;
}

void GolfNetworkManager::DisconnectionEventHandling(const std::string& messageType) {
    if (std::exchange(exceptionCatched, true) || messageType == "incorrect_login") return;
    if (IsInReconnectableMatch()) {
        StopListening();
        GetNetworkManager().CloseConnections();
        TryToLoginToServer(false);
    } else if (messageType == "ping_timeout") {
        RebootConnectionFromServer();
    } else {
        DisconnectFromServer(true);
    }
}

void GolfNetworkManager::RebootConnectionFromServer() {
    UIConnectingPage::ShowConnectingMessage();
    DisconnectFromServer(false);
    TryToLoginToServer(false);
}

void GolfNetworkManager::DisconnectedFromServer(bool showPopup, const std::string& popupTextId) {
    if (showPopup) ShowUiConnectingPopupError(popupTextId);
    deadline.Stop();
    StopListening();
    GetNetworkManager().CloseConnections();
    SetConnectionState(ConnectionEvaluatorState::Disconnected);  // else the heartbeat would find the link dead, and log in again
    Question::OnConnectionEnded();
    const GameStatus* game = GameStatus::Instance();
    if (game && game->SessionStateArrived) OnConnectionEnded.Raise();
}

void GolfNetworkManager::ShowUiConnectingPopupError(const std::string& textKey) {
    if (!UIManager::Instance) return;
    UIConnectingPage::ShowConnectingMessage();
    networkPopupActive = true;
    UINetworkPopup::mex = Translation::Text(textKey);
    UIManager::Instance->Show<UINetworkPopup>();
}

/// Gives up when no session comes in time, whatever holds it up.
Routine GolfNetworkManager::Deadline() {
    const float limit =
        IsInReconnectableMatch() ? Configured().GetFloatValue("reconnectionTimerLimitSilentReconnection", 25) : ReconnectionTimerLimit;
    for (float reconnectionTimer = 0; reconnectionTimer < limit; reconnectionTimer += FrameTime::RealDelta()) co_await NextFrame();
    GameStatus* game = GameStatus::Instance();
    if (IsConnected() && game && game->SessionStateArrived) co_return;
    isTryToLoginWaiting = IsReconnection = false;
    if (game) game->SessionStateArrived = false;
    DisconnectFromServer(true);
}

void GolfNetworkManager::WaitForProfile() {
    profileDeadline.Stop();
    profileDeadline = Start(ProfileDeadline());
}

Routine GolfNetworkManager::ProfileDeadline() {
    co_await RealSeconds(ReconnectionTimerLimit);
    const GameStatus* game = GameStatus::Instance();
    if (IsConnected() && game && game->SessionStateArrived && !game->UserInfoArrived) DisconnectFromServer(true);
}

void GolfNetworkManager::SetConnectionState(ConnectionEvaluatorState state) {
    if (state == connectionState) return;
    connectionState = state;
    Numbering().isConnected = state == ConnectionEvaluatorState::Connected;
    if (Numbering().isConnected) {
        LastSecondsPassedDisconnected = static_cast<float>(PluginsUtils::GetNativeRealtimeSinceStartup() - lastDisconnectionTime);
    } else {
        if (pingPangHandler) {
            pingPangHandler->PingTimeout.Remove(this, &GolfNetworkManager::OnPingTimeout);
            pingPangHandler->OnPingPangWarning.Remove(this, &GolfNetworkManager::OnPingWarning);
            pingPangHandler->EndPingPangLoop();
        }
        lastDisconnectionTime = PluginsUtils::GetNativeRealtimeSinceStartup();
    }
    OnConnectionStateChange.Raise(state);
}

/// Bots that this client plays for a match with others would go on without the others seeing it.
void GolfNetworkManager::LetBotsRest() const {
    GameStatus* game = GameStatus::Instance();
    if (game && !game->IsMatchWithAllBots) game->DisableAllBotAi();
}

// The application comes and goes

void GolfNetworkManager::OnPause(bool paused) {
    GameStatus* game = GameStatus::Instance();
    if (!game || !IsConnected()) return;
    const double now = PluginsUtils::GetNativeRealtimeSinceStartup();
    if (paused) {
        lastApplicationPauseTime = now;
        if (IsInMatchmakingAndNotStartedPlaying()) UIManager::Instance->FindShown("UIMatchmaking")->OnBackButton();
        retryCounter = 0;
        isTryToLoginWaiting = false;
    } else {
        const bool wasAway =
            lastApplicationPauseTime >= 0 && now - lastApplicationPauseTime > Configured().GetIntValue("maxPingInactivityTime", 0);
        // In a match that can be resumed the heartbeat finds out by itself whether the link has survived.
        if (wasAway && OnTimeOutState::ConnectionTimeoutIsEnabled() && !IsInReconnectableMatch()) RebootConnectionFromServer();
    }
    if (!game->SessionStateArrived) return;
    if (paused) game->DisableAllBotAi();
    if (game->IsStartedPlaying) OnMinimizeGame::Send(paused);
}

void GolfNetworkManager::OnQuit() {
    GameStatus* game = GameStatus::Instance();
    if (game && game->IsPlaying()) game->QuitGame(false, false);
    DisconnectFromServer(false);
}

// The heartbeat

void GolfNetworkManager::StartTcpPingPangLogic() {
    if (!pingPangHandler) pingPangHandler = &Object().Add<PingPangHandler>();
    pingPangHandler->PingTimeout.Once(this, &GolfNetworkManager::OnPingTimeout);
    pingPangHandler->OnPingPangWarning.Once(this, &GolfNetworkManager::OnPingWarning);
    pingPangHandler->StartPingPangLoop();
}

void GolfNetworkManager::PangReceived(const golf::pang& pang) {
    if (!pingPangHandler) return;
    pingPangHandler->TcpPingPangRECEIVED();
    GetNetworkManager().UpdateRTT(ConnectionType::Tcp, static_cast<std::int32_t>(GetRawRTT()));
    Numbering().ClearConfirmedClientRequests(pang.last_client_msg);
}

void GolfNetworkManager::OnPingWarning(int unanswered) {
    if (!IsInReconnectableMatch() || unanswered <= Configured().GetIntValue("maxPingInactivitySilentReconnection", 4)) return;
    pingPangHandler->ResetPingResponseNotArrived();
    DisconnectionEventHandling("ping_timeout");
}

float GolfNetworkManager::GetRawRTT() const {
    return pingPangHandler ? pingPangHandler->GetRawRTT() : 0;
}
float GolfNetworkManager::GetRTTLERP() const {
    return pingPangHandler ? pingPangHandler->GetRTTLERP() : 0;
}
float GolfNetworkManager::GetSyncWaitTime() const {
    return pingPangHandler ? pingPangHandler->ComputeSyncWaitTime() : 0;
}
void GolfNetworkManager::UpdateMAXRTT(float milliseconds) {
    if (pingPangHandler) pingPangHandler->UpdateMAXRTT(milliseconds);
}
