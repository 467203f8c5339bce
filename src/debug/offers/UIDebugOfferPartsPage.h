#pragma once

#include "debug/UIDebugPage.h"

/// Parts for the layouts of offers that no campaign uses at present, filled with a real product.
class UIDebugOfferPartsPage final : public UIDebugPage {
    void Write() override;
    void ShowPurchase();

    std::string product = "promo_welcome";
};
