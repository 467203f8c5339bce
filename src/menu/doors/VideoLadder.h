#pragma once

#include "config/player/BoxItem.h"
#include "core/services/RoomAbove.h"
#include "engine/objects/Event.h"
#include "protocol/VideoAds.h"

/// Rewards for watching one video after the other; see core/services/RoomAbove.h. Ads serve it, menus and shop show it.
class IVideoLadder {
public:
    /// What a video brought. The player has it already, but for coins and gems.
    struct Prize {
        int boxId = 0;  // that the goods were in; 0 for none
        Prizes goods;
    };
    virtual ~IVideoLadder() = default;
    /// Null while there are no videos to watch.
    virtual const golf::video_progressive* Ladder() const = 0;
    /// Seconds until there is a new ladder; -1 while none has been begun.
    virtual int GetResetTime() const = 0;
    /// One video for the next prize. Won or Failed follows, exactly once.
    virtual void Watch() = 0;

    /// The player has had them all, the last one too.
    bool IsFinished() const {
        const golf::video_progressive* ladder = Ladder();
        return ladder && ladder->prize_index > static_cast<int>(ladder->prize_list.size());
    }

    /// The ladder has moved on already. Whoever shows the goods moves them out, and credits coins and gems when the player collects them;
    /// what is left after the event is credited at once.
    Event<Prize&> Won;
    Event<> Failed;
    /// A new ladder, or other times.
    Event<> Renewed;
};
