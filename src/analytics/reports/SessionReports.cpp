/*
 * Reports the player's device and account, the attribution of the install and the local
 * notifications that have come due. OnSessionStateReceived drives most of it: it sets the global
 * parameters, sends client_init, and then whatever else is waiting. Attribution can arrive at any
 * moment, so OnAdjustAttributionReceived either reports it at once or sets a flag that the next
 * session state picks up. The helpers at the top turn facts about the device into the fields of
 * client_init.
 */
#include "analytics/reports/SessionReports.h"

#include <cmath>
#include <cstdlib>
#include <set>

#include "analytics/GolfHalvern.h"
#include "analytics/attribution/GolfAdjust.h"
#include "config/player/PlayerData.h"
#include "core/platform/PluginsUtils.h"
#include "engine/data/Numbers.h"
#include "engine/data/Utf8.h"
#include "engine/device/Device.h"
#include "engine/device/Screen.h"
#include "engine/device/SocialNetwork.h"
#include "engine/time/Clocks.h"
#include "net/GameStatus.h"
#include "net/GolfNetworkManager.h"
#include "services/notifications/LocalNotificationsManager.h"
#include "services/social/GolfFacebook.h"

REGISTER(SessionReports) {}

namespace {

constexpr const char* moduleVersion = "1.4.11.0-native";

/// As the service knows them: "--" for none, "??" for any other.
std::string GetSystemLanguage(const std::string& code) {
    static const std::set<std::string_view> known{"af", "ar", "be", "bg", "ca", "cs", "da", "de", "el", "en", "es", "et", "eu", "fi",
                                                  "fo", "fr", "he", "hu", "id", "is", "it", "ja", "ko", "lt", "lv", "nl", "no", "pl",
                                                  "pt", "ro", "ru", "sk", "sl", "sr", "sv", "th", "tr", "uk", "vi", "zh"};
    if (code == "nb" || code == "nn") return "no";
    return code.empty() ? "--" : known.contains(code) ? code : "??";
}

/// "GMT-03:30"
std::string GetTimezoneOffset() {
    // The sign is dropped here and put back as text below, so that division and remainder work on
    // a positive number. An offset of -12600 seconds gives 210 minutes, so 3 hours and 30 minutes:
    // "GMT-03:30". An offset of zero gives "GMT+00:00".
    const std::int64_t minutes = std::abs(WallClock::UtcOffsetSeconds()) / 60;
    return (WallClock::UtcOffsetSeconds() < 0 ? "GMT-" : "GMT+") + Numbers::Padded(minutes / 60, 2) + ":" +
           Numbers::Padded(minutes % 60, 2);
}

// Expects the platform in lower case, as Describe passes it. On iOS the model name decides; on
// Android the size of the screen does. Whatever fits neither is sent with the text that was not
// recognised.
std::string GetDeviceType(const std::string& platform) {
    constexpr float smallestTablet = 7;  // inches
    const std::string& model = Device::Facts().model;
    const auto names = [&](const char* part) { return model.find(part) != std::string::npos; };
    if (platform == "ios")
        return names("iPhone") || names("iPod") ? "Phone" : names("iPad") ? "Tablet" : "Unknown (model=\"" + model + "\")";
    if (platform != "android") return "Unknown (platform=\"" + platform + "\")";
    // Pixels divided by dots per inch give inches, and hypot gives the diagonal. A screen of 1080
    // by 1920 at 400 dpi measures 2.7 by 4.8 inches, about 5.5 across, and is a phone; 1600 by
    // 2560 at 320 dpi is 5 by 8, about 9.4, and a tablet. Exactly 7 counts as a tablet.
    const float diagonal = std::hypot(Screen::Size().x / Screen::Dpi(), Screen::Size().y / Screen::Dpi());
    return diagonal < smallestTablet ? "Phone" : "Tablet";
}

/// What the machine says of itself may be of any length.
Json Short(std::string_view text) {
    constexpr size_t longest = 50;
    return Json(Utf8::FirstUnits(text, longest));
}

// Gathers the fields that client_init carries in every case; ReportPlayer adds those that depend
// on the player or on how the game was started.
Json Describe(const DeviceFacts& device) {
    // Lowered once here, because GetDeviceType compares it with lower-case names and the event
    // sends the same text.
    const std::string platform = Utf8::Lower(device.platform);
    return Json::Object({{"bundle_id", device.packageId},
                         {"client_game_version", device.versionName},
                         {"client_module_version", moduleVersion},
                         {"device_architecture", Short(device.processor)},
                         {"device_display_height", double(Screen::Height())},
                         {"device_display_width", double(Screen::Width())},
                         {"device_id", device.advertisingId},
                         {"device_language", GetSystemLanguage(device.language)},
                         {"device_name", device.model},
                         {"device_nr_cores", device.processorCount},
                         {"device_ram", device.systemMemory},
                         {"device_type", GetDeviceType(platform)},
                         {"notifications_enabled", device.notificationsEnabled},
                         {"os_version", Short(device.system)},
                         {"platform", platform},
                         {"push_token", PluginsUtils::GetRemoteNotificationToken()},
                         {"timezone", GetTimezoneOffset()},
                         {"vendor_id", device.packageId}});
}

}  // namespace

