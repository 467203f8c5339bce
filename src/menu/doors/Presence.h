#pragma once

#include "core/services/RoomAbove.h"

/// What the player lets friends see and hear. Each change goes to the server.
class IPresence {
public:
    virtual ~IPresence() = default;
    virtual bool ShouldReceiveFriendsStatus() const = 0;
    virtual bool ShouldSendMyStatus() const = 0;
    virtual void SetReceiveFriendsStatus(bool on) = 0;
    virtual void SetSendMyStatus(bool on) = 0;
};
