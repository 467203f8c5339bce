#pragma once

#include <optional>
#include <string>

#include "core/services/RoomAbove.h"

// What screens ask of rooms that stand above them; see core/services/RoomAbove.h. Sounds have a header of their own, GameSounds.h.

/// What the game is doing.
class IMatchState {
public:
    virtual ~IMatchState() = default;
    /// In the menus or on the reward page, not in a match.
    virtual bool IsOffgame() const = 0;
    virtual bool IsInTutorial() const { return false; }
    /// The lucky shot opens by itself when the game starts, before the menus.
    virtual bool ShowsLuckyShotAtStartup() const { return false; }
};

/// Real money products.
class IStoreAvailability {
public:
    virtual ~IStoreAvailability() = default;
    /// Nothing while it isn't known.
    virtual std::optional<bool> IsAvailable(const std::string& storeProductId) const = 0;
};

/// The lucky shot's button on the home page.
class ILuckyShotButton {
public:
    virtual ~ILuckyShotButton() = default;
    virtual bool LuckyShotButtonHasBadge() const = 0;
};
