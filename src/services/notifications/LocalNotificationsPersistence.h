#pragma once

#include <cstdint>
#include <string>
#include <vector>

/// Remembers which reminders were scheduled for a player, and when they come.
class LocalNotificationsPersistence {
public:
    struct Notification {
        std::string MessageId;
        std::int64_t ScheduleTimestamp = 0;  // Unix seconds
    };

    /// Reads what was kept. Damaged text is as good as none.
    void Initialize();
    const std::vector<Notification>& Notifications() const { return notifications; }
    const std::string& UserId() const { return userId; }
    void ClearNotifications();

    /// Those that have come stay until somebody clears them, unless they were another player's.
    void Save(const std::string& player, const std::vector<Notification>& scheduled);

private:
    void Write() const;

    std::string userId;
    std::vector<Notification> notifications;
};