void SessionReports::OnStart() {
    GolfAdjust::Instance()->AttributionReceived.Add(this, &SessionReports::OnAdjustAttributionReceived);
}

void SessionReports::OnSessionStateReceived() {
    GolfHalvern::Instance()->SetGlobalParameters();
    // Has to run before the next line, since it reads the id of the notification that the game was
    // started from. Once that data is invalidated, a later session state does not report the same
    // start again.
    ReportPlayer();
    PluginsUtils::InvalidateStartNotificationData();
    // The exchange clears the flag while reading it, so attribution that had to wait is sent with
    // one session state and not with each that follows.
    if (std::exchange(bookAdjustAttributionEventAtNextSessionState, false)) ReportAttribution();
    PostLocalNotificationScheduleEvents();
}

void SessionReports::ReportPlayer() {
    Json event = Describe(Device::Facts());
    // This field and the ones below are left out when there is nothing to say, rather than sent
    // empty.
    if (!Device::Facts().advertisingId.empty()) event.Set("advertising_tracking_enabled", true);
    const std::string notification = PluginsUtils::GetStartNotificationMessageId();
    if (!notification.empty()) event.Set("notification_id", notification);
    const SocialNetwork& network = Services::Get<SocialNetwork>();
    // GolfFacebook may not exist, so the pointer is tested before the login; the three fields are
    // added together or not at all.
    if (const GolfFacebook* person = GolfFacebook::Instance(); person && network.IsLoggedIn()) {
        event.Set("facebook_id", network.UserId());
        event.Set("facebook_id_for_business", person->TokenForBusiness());
        event.Set("email", person->UserDetails().Email);
    }
    GolfHalvern::Report("client_init", event);
}

void SessionReports::OnAdjustAttributionReceived() {
    const GameStatus* game = GameStatus::Instance();
    // Attribution waits unless the network is connected and the session state has arrived; a
    // missing GameStatus counts as not arrived. If it can go out now, the same assignment also
    // clears an older wait, so that the next session state does not send it twice.
    bookAdjustAttributionEventAtNextSessionState = !(GolfNetworkManager::Instance()->IsConnected() && game && game->SessionStateArrived);
    if (!bookAdjustAttributionEventAtNextSessionState) ReportAttribution();
}

void SessionReports::ReportAttribution() {
    const AttributionService::AttributionData& known = GolfAdjust::Instance()->AdjustAttribution();
    const std::string device = PluginsUtils::GetUserId();
    // An empty user id is replaced by a default Json value, so that the field does not carry an
    // empty string.
    GolfHalvern::Report("ua_tracker", Json::Object({{"ad_group", known.AdGroup},
                                                    {"ad_id", known.AdId},
                                                    {"campaign", known.Campaign},
                                                    {"click_label", known.ClickLabel},
                                                    {"creative", known.Creative},
                                                    {"device_id", device.empty() ? Json() : Json(device)},
                                                    {"network", known.Network},
                                                    {"tracker_name", known.TrackerName},
                                                    {"tracker_token", known.TrackerToken}}));
}

/// Those that the device has shown since the game was left.
void SessionReports::PostLocalNotificationScheduleEvents() {
    LocalNotificationsManager* manager = LocalNotificationsManager::Instance();
    if (!manager || manager->Persistence.Notifications().empty()) return;
    // The stored list may belong to another player who used this device; then nothing is reported,
    // but the list is still cleared below. A notification counts as shown once its time has
    // passed: one set for second 1000 and looked at in second 1090 is sent with seconds_prior 90,
    // while one still to come is skipped.
    if (manager->Persistence.UserId() == PlayerData::Instance()->Id())
        for (const auto& [messageId, time] : manager->Persistence.Notifications())
            if (const std::int64_t delay = WallClock::UnixSeconds() - time; delay > 0)
                GolfHalvern::Report("received_local_notification",
                                    Json::Object({{"notification_id", messageId}, {"seconds_prior", delay}}));
    // Clears the list after the loop, which iterates over it, so that the next session state does
    // not report the same notifications again.
    manager->Persistence.ClearNotifications();
}
