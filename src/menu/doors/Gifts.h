#pragma once

#include "core/services/RoomAbove.h"
#include "engine/objects/Event.h"

class IGifts {
public:
    virtual ~IGifts() = default;
    /// Gifts to collect, and requests that the player can fulfil.
    virtual int CountWaiting() const = 0;

    Event<> OnUiRefreshRequested;
};
