#pragma once

#include <memory>

class CurrenciesData;

/// Coins or gems that the server has given already and the balance on this device doesn't show yet. Several may get to it: the card that is
/// collected, the page that closes, the answer that comes too late. It's credited once. A session that starts meanwhile brings the balance
/// with it; nothing is added then.
class Earning {
public:
    /// Nothing to credit.
    Earning() = default;
    /// Nothing for a product that is no currency, or an amount that is none.
    Earning(int productId, int amount);
    Earning(Earning&& other) = default;
    Earning& operator=(Earning&& other) = default;

    bool IsOpen() const;
    bool IsHardCurrency() const { return isHard; }
    int Amount() const { return amount; }
    /// True when it did.
    bool Credit();

private:
    std::weak_ptr<CurrenciesData> balances;  // of the session that it was earned in
    bool isHard = false;
    int amount = 0;
};
