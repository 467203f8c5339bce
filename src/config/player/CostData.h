#pragma once

#include <string>
#include <string_view>

/// A price.
struct CostData {
    enum CurrencyTypes { SoftCurrency, HardCurrency, Matrix };  // coins, cash, and prices that no balance pays

    int Cost = 0;
    std::string Currency;
    CurrencyTypes CurrencyType = SoftCurrency;

    /// Exactly "cash" means hard currency; every other word means coins.
    static CurrencyTypes TypeOf(std::string_view currency) { return currency == "cash" ? HardCurrency : SoftCurrency; }
};
