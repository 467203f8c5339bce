#pragma once

#include <memory>

#include "config/player/CostData.h"

/// Coins or gems that the player sees come or go before the server has agreed: the price at the tap, a free bonus. The answer settles it;
/// dropped without that, as after a refusal, it is undone.
///
///     const EarlyChange price(CostData::HardCurrency, -40);
///     Question::Ask<golf::req::purchase_product_response>(request, this, [=, this](const auto& answer) {
///         if (answer.Success()) price.Settle();
///     });
///
/// It shows for 10 seconds at most. After that, and in a session that has started meanwhile, the balance knows nothing of it: what is
/// settled then counts in full. Copies are the same change.
class EarlyChange {
public:
    static constexpr double patience = 10;  // seconds

    /// Nothing.
    EarlyChange() = default;
    /// Less than 0 for a price; 0 when it shows with the answer only.
    EarlyChange(CostData::CurrencyTypes currency, int change);

    /// The server did just that. Missions hear of it only now.
    void Settle() const;
    /// It came to so much instead.
    void Settle(int change) const;

private:
    struct Shown;
    struct All;
    std::shared_ptr<Shown> shown;
};
