#pragma once

#include "core/services/RoomAbove.h"

class IFriendRooms {
public:
    virtual ~IFriendRooms() = default;
    /// The player invited friends to a match that hasn't begun: nobody leaves now.
    virtual bool IsHostAndWaitingForMatch() const = 0;
    /// The player is in a room with friends; the match that they began together runs.
    virtual bool HasRoom() const { return false; }
    virtual bool IsMatchPlaying() const { return false; }
    /// The results of a match are there. True when the room's page shows them, and not the reward page.
    virtual bool ShowResults() { return false; }
    virtual void ClearLastMatchResults() {}
};
