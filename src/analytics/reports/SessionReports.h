#pragma once

#include "core/scene/Manager.h"

/// Who plays on what, and what brought him here.
class SessionReports final : public Manager<SessionReports> {
public:
    void OnSessionStateReceived();

    void OnStart() override;

private:
    void OnAdjustAttributionReceived();
    static void ReportPlayer();
    static void ReportAttribution();
    static void PostLocalNotificationScheduleEvents();

    bool bookAdjustAttributionEventAtNextSessionState = false;  // as soon as somebody plays
};
