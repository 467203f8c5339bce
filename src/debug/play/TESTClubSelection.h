#pragma once

#include "debug/UIDebugPage.h"

/// All that can be worn and all clubs, and which of them the player has on.
class TESTClubSelection final : public UIDebugPage {
    void Write() override;
};
