#pragma once

#include <vector>

#include "engine/objects/Event.h"
#include "menu/doors/Presence.h"

namespace golf {
struct setting;
}

/// What the player lets friends see and hear: kept on this device, and with the server, whose copy counts at each session start.
class FriendsNotificationsSettings final : public Tracked, public IPresence {
public:
    FriendsNotificationsSettings();

    bool ShouldReceiveFriendsStatus() const override { return receiveFriendsStatus; }
    bool ShouldSendMyStatus() const override { return sendMyStatus; }
    // Each tells the server.
    void SetReceiveFriendsStatus(bool on) override;
    void SetSendMyStatus(bool on) override;

    /// As the server has them.
    void UpdateSettings(const std::vector<golf::setting>& settings);

    Event<> ReceptionChanged;

private:
    void KeepReceiveFriendsStatus(bool on);
    void KeepSendMyStatus(bool on);
    void Tell() const;

    bool receiveFriendsStatus, sendMyStatus;
};
