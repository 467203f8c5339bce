#pragma once

#include "debug/UIDebugPage.h"

/// The way to all other pages for developers.
class UIDebugMenu final : public UIDebugPage {
    void Write() override;
};
