#pragma once

#include <string>

#include "core/services/RoomAbove.h"

/// What the player lets the game know of the social network.
class IFacebook {
public:
    virtual ~IFacebook() = default;
    virtual bool CheckPermission(const std::string& name) const = 0;
    /// Asks the player for it.
    virtual void RequestPermission(const std::string& name) = 0;
};
