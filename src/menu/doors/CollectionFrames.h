#pragma once

#include <optional>
#include <string>

#include "core/services/RoomAbove.h"
#include "engine/objects/Event.h"

class Sprite;

/// Whose collections bring which frame; see core/services/RoomAbove.h. For UICollectionFrame, which shows them.
class ICollectionFrames {
public:
    struct Look {
        std::string frame;            // its name; empty for the plain one
        std::optional<double> bonus;  // for the rankings; nothing where none is shown
    };
    virtual ~ICollectionFrames() = default;
    virtual Look OfPlayer() const = 0;
    virtual Look Of(double multiplier, int level) const = 0;
    /// Null while its picture isn't there.
    virtual Sprite* FindFrame(const std::string& name) const = 0;
    /// That comes with the player's next prize.
    virtual std::string FrameToClaim() const = 0;

    Event<> PlayerChanged;
    Event<const std::string&, Sprite*> FrameLoaded;
};
