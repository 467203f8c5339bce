#pragma once

#include "core/services/RoomAbove.h"

/// The frame around a player's picture that his collections bring. A component in layouts: GetInChildren<ICollectionFrame>().
class ICollectionFrame {
public:
    virtual ~ICollectionFrame() = default;
    virtual void SetupWithMultiplier(float multiplier, int level) = 0;
    virtual void SetupForPlayer() = 0;
    virtual void SetupDefault() = 0;
};
