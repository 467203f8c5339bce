#include "services/notifications/LocalNotificationsManager.h"

#include <cmath>

#include "config/player/PlayerData.h"
#include "core/text/Translation.h"
#include "engine/device/Notifications.h"
#include "engine/math/Random.h"
#include "engine/time/Clocks.h"

REGISTER(LocalNotificationsManager) {}

namespace {

constexpr std::int64_t hour = 60 * 60, day = 24 * hour;
constexpr std::int64_t ProhibitedTimeSpanBegin = 22 * hour, ProhibitedTimeSpanEnd = 7 * hour;  // by the player's own clock
constexpr std::int64_t SafeTimeSpanOffset = hour / 2;                                          // of those that come in the morning

std::int64_t LocalSeconds() {
    return WallClock::UnixSeconds() + WallClock::UtcOffsetSeconds();
}

}  // namespace

void LocalNotificationsManager::OnWake() {
    Manager::OnWake();
    Persistence.Initialize();
}

void LocalNotificationsManager::OnPause(bool paused) {
    if (paused)
        ScheduleLocalNotifications();
    else
        ClearScheduledNotifications();
}

void LocalNotificationsManager::ClearScheduledNotifications() {
    Services::Get<LocalNotifications>().CancelAll();
    numDelayedNotifications = 0;
}

void LocalNotificationsManager::ScheduleLocalNotifications() {
    ClearScheduledNotifications();
    scheduled.clear();
    Scheduling.Raise(*this);
    const PlayerData* player = PlayerData::Instance();
    Persistence.Save(player ? player->Id() : "", scheduled);
}

void LocalNotificationsManager::ScheduleNotificationWithSafeTimeSpan(const std::string& messageId, const std::string& textKey,
                                                                     double secondsDelay) {
    if (secondsDelay < 0) return;
    const std::int64_t now = LocalSeconds();
    std::int64_t due = now + static_cast<std::int64_t>(std::ceil(secondsDelay));
    const std::int64_t timeOfDay = due % day;
    if (timeOfDay >= ProhibitedTimeSpanBegin || timeOfDay < ProhibitedTimeSpanEnd) {
        const std::int64_t morning = due - timeOfDay + (timeOfDay >= ProhibitedTimeSpanBegin ? day : 0) + ProhibitedTimeSpanEnd;
        due = morning + numDelayedNotifications++ * SafeTimeSpanOffset + Random::Shared().Whole(0, static_cast<int>(SafeTimeSpanOffset));
    }
    ScheduleNotif(REMINDERS, messageId, textKey, static_cast<double>(due - now));
}

void LocalNotificationsManager::ScheduleNotif(const std::string& group, const std::string& messageId, const std::string& textKey,
                                              double secondsDelay) {
    const auto delay = static_cast<std::int64_t>(secondsDelay);
    const std::string text = Translation::Text(textKey);
    if (delay < 1 || text.empty()) return;
    Services::Get<LocalNotifications>().Schedule(group, messageId, "Golf", text, delay);
    scheduled.push_back({messageId, WallClock::UnixSeconds() + delay});
}
