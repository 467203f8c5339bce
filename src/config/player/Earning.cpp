#include "config/player/Earning.h"

#include <utility>

#include "config/player/PlayerData.h"
#include "config/player/ProductIdsMapper.h"

Earning::Earning(int productId, int amount) : isHard(ProductIdsMapper::ProductIsHardCurrency(productId)), amount(amount) {
    const PlayerData* player = PlayerData::Instance();
    if (player && amount > 0 && (isHard || ProductIdsMapper::ProductIsSoftCurrency(productId))) balances = player->CurrenciesData;
}

bool Earning::IsOpen() const {
    const PlayerData* player = PlayerData::Instance();
    const auto earnedIn = balances.lock();
    return player && earnedIn && earnedIn == player->CurrenciesData;
}

bool Earning::Credit() {
    const bool isDue = IsOpen();
    const auto currencies = std::exchange(balances, {}).lock();
    if (!isDue) return false;
    isHard ? currencies->AddHardCurrency(amount) : currencies->AddSoftCurrency(amount);
    return true;
}
