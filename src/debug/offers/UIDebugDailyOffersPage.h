#pragma once

#include "debug/UIDebugPage.h"

/// Puts sets of daily offers into the shop of its own making. Who buys one gets what the server sells under
/// that name, if anything.
class UIDebugDailyOffersPage final : public UIDebugPage {
    struct Offer {
        int type = 0;
        bool isSingle = true;
    };

    void Write() override;
    void WriteOffer(const std::string& name, Offer& offer);
    void Setup(int count) const;

    Offer first, second;
};
