#pragma once

#include <functional>
#include <string>

#include "core/services/RoomAbove.h"

/// Buys what costs coins or gems; see core/services/RoomAbove.h.
class IPurchases {
public:
    virtual ~IPurchases() = default;
    /// A row of the sheet "purchasesList". The player has it when `ended` hears that it went well.
    virtual void Buy(const std::string& product, std::function<void(bool isBought)> ended) = 0;
};
