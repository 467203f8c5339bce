#include "services/notifications/LocalNotificationsPersistence.h"

#include "engine/data/Json.h"
#include "engine/storage/Settings.h"
#include "engine/time/Clocks.h"

static constexpr const char* key = "ppk_lnp";

void LocalNotificationsPersistence::Initialize() {
    notifications.clear();
    const Json kept = Json::Parse(Settings::Player().GetText(key)).value_or(Json());
    userId = kept["userId"].AsText();
    for (const Json& one : kept["notifications"].Items())
        notifications.push_back({one["messageId"].AsText(), one["scheduleTimestamp"].AsWhole()});
}

void LocalNotificationsPersistence::ClearNotifications() {
    notifications.clear();
    Write();
}

void LocalNotificationsPersistence::Save(const std::string& player, const std::vector<Notification>& scheduled) {
    const bool isOtherPlayer = userId.empty() || (!player.empty() && player != userId);
    const std::int64_t now = WallClock::UnixSeconds();
    std::erase_if(notifications, [&](const Notification& one) { return isOtherPlayer || one.ScheduleTimestamp >= now; });
    if (!player.empty()) userId = player;
    notifications.insert(notifications.end(), scheduled.begin(), scheduled.end());
    Write();
}

void LocalNotificationsPersistence::Write() const {
    Json list = Json::List();
    for (const Notification& one : notifications)
        list.Add(Json::Object({{"messageId", one.MessageId}, {"scheduleTimestamp", one.ScheduleTimestamp}}));
    Settings::Player().SetText(key, Json::Object({{"userId", userId}, {"notifications", std::move(list)}}).Write());
}
