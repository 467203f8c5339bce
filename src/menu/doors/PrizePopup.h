#pragma once

#include <functional>
#include <string>

#include "core/services/RoomAbove.h"

/// A popup with a sum of coins or gems to collect.
class IPrizePopup {
public:
    struct Prize {
        std::string titleKey;
        int amount = 0;
        bool isHardCurrency = false;  // how the popup looks; the product says what is paid
        int productId = 0;
        std::function<void()> collected = {};
    };
    virtual ~IPrizePopup() = default;
    /// Collecting it adds the amount to the balance on this device.
    virtual void Show(const Prize& prize) = 0;
};
