#pragma once

#include "promotions/displays/UIPromoPopup.h"

/// The offer of the shop's own place, between the shop's header and its footer.
class PromoPanelController final : public OfferPopup {
public:
    PromoPanelController() { BaseOffset = OffsetType::Panel; }

protected:
    bool HasAdditionalGfx() const override { return false; }
};
