#pragma once

#include "config/BoxCategory.h"
#include "config/player/BoxItem.h"
#include "core/services/RoomAbove.h"
#include "engine/objects/Event.h"

// What boxes and rewards ask of rooms that stand above them; see core/services/RoomAbove.h.

/// The tutorial of the first box.
class IBoxTutorial {
public:
    virtual ~IBoxTutorial() = default;
    /// The player must start the box first.
    virtual bool CanCloseUnlockBoxPopup() const = 0;
};

/// The box that is free every few hours. Its contents come to BoxesManager::OnFreeChestResponse.
class IFreeChest {
public:
    virtual ~IFreeChest() = default;
    virtual void RequestContents() = 0;
};

/// Boxes fill it.
class IPiggyBank {
public:
    virtual ~IPiggyBank() = default;
    /// The last box did it.
    virtual bool IsJustCompleted() const = 0;
};

/// Steps that the tutorial and other rooms follow.
namespace RewardMoments {
inline Event<> RewardSequenceEnded;     // on the reward page, just before its back button comes
inline Event<> BoxContentsReceived;     // on the page of an open box
inline Event<> PrizesCollected;         // in the list of them, before it closes
inline Event<bool, bool> BoxPageShown;  // whether it is a timed box, and that of the tutorial
inline Event<> LevelUpStarted;          // on the reward page, before the first popup about it

/// What was in a box, and whether it was opened right after another one. Before BoxContentsReceived.
inline Event<BoxCategory, const Prizes&, bool> BoxOpened;
inline Event<> VideoCardLeft;  // the player goes, and hasn't watched the video for it
}  // namespace RewardMoments
