#include "config/player/CurrenciesData.h"

#include <algorithm>
#include <cstdlib>
#include <limits>

#include "config/RoomsAbove.h"
#include "core/gameevents/GolfGameEvents.h"
#include "protocol/Request.h"

namespace {

constexpr uint64_t mostHardCurrency = std::numeric_limits<int32_t>::max();
constexpr uint64_t enoughForAnything = 2'000'000'000;

/// Never below 0, however much is taken.
uint64_t Changed(uint64_t balance, int64_t change) {
    if (change < 0 && balance < static_cast<uint64_t>(-change)) return 0;
    return balance + static_cast<uint64_t>(change);
}

int Magnitude(int quantity) {
    return static_cast<int>(std::min<int64_t>(std::abs(int64_t{quantity}), std::numeric_limits<int>::max()));
}

}  // namespace

CurrenciesData::CurrenciesData(const golf::session_state& data)
    : HardCurrency(data.user_bucks), SoftCurrency(data.user_coins), PrevSoftCurrency(data.user_coins), PrevHardCurrency(data.user_bucks) {}

void CurrenciesData::AddSoftCurrency(int quantity) {
    PrevSoftCurrency = SoftCurrency;
    SoftCurrency = Changed(SoftCurrency, quantity);
    TriggerCurrencyTransactionGameEvent(quantity < 0, false, Magnitude(quantity), static_cast<int>(SoftCurrency));
}

void CurrenciesData::SpendSoftCurrency(int quantity, bool triggerGameEvent) {
    PrevSoftCurrency = SoftCurrency;
    SoftCurrency = Changed(SoftCurrency, -int64_t{quantity});
    if (IBalanceBar* bar = RoomAbove<IBalanceBar>()) bar->RemoveSoftCurrency(PrevSoftCurrency, SoftCurrency);
    if (triggerGameEvent) TriggerCurrencyTransactionGameEvent(quantity > 0, false, Magnitude(quantity), static_cast<int>(SoftCurrency));
}

void CurrenciesData::AddHardCurrency(int quantity) {
    PrevHardCurrency = HardCurrency;
    HardCurrency = std::min(Changed(HardCurrency, quantity), mostHardCurrency);
    TriggerCurrencyTransactionGameEvent(quantity < 0, true, Magnitude(quantity), static_cast<int>(HardCurrency));
}

void CurrenciesData::SpendHardCurrency(int quantity, bool triggerGameEvent) {
    PrevHardCurrency = HardCurrency;
    HardCurrency = std::min(Changed(HardCurrency, -int64_t{quantity}), mostHardCurrency);
    if (IBalanceBar* bar = RoomAbove<IBalanceBar>()) bar->RemoveHardCurrency(PrevHardCurrency, HardCurrency);
    if (triggerGameEvent) TriggerCurrencyTransactionGameEvent(quantity > 0, true, Magnitude(quantity), static_cast<int>(HardCurrency));
}

bool CurrenciesData::CanAfford(CostData::CurrencyTypes currencyType, int amount) const {
    const uint64_t asked = static_cast<uint64_t>(int64_t{amount});  // a negative price is more than anybody has
    if (currencyType == CostData::SoftCurrency) return SoftCurrency > enoughForAnything || SoftCurrency >= asked;
    return currencyType == CostData::HardCurrency && HardCurrency >= asked;
}

void CurrenciesData::TriggerCurrencyTransactionGameEvent(bool spending, bool isHardCurrency, int amount, int newAmount) {
    if (amount < 1) return;
    ZOGameEvents::GameEventsSystem::TriggerGameEvent<currency_transaction_evt>(
        {{"spending", spending}, {"isHardCurrency", isHardCurrency}, {"amount", amount}, {"newAmount", newAmount}});
}
