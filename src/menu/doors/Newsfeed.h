#pragma once

#include "core/services/RoomAbove.h"

class INewsfeed {
public:
    virtual ~INewsfeed() = default;
    /// False when there is nothing to show.
    virtual bool ShowBoard() = 0;
    /// False when it isn't showing.
    virtual bool DismissBoard() = 0;
    /// The board opens by itself as soon as it may.
    virtual bool HasUrgentNews() const { return false; }
};
