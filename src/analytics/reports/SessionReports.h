#pragma once

#include "core/scene/Manager.h"

/// Who plays on what, and what brought him here.
class SessionReports final : public Manager<SessionReports> {
public:
    void OnSessionStateReceived();

    void OnStart() override;

private:
    void OnAttributionReceived();
    static void ReportPlayer();
    static void ReportAttribution();
    static void ReportNotifications();

    bool hasAttributionToTell = false;  // as soon as somebody plays
};
