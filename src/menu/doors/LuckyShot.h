#pragma once

#include "core/services/RoomAbove.h"
#include "engine/objects/Event.h"

class ILuckyShot {
public:
    virtual ~ILuckyShot() = default;
    /// Asks the server what the player may play now.
    virtual void RequestUpdate() = 0;
    virtual void StartGameLuckyShot() = 0;

    Event<> OnUpdateResponse;
};
