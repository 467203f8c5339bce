#include "config/player/EarlyChange.h"

#include <cstdlib>
#include <utility>
#include <vector>

#include "config/player/PlayerData.h"
#include "engine/objects/World.h"
#include "engine/time/Clocks.h"

struct EarlyChange::Shown {
    const bool isHard;
    const int change;
    const double until = RealTime::Now() + patience;
    std::weak_ptr<CurrenciesData> balances = {};  // that show it
    int seen = 0;                                 // less than the change when the balance didn't hold as much
    bool isSettled = false;

    Shown(bool isHard, int change) : isHard(isHard), change(change) {}
    ~Shown() {
        if (!isSettled) Become(0);
    }
    /// The balance shows so much instead. Null without a player.
    CurrenciesData* Become(int instead) {
        const PlayerData* player = PlayerData::Instance();
        if (!player) return nullptr;
        CurrenciesData& now = *player->CurrenciesData;
        const bool isShown = std::exchange(balances, {}).lock() == player->CurrenciesData;
        const int left = instead - (isShown ? seen : 0);
        if (left != 0) isHard ? now.SpendHardCurrency(-left, false) : now.SpendSoftCurrency(-left, false);
        return &now;
    }
};

struct EarlyChange::All final : System {
    std::vector<std::weak_ptr<Shown>> changes;

    void OnInput() override {
        std::erase_if(changes, [](const std::weak_ptr<Shown>& one) {
            const std::shared_ptr<Shown> shown = one.lock();
            if (shown && RealTime::Now() < shown->until) return false;
            if (shown && !shown->isSettled) shown->Become(0);
            return true;
        });
    }
};

EarlyChange::EarlyChange(CostData::CurrencyTypes currency, int change)
    : shown(std::make_shared<Shown>(currency == CostData::HardCurrency, change)) {
    const PlayerData* player = PlayerData::Instance();
    if (!player) return;
    uint64_t& balance = shown->isHard ? player->CurrenciesData->HardCurrency : player->CurrenciesData->SoftCurrency;
    const uint64_t before = balance;
    if (change > 0)
        balance += static_cast<uint64_t>(change);  // the header counts it when it flies in
    else
        shown->Become(change);
    shown->seen = static_cast<int>(balance - before);
    shown->balances = player->CurrenciesData;
    World::Current().Get<All>().changes.push_back(shown);
}

void EarlyChange::Settle() const {
    if (shown) Settle(shown->change);
}

void EarlyChange::Settle(int change) const {
    if (!shown || std::exchange(shown->isSettled, true)) return;
    const CurrenciesData* now = shown->Become(change);
    if (!now) return;
    CurrenciesData::TriggerCurrencyTransactionGameEvent(change < 0, shown->isHard, std::abs(change),
                                                        static_cast<int>(shown->isHard ? now->HardCurrency : now->SoftCurrency));
}
