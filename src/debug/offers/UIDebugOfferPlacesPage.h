#pragma once

#include "debug/UIDebugPage.h"

/// The shop's present offers in places that this game doesn't have.
class UIDebugOfferPlacesPage final : public UIDebugPage {
    void Write() override;
};
