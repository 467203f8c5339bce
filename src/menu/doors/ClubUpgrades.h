#pragma once

#include "core/services/RoomAbove.h"

/// The player's clubs. After a change they call UIFooter::UpdateUpgradeCount.
class IClubUpgrades {
public:
    virtual ~IClubUpgrades() = default;
    virtual int GetPossibleClubsUpgradeCount() const = 0;
};
