#include "net/session/OnSessionState.h"

#include "config/player/PlayerData.h"
#include "config/texts/LocalizationManager.h"
#include "core/platform/PluginsUtils.h"
#include "engine/device/Device.h"
#include "engine/time/Clocks.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "net/Question.h"
#include "net/link/MessageNumbering.h"
#include "net/screens/UIConnectingPage.h"
#include "net/screens/UIWaitConnectPopup.h"
#include "protocol/Message.h"
#include "protocol/Player.h"
#include "protocol/Settings.h"
#include "ui/screens/UIManager.h"

using golf::create_session;
using golf::login_context;

CALLBACK_HANDLER(OnSessionState)

OnSessionState::OnSessionState() {
    RegisterEvent<golf::req::session_state>(&OnSessionState::Received);
}

// Asking for a session

namespace {

/// Which message on the device's screen the player tapped to start the game.
login_context StartedBy() {
    const std::string type = PluginsUtils::GetStartNotificationType(), id = PluginsUtils::GetStartNotificationMessageId();
    if (type == "reminders" || type == "special_offers")
        return {.entry = login_context::notification, .entry_point = id, .type = login_context::local};
    if (type == "friends_updates" || type == "gifts_rewards")
        return {.entry = login_context::notification, .entry_point = id, .type = login_context::push};
    return {.entry = login_context::standard};
}

std::uint32_t LocalSecondsSince1970() {
    return static_cast<std::uint32_t>((WallClock::LocalTicks() - WallClock::unixEpochTicks) / WallClock::ticksPerSecond);
}

}  // namespace

void OnSessionState::CreateSession(bool isReconnection) {
    GolfNetworkManager* manager = GolfNetworkManager::Instance();
    const PlayerData* player = PlayerData::Instance();
    if (!player || !manager->IsConnected()) return;
    const LoginData& login = player->LoginData;
    const LocalizationManager* texts = LocalizationManager::Instance();

    GolfNetworkManager::Send(golf::Message<golf::req::create_session>({
        .realm = login.realm,
        .client_version = GolfNetworkManager::CLIENT_VERSION,
        .authentication_token = login.authentication_token,
        .username = login.username,
        .password = login.password,
        .push_notification_token = PluginsUtils::GetRemoteNotificationToken(),
        .device_platform = 1,
        .device_name = "Android+" + Device::Facts().model + "+" + Device::Facts().system,
        .openuid = PluginsUtils::GetUserId(),
        .iad = PluginsUtils::GetUserId(),
        .locale = golf::locale_info{.language_code = texts ? texts->CurrentLangId() : "en", .region_code = PluginsUtils::GetLocale()},
        .context = StartedBy(),
        .client_timestamp = LocalSecondsSince1970(),
        .is_reconnection = isReconnection,
        .alternate_token = login.alternate_token,
        .refresh_token = login.refresh_token,
        .full_name = login.realm == create_session::apple ? login.firstName : "",
        .last_server_msg = static_cast<std::int32_t>(manager->Numbering().ServerMsgId()),
    }));
}

// Taking it in

void OnSessionState::Received(const golf::req& message) {
    golf::session_state state = message.session_state_data.OrDefault();
    GolfNetworkManager& manager = *GolfNetworkManager::Instance();
    if (!manager.IsConnected()) return;  // the game gave this link up while the answer was on its way
    manager.StopReconnectionTimer();
    manager.SetConnectionState(ConnectionEvaluatorState::Connected);
    manager.SetReconnectEnabled(state.is_reconnection_active);
    const std::string account = std::exchange(accountOfRequests, state.user_id);
    if (!account.empty() && account != state.user_id) manager.Numbering().ForgetRequests();
    const auto lastRequest = static_cast<std::uint32_t>(manager.Numbering().ClientMsgId());
    if (state.is_reconnection_active) Recover(state);
    if (!manager.IsConnected()) return;  // one of the missed messages was the server's farewell

    if (!GoesOnWithMatch(state)) {
        if (state.is_reconnection_active) TakeWhatWasTold(state);
        stateNumber = message.server_message_number;
        manager.WaitForProfile();
        if (ISessionStart* features = RoomAbove<ISessionStart>()) features->Start(state);
        return Question::OnSessionStarted(lastRequest);
    }
    GameStatus::Instance()->SessionStateArrived = GameStatus::Instance()->UserInfoArrived = true;
    manager.StartTcpPingPangLogic();
    if (!UIManager::Instance) return;
    UIManager::Instance->Hide<UIWaitConnectPopup>();
    UIManager::Instance->Hide<UIConnectingPage>();
}

void OnSessionState::Recover(const golf::session_state& state) {
    GameStatus* game = GameStatus::Instance();
    const bool botsMustRest = game && !game->IsMatchWithAllBots;
    if (botsMustRest) game->DisableAllBotAi();
    GolfNetworkManager::Instance()->Numbering().OnSilentReconnection(state.replay_buffer, state.last_client_msg);
    if (botsMustRest) game->DisableAllBotAi();  // the replay may have given this client new ones
}

void OnSessionState::TakeWhatWasTold(golf::session_state& state) {
    for (const golf::req& told : GolfNetworkManager::Instance()->Numbering().Unconfirmed()) {
        if (told.update_equipped_items_data) state.equipped_items = told.update_equipped_items_data;
        if (told.tutorial_shown_data) state.tutorial_data = told.tutorial_shown_data;
        if (told.update_settings_request_data) state.settings = told.update_settings_request_data->settings;
    }
}

bool OnSessionState::IsOlderThanSession(const golf::req& message) {
    return message.server_message_number < stateNumber;
}

bool OnSessionState::GoesOnWithMatch(const golf::session_state& state) const {
    const GolfNetworkManager& manager = *GolfNetworkManager::Instance();
    return manager.IsReconnection && state.last_client_msg > 0 && manager.IsInReconnectableMatch();
}

void OnSessionState::UpdateTokens(const golf::session_state& state) {
    LoginData& login = PlayerData::Instance()->LoginData;
    switch (login.realm) {
        case create_session::guest: login.authentication_token = state.authentication_token; break;
        case create_session::facebook: login.alternate_token = state.alternate_token; break;
        case create_session::apple:
            login.alternate_token = state.alternate_token;
            login.refresh_token = state.refresh_token;
            login.authentication_token = state.refresh_token.empty() ? state.authentication_token : "";
            break;
        default: break;
    }
}
