#pragma once

#include <string>
#include <vector>

#include "core/scene/Manager.h"
#include "services/notifications/LocalNotificationsPersistence.h"

/// What the device shall remind the player of while the game isn't running. Made anew each time that the game is left, and taken back when
/// the player returns.
class LocalNotificationsManager final : public Manager<LocalNotificationsManager> {
public:
    static constexpr const char *REMINDERS = "reminders", *SPECIAL_OFFERS = "special_offers";  // groups

    /// Now is the time to schedule.
    Event<LocalNotificationsManager&> Scheduling;
    /// A text by its key. What would disturb the player's night comes in the morning.
    void ScheduleNotificationWithSafeTimeSpan(const std::string& messageId, const std::string& textKey, double secondsDelay);
    /// Exactly then.
    void ScheduleNotif(const std::string& group, const std::string& messageId, const std::string& textKey, double secondsDelay);

    /// Which ones there were, for those who ask which of them have come.
    LocalNotificationsPersistence Persistence;

    void OnWake() override;
    void OnPause(bool paused) override;
    void OnQuit() override { ScheduleLocalNotifications(); }

private:
    void ScheduleLocalNotifications();
    void ClearScheduledNotifications();

    int numDelayedNotifications = 0;  // moved out of the night
    std::vector<LocalNotificationsPersistence::Notification> scheduled;
};
