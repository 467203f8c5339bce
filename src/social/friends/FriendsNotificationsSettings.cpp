#include "social/friends/FriendsNotificationsSettings.h"

#include "engine/storage/Settings.h"
#include "net/GolfNetworkManager.h"
#include "protocol/Message.h"
#include "protocol/Settings.h"

namespace {

constexpr const char *receiveKey = "receive_friends_status", *sendKey = "send_my_status";

golf::setting Setting(golf::setting::setting_enum name, bool value) {
    golf::setting setting;
    setting.name = name;
    setting.value = golf::setting_value{.bool_value = value};
    return setting;
}

void Store(const char* key, bool on) {
    Settings::Player().SetInt(key, on);
}

}  // namespace

FriendsNotificationsSettings::FriendsNotificationsSettings()
    : receiveFriendsStatus(Settings::Player().GetInt(receiveKey) == 1), sendMyStatus(Settings::Player().GetInt(sendKey) == 1) {}

void FriendsNotificationsSettings::SetReceiveFriendsStatus(bool on) {
    KeepReceiveFriendsStatus(on);
    Tell();
}

void FriendsNotificationsSettings::SetSendMyStatus(bool on) {
    KeepSendMyStatus(on);
    Tell();
}

void FriendsNotificationsSettings::UpdateSettings(const std::vector<golf::setting>& settings) {
    for (const golf::setting& setting : settings) {
        const bool isHidden = setting.value.OrDefault().bool_value;
        if (setting.name == golf::setting::hide_online_status) KeepSendMyStatus(!isHidden);
        if (setting.name == golf::setting::disable_online_notifications) KeepReceiveFriendsStatus(!isHidden);
    }
}

void FriendsNotificationsSettings::KeepReceiveFriendsStatus(bool on) {
    receiveFriendsStatus = on;
    Store(receiveKey, on);
    ReceptionChanged.Raise();
}

void FriendsNotificationsSettings::KeepSendMyStatus(bool on) {
    sendMyStatus = on;
    Store(sendKey, on);
}

void FriendsNotificationsSettings::Tell() const {
    golf::req request = golf::Message(golf::req::update_settings);
    request.update_settings_request_data.Make().settings = {Setting(golf::setting::hide_online_status, !sendMyStatus),
                                                            Setting(golf::setting::disable_online_notifications, !receiveFriendsStatus)};
    GolfNetworkManager::Send(std::move(request));
}
