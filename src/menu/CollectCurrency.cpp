#include "menu/CollectCurrency.h"

#include "config/player/PlayerData.h"
#include "core/utils/GameUtils.h"
#include "menu/UICurrencyFeedback.h"
#include "ui/GameSounds.h"
#include "ui/screens/UIManager.h"

void CollectCurrency(Earning& earning, const Vector3& from) {
    if (!earning.IsOpen()) return;
    const CurrenciesData& balances = *PlayerData::Instance()->CurrenciesData;
    const bool isHard = earning.IsHardCurrency();
    const int before = GameUtils::CurrencyTrim(isHard ? balances.HardCurrency : balances.SoftCurrency);
    GameSounds::Play(isHard ? "collect_gems" : "collect_coins");
    if (auto* flight = UIManager::Instance->Show<UICurrencyFeedback>())
        flight->AddCurrency(before, earning.Amount(), isHard ? UICurrencyAnimationData::Hard : UICurrencyAnimationData::Soft, from);
    earning.Credit();
}
