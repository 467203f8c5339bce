#pragma once

#include <string>
#include <vector>

#include "core/services/RoomAbove.h"
#include "engine/objects/Event.h"

class Sprite;

class IBoxes {
public:
    enum class Slot { Empty, Filled, Unlocking };

    virtual ~IBoxes() = default;
    /// Owned boxes of the common, premium and VIP kinds.
    virtual int GetBoxAmount() const = 0;
    /// The timed boxes, slot by slot; empty while they aren't known.
    virtual std::vector<Slot> TimedBoxesSlots() const = 0;
    /// The picture of a kind of box, such as "free"; null when there is none.
    virtual Sprite* IconOf(const std::string& kind) const = 0;

    Event<> OnTimedBoxStateChanged;
};

/// What stands in a slot of the boxes bar.
class IBoxItem {
public:
    virtual ~IBoxItem() = default;
    /// Shows the box of a slot.
    virtual void Setup(int slot, bool updatingForLanguage) = 0;
    virtual void StopAnimation() = 0;
    virtual void UpdateTextOnOpening() = 0;
};
