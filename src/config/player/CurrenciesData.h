#pragma once

#include <cstdint>

#include "config/player/CostData.h"

namespace golf {
struct session_state;
}

/// The player's coins (soft) and gems (hard) as the game shows them. The server decides; every change here follows one that it has made or
/// agreed to. Made anew at every session start: reach it through the player's data, never keep it.
class CurrenciesData {
public:
    uint64_t HardCurrency = 0, SoftCurrency = 0;
    uint64_t PrevSoftCurrency = 0, PrevHardCurrency = 0;  // before the last change

    CurrenciesData() = default;
    explicit CurrenciesData(const golf::session_state& data);

    // A grant always tells missions about it, a charge when asked. A negative quantity does the opposite.
    void AddSoftCurrency(int quantity);
    void SpendSoftCurrency(int quantity, bool triggerGameEvent);
    void AddHardCurrency(int quantity);
    void SpendHardCurrency(int quantity, bool triggerGameEvent);

    bool CanAfford(CostData::CurrencyTypes currencyType, int amount) const;

    /// Fires currency_transaction_evt, unless nothing changed.
    static void TriggerCurrencyTransactionGameEvent(bool spending, bool isHardCurrency, int amount, int newAmount);
};
