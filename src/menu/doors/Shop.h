#pragma once

#include <string>

#include "core/services/RoomAbove.h"

class IShop {
public:
    virtual ~IShop() = default;
    /// Where the shop begins the next time it opens (empty: as usual), and whether a button of the home page opens it.
    virtual void SetStart(const std::string& section, bool isFromMainButton) = 0;
    /// Moves there while it is open.
    virtual void AnimateToSection(const std::string& section) = 0;
    /// The popup form of the shop brings its own footer where there is none.
    virtual void ToggleAddedFooter(bool on) = 0;
    /// It is busy with something that a tap must not disturb.
    virtual bool HasTimedCallPending() const = 0;
    /// Something to buy has come or gone. What the player looks at stays where it is.
    virtual void RefreshItems() {}
};
