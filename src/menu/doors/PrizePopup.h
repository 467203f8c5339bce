#pragma once

#include <functional>
#include <string>

#include "config/player/BoxItem.h"
#include "core/services/RoomAbove.h"

/// A popup with one thing to collect.
class IPrizePopup {
public:
    struct Prize {
        std::string titleKey;
        std::shared_ptr<BoxItem> item;
        Prizes contents = {};  // of a box, which opens when it's collected
        std::function<void()> collected = {};
    };
    virtual ~IPrizePopup() = default;
    /// However it closes, the player has the coins and gems.
    virtual void Show(const Prize& prize) = 0;
};
