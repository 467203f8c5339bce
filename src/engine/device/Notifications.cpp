/*
 * Appends each notification to a list in the order of the calls, keeping duplicates and merely
 * noting the delay.
 */
#include "engine/device/Notifications.h"

void LocalNotificationsStandIn::Schedule(std::string group, std::string messageId, std::string title, std::string text,
                                         int64_t delaySeconds) {
    scheduled.push_back({std::move(group), std::move(messageId), std::move(title), std::move(text), delaySeconds});
}
