#pragma once

#include "engine/objects/Component.h"

class LocalNotificationsManager;

/// What this game reminds players of: that it's there, and what is ready by now.
class GolfLocalNotifications final : public Component {
public:
    void OnWake() override;

private:
    void ScheduleGameNotifications(LocalNotificationsManager& device);
};
