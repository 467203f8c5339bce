#pragma once

#include "journeys/Journey.h"
#include "ui/screens/UIManager.h"

/// Closes whatever opens by itself over the home page, until nothing comes any more.
inline void WaitForQuietHome(Journey& journey) {
    for (int quiet = 0; quiet < 2; journey.Pass(1)) {
        UIManager& screens = *UIManager::Instance;
        const bool isCovered = screens.Popups().ActivePopupsCount() > 0, isHome = screens.FindShown("UIMain") != nullptr;
        quiet = isCovered || !isHome ? 0 : quiet + 1;
        if (isCovered)
            screens.HandleBackButton();
        else if (!isHome)
            screens.Show("UIMain");
    }
}
