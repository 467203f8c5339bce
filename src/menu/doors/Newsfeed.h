#pragma once

#include "core/services/RoomAbove.h"

class INewsfeed {
public:
    virtual ~INewsfeed() = default;
    /// False when there is nothing to show.
    virtual bool ShowBoard() = 0;
    /// False when it isn't showing.
    virtual bool DismissBoard() = 0;
};
