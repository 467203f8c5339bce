#pragma once

#include <initializer_list>

#include "core/services/RoomAbove.h"

/// Messages that slide in over the game; see core/services/RoomAbove.h. What is paused waits.
class INotices {
public:
    enum class Kind { FriendOnline, FriendChallenge, MissionProgress };

    virtual ~INotices() = default;
    virtual void SetPaused(Kind kind, bool paused) = 0;

    static void Pause(Kind kind, bool isPaused) {
        if (INotices* notices = RoomAbove<INotices>()) notices->SetPaused(kind, isPaused);
    }
    /// Nobody is called away from a box or a lucky shot by a friend.
    static void SetFriendsPaused(bool paused) {
        for (Kind kind : {Kind::FriendOnline, Kind::FriendChallenge}) Pause(kind, paused);
    }
};
