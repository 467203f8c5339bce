#pragma once

#include "core/services/RoomAbove.h"

class INewsfeed {
public:
    virtual ~INewsfeed() = default;
    virtual void ShowBoard() = 0;
    /// False when it isn't showing.
    virtual bool DismissBoard() = 0;
};
